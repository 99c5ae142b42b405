import type { TrackingRow } from './records';
import {
  campaignOf,
  filterTracking,
  initialBasketView,
  itemFilterBody,
  mergeTrackingRows,
  type TrackingFilter,
  toPurchasedItemOptions,
  trackingCampaignChoices,
  trackingPeriodRange,
  trackingSellerChoices,
} from './rows';

const NO_FILTER: TrackingFilter = {
  actionNeeded: false,
  search: '',
  campaigns: [],
  states: [],
  sellers: [],
  origins: [],
  source: null,
  rejectedOnly: false,
  fromDate: null,
  toDate: null,
};

const row = (orderHeaderId: string, patch: Partial<TrackingRow> = {}): TrackingRow => ({
  orderHeaderId,
  ...patch,
});
const found = (rows: TrackingRow[], filter: Partial<TrackingFilter>) =>
  filterTracking(rows, { ...NO_FILTER, ...filter }).map(({ orderHeaderId }) => orderHeaderId);

test('lists a request of both lists once, as the buyer list has it', () => {
  const merged = mergeTrackingRows(
    [
      row('both', { title: 'old', refNo: '7', counterpartyOrderHeaderId: 'x' }),
      row('outside', { totalItems: 3, sumGrossAmount: 9 }),
    ],
    [row('both', { title: 'new' })],
  );
  expect(merged).toEqual([
    expect.objectContaining({
      orderHeaderId: 'outside',
      itemCount: 3,
      totalAmount: 9,
      trackingSource: 'external',
      inPurchaseList: true,
    }),
    expect.objectContaining({
      orderHeaderId: 'both',
      title: 'new',
      refNo: '7',
      trackingSource: 'tejor',
      inPurchaseList: true,
      inBuyerList: true,
    }),
  ]);
});

test('counts periods back in calendar months', () => {
  const range = (...input: Parameters<typeof trackingPeriodRange>) => {
    const result = trackingPeriodRange(...input);
    return result && [result.fromDate, result.toDate];
  };
  expect(range('3', {}, new Date(2025, 4, 31))).toEqual(['2025-03-03', '2025-05-31']);
  expect(range('3', {}, new Date(2024, 4, 31))).toEqual(['2024-03-02', '2024-05-31']);
  expect(range('custom', { to: new Date(2025, 5, 10) })).toEqual(['2025-03-10', '2025-06-10']);
  expect(range('custom', { from: new Date(2025, 0, 2) }, new Date(2025, 0, 5))).toEqual([
    '2025-01-02',
    '2025-01-05',
  ]);
  expect(range('all', {})).toBeNull();
});

test('offers the values of the rows, the most frequent first', () => {
  const rows = ['ب', 'ی', 'الف', ' ی ', ''].map((sellerBusinessName, index) =>
    row(String(index), { sellerBusinessName }),
  );
  expect(trackingSellerChoices(rows).map(({ label, count }) => [label, count])).toEqual([
    ['ی', 2],
    ['الف', 1],
    ['ب', 1],
  ]);
  const campaign = row('c', { salesCampaignTitle: ' طرح ' });
  expect(campaignOf(campaign)).toBe('طرح');
  expect(trackingCampaignChoices(rows)).toEqual([]);
  expect(trackingCampaignChoices([...rows, campaign]).map(({ label }) => label)).toEqual(['طرح', 'بدون طرح']);
});

test('filters by what is set', () => {
  const rows = [
    row('a', {
      poNoStr: 'PO-1405000041',
      sellerBusinessName: ' علي ',
      orderState: ' ABC ',
      sentDate: '2025-03-05T10:00:00',
      trackingSource: 'tejor',
    }),
    row('b', { isRejected: true, insertDate: '2025-03-09', salesCampaignTitle: 'x', salesCampaignId: 'id' }),
    row('c', { needsBuyerAction: true, inPurchaseList: true, poNo: 14 }),
    row('d', { inPurchaseList: true, inBuyerList: true }),
  ];
  expect(found(rows, {})).toEqual(['a', 'b', 'c', 'd']);
  expect(found(rows, { search: ' po-14   علی' })).toEqual(['a']);
  expect(found(rows, { search: '۱۴' })).toEqual(['a', 'c']);
  expect(found(rows, { states: ['abc'] })).toEqual(['a']);
  expect(found(rows, { sellers: ['علي'], source: 'tejor' })).toEqual(['a']);
  expect(found(rows, { campaigns: ['id'] })).toEqual(['b']);
  expect(found(rows, { actionNeeded: true })).toEqual(['b', 'c']);
  expect(found(rows, { rejectedOnly: true })).toEqual(['b']);
  // The server has held the purchase list to the period; a row without any day is left out.
  expect(found(rows, { fromDate: '2025-03-05', toDate: '2025-03-08' })).toEqual(['a', 'c']);
});

test('names each purchased item once', () => {
  expect(itemFilterBody([])).toEqual({});
  expect(toPurchasedItemOptions({})).toEqual([]);
  const reply = [
    { marketSourceBaseItemId: 'a', partNumber: ' 1 ', baseItemName: '', sourceName: 'S' },
    { marketSourceBaseItemId: 'a', partNumber: '2' },
    { partNumber: '3' },
    { marketSourceBaseItemId: 'b' },
  ];
  expect(toPurchasedItemOptions(reply)).toEqual([
    { value: 'a', label: '1 / S' },
    { value: 'b', label: 'b' },
  ]);
});

test.each([
  ['draft', undefined, 4, 'draft'],
  ['tracking', 'assistant', 0, 'tracking'],
  [undefined, 'assistant', 4, 'draft'],
  [undefined, 'more', 4, 'tracking'],
  [undefined, undefined, undefined, 'draft'],
])('opens the baskets (tab %s, from %s, %s actions) on %s', (tab, from, count, view) =>
  expect(initialBasketView(tab, from, count)).toBe(view),
);
