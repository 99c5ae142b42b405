import { useState } from 'react';

/**
 * Gives `answer`, such as the reason why the service refused a form, while `form` is the same as when the answer came.
 * Otherwise gives undefined.
 */
export function useAnswerTo<Answer>(form: unknown, answer: Answer): Answer | undefined {
  const typed = JSON.stringify(form);
  const [told, setTold] = useState({ answer, typed });
  if (told.answer !== answer) setTold({ answer, typed });
  return told.typed === typed ? answer : undefined;
}
