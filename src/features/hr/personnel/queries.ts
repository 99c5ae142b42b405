import { type QueryClient, useQuery, useQueryClient } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { useKeptValue } from '@/core/keptValue';
import { invalidate, refreshPages, usePages, useShopId } from '@/core/queries';
import { useWrite } from '@/core/writes/useWrite';
import type { Opening, Write } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { fetchPersonnel, fetchPersonnelPage, fetchSubRecordRows, PERSONNEL_PAGE_SIZE } from './api';
import { useChoiceNames } from './choices';
import { personnelKeys } from './keys';
import type { Employee, EmployeePage } from './records';
import type { SubRecordKind } from './subRecords/kinds';
import type { Body } from './values';
import { employeeWritesOf, subRecordWritesOf } from './writes';

export const usePersonnelList = (column: string, search: string) =>
  usePages({
    queryKey: personnelKeys.list(column, search),
    queryFn: ({ pageParam, signal }) => fetchPersonnelPage(pageParam, column, search, signal),
    initialPageParam: 0,
    getNextPageParam: ({ totalCount }, pages) => {
      const next = pages.length * PERSONNEL_PAGE_SIZE;
      return next < totalCount ? next : undefined;
    },
  });

/** Nothing is asked without an id. */
export const usePersonnel = (id: string | null) =>
  useQuery({
    queryKey: personnelKeys.one(id ?? ''),
    queryFn: async ({ signal }) => {
      const employee = await fetchPersonnel(id ?? '', signal);
      if (!employee) throw new Error('There is no such employee.');
      return employee;
    },
    enabled: !!id,
  });

/** Rows may move behind the one that changed; a new one may stand anywhere. */
const refreshLists = (client: QueryClient, employeeId: unknown) =>
  employeeId
    ? refreshPages<EmployeePage>(client, personnelKeys.lists, (_, index, pages) =>
        pages.slice(0, index + 1).some(({ rows }) => rows.some((row) => row.employeeId === employeeId)),
      )
    : invalidate(client, [personnelKeys.lists]);

/** A write that gives the record as the service holds it now: it takes the place of the one that was read before. */
function useEmployeeWrite<Input extends { employeeId?: string }, Result extends { data: Employee | null }>(
  write: Write<Input, Result>,
) {
  const client = useQueryClient();
  const isDone = useRef(false);
  return useWrite<Input, Result>(
    async (input, form) => {
      isDone.current = false;
      const result = await write(input, form);
      isDone.current = true;
      if (result.data) {
        const queryKey = personnelKeys.one(result.data.employeeId);
        await client.cancelQueries({ queryKey });
        client.setQueryData(queryKey, result.data);
      } else if (input.employeeId) {
        // What was read before is wrong by now: whoever comes back to the record reads it again.
        const queryKey = personnelKeys.one(input.employeeId);
        await client.invalidateQueries({ queryKey, refetchType: 'none' });
      }
      return result;
    },
    {
      outdates: ({ employeeId }) =>
        Promise.all([
          refreshLists(client, employeeId),
          // Who was deleted must not be asked for again.
          employeeId && !isDone.current && invalidate(client, [personnelKeys.one(employeeId)]),
        ]),
      waitsForScreens: false,
    },
  );
}

/** What was typed waits for whoever leaves a new record, and so does what became of it. */
export function useAddEmployee() {
  const opening = useKeptValue<{ form: Opening; sent: Body[] }>(personnelKeys.opening(useShopId()), {
    form: {},
    sent: [],
  });
  const { add } = employeeWritesOf(useChoiceNames());
  return useEmployeeWrite<{ values: Body; employeeId?: undefined }, WriteResult<Employee>>(
    async ({ values }) => {
      const { form, sent } = opening.get();
      sent.push(values);
      const result = await add({ values, sent: [...sent] }, form);
      opening.set({ form: {}, sent: [] });
      return result;
    },
  );
}

/** The form lies on the screen, though it may be saved from a sheet that asks about it. */
export function useChangeEmployee() {
  const [form] = useState<Opening>(() => ({ openedAt: Date.now() }));
  const { change } = employeeWritesOf(useChoiceNames());
  return useEmployeeWrite<Parameters<typeof change>[0], WriteResult<Employee>>((input) =>
    change(input, form),
  );
}

export const useDeletePersonnel = () => useEmployeeWrite(employeeWritesOf(useChoiceNames()).delete);

export const useSubRecordRows = ({ endpoint }: SubRecordKind, employeeId: string) =>
  useQuery({
    queryKey: personnelKeys.subRecords(endpoint, employeeId),
    queryFn: ({ signal }) => fetchSubRecordRows(endpoint, employeeId, signal),
  });

const outdatesRows = ({ endpoint }: SubRecordKind, employeeId: string) => ({
  outdates: [personnelKeys.subRecords(endpoint, employeeId)],
});

export const useAddSubRecord = (kind: SubRecordKind, employeeId: string) =>
  useWrite(subRecordWritesOf(kind, useChoiceNames()).add, {
    ...outdatesRows(kind, employeeId),
    shownIn: personnelKeys.subRecords(kind.endpoint, employeeId),
  });
export const useChangeSubRecord = (kind: SubRecordKind, employeeId: string) =>
  useWrite(subRecordWritesOf(kind, useChoiceNames()).change, outdatesRows(kind, employeeId));
export const useDeleteSubRecord = (kind: SubRecordKind, employeeId: string) =>
  useWrite(subRecordWritesOf(kind).delete, outdatesRows(kind, employeeId));
