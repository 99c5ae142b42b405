import { type QueryKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { type SafeRetry, useSafeRetry } from './lostAnswers';
import { invalidate } from './queries';
import type { WriteResult } from './writes/writeTo';

/** For `find`: a write without a record of its own that has arrived although its answer was lost. */
export const arrivedIf = (isDone: boolean): WriteResult | undefined =>
  isDone ? { data: null, hadMessage: false } : undefined;

type Write<Input, Result, Before> = {
  write: (input: Input) => Promise<Result>;
  /** Key beginnings, most of them from `OUTDATED_BY`; or what reads them again, where they would say too much. */
  outdates: readonly QueryKey[] | ((input: Input) => Promise<unknown>);
  /** The write counts as running until what it outdated was read again. */
  waitsForScreens?: boolean;
} & Partial<Pick<SafeRetry<Input, Result, Before>, 'before' | 'find' | 'identityOf'>>;

const knowsNothing = () => undefined as never;
const findsNothing = () => Promise.resolve(undefined);

/**
 * A write of a screen. With `find` one whose answer was lost is looked for, and counts as done where it has arrived.
 * After a failure everything is read again too: the answer may have been lost, or somebody else has changed it.
 */
export function useWrite<Input, Result, Before = undefined>({
  write,
  outdates,
  waitsForScreens = true,
  before = knowsNothing,
  find = findsNothing,
  identityOf,
}: Write<Input, Result, Before>) {
  const client = useQueryClient();
  const mutationFn = useSafeRetry<Input, Result, Before>({ write, before, find, identityOf });
  const readAgain = (input: Input) =>
    typeof outdates === 'function' ? outdates(input) : invalidate(client, outdates);
  return useMutation({
    mutationFn,
    onSuccess: (_, input) => {
      const read = readAgain(input);
      return waitsForScreens ? read : undefined;
    },
    onError: (_, input) => void readAgain(input),
  });
}

type Creation<Body, Row> = {
  write: (body: Body) => Promise<WriteResult<Partial<Row>>>;
  outdates: readonly QueryKey[];
  /** Where the rows stand that were known before. */
  listKey: QueryKey;
  fetchRows: () => Promise<Row[]>;
  idOf: (row: Row) => string;
  isOf: (row: Row, body: Body) => boolean;
};

/** The server would define the same thing any number of times: one whose answer was lost is looked for first. */
export function useCreation<Body, Row>({
  write,
  outdates,
  listKey,
  fetchRows,
  idOf,
  isOf,
}: Creation<Body, Row>) {
  const client = useQueryClient();
  return useWrite<Body, WriteResult<Partial<Row>>, Row[] | undefined>({
    write,
    outdates,
    before: () => client.getQueryData<Row[]>(listKey),
    find: async (body, before) => {
      if (!before) return undefined;
      const known = new Set(before.map(idOf));
      const data = (await fetchRows()).find((row) => !known.has(idOf(row)) && isOf(row, body));
      return data && { data, hadMessage: false };
    },
  });
}
