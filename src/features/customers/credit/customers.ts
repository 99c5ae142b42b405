/*
 * Names, classifies, sorts and searches the credit customers, all as pure functions over the rows.
 * The name falls back from business name to description to a placeholder, and both sorting and
 * searching use that same name, so a customer is found and ordered by what is shown.
 */
import type { CreditCustomerRow } from '@/core/lookups/customerCredit';
import { normalizeSearchText } from '@/core/text/searchText';
import { MISSING } from '@/design/format/money';
import { searchTextsOf } from '@/design/pickers/searchOptions';
import type { Tone } from '@/design/theme';

export const customerName = ({ detailOwnerBusinessName, detailOwnerFullDesc }: CreditCustomerRow): string =>
  detailOwnerBusinessName?.trim() || detailOwnerFullDesc?.trim() || MISSING;

export type CreditCustomerStatus = 'active' | 'limited' | 'inactive';

/** Limited is who has used up all credit; a customer without any is not. */
export function statusOf(customer: CreditCustomerRow): CreditCustomerStatus {
  const { isActive, activeCredit, remainingActiveCredit } = customer;
  // Only an explicit false makes a customer inactive; a missing value counts as active. This check
  // comes first, so an inactive customer is never called limited.
  if (isActive === false) return 'inactive';
  // Missing amounts count as 0. An active credit of 5 with nothing remaining, or with -1, is
  // limited; with no active credit the customer stays active.
  return (activeCredit ?? 0) > 0 && (remainingActiveCredit ?? 0) <= 0 ? 'limited' : 'active';
}

export const STATUS_VIEWS = {
  active: { label: 'فعال', tone: 'success' },
  limited: { label: 'محدود', tone: 'danger' },
  inactive: { label: 'غیرفعال', tone: 'neutral' },
} as const satisfies Record<CreditCustomerStatus, { label: string; tone: Tone }>;

export type StatusFilter = CreditCustomerStatus | 'all';

export const STATUS_OPTIONS: readonly { value: StatusFilter; label: string }[] = [
  { value: 'all', label: 'همه' },
  { value: 'active', label: STATUS_VIEWS.active.label },
  { value: 'limited', label: STATUS_VIEWS.limited.label },
  { value: 'inactive', label: STATUS_VIEWS.inactive.label },
];

export const SORT_OPTIONS = [
  { value: 'balance', label: 'بیشترین مانده' },
  { value: 'name', label: 'نام' },
] as const;
export type CustomerSort = (typeof SORT_OPTIONS)[number]['value'];

const { compare } = new Intl.Collator('fa');
const remainingOf = ({ remainingActiveCredit }: CreditCustomerRow) => remainingActiveCredit ?? 0;

/**
 * Sorts a copy, as the rows given are readonly. The balance runs from highest to lowest with a
 * missing one as 0, and equal customers keep their order.
 */
export const sortCustomers = (
  customers: readonly CreditCustomerRow[],
  sort: CustomerSort,
): CreditCustomerRow[] =>
  [...customers].sort(
    sort === 'name'
      ? (a, b) => compare(customerName(a), customerName(b))
      : (a, b) => remainingOf(b) - remainingOf(a),
  );

const searchTextOf = (customer: CreditCustomerRow) =>
  `${customerName(customer)} ${customer.detailCode ?? ''}`;

/** Those whose name and code hold the search as one piece. */
export function findCustomers(
  customers: readonly CreditCustomerRow[],
  search: string,
  status: StatusFilter,
): CreditCustomerRow[] {
  const wanted = normalizeSearchText(search);
  // The texts stand in the order of the customers, so the index in the filter must be that of the
  // unfiltered list. An empty search is part of every text and filters nothing.
  const texts = searchTextsOf(customers, searchTextOf);
  return customers.filter(
    (customer, index) =>
      (status === 'all' || statusOf(customer) === status) && texts[index]?.includes(wanted),
  );
}
