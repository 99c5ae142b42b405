import type { DomainValue } from '@/core/domain';
import { arrayOf, listOf } from '@/core/replies';
import { api } from '@/core/services';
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

const optionsOf = (places: unknown): SelectOption[] =>
  arrayOf<DomainValue>(places).map(({ id, meaning }) => ({ value: id, label: meaning }));

export async function fetchProvinces(signal?: AbortSignal): Promise<SelectOption[]> {
  const { data } = await api.public.get('provinceList', { signal });
  return optionsOf(data);
}

export async function fetchCities(provinceId: string, signal?: AbortSignal): Promise<SelectOption[]> {
  const { data } = await api.public.get(`cityList/${encodeURIComponent(provinceId)}`, { signal });
  return optionsOf(data);
}

export async function fetchShopGrades(signal?: AbortSignal): Promise<SelectOption[]> {
  const { data } = await api.root.get('shopGrade/list', { signal });
  return listOf<{ shopGradeId: string; name?: string | null }>(data).map(({ shopGradeId, name }) => ({
    value: shopGradeId,
    label: name ?? '',
  }));
}

export async function fetchBuyerWarehouses(
  buyerNetworkId: string,
  signal?: AbortSignal,
): Promise<Warehouse[]> {
  const { data } = await api.inv.get('warehouse', { params: { OwnerNetworkId: buyerNetworkId }, signal });
  return arrayOf(data);
}
