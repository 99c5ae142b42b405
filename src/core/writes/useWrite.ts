import { type QueryClient, type QueryKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { ApiError } from '../http/envelope';
import { invalidate } from '../queries';
import { outcomeTold } from './failures';
import { sheetInFront } from './opening';
import { isCanceled, type Opening, type Write, whenKnown } from './write';

type Outdating<Input> = {
  /**
   * The beginnings of the query keys to read again, most of them from `OUTDATED_BY`; or a function that reads just what
   * it must.
   */
  outdates: readonly QueryKey[] | ((input: Input) => Promise<unknown>);
  /** Whether the write counts as running until the outdated data has been read again. */
  waitsForScreens?: boolean;
  /** For a write that adds something: the query of the list in which it appears. */
  shownIn?: QueryKey;
};

/** When data was last read under any key that begins with this one. */
export const lastReading = (client: QueryClient, queryKey: QueryKey): number =>
  Math.max(
    0,
    ...client
      .getQueryCache()
      .findAll({ queryKey })
      .map(({ state }) => state.dataUpdatedAt),
  );

/**
 * Makes a write a mutation of its screen. Each opening of a sheet in which it is pressed is an `Opening` of its own. What
 * the write outdates is read again after a failure too, as a colleague may have changed it.
 */
export function useWrite<Input, Result>(
  write: Write<Input, Result>,
  { outdates, waitsForScreens = true, shownIn }: Outdating<Input>,
) {
  const client = useQueryClient();
  const [openings] = useState(() => {
    const screen: Opening = { openedAt: Date.now(), sawAt: shownIn && lastReading(client, shownIn) };
    return { screen, sheets: new WeakMap<object, Opening>() };
  });
  function pressedOpening(): Opening {
    const sheet = sheetInFront();
    if (!sheet) return openings.screen;
    const known = openings.sheets.get(sheet);
    if (known) return known;
    const { openedAt } = sheet;
    const readAt = shownIn && lastReading(client, shownIn);
    // The user hasn't seen what was read after the sheet had covered the list.
    const sawAt = readAt && readAt <= openedAt ? readAt : openings.screen.sawAt;
    const opening: Opening = { openedAt, sawAt };
    openings.sheets.set(sheet, opening);
    return opening;
  }
  const readAgain = (input: Input) =>
    typeof outdates === 'function' ? outdates(input) : invalidate(client, outdates);
  return useMutation({
    mutationFn: (input: Input) => write(input, pressedOpening()),
    onSuccess: (_, input) => {
      outcomeTold();
      const read = readAgain(input);
      // A screen that waits for its data shows the outcome after that.
      return waitsForScreens ? read.finally(() => outcomeTold()) : undefined;
    },
    onError(error, input) {
      if (isCanceled(error)) return;
      outcomeTold(error);
      void whenKnown(error)?.then(() => readAgain(input));
      // Without a network the readings would fail too.
      if (!(error instanceof ApiError && error.kind === 'network')) void readAgain(input);
    },
  });
}
