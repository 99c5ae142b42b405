import { arrayOf, listOf } from '@/core/replies';
import { api } from '@/core/services';
import { MISSING } from '@/design/format/money';
import type { SelectOption } from '@/design/pickers/SelectField';
import type { Warehouse } from '../../buying/baskets/records';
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
  const { data } = await api.shop.post<Partial<BuyerLovPage> | null>(
    'buyer/lov/search',
    { legalType, searchText: text || null, pageNumber, pageSize: BUYER_PAGE_SIZE },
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

type ReplyRow = Record<string, string | number | null | undefined>;

/** The lists of choices name their fields in ways of their own: the first that a row has counts. */
const optionsOf = (
  rows: readonly ReplyRow[],
  ids: readonly string[],
  names: readonly string[],
): SelectOption[] =>
  rows.flatMap((row) => {
    const textOf = (fields: readonly string[]) =>
      fields.map((field) => row[field] ?? '').find((text) => text !== '');
    const id = textOf(ids);
    return id === undefined ? [] : [{ value: String(id), label: String(textOf(names) ?? MISSING) }];
  });

export async function fetchProvinces(signal?: AbortSignal): Promise<SelectOption[]> {
  const { data } = await api.public.get('provinceList', { signal });
  return optionsOf(arrayOf(data), ['provinceId', 'id'], ['provinceName', 'meaning', 'name']);
}

export async function fetchCities(provinceId: string, signal?: AbortSignal): Promise<SelectOption[]> {
  const { data } = await api.public.get(`cityList/${encodeURIComponent(provinceId)}`, { signal });
  return optionsOf(arrayOf(data), ['cityId', 'id'], ['cityName', 'meaning', 'name']);
}

export async function fetchShopGrades(signal?: AbortSignal): Promise<SelectOption[]> {
  const { data } = await api.root.get('shopGrade/list', { signal });
  return optionsOf(listOf(data), ['shopGradeId'], ['shopGrade', 'shopGradeName', 'name']);
}

export async function fetchBuyerWarehouses(
  buyerNetworkId: string,
  signal?: AbortSignal,
): Promise<Warehouse[]> {
  const { data } = await api.inv.get('warehouse', { params: { OwnerNetworkId: buyerNetworkId }, signal });
  return arrayOf(data);
}
