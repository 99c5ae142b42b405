import { useEffect, useState } from 'react';
import { useLatest } from '@/core/useLatest';
import { warnOnce } from './warnOnce';

const SWITCHED =
  'Switched between controlled and uncontrolled after mount; this is not supported (05-api-conventions.md).';

/** Tells the owner of a controlled value why it changes. */
export type ChangeDetails = {
  source: 'send' | 'stream' | 'delete' | 'input' | 'clear' | 'submit';
  messageId?: string;
};

type ControllableOptions<T> = {
  /** Given, the owner keeps the value and passes each change back. */
  value: T | undefined;
  defaultValue: T;
  onChange?: (next: T, details?: ChangeDetails) => void;
  warnOnSwitchKey: string;
};

export type Change<T> = T | ((current: T) => T);
type SetControllable<T> = (change: Change<T>, details?: ChangeDetails) => void;

const changed = <T>(change: Change<T>, current: T): T =>
  typeof change === 'function' ? (change as (current: T) => T)(current) : change;

/**
 * A value kept here or by the owner, with its setter and a reader of what stands now, changes not yet drawn included.
 * Both stay the same for the component's life.
 */
export function useControllableState<T>(
  options: ControllableOptions<T>,
): [value: T, set: SetControllable<T>, read: () => T] {
  const { value, defaultValue, warnOnSwitchKey } = options;
  const latest = useLatest(options);
  const [stored, setStored] = useState(defaultValue);

  const isControlled = value !== undefined;
  const [wasControlled] = useState(isControlled);
  useEffect(() => {
    if (isControlled !== wasControlled) warnOnce(warnOnSwitchKey, SWITCHED);
  }, [isControlled, wasControlled, warnOnSwitchKey]);

  const [{ set, read }] = useState(() => {
    // Runs ahead of the drawn value, so that several changes in one turn build on each other.
    let newest = defaultValue;
    const read = () => (latest.current.value === undefined ? newest : latest.current.value);
    const set: SetControllable<T> = (change, details) => {
      const next = changed(change, read());
      if (latest.current.value === undefined) {
        newest = next;
        setStored(() => next);
      }
      latest.current.onChange?.(next, details);
    };
    return { set, read };
  });

  return [isControlled ? value : stored, set, read];
}
