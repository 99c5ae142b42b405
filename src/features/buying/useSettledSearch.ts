import { useEffect, useRef, useState } from 'react';

/** A search as it is typed, and the text that is searched for once the typing pauses. */
export function useSettledSearch(pauseMs = 300) {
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
      timer.current = setTimeout(() => setText(next), pauseMs);
    },
    clear() {
      clearTimeout(timer.current);
      setInput('');
      setText('');
    },
  };
}
