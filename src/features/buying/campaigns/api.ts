/*
 * Talks to the server about a buyer's campaigns: vouchers, previews, the tie between basket and
 * campaign, and tables with columns of the server's choosing. Replies are brought into the app's
 * own shapes here, with diacritics removed from the texts shown. Finding a campaign's baskets
 * takes several steps, from the seller's store to the basket list and then to the campaign of each
 * candidate. Failures reach the caller, except in that last step.
 */
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { toLatinDigits } from '@/core/text/digits';
import { withoutDiacritics, withRial } from '@/design/format/texts';
import { fetchBasketCampaign } from '../../orders/campaigns/api';
import type { BuyerVoucher, CampaignPreview } from '../../orders/campaigns/records';
import { fetchAllLines, fetchBaskets, fetchStores } from '../baskets/api';
import type { BasketRow } from '../baskets/records';
import type { TableColumn, TableRow } from '../tracking/records';

export type CampaignTable = { meta: TableColumn[]; rows: TableRow[] };

export async function fetchBuyerVouchers(
  sellerOwnerId: string,
  signal?: AbortSignal,
): Promise<BuyerVoucher[]> {
  const { data } = await api.sal.post(
    'salesCampaign/buyer/voucher/all',
    { sellerOwnerId, onlyUsable: true },
    { signal },
  );
  type Reply = { code: string; amountStr?: string | null; campaignTitle?: string | null };
  return arrayOf<Reply>(data).map(({ code, amountStr, campaignTitle }) => ({
    value: code,
    // The mark keeps the amount, whose digits would join a Latin code, on its own side.
    label: amountStr ? `${code}\u200F — ${withRial(amountStr)}` : code,
    ...(campaignTitle ? { description: withoutDiacritics(campaignTitle) } : {}),
  }));
}

export type PreviewRequest = {
  sellerOwnerId: string;
  orderHeaderId: string;
  /** Null previews the order without a chosen campaign. */
  salesCampaignId: string | null;
};

export async function fetchBuyerPreview(
  { sellerOwnerId, orderHeaderId, salesCampaignId }: PreviewRequest,
  signal?: AbortSignal,
): Promise<CampaignPreview | null> {
  const page = await fetchAllLines(orderHeaderId, signal);
  // Keeps lines with an item id and a quantity above 0, and takes a missing price as 0. A line
  // with quantity 2 and no price goes out with unitPrice 0; one with quantity 0 is left out.
  const lines = page.lines.flatMap(({ msbiId, qty, price }) =>
    msbiId && qty && qty > 0 ? { marketSourceBaseItemId: msbiId, qty, unitPrice: price ?? 0 } : [],
  );
  // With nothing ordered no preview is asked for, so null can mean an empty basket as well as an
  // empty reply.
  if (!lines.length) return null;
  const { data } = await api.sal.post<CampaignPreview | null>(
    'salesCampaign/buyer/preview',
    { sellerOwnerId, lines, salesCampaignId },
    { signal },
  );
  return data ?? null;
}

/**
 * Also used by useRedeemVoucher, so that the code recorded as typed has the same form as the code
 * sent. Blank text becomes empty text, not null, and so is not a removal.
 */
export const voucherCodeOf = (typed: string) => toLatinDigits(typed).trim().toUpperCase();

/** No code takes the voucher off the order. */
export async function redeemVoucher(orderHeaderId: string, code: string | null): Promise<void> {
  await api.sal.post('salesCampaign/buyer/voucher/redeem', {
    orderHeaderId,
    code: code === null ? null : voucherCodeOf(code),
  });
}

export async function setBasketCampaign(orderHeaderId: string, salesCampaignId: string): Promise<void> {
  await api.sal.post('salesCampaign/buyer/order', { orderHeaderId, salesCampaignId });
}

export type CampaignBasketsRequest = {
  sellerOwnerId: string;
  salesCampaignId: string;
  campaignTitle: string;
  /** The store that was chosen; the seller's first one when none was. */
  ownerNetworkId?: string | null;
};

export async function storeOf({
  sellerOwnerId,
  ownerNetworkId,
}: CampaignBasketsRequest): Promise<string | null> {
  // The seller must match even when a store was chosen: a chosen store of another seller gives
  // null and does not fall back to the first one.
  const stores = await fetchStores();
  const store = stores.find(
    (candidate) =>
      candidate.masterOwnerId === sellerOwnerId &&
      (!ownerNetworkId || candidate.ownerNetworkId === ownerNetworkId),
  );
  return store?.ownerNetworkId ?? null;
}

/**
 * A missing title and one of mere spaces both become empty, so a caller that compares titles
 * cannot tell them apart.
 */
export const titleOf = (basket: BasketRow) => (basket.title ?? '').trim();

/** The open baskets of a campaign. */
export async function fetchCampaignBaskets(request: CampaignBasketsRequest): Promise<BasketRow[]> {
  const storeId = await storeOf(request);
  // A seller without a store among the buyer's is an empty result, and the basket list is not
  // fetched for it.
  if (!storeId) return [];
  const title = request.campaignTitle.trim();
  // Narrows by what the list already tells, because the next step costs one request for each
  // basket that is left.
  const candidates = (await fetchBaskets('goods')).filter(
    (basket) => basket.storeId === storeId && basket.isCampaignBasket && titleOf(basket) === title,
  );
  // The replies keep the order of the candidates, which the filter below relies on when it pairs
  // them by index. A failed read counts as no match; without the catch it would reject the whole
  // search.
  const campaigns = await Promise.all(
    candidates.map(({ orderHeaderId }) => fetchBasketCampaign(orderHeaderId).catch(() => null)),
  );
  return candidates.filter((_, index) => campaigns[index]?.salesCampaignId === request.salesCampaignId);
}

type ColumnReply = { field?: string | null; headerName?: string | null };
type TableReply = {
  meta?: ColumnReply[] | null;
  list?: TableRow[] | null;
} | null;

/**
 * A column without a field is dropped, as no value could be looked up for it, and one without a
 * header is labelled by its field. Cleaning changes the text values but not the keys of a row, so
 * the fields in meta still find them.
 */
export function metaTableOf(reply: TableReply | undefined): CampaignTable {
  const clean = (value: unknown) => (typeof value === 'string' ? withoutDiacritics(value) : value);
  return {
    meta: arrayOf<ColumnReply>(reply?.meta).flatMap(({ field, headerName }): TableColumn[] =>
      field ? [{ field, headerName: headerName == null ? field : withoutDiacritics(headerName) }] : [],
    ),
    rows: arrayOf<TableRow>(reply?.list).map((row) =>
      Object.fromEntries(Object.entries(row).map(([field, value]) => [field, clean(value)])),
    ),
  };
}

export async function fetchCampaignItems(
  sellerOwnerId: string,
  salesCampaignId: string,
  signal?: AbortSignal,
): Promise<CampaignTable> {
  const { data } = await api.sal.post<TableReply>(
    'salesCampaign/buyer/items',
    { sellerOwnerId, salesCampaignId },
    { signal },
  );
  return metaTableOf(data);
}

/**
 * The nulls put no bound on seller or dates in the request.
 */
export async function fetchMyCampaignReport(signal?: AbortSignal): Promise<CampaignTable> {
  const { data } = await api.sal.post<TableReply>(
    'salesCampaign/buyer/report',
    { sellerOwnerId: null, fromDate: null, toDate: null },
    { signal },
  );
  return metaTableOf(data);
}
