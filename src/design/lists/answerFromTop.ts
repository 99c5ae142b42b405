import type { FlashListRef } from '@shopify/flash-list';
import { type RefObject, useEffect, useRef } from 'react';

/** Scrolls a list to its top when `question` changes: the search and the filters that its rows answer, as one text. */
export function useAnswerFromTop<Row>(question: string, listRef: RefObject<FlashListRef<Row> | null>) {
  const lastQuestion = useRef(question);
  useEffect(() => {
    if (lastQuestion.current === question) return;
    lastQuestion.current = question;
    listRef.current?.scrollToOffset({ offset: 0, animated: false });
  }, [question, listRef]);
}
