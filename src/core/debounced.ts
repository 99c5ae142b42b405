import { useEffect, useState } from 'react';

const TYPING_PAUSE_MS = 300;

/** A value that follows another once that rests. An emptied text takes effect at once. */
export function useDebouncedValue<Value>(value: Value, pauseMs = TYPING_PAUSE_MS): Value {
  const [settled, setSettled] = useState(value);
  if (value === '' && settled !== value) setSettled(value);

  useEffect(() => {
    const timer = setTimeout(() => setSettled(() => value), pauseMs);
    return () => clearTimeout(timer);
  }, [value, pauseMs]);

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
