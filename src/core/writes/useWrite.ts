import { type QueryClient, type QueryKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { ApiError } from '../http/envelope';
import { invalidate } from '../queries';
import { outcomeTold } from './failures';
import { openingInFront } from './opening';
import { type Form, isCanceled, type Write, whenKnown } from './write';

type Outdating<Input> = {
  /** Key beginnings, most of them from `OUTDATED_BY`; or what reads them again, where they would say too much. */
  outdates: readonly QueryKey[] | ((input: Input) => Promise<unknown>);
  /** The write counts as running until what it outdated was read again. */
  waitsForScreens?: boolean;
  /** For something that is added: the list in which the user sees it. */
  shownIn?: QueryKey;
};

/** When any of the data under a key, or its beginning, was read last. */
export const lastReading = (client: QueryClient, queryKey: QueryKey): number =>
  Math.max(
    0,
    ...client
      .getQueryCache()
      .findAll({ queryKey })
      .map(({ state }) => state.dataUpdatedAt),
  );

/**
 * A write of a screen or sheet. Each opening of the sheet that it is pressed in is a form of its own.
 * After a failure everything is read again too: somebody else may have changed it.
 */
export function useWrite<Input, Result>(
  write: Write<Input, Result>,
  { outdates, waitsForScreens = true, shownIn }: Outdating<Input>,
) {
  const client = useQueryClient();
  const [forms] = useState(() => {
    const screen: Form = { openedAt: Date.now(), sawAt: shownIn && lastReading(client, shownIn) };
    return { screen, sheets: new WeakMap<object, Form>() };
  });
  function formInFront(): Form {
    const opening = openingInFront();
    if (!opening) return forms.screen;
    const known = forms.sheets.get(opening);
    if (known) return known;
    const { openedAt } = opening;
    const readAt = shownIn && lastReading(client, shownIn);
    // What was read since lies behind the sheet.
    const sawAt = readAt && readAt <= openedAt ? readAt : forms.screen.sawAt;
    const form: Form = { openedAt, sawAt };
    forms.sheets.set(opening, form);
    return form;
  }
  const readAgain = (input: Input) =>
    typeof outdates === 'function' ? outdates(input) : invalidate(client, outdates);
  return useMutation({
    mutationFn: (input: Input) => write(input, formInFront()),
    onSuccess: (_, input) => {
      outcomeTold();
      const read = readAgain(input);
      // Whoever waits for the screens tells the outcome only then.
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
