import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import { withPersianLetters } from '@/core/text/searchText';
import { MISSING } from '@/design/format/money';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { AGING_BUCKET_LABELS } from '../aging';
import { AGING_FIELDS, type FollowupDimension, type FollowupRequest, type FollowupRow } from './records';

export const RECEIVABLES_MENU_PATH: string = MENU_PATHS.receivables;

const UNKNOWN_LABEL = 'نامشخص';

export const DIMENSION_OPTIONS = [
  { value: 'customer', label: 'مشتری' },
  { value: 'seller', label: 'فروشنده' },
  { value: 'salegroup', label: 'گروه فروش' },
  { value: 'province', label: 'استان' },
  { value: 'city', label: 'شهر' },
] as const satisfies { value: FollowupDimension; label: string }[];

export const KIND_OPTIONS = [
  { value: 'all', label: 'همه', sentAs: null },
  { value: 'nesiyeh', label: 'نسیه', sentAs: 0 },
  { value: 'cheque', label: 'چک', sentAs: 1 },
  { value: 'ledgerResidual', label: 'ماندهٔ حساب', sentAs: 2 },
] as const;

export type FollowupFilters = {
  groupBy: FollowupDimension;
  kind: (typeof KIND_OPTIONS)[number]['value'];
  onlyOverdue: boolean;
};

/** The filters apart from the dimension, which only says how the same receivables are grouped. */
export const NO_FILTERS = { kind: 'all', onlyOverdue: false } as const satisfies Partial<FollowupFilters>;
export const INITIAL_FILTERS: FollowupFilters = { groupBy: 'customer', ...NO_FILTERS };

export const activeFilterCount = ({ kind, onlyOverdue }: FollowupFilters) =>
  Number(kind !== NO_FILTERS.kind) + Number(onlyOverdue);

export const followupRequestOf = ({ groupBy, kind, onlyOverdue }: FollowupFilters): FollowupRequest => ({
  groupBy,
  isSeller: true,
  kind: KIND_OPTIONS.find(({ value }) => value === kind)?.sentAs ?? null,
  detailId: null,
  onlyOverdue,
  overdueAmountsOnly: onlyOverdue,
});

export const dimensionLabelOf = (groupBy: FollowupDimension) =>
  DIMENSION_OPTIONS.find(({ value }) => value === groupBy)?.label ?? '';

/** Whether the groups of a dimension hold several customers. */
export const isAggregateDimension = (groupBy: FollowupDimension) => groupBy !== 'customer';

export const groupNameOf = ({ groupLabel }: FollowupRow) => groupLabel || UNKNOWN_LABEL;

/** Letter case and the spaces inside a name count, unlike in the app's other searches. */
const foldLetters = (text: string) => withPersianLetters(toLatinDigits(text)).trim();

/** The groups whose name holds the whole text as it was typed; a number is also sought among the codes. */
export function rowsMatchingLabel(rows: readonly FollowupRow[], search: string): FollowupRow[] {
  const text = foldLetters(search);
  if (!text) return [...rows];
  const isNumber = /^[0-9]+$/.test(text);
  return rows.filter(
    (row) =>
      foldLetters(groupNameOf(row)).includes(text) ||
      (isNumber && row.detailCode != null && String(row.detailCode).includes(text)),
  );
}

export const AGING_BUCKETS = AGING_FIELDS.map((field, code) => ({
  code,
  field,
  label: AGING_BUCKET_LABELS[code],
}));

export type AgingSlice = (typeof AGING_BUCKETS)[number] & {
  /** Never below 0. */
  amount: number;
  /** From 0 to 1. */
  share: number;
};

export function agingSlicesOf(row: FollowupRow): AgingSlice[] {
  const slices = AGING_BUCKETS.map((bucket) => ({
    ...bucket,
    amount: Math.max(0, Number(row[bucket.field]) || 0),
  }));
  const total = slices.reduce((sum, { amount }) => sum + amount, 0);
  return slices.map((slice) => ({ ...slice, share: total > 0 ? slice.amount / total : 0 }));
}

/** Every decimal of the rate counts. */
export const formatPenaltyRate = (rate: number | null | undefined) =>
  rate == null ? MISSING : `${toPersianDigits(rate).replace('.', '٫')}٪`;
