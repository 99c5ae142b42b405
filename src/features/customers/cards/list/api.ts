/*
 * Fetches one page of the list and turns the untyped reply into a full page record. The parsers
 * accept whatever comes: a part that is absent becomes an empty list, zero or null, so the screens
 * need no checks of their own. The rows themselves are passed on unchecked.
 */
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import {
  type CustomerCardFilterOptions,
  type CustomerCardListSummary,
  type CustomerCardPage,
  type CustomerCardRequest,
  FILTER_KEYS,
} from './records';

/**
 * The null check is needed because `typeof null` is 'object' too.
 */
const recordOf = (value: unknown): Record<string, unknown> | null =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : null;

/**
 * Numbers and empty text become '0' as well; '1,250' stays as it is.
 */
const amountOf = (value: unknown) => (typeof value === 'string' && value ? value : '0');

/** Nothing when the service names no filter that the app can offer. */
export function parseFilterOptions(raw: unknown): CustomerCardFilterOptions | null {
  const options = recordOf(raw);
  // An unknown key yields an empty list, which `flatMap` drops: colour and balanceStatus leave
  // balanceStatus.
  const supported = arrayOf(options?.supported).flatMap(
    (key) => FILTER_KEYS.find((known) => known === key) ?? [],
  );
  if (!options || !supported.length) return null;
  return {
    supported,
    locations: arrayOf(options.locations),
    customerGroups: arrayOf(options.customerGroups),
    partyTypes: arrayOf(options.partyTypes),
  };
}

export function parseSummary(raw: unknown): CustomerCardListSummary | null {
  const summary = recordOf(raw);
  // Without a numeric count the whole summary is dropped, whereas a missing amount only becomes
  // '0'.
  if (typeof summary?.counterpartyCount !== 'number') return null;
  return {
    counterpartyCount: summary.counterpartyCount,
    debtorTotalStr: amountOf(summary.debtorTotalStr),
    creditorTotalStr: amountOf(summary.creditorTotalStr),
    activeCreditTotalStr: amountOf(summary.activeCreditTotalStr),
    netBalanceStr: amountOf(summary.netBalanceStr),
  };
}

export function parseCustomerCardPage(raw: unknown): CustomerCardPage {
  const reply = recordOf(raw);
  return {
    rows: arrayOf(reply?.list),
    meta: arrayOf(reply?.meta),
    totalRows: Number(reply?.totalRecords ?? 0),
    summary: parseSummary(reply?.summary),
    filterOptions: parseFilterOptions(reply?.filterOptions),
  };
}

export async function fetchCustomerCardPage(
  request: CustomerCardRequest,
  signal?: AbortSignal,
): Promise<CustomerCardPage> {
  const { data } = await api.fin.post('credit/remain', request, { signal });
  return parseCustomerCardPage(data);
}
