import { useEffect, useState } from 'react';

const TYPING_PAUSE_MS = 300;

function useResting<Value>(value: Value, pauseMs = TYPING_PAUSE_MS) {
  const [settled, setSettled] = useState(value);
  useEffect(() => {
    const timer = setTimeout(() => setSettled(() => value), pauseMs);
    return () => clearTimeout(timer);
  }, [value, pauseMs]);
  return [settled, setSettled] as const;
}

/** Follows `value` once it has stayed the same for `pauseMs`. An emptied text waits as well. */
export const useRestingValue = <Value>(value: Value, pauseMs?: number): Value =>
  useResting(value, pauseMs)[0];

/** Like `useRestingValue`, but an emptied text takes effect at once. */
export function useDebouncedValue<Value>(value: Value, pauseMs?: number): Value {
  const [settled, setSettled] = useResting(value, pauseMs);
  if (value === '' && settled !== value) setSettled(value);
  return value === '' ? value : settled;
}

/** The state of a search field: `input` as it is typed, and `text`, its `useDebouncedValue`, to search for. */
export function useSettledSearch(pauseMs?: number) {
  const [input, setInput] = useState('');
  return {
    input,
    text: useDebouncedValue(input, pauseMs),
    type: setInput,
    clear: () => setInput(''),
  };
}
