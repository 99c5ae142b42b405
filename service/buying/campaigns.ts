/** The campaign and the voucher of a basket. */
import type { Next } from 'hono';
import { STORE } from '../../src/fixtures/buying';
import { sum } from '../../src/fixtures/values';
import { businessOf } from '../access';
import { booksOf } from '../books';
import { buyerBasisOf, figuresOf } from '../books/figures';
import { applyCampaign, SALES_CAMPAIGN } from '../books/order';
import { requestNoOf } from '../orders/rows';
import { no, ok } from '../replies';
import { type Asked, readBody } from '../requests';
import { draftOf, requestsOf } from './ownOrders';
import { previewOf } from './rows';

/**
 * The field names must match the keys of the rows that reportOwn builds.
 */
const REPORT_COLUMNS = [
  { field: 'title', headerName: 'طرح فروش' },
  { field: 'requestNo', headerName: 'شماره درخواست' },
  { field: 'gross', headerName: 'ارزش درخواست (ریال)' },
  { field: 'discount', headerName: 'تخفیف طرح (ریال)' },
];
const VOUCHER = { code: 'AUTUMN-10', amount: 2_000_000 };

// The fixtures tell what the one seller has for its buyers that has anything.

/** Of all sellers; nobody buys from themselves. */
export function listMine(c: Asked, next: Next) {
  const stores = booksOf(c).goods.storesFor(businessOf(c));
  // A buyer that can't buy from the fixtures' seller gets an empty list; the others go on to the
  // next handler, which answers from the fixtures.
  return stores.some(({ masterOwnerId }) => masterOwnerId === STORE.masterOwnerId) ? next() : ok([]);
}

export const listOfSeller = async (c: Asked, next: Next) =>
  (await readBody(c)).sellerOwnerId === STORE.masterOwnerId ? next() : ok([]);

export async function chooseCampaign(c: Asked) {
  const { orderHeaderId, salesCampaignId } = await readBody(c);
  const order = draftOf(c, orderHeaderId);
  // Both the campaign and the seller must match, so a known id is still refused in another store's
  // basket.
  const isOffered =
    salesCampaignId === SALES_CAMPAIGN.salesCampaignId && order.store.masterOwnerId === STORE.masterOwnerId;
  if (salesCampaignId && !isOffered) throw no('این طرح فروش برای این فروشنده فعال نیست.');
  // A request without a campaign id skips the refusal above and takes the campaign off the basket.
  applyCampaign(order, salesCampaignId ? SALES_CAMPAIGN : null);
  return ok();
}

export async function redeemVoucher(c: Asked) {
  const { orderHeaderId, code } = await readBody(c);
  const order = draftOf(c, orderHeaderId);
  // An empty code passes, as it removes the voucher.
  if (code && (code !== VOUCHER.code || order.store.masterOwnerId !== STORE.masterOwnerId)) {
    throw no('بن خریدی با این کد برای این فروشنده پیدا نشد.');
  }
  const own = booksOf(c).orders.ofBuyer(businessOf(c));
  // A voucher serves one order of a buyer at a time, drafts included. The order itself is left out
  // of the search, so entering the code there again does no harm.
  if (code && own.some((other) => other !== order && other.voucher)) {
    throw no('این بن خرید در سفارش دیگری ثبت شده است.');
  }
  order.voucher = code ? VOUCHER : null;
  return ok();
}

export async function previewCampaign(c: Asked) {
  type PreviewLine = { marketSourceBaseItemId: string; qty: number; unitPrice: number };
  const { lines = [], salesCampaignId } = await readBody<{ lines: PreviewLine[]; salesCampaignId: string }>(
    c,
  );
  // The item's own price wins; the price sent by the client counts only where the item has none.
  // One unknown item refuses the whole preview.
  const entries = lines.map(({ marketSourceBaseItemId, qty, unitPrice }) => {
    const item = booksOf(c).goods.find(marketSourceBaseItemId);
    if (!item) throw no('کالایی از این سبد در فهرست فروشنده نیست.');
    return { item, qty, price: item.price ?? unitPrice };
  });
  // Whatever campaign id is sent, the preview is worked out with SALES_CAMPAIGN; without one it
  // shows the plain figures.
  return ok(previewOf(entries, salesCampaignId ? SALES_CAMPAIGN : null));
}

/** What the buyer has asked for under campaigns. */
export const reportOwn = (c: Asked) =>
  ok({
    meta: REPORT_COLUMNS,
    list: requestsOf(c)
      .filter(({ campaign }) => campaign)
      .map((order) => {
        // Gross and discount come from one calculation on the buyer's basis, so the two columns of
        // a row fit together.
        const { gross, lines } = figuresOf(order, buyerBasisOf(order));
        return {
          title: order.campaign?.title,
          requestNo: requestNoOf(order, 'purchase'),
          gross,
          discount: sum(lines, ({ campaignDiscount }) => campaignDiscount),
        };
      }),
  });
