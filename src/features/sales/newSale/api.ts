/*
 * Sends the requests of a new sale: the search for buyers, the creation of a customer and the
 * creation of an order. Each function turns a thin or empty reply into a value that its caller can
 * test, such as zero totals, null or an empty id, while a failed request still rejects.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { foldSearchText } from '@/core/text/searchText';
import type {
  BuyerLovPage,
  BuyerLovRow,
  CreatedCustomer,
  CustomerKind,
  NewCustomerValues,
  SaleOrderBody,
} from './records';
import { legalTypeOf, newBuyerBody } from './rules';

const BUYER_PAGE_SIZE = 20;

export async function searchBuyers(
  legalType: number,
  text: string,
  pageNumber: number,
  signal?: AbortSignal,
): Promise<BuyerLovPage> {
  // Text that folds to nothing is sent as null, not as an empty string.
  const { data } = await api.shop.post<Partial<BuyerLovPage> | null>(
    'buyer/lov/search',
    { legalType, searchText: foldSearchText(text) || null, pageNumber, pageSize: BUYER_PAGE_SIZE },
    { signal },
  );
  return {
    list: listOf(data),
    totalRecords: data?.totalRecords ?? 0,
    totalPages: data?.totalPages ?? 0,
    currentPage: data?.currentPage ?? 1,
  };
}

/** Customers of both kinds whose record mentions the number, persons first. */
export async function searchBuyersByMobile(mobile: string): Promise<BuyerLovRow[]> {
  // The order here is the order of the result, whichever reply arrives first. Only page 1 is asked
  // for, so at most 20 rows of each kind are requested, and one failed search fails both.
  const kinds: CustomerKind[] = ['private', 'juridical'];
  const pages = await Promise.all(kinds.map((kind) => searchBuyers(legalTypeOf(kind), mobile, 1)));
  return pages.flatMap(({ list }) => list);
}

export async function createBuyer(
  kind: CustomerKind,
  values: NewCustomerValues,
): Promise<CreatedCustomer | null> {
  const { data } = await api.shop.post<CreatedCustomer | null>('buyer', newBuyerBody(kind, values));
  return data ?? null;
}

/** Gives the id of the new order; empty when the reply names none. */
export async function createInvoice(body: SaleOrderBody): Promise<string> {
  const { data } = await api.sal.post('order', body);
  return listOf<{ orderHeaderId?: string | null }>(data)[0]?.orderHeaderId ?? '';
}
