import { useEffect, useRef, useState } from 'react';

const PAUSE_MS = 300;

/** A search as it is typed, and the text that is searched for once the typing pauses. */
export function useSettledSearch() {
  const [input, setInput] = useState('');
  const [text, setText] = useState('');
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => () => clearTimeout(timer.current), []);

  return {
    input,
    text,
    type(next: string) {
      setInput(next);
      clearTimeout(timer.current);
      timer.current = setTimeout(() => setText(next), PAUSE_MS);
    },
    clear() {
      clearTimeout(timer.current);
      setInput('');
      setText('');
    },
  };
}
