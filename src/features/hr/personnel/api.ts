import { ApiError } from '@/core/http/envelope';
import { gridRequestOf } from '@/core/http/gridRequest';
import { arrayOf, listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { toLatinDigits } from '@/core/text/digits';
import { skipToast } from '@/core/writes/failures';
import { type WriteResult, writeTo } from '@/core/writes/writeTo';
import type { DetailAccount, Employee, EmployeePage, SubRecord } from './records';
import type { Body } from './values';

export const PERSONNEL_PAGE_SIZE = 20;

export async function fetchPersonnelPage(
  startRow: number,
  column: string,
  search: string,
  signal?: AbortSignal,
): Promise<EmployeePage> {
  const filter = toLatinDigits(search).trim();
  const request = gridRequestOf({
    startRow,
    endRow: startRow + PERSONNEL_PAGE_SIZE,
    filterModel: filter ? { [column]: { filterType: 'text', type: 'contains', filter } } : {},
  });
  const { data } = await api.hr.post('employee/list', request, { signal });
  return { rows: listOf(data), totalCount: data?.totalCount ?? 0 };
}

/** Null when there is no such employee. */
export async function fetchPersonnel(id: string, signal?: AbortSignal): Promise<Employee | null> {
  const { data } = await api.hr.post<Employee | null>('employee/getOne', { id }, { signal });
  return data?.employeeId ? data : null;
}

/** The right to read it was taken away, or never there: what was read before is shown no more. */
export const isDenied = (error: unknown): boolean => error instanceof ApiError && error.status === 403;

/** For writes, to which a record that is gone is no failure. */
export const unlessGone = (error: unknown) => {
  if (!(error instanceof ApiError && error.kind === 'notFound')) throw error;
  skipToast(error);
  return null;
};

export const readEmployee = (id: string) => fetchPersonnel(id).catch(unlessGone);

/** The employee with that national code; a person is employed once. */
export async function findEmployee(nationalCode: string): Promise<Employee | null> {
  const { rows } = await fetchPersonnelPage(0, 'nationalCode', nationalCode);
  // A row may lack the code by which it was found; the record itself then tells whose it is.
  const row = rows.find((one) => String(one.nationalCode ?? nationalCode) === nationalCode);
  const employee = row ? await fetchPersonnel(row.employeeId) : null;
  return employee && String(employee.nationalCode ?? row?.nationalCode) === nationalCode ? employee : null;
}

/** Gives the record only where the service sends one back. */
export async function savePersonnel(body: Body): Promise<WriteResult<Employee>> {
  const result = await writeTo<Employee>(api.hr, body.employeeId ? 'put' : 'post', 'employee', body);
  return result.data?.employeeId ? result : { ...result, data: null };
}

export const deletePersonnel = (id: string) => writeTo(api.hr, 'post', 'employee/delete', { id });

export async function lookupDetailCode(nationalCode: string): Promise<DetailAccount | null> {
  const { data } = await api.sec.post<DetailAccount | null>('detailCode', { nationalCode });
  return data ?? null;
}

export async function fetchSubRecordRows(
  endpoint: string,
  employeeId: string,
  signal?: AbortSignal,
): Promise<SubRecord[]> {
  const { data } = await api.hr.post(`${endpoint}/list`, { id: employeeId }, { signal });
  return listOf(data);
}

export const saveSubRecord = (endpoint: string, body: Body, isEdit: boolean) =>
  writeTo(api.hr, isEdit ? 'put' : 'post', endpoint, body);

export const deleteSubRecord = (endpoint: string, id: string, employeeId: string) =>
  writeTo(api.hr, 'post', `${endpoint}/delete`, { id, employeeId });

export type ChoiceRow = Record<string, string | number | null | undefined>;

export async function fetchChoices(
  service: 'hr' | 'public' | 'fin',
  method: 'get' | 'post',
  url: string,
  signal?: AbortSignal,
): Promise<ChoiceRow[]> {
  const { data } = await api[service].request({ method, url, signal });
  return arrayOf(data);
}
