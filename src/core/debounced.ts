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

/** A value that follows another once that rests, an emptied text too. */
export const useRestingValue = <Value>(value: Value, pauseMs?: number): Value =>
  useResting(value, pauseMs)[0];

/** A value that follows another once that rests. An emptied text takes effect at once. */
export function useDebouncedValue<Value>(value: Value, pauseMs?: number): Value {
  const [settled, setSettled] = useResting(value, pauseMs);
  if (value === '' && settled !== value) setSettled(value);
  return value === '' ? value : settled;
}

/** A search as it is typed, and the text that is searched for once the typing pauses. */
export function useSettledSearch(pauseMs?: number) {
  const [input, setInput] = useState('');
  return {
    input,
    text: useDebouncedValue(input, pauseMs),
    type: setInput,
    clear: () => setInput(''),
  };
}
