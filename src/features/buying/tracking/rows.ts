import { arrayOf } from '@/core/http/replies';
import { toPersianDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import { toServerDate } from '@/design/format/dates';
import { searchTextsOf } from '@/design/pickers/searchOptions';
import type { TrackingRange, TrackingRow, TrackingSource } from './records';

export type CustomRange = { from?: Date | null; to?: Date | null };
export type TrackingChoice = { value: string; label: string; count?: number };

export type TrackingFilter = {
  actionNeeded: boolean;
  search: string;
  campaigns: string[];
  states: string[];
  sellers: string[];
  origins: string[];
  source: TrackingSource | null;
  rejectedOnly: boolean;
  fromDate: string | null;
  toDate: string | null;
};

export const TRACKING_SOURCE_LABEL: Readonly<Record<TrackingSource, string>> = {
  tejor: 'داخل تجوریکس',
  external: 'خارج از تجوریکس',
};

/** Months. */
export const DEFAULT_TRACKING_RANGE = '3';
export const ACTION_NEEDED_LABEL = 'نیاز به اقدام شما';
export const NO_CAMPAIGN = '__none__';
export const NO_CAMPAIGN_LABEL = 'بدون طرح';

export const TRACKING_PERIOD_OPTIONS = [
  { value: '1', label: '۱ ماه اخیر' },
  { value: '3', label: '۳ ماه اخیر' },
  { value: '6', label: '۶ ماه اخیر' },
  { value: '12', label: '۱ سال اخیر' },
  { value: 'all', label: 'همه' },
  { value: 'custom', label: 'بازهٔ دلخواه' },
] as const;
export type TrackingPeriod = (typeof TRACKING_PERIOD_OPTIONS)[number]['value'];

const trimmed = (text: string | null | undefined) => (text ?? '').trim();
export const orderStateOf = (row: Pick<TrackingRow, 'orderState'>) => trimmed(row.orderState).toLowerCase();

/** The number of a request, as the user knows it. */
export const requestNumberOf = (row: Pick<TrackingRow, 'poNoStr' | 'poNo'>) =>
  toPersianDigits(row.poNoStr || (row.poNo ?? ''));

/** One list of the requests of both server lists; where both know a request, the buyer list wins. */
export function mergeTrackingRows(
  purchaseRows: readonly TrackingRow[],
  buyerRows: readonly TrackingRow[],
): TrackingRow[] {
  const purchaseRowOf = new Map(purchaseRows.map((row) => [row.orderHeaderId, row]));
  const buyerIds = new Set(buyerRows.map(({ orderHeaderId }) => orderHeaderId));
  return [
    ...purchaseRows
      .filter(({ orderHeaderId }) => !buyerIds.has(orderHeaderId))
      .map(
        (row): TrackingRow => ({
          ...row,
          itemCount: row.itemCount ?? row.totalItems,
          totalAmount: row.totalAmount ?? row.sumGrossAmount,
          trackingSource: row.counterpartyOrderHeaderId ? 'tejor' : 'external',
          inPurchaseList: true,
        }),
      ),
    ...buyerRows.map(
      (row): TrackingRow => ({
        ...purchaseRowOf.get(row.orderHeaderId),
        ...row,
        trackingSource: 'tejor',
        inBuyerList: true,
        inPurchaseList: purchaseRowOf.has(row.orderHeaderId),
      }),
    ),
  ];
}

/** The last months up to today. A day that the earlier month lacks runs on into the next one. */
export function trackingRangeOf(months: number | string, today: Date = new Date()): TrackingRange {
  const from = new Date(today.getFullYear(), today.getMonth() - Number(months), today.getDate());
  return { fromDate: toServerDate(from), toDate: toServerDate(today) };
}

/** Null stands for every date. */
export function trackingPeriodRange(
  period: TrackingPeriod,
  custom: CustomRange,
  today: Date = new Date(),
): TrackingRange | null {
  if (period === 'all') return null;
  if (period !== 'custom') return trackingRangeOf(period, today);
  const to = custom.to ?? today;
  if (!custom.from) return trackingRangeOf(DEFAULT_TRACKING_RANGE, to);
  return { fromDate: toServerDate(custom.from), toDate: toServerDate(to) };
}

type RowText = (row: TrackingRow) => string | null | undefined;

/** The values that rows have, the most frequent first. */
export function trackingChoicesOf(
  rows: readonly TrackingRow[],
  keyOf: RowText,
  labelOf: RowText,
): Required<TrackingChoice>[] {
  const choices = new Map<string, Required<TrackingChoice>>();
  for (const row of rows) {
    const value = keyOf(row);
    if (!value) continue;
    const choice = choices.get(value);
    if (choice) choice.count += 1;
    else choices.set(value, { value, label: labelOf(row) || value, count: 1 });
  }
  return [...choices.values()].sort((a, b) => b.count - a.count || a.label.localeCompare(b.label, 'fa'));
}

const sellerOf = (row: TrackingRow) => trimmed(row.sellerBusinessName);

export const trackingStateChoices = (rows: readonly TrackingRow[]) =>
  trackingChoicesOf(rows, orderStateOf, (row) => row.orderStateStr);
export const trackingSellerChoices = (rows: readonly TrackingRow[]) =>
  trackingChoicesOf(rows, sellerOf, sellerOf);
export const trackingOriginChoices = (rows: readonly TrackingRow[]) =>
  trackingChoicesOf(
    rows,
    (row) => row.orderOriginType,
    (row) => row.orderOriginTypeDesc,
  );

export function campaignOf(row: TrackingRow): string {
  const title = trimmed(row.salesCampaignTitle);
  return title ? trimmed(row.salesCampaignId) || title : NO_CAMPAIGN;
}

export function trackingCampaignChoices(rows: readonly TrackingRow[]): TrackingChoice[] {
  const labels = new Map<string, string>();
  let hasRowWithout = false;
  for (const row of rows) {
    const campaign = campaignOf(row);
    if (campaign === NO_CAMPAIGN) hasRowWithout = true;
    else if (!labels.has(campaign)) labels.set(campaign, trimmed(row.salesCampaignTitle));
  }
  const choices = [...labels].map(([value, label]) => ({ value, label }));
  return choices.length && hasRowWithout
    ? [...choices, { value: NO_CAMPAIGN, label: NO_CAMPAIGN_LABEL }]
    : choices;
}

export const needsTrackingAction = (row: TrackingRow) => !!row.needsBuyerAction || !!row.isRejected;

const searchTextOf = (row: TrackingRow) =>
  [
    row.sellerBusinessName,
    row.title,
    row.poNoStr || row.poNo,
    row.invoiceNoStr,
    row.refNo,
    row.vendorInvoiceNoStr,
    row.customerInvoiceNoStr,
    row.salesCampaignTitle,
    row.orderStateStr,
  ]
    .filter((part) => part != null && part !== '')
    .join(' ');

const isoDayOf = (row: TrackingRow) => (row.sentDate ?? row.insertDate ?? '').slice(0, 10);

export function filterTracking(rows: readonly TrackingRow[], filter: TrackingFilter): TrackingRow[] {
  const terms = normalizeSearchText(filter.search).split(' ').filter(Boolean);
  const texts = terms.length ? searchTextsOf(rows, searchTextOf) : [];
  const states = new Set(filter.states.map((orderState) => orderStateOf({ orderState })));
  const isChosen = (chosen: readonly string[], value: string) => !chosen.length || chosen.includes(value);

  const isInPeriod = (row: TrackingRow) => {
    if (!filter.fromDate && !filter.toDate) return true;
    // The server has already held the purchase list to the period.
    if (row.inPurchaseList && !row.inBuyerList) return true;
    const day = isoDayOf(row);
    return !!day && (!filter.fromDate || day >= filter.fromDate) && (!filter.toDate || day <= filter.toDate);
  };

  return rows.filter((row, place) => {
    if (filter.actionNeeded && !needsTrackingAction(row)) return false;
    if (!isChosen(filter.campaigns, campaignOf(row))) return false;
    if (states.size && !states.has(orderStateOf(row))) return false;
    if (!isChosen(filter.sellers, sellerOf(row))) return false;
    if (!isChosen(filter.origins, row.orderOriginType ?? '')) return false;
    if (filter.source && row.trackingSource !== filter.source) return false;
    if (filter.rejectedOnly && !row.isRejected) return false;
    return isInPeriod(row) && terms.every((term) => texts[place]?.includes(term));
  });
}

/** The part of a list request that holds it to the chosen items. */
export const itemFilterBody = (itemIds: readonly string[]): { marketSourceBaseItemIds?: string[] } =>
  itemIds.length ? { marketSourceBaseItemIds: [...itemIds] } : {};

type PurchasedItem = {
  marketSourceBaseItemId?: string | null;
  partNumber?: string | null;
  baseItemName?: string | null;
  sourceName?: string | null;
};

export function toPurchasedItemOptions(reply: unknown): { value: string; label: string }[] {
  const labels = new Map<string, string>();
  for (const item of arrayOf<PurchasedItem>(reply)) {
    const id = item.marketSourceBaseItemId;
    if (!id || labels.has(id)) continue;
    const parts = [item.partNumber, item.baseItemName, item.sourceName].map(trimmed).filter(Boolean);
    labels.set(id, parts.join(' / ') || id);
  }
  return [...labels].map(([value, label]) => ({ value, label }));
}

/** What the basket tab opens with. */
export function initialBasketView(
  tab: string | null | undefined,
  from: string | null | undefined,
  actionCount: number | null | undefined,
): 'draft' | 'tracking' {
  if (tab === 'tracking' || tab === 'draft') return tab;
  return from !== 'assistant' && (actionCount ?? 0) > 0 ? 'tracking' : 'draft';
}
