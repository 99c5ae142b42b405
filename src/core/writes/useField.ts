import { type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect, useSyncExternalStore } from 'react';
import { useObservable } from '../observable';
import { useTrueFor } from '../useTrueFor';
import { type Draft, type Editing, type Field, valueSeen } from './field';
import { finishTyping, settleFields } from './fields';
import type { RecordName } from './late';
import { ONE_PRESS_MS } from './press';
import { lastReading, useWrite } from './useWrite';

/** After how long a value that is being written is marked as not stored yet. */
const UNSAVED_MS = 1_500;

const never = () => () => {};

export type ShownField<Value> = Pick<Editing<Value>, 'onStored' | 'onRefused'> & {
  /** As `fieldOf` gives it. */
  field: Field<Value>;
  /** Its value as the screen has read it. */
  stored: Value;
  /** The query key under which that was read, or its beginning. */
  shownIn: QueryKey;
};

/** Gives a widget what it shows of a field that is stored without a button, and what it calls when its user types. */
export function useField<Value>({ field, stored, shownIn, onStored, onRefused }: ShownField<Value>) {
  const client = useQueryClient();
  const state = useObservable(field);
  const { draft, wanted, held, stand, problem } = state;
  // A stored value is shown from here until the screen has read its data again.
  const readAt = useSyncExternalStore(
    held ? (changed) => client.getQueryCache().subscribe(changed) : never,
    () => (held ? lastReading(client, shownIn) : 0),
  );
  // The press that ends the typing may be on the plus or minus button of the field: they are locked only after it.
  const isBusy = useTrueFor(stand === 'writing' && !draft, ONE_PRESS_MS);
  const isLong = useTrueFor(stand === 'writing' && !!wanted, UNSAVED_MS);
  // A reason that appears beside the field moves what lies below it. It waits until the press that left the field is
  // over, or that press would miss its button.
  const isPressOver = useTrueFor(!!problem, ONE_PRESS_MS);
  const seen = valueSeen(state, stored, readAt);
  const change = (next: Draft<Value>, pause?: number) =>
    field.change(next, { seen, pause, onStored, onRefused });

  return {
    /** What the user has typed or chosen; else what is still to be stored, or what the service holds. */
    value: draft?.value !== undefined ? draft.value : seen,
    /** The text as it is being typed; undefined once the field is left. */
    text: draft?.text,
    isBusy,
    isUnsaved: isLong || !!draft?.isInterrupted || (!!wanted && (stand === 'late' || stand === 'cut')),
    /** Why the last value isn't stored, to be shown beside the field. */
    problem: (isPressOver && problem?.text) || null,
    /**
     * `read`: what the text means. With a `pause` the value is written when the typing pauses, else when the field is
     * left.
     */
    type: (text: string, read: Omit<Draft<Value>, 'text'>, pause?: number) =>
      change({ text, ...read }, pause),
    /** For the plus and minus buttons. */
    step: (value: Value, pause: number) => change({ value }, pause),
    leave: field.leave,
  };
}

/** For the screen that shows the fields of these records: when the user leaves it, what was typed is final. */
export function useFinishedTyping(...records: readonly RecordName[]): void {
  const names = JSON.stringify(records);
  useEffect(() => () => finishTyping(...(JSON.parse(names) as RecordName[])), [names]);
}

/**
 * For a screen whose buttons lead on: `onceWritten` calls `next` when all that was typed into the fields of these
 * records is stored. `parts`: the records that `next` is about, if not all.
 */
export function useOnceWritten(...records: readonly RecordName[]) {
  const { isPending, mutate } = useWrite(
    async ({ next, parts }: { next: () => unknown; parts: readonly RecordName[] }) => {
      await settleFields(...parts);
      next();
    },
    { outdates: [] },
  );
  return {
    isWaiting: isPending,
    onceWritten: (next: () => unknown, parts = records) => mutate({ next, parts }),
  };
}
