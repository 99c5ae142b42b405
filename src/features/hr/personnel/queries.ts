import {
  type QueryClient,
  queryOptions,
  useInfiniteQuery,
  useQuery,
  useQueryClient,
} from '@tanstack/react-query';
import { useRef } from 'react';
import { ApiError } from '@/core/envelope';
import { invalidate, refreshPages, refreshWhileShort, useRefetchFromTop } from '@/core/queries';
import { arrivedIf, useWrite } from '@/core/writes';
import type { WriteResult } from '@/core/writes/writeTo';
import {
  deleteEmployee,
  deleteSubRecord,
  fetchEmployee,
  fetchEmployees,
  fetchSubRecords,
  findEmployee,
  PAGE_SIZE,
  saveEmployee,
  saveSubRecord,
} from './api';
import { BASIC_FIELDS, NATIONAL_CODE } from './fields';
import { personnelKeys } from './keys';
import type { Employee, EmployeePage, SubRecord } from './records';
import { rowIdOf, type SubRecordKind } from './subRecords/kinds';
import { type Body, holdsBody, isMadeFrom } from './values';

export function useEmployees(column: string, search: string) {
  const queryKey = personnelKeys.list(column, search);
  return useRefetchFromTop(
    queryKey,
    useInfiniteQuery({
      queryKey,
      queryFn: ({ pageParam, signal }) => fetchEmployees(pageParam, column, search, signal),
      initialPageParam: 0,
      getNextPageParam: ({ totalCount }, pages) => {
        const next = pages.length * PAGE_SIZE;
        return next < totalCount ? next : undefined;
      },
      ...refreshWhileShort,
    }),
  );
}

const employeeQuery = (id: string) =>
  queryOptions({
    queryKey: personnelKeys.one(id),
    queryFn: async ({ signal }) => {
      const employee = await fetchEmployee(id, { signal });
      if (!employee) throw new Error('There is no such employee.');
      return employee;
    },
  });

/** Nothing is asked without an id. */
export const useEmployee = (id: string | null) => useQuery({ ...employeeQuery(id ?? ''), enabled: !!id });

/** Reads an employee as the service holds them now. */
export function useReadEmployee() {
  const client = useQueryClient();
  return (id: string) => client.fetchQuery({ ...employeeQuery(id), staleTime: 0 });
}

/** Rows may move behind the one that changed; a new one may stand anywhere. */
const refreshLists = (client: QueryClient, employeeId: unknown) =>
  employeeId
    ? refreshPages<EmployeePage>(client, personnelKeys.lists, (_, index, pages) =>
        pages.slice(0, index + 1).some(({ rows }) => rows.some((row) => row.employeeId === employeeId)),
      )
    : invalidate(client, [personnelKeys.lists]);

/** One form, which creates or changes one employee. */
export function useSaveEmployee() {
  const client = useQueryClient();
  const lastSent = useRef<Body | null>(null);

  async function save(body: Body): Promise<WriteResult<Employee>> {
    lastSent.current = body;
    const { data, hadMessage } = await saveEmployee(body);
    if (data?.employeeId) return { data, hadMessage };
    // Without its id a new employee would be created once more.
    const stored = body.employeeId ? null : await findEmployee(String(body[NATIONAL_CODE])).catch(() => null);
    return { data: stored, hadMessage };
  }

  async function find(body: Body): Promise<WriteResult<Employee> | undefined> {
    const { employeeId } = body;
    const employee = employeeId
      ? await fetchEmployee(String(employeeId))
      : await findEmployee(String(body[NATIONAL_CODE]));
    if (!employee) return undefined;
    const found = { data: employee, hadMessage: false };
    if (employeeId) return holdsBody(BASIC_FIELDS, employee, body) ? found : undefined;
    if (isMadeFrom(BASIC_FIELDS, employee, body)) return found;
    // Created after all, and corrected since: now it is there to be changed.
    const isOurs = lastSent.current && isMadeFrom(BASIC_FIELDS, employee, lastSent.current);
    return isOurs ? save({ ...body, employeeId: employee.employeeId }) : undefined;
  }

  return useWrite<Body, WriteResult<Employee>>({
    write: async (body) => {
      try {
        const result = await save(body);
        await shareEmployee(client, result.data, body.employeeId);
        return result;
      } catch (error) {
        // Somebody else may have changed the record.
        void client.invalidateQueries({ queryKey: personnelKeys.one(String(body.employeeId ?? '')) });
        throw error;
      }
    },
    find: async (body) => {
      const result = await find(body);
      if (result) await shareEmployee(client, result.data, body.employeeId);
      return result;
    },
    identityOf: (body) => String(body.employeeId ?? body[NATIONAL_CODE]),
    outdates: ({ employeeId }) => refreshLists(client, employeeId),
    waitsForScreens: false,
  });
}

/** The record as it was saved takes the place of one that is still being read. */
async function shareEmployee(client: QueryClient, employee: Employee | null, id: unknown) {
  const queryKey = personnelKeys.one(String(employee?.employeeId ?? id ?? ''));
  await client.cancelQueries({ queryKey });
  if (employee) client.setQueryData(queryKey, employee);
  else void client.invalidateQueries({ queryKey });
}

/** What became of an employee who was to be deleted; null when it could not be read. */
export type Removal = { isDeactivated: boolean | null };

const outcomeOf = async (id: string): Promise<Removal> => {
  try {
    return { isDeactivated: !!(await fetchEmployee(id, { silentError: true })) };
  } catch (error) {
    return { isDeactivated: error instanceof ApiError && error.kind === 'notFound' ? false : null };
  }
};

/** The service deactivates whom it can't delete, and does not say so. */
export function useDeleteEmployee() {
  const client = useQueryClient();
  return useWrite<string, Removal>({
    write: async (id) => {
      await deleteEmployee(id);
      return outcomeOf(id);
    },
    find: async (id) => {
      const outcome = await outcomeOf(id);
      return outcome.isDeactivated === false ? outcome : undefined;
    },
    outdates: (id) => refreshLists(client, id),
  });
}

export const useSubRecords = ({ endpoint }: SubRecordKind, employeeId: string) =>
  useQuery({
    queryKey: personnelKeys.subRecords(endpoint, employeeId),
    queryFn: ({ signal }) => fetchSubRecords(endpoint, employeeId, signal),
  });

/** One form, which adds or changes one row. */
export function useSaveSubRecord(kind: SubRecordKind, employeeId: string) {
  const { endpoint, idField, fields } = kind;
  const client = useQueryClient();
  const queryKey = personnelKeys.subRecords(endpoint, employeeId);
  const lastSent = useRef<Body | null>(null);
  const save = (body: Body) => {
    lastSent.current = body;
    return saveSubRecord(endpoint, body, idField in body);
  };
  return useWrite<Body, WriteResult, SubRecord[] | undefined>({
    write: save,
    before: () => client.getQueryData<SubRecord[]>(queryKey),
    find: async (body, before) => {
      const rows = await fetchSubRecords(endpoint, employeeId);
      const id = body[idField];
      if (id !== undefined) {
        return arrivedIf(rows.some((row) => rowIdOf(kind, row) === id && holdsBody(fields, row, body)));
      }
      const known = new Set(before?.map((row) => rowIdOf(kind, row)));
      const added = rows.filter((row) => !known.has(rowIdOf(kind, row)));
      if (added.some((row) => isMadeFrom(fields, row, body))) return arrivedIf(true);
      // Added after all, and corrected since.
      const last = lastSent.current;
      const own = last && added.find((row) => isMadeFrom(fields, row, last));
      return own ? save({ ...body, [idField]: rowIdOf(kind, own) }) : undefined;
    },
    identityOf: (body) => String(body[idField] ?? ''),
    outdates: [queryKey],
  });
}

export function useDeleteSubRecord(kind: SubRecordKind, employeeId: string) {
  const { endpoint } = kind;
  return useWrite({
    write: (id: string) => deleteSubRecord(endpoint, id, employeeId),
    find: async (id) =>
      arrivedIf(!(await fetchSubRecords(endpoint, employeeId)).some((row) => rowIdOf(kind, row) === id)),
    outdates: [personnelKeys.subRecords(endpoint, employeeId)],
  });
}
