import { type QueryClient, type QueryKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { invalidate } from '../queries';
import { outcomeTold } from './failures';
import { type Form, isCut, type Write, whenKnown } from './write';

type Outdating<Input> = {
  /** Key beginnings, most of them from `OUTDATED_BY`; or what reads them again, where they would say too much. */
  outdates: readonly QueryKey[] | ((input: Input) => Promise<unknown>);
  /** The write counts as running until what it outdated was read again. */
  waitsForScreens?: boolean;
  /** For something that is added: the list in which the user sees it. */
  shownIn?: QueryKey;
};

const lastReading = (client: QueryClient, queryKey: QueryKey) =>
  Math.max(
    0,
    ...client
      .getQueryCache()
      .findAll({ queryKey })
      .map(({ state }) => state.dataUpdatedAt),
  );

/**
 * A write of a screen or sheet. Call it where the form is mounted, so that each opening is one of its own.
 * After a failure everything is read again too: somebody else may have changed it.
 */
export function useWrite<Input, Result>(
  write: Write<Input, Result>,
  { outdates, waitsForScreens = true, shownIn }: Outdating<Input>,
) {
  const client = useQueryClient();
  const [form] = useState<Form>(() => (shownIn ? { sawAt: lastReading(client, shownIn) } : {}));
  const readAgain = (input: Input) =>
    typeof outdates === 'function' ? outdates(input) : invalidate(client, outdates);
  return useMutation({
    mutationFn: (input: Input) => write(input, form),
    onSuccess: (_, input) => {
      outcomeTold();
      const read = readAgain(input);
      // Whoever waits for the screens tells the outcome only then.
      return waitsForScreens ? read.finally(() => outcomeTold()) : undefined;
    },
    onError(error, input) {
      outcomeTold(error);
      void whenKnown(error)?.then(() => readAgain(input));
      // Without a network the readings would fail too.
      if (!isCut(error)) void readAgain(input);
    },
  });
}
