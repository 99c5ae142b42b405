/*
 * Checks the requests and results of the campaign functions against a faked server. The purchase
 * tests share shopWith, whose drafts array is the server's memory: new orders are pushed to it,
 * later reads answer from it, and tests inspect or change it between calls. The remaining tests
 * give their own fixed replies and look at cleaning, filtering and the bodies that were sent.
 */
import { answerRequests, linesOf } from '@/testing/server';
import { fetchMyCampaigns } from '../../orders/campaigns/api';
import { fetchBuyerPreview, fetchBuyerVouchers, fetchCampaignBaskets, redeemVoucher } from './api';
import { buyWithCampaign, type CampaignPurchase } from './writes';

type Draft = {
  orderHeaderId: string;
  storeId: string;
  title?: string;
  itemCount?: number;
  isCampaignBasket?: boolean;
  lines?: { msbiId: string; qty: number }[];
};

/** A server with two stores of one seller; `ties` says how often tying a campaign fails first. */
function shopWith(drafts: Draft[], failures = 0) {
  // Counts down at each tie. With 1 the first tie brings it to 0 and throws, and the next brings
  // it to -1 and passes; with 0 the first one passes already.
  let left = failures;
  // A new order is named after the number of drafts before it, so these three ids serve as long as
  // at most two drafts precede the last order.
  const made = ['new0', 'new1', 'new2'];
  return answerRequests({
    ...Object.fromEntries(made.map((id) => [`GET salesCampaign/buyer/order/${id}`, () => null])),
    'GET order/orderHeaderListSummery/new0': () => ({ list: drafts[0]?.lines }),
    'GET ownerNetwork': () => [
      { ownerNetworkId: 'other', masterOwnerId: 'x' },
      { ownerNetworkId: 'first', masterOwnerId: 'seller' },
      { ownerNetworkId: 'second', masterOwnerId: 'seller' },
    ],
    'GET order/orderHeaderSummery': () => drafts,
    'POST order': ({ body }) => {
      const { ownerNetworkId, title } = body as { ownerNetworkId: string; title?: string };
      drafts.push({ orderHeaderId: `new${drafts.length}`, storeId: ownerNetworkId, title });
    },
    'GET salesCampaign/buyer/order/old': () => null,
    'GET salesCampaign/buyer/order/another': () => ({ salesCampaignId: 'x' }),
    'POST salesCampaign/buyer/order': () => {
      left -= 1;
      if (left >= 0) throw new Error('lost');
    },
  });
}

/**
 * The title has spaces around it on purpose: baskets must be matched and named by the trimmed
 * text.
 */
const purchase = (patch: Partial<CampaignPurchase> = {}): CampaignPurchase => ({
  sellerOwnerId: 'seller',
  salesCampaignId: 'c',
  campaignTitle: ' طرح ',
  ...patch,
});

// Both drafts bear the campaign's title once trimmed, but 'another' is tied to campaign 'x' and
// must be passed over. 'old' has no campaign yet and is taken. With forceNew two drafts already
// exist, hence 'new2', and onReuse stays at one call.
test('goes on with the open basket of the campaign, or opens another when asked to', async () => {
  const drafts: Draft[] = [
    { orderHeaderId: 'another', storeId: 'first', title: 'طرح' },
    { orderHeaderId: 'old', storeId: 'first', title: 'طرح ' },
  ];
  const sent = shopWith(drafts);
  const onReuse = jest.fn();
  expect(await buyWithCampaign(purchase({ onReuse }))).toBe('old');
  expect(onReuse).toHaveBeenCalledTimes(1);
  expect(linesOf(sent)).not.toContain('POST order');
  expect(await buyWithCampaign(purchase({ forceNew: true, onReuse }))).toBe('new2');
  expect(onReuse).toHaveBeenCalledTimes(1);
});

// The draft in 'first' matches by title, yet the chosen store is 'second', so an order is added
// there. 'other' belongs to a different seller: the purchase is refused, and the length of 2 shows
// that no order was made before the refusal.
test('opens the basket in the store that was chosen', async () => {
  const drafts: Draft[] = [{ orderHeaderId: 'old', storeId: 'first', title: 'طرح' }];
  shopWith(drafts);
  await buyWithCampaign(purchase({ ownerNetworkId: 'second' }));
  expect(drafts[1]).toMatchObject({ storeId: 'second', title: 'طرح' });
  await expect(buyWithCampaign(purchase({ ownerNetworkId: 'other' }))).rejects.toThrow(
    'فروشگاه این فروشنده در فهرست فروشگاه‌های شما نیست.',
  );
  expect(drafts).toHaveLength(2);
});

// Blank and missing titles are both empty after trimming and would match each other; 'new1' shows
// that 'mine' was left alone.
test('a campaign without a title takes no basket that the buyer left untitled', async () => {
  const drafts: Draft[] = [{ orderHeaderId: 'mine', storeId: 'first' }];
  shopWith(drafts);
  expect(await buyWithCampaign(purchase({ campaignTitle: ' ' }))).toBe('new1');
});

// The order is made before the tie, so a failed tie leaves 'new0' behind. The second call ties
// that one instead of adding an order, in spite of forceNew. The third starts afresh with 'new1',
// since the earlier purchase is complete.
test('a repeated purchase goes on with the basket that the failed one made', async () => {
  const drafts: Draft[] = [];
  shopWith(drafts, 1);
  const again = purchase({ forceNew: true });
  await expect(buyWithCampaign(again)).rejects.toThrow();
  expect(await buyWithCampaign(again)).toBe('new0');
  expect(drafts).toHaveLength(1);
  expect(await buyWithCampaign(again)).toBe('new1');
});

test.each([
  ['filled', { lines: [{ msbiId: 'pump', qty: 24 }] }],
  ['renamed', { title: 'خودم' }],
])('what a failed purchase has left is no new basket once it was %s', async (_, change) => {
  const drafts: Draft[] = [];
  shopWith(drafts, 1);
  // The change doubles as the campaign's id, so the two cases use different ids and nothing kept
  // for one campaign can reach the other case.
  const again = purchase({ forceNew: true, salesCampaignId: JSON.stringify(change) });
  await expect(buyWithCampaign(again)).rejects.toThrow();
  // Alters the leftover in place, which the server's replies show at once: as lines in the first
  // case, as a title in the second. Either makes it the buyer's own basket, so the repeat has to
  // add 'new1'.
  Object.assign(drafts[0]!, change);
  expect(await buyWithCampaign(again)).toBe('new1');
});

// Of the four drafts 'plain' falls out by its flag, 'a' by its campaign, and 'unread' because its
// campaign has no reply here; a failed read must cost that one basket and not the whole search.
test('finds the open baskets of one campaign', async () => {
  const draft = { storeId: 'first', title: 'طرح', isCampaignBasket: true };
  answerRequests({
    'GET ownerNetwork': () => [{ ownerNetworkId: 'first', masterOwnerId: 'seller' }],
    'GET order/orderHeaderSummery': () => [
      { ...draft, orderHeaderId: 'a' },
      { ...draft, orderHeaderId: 'b' },
      { ...draft, orderHeaderId: 'unread' },
      { ...draft, orderHeaderId: 'plain', isCampaignBasket: false },
    ],
    'GET salesCampaign/buyer/order/a': () => ({ salesCampaignId: 'another' }),
    'GET salesCampaign/buyer/order/b': () => ({ salesCampaignId: 'c' }),
  });
  const baskets = await fetchCampaignBaskets(purchase());
  expect(baskets.map(({ orderHeaderId }) => orderHeaderId)).toEqual(['b']);
});

test('lists sellers that have campaigns, with clean texts', async () => {
  answerRequests({
    'GET salesCampaign/buyer/mine': () => [
      { sellerOwnerId: 'a', campaigns: [] },
      { sellerOwnerId: 'b', sellerName: 'عَلی', campaigns: [{ salesCampaignId: 'c', benefitSummary: 'سودّ' }] },
    ],
  });
  expect(await fetchMyCampaigns()).toEqual([
    {
      sellerOwnerId: 'b',
      sellerName: 'علی',
      campaigns: [{ salesCampaignId: 'c', title: '', benefitSummary: 'سود', itemConditions: [] }],
    },
  ]);
});

test('offers vouchers with their currency written once, and redeems their codes', async () => {
  const sent = answerRequests({
    'POST salesCampaign/buyer/voucher/all': () => [
      { code: 'A', amountStr: '1,000', campaignTitle: 'طَرح' },
      { code: 'B', amountStr: '2,000 ریال' },
    ],
    'POST salesCampaign/buyer/voucher/redeem': () => null,
  });
  expect(await fetchBuyerVouchers('seller')).toEqual([
    { value: 'A', label: 'A\u200F — 1,000 ریال', description: 'طرح' },
    { value: 'B', label: 'B\u200F — 2,000 ریال' },
  ]);
  // The Persian digit becomes a Latin one, the spaces go and the letters are raised, giving 'AB1'.
  // Null has to arrive as null, since it stands for removal.
  await redeemVoucher('o', ' ab۱ ');
  await redeemVoucher('o', null);
  expect(sent.slice(1).map(({ body }) => body)).toEqual([
    { orderHeaderId: 'o', code: 'AB1' },
    { orderHeaderId: 'o', code: null },
  ]);
});

test('previews the lines that are ordered', async () => {
  // One line has no quantity and the other no item id, so nothing is left to preview and the
  // single request is the reading of the lines. After the list is replaced, the lines are read
  // again and the preview becomes the third request, sent[2].
  let list: unknown[] = [{ msbiId: 'a', qty: 0 }, { qty: 2 }];
  const sent = answerRequests({
    'GET order/orderHeaderListSummery/o': () => ({ list }),
    'POST salesCampaign/buyer/preview': () => ({ totalGross: 5 }),
  });
  const request = { sellerOwnerId: 'seller', orderHeaderId: 'o', salesCampaignId: null };
  expect(await fetchBuyerPreview(request)).toBeNull();
  expect(sent).toHaveLength(1);
  list = [{ msbiId: 'a', qty: 2 }];
  expect(await fetchBuyerPreview(request)).toEqual({ totalGross: 5 });
  expect(sent[2]?.body).toEqual({
    sellerOwnerId: 'seller',
    salesCampaignId: null,
    lines: [{ marketSourceBaseItemId: 'a', qty: 2, unitPrice: 0 }],
  });
});
