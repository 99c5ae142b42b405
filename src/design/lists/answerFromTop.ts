import type { FlashListRef } from '@shopify/flash-list';
import { type RefObject, useEffect, useRef } from 'react';

/** Shows the answer to another question, such as a search or a filter, from its top. */
export function useAnswerFromTop<Row>(question: string, listRef: RefObject<FlashListRef<Row> | null>) {
  const lastQuestion = useRef(question);
  useEffect(() => {
    if (lastQuestion.current === question) return;
    lastQuestion.current = question;
    listRef.current?.scrollToOffset({ offset: 0, animated: false });
  }, [question, listRef]);
}
