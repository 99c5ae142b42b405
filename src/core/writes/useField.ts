import { type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useEffect, useSyncExternalStore } from 'react';
import { useObservable } from '../observable';
import { useLasts } from '../useLasts';
import { type Draft, type Editing, type Field, valueSeen } from './field';
import { finishTyping, settleFields } from './fields';
import type { RecordName } from './late';
import { ONE_PRESS_MS } from './press';
import { lastReading, useWrite } from './useWrite';

/** A write that takes longer shows as one that isn't stored yet. */
const UNSAVED_MS = 1_500;

const never = () => () => {};

export type ShownField<Value> = Pick<Editing<Value>, 'onStored' | 'onRefused'> & {
  /** As `fieldOf` gives it. */
  field: Field<Value>;
  /** As the screen has read it. */
  stored: Value;
  /** The key, or its beginning, under which it was read. */
  shownIn: QueryKey;
};

/** A field that is written by itself, as its widget shows it. */
export function useField<Value>({ field, stored, shownIn, onStored, onRefused }: ShownField<Value>) {
  const client = useQueryClient();
  const state = useObservable(field);
  const { draft, wanted, held, stand, problem } = state;
  // What was written here counts until the screen has read it again.
  const readAt = useSyncExternalStore(
    held ? (changed) => client.getQueryCache().subscribe(changed) : never,
    () => (held ? lastReading(client, shownIn) : 0),
  );
  // The press that leaves the field may be one on its own buttons: they are locked once the presses are over.
  const isBusy = useLasts(stand === 'writing' && !draft, ONE_PRESS_MS);
  const isLong = useLasts(stand === 'writing' && !!wanted, UNSAVED_MS);
  // What appears beside a field that is left moves what lies below, where that very press may have gone.
  const isPressOver = useLasts(!!problem, ONE_PRESS_MS);
  const seen = valueSeen(state, stored, readAt);
  const change = (next: Draft<Value>, pause?: number) =>
    field.change(next, { seen, pause, onStored, onRefused });

  return {
    /** What its user wants, and else what the service holds. */
    value: draft?.value !== undefined ? draft.value : seen,
    /** What stands under the finger; absent once the field is left. */
    text: draft?.text,
    isBusy,
    isUnsaved: isLong || !!draft?.isInterrupted || (!!wanted && (stand === 'late' || stand === 'cut')),
    /** Why the last value isn't stored: to be shown beside the field. */
    problem: (isPressOver && problem?.text) || null,
    /** `read`: what the text comes to. With a `pause` it is written when the typing pauses, else when the field is left. */
    type: (text: string, read: Omit<Draft<Value>, 'text'>, pause?: number) =>
      change({ text, ...read }, pause),
    /** For buttons. */
    step: (value: Value, pause: number) => change({ value }, pause),
    leave: field.leave,
  };
}

/** For the screen that fields stand on: whoever leaves it has finished typing. `record`: all of them are parts of it. */
export function useFinishedTyping(...records: readonly RecordName[]): void {
  const names = JSON.stringify(records);
  useEffect(() => () => finishTyping(...(JSON.parse(names) as RecordName[])), [names]);
}

/**
 * Nothing happens to records before all that was typed to them is stored. `parts`: where what follows is about these
 * alone.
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
