/*
 * Reads the customer card from the server, either as a summary and details or whole for printing,
 * and joins the two parts into one record. The requests share readCard, and wholeCard gives
 * header, financial and credit an empty object where they are missing, so readers can take fields
 * from them without a check.
 */
import { ApiError } from '@/core/http/envelope';
import { api } from '@/core/http/services';
import type { CardRange } from './range';
import type { CustomerCard, CustomerCardDetails, CustomerCardSummary } from './records';

export const CARD_FAILED = 'دریافت کارت طرف مقابل با خطا مواجه شد.';

async function readCard<Reply>(part: string, body: object, signal?: AbortSignal): Promise<Reply> {
  const { data } = await api.fin.post<Reply | null>(`credit/customerCard/${part}`, body, { signal });
  // An empty reply becomes an error, so callers get either a body or a rejection.
  if (!data) throw new ApiError('server', CARD_FAILED);
  return data;
}

/** Always of the current fiscal year. */
export const fetchCustomerCardSummary = (detailId: string, signal?: AbortSignal) =>
  readCard<CustomerCardSummary>('summary', { detailId, fromDate: null, toDate: null }, signal);

export const fetchCustomerCardDetails = (
  detailId: string,
  range: CardRange,
  statementRole: number,
  signal?: AbortSignal,
) => readCard<CustomerCardDetails>('details', { detailId, ...range, statementRole }, signal);

export const fetchCustomerCardPrint = async (detailId: string, range: CardRange, signal?: AbortSignal) =>
  wholeCard(await readCard<Partial<CustomerCard>>('print', { detailId, ...range }, signal));

const wholeCard = (reply: Partial<CustomerCard>): CustomerCard => ({
  ...reply,
  header: reply.header ?? {},
  financial: reply.financial ?? {},
  credit: reply.credit ?? {},
});

/** The card as far as it has arrived. What both replies carry is that of the details. */
export function mergeCustomerCard(
  summary: CustomerCardSummary | undefined,
  details: CustomerCardDetails | undefined,
): CustomerCard | undefined {
  if (!summary && !details) return undefined;
  // The named keys stand after the spread and override it. Each part is taken whole, not field by
  // field: a details header holding only a city hides the summary's other header fields.
  return wholeCard({
    ...details,
    header: details?.header ?? summary?.header,
    financial: details?.financial ?? summary?.financial,
    credit: details?.credit ?? summary?.credit,
    counterparty: summary?.counterparty,
  });
}
