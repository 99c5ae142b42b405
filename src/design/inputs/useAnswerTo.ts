import { useState } from 'react';

/** What came of the last press, such as the reason of a refusal: for as long as the form stays as it was then. */
export function useAnswerTo<Answer>(form: unknown, answer: Answer): Answer | undefined {
  const typed = JSON.stringify(form);
  const [told, setTold] = useState({ answer, typed });
  if (told.answer !== answer) setTold({ answer, typed });
  return told.typed === typed ? answer : undefined;
}
