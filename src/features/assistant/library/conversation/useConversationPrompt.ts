/*
 * Keeps the text being written and sends it on request. Each change carries its source, input,
 * clear or submit, so that an owner can tell typing from emptying.
 */
import { useState } from 'react';
import { useLatest } from '@/core/useLatest';
import { type ChangeDetails, useControllableState } from '../../conversation/useControllableState';

type PromptOptions = {
  promptValue?: string;
  defaultPromptValue?: string;
  onPromptValueChange?: (value: string, details?: ChangeDetails) => void;
  onSubmit?: (text: string) => void;
};

/** The text that the user is writing. */
export function useConversationPrompt(options: PromptOptions = {}) {
  const [promptValue, setPrompt, readPrompt] = useControllableState({
    value: options.promptValue,
    defaultValue: options.defaultPromptValue ?? '',
    onChange: options.onPromptValueChange,
    warnOnSwitchKey: 'conversation-prompt-controlled-switch',
  });
  // submit is made once, and reaches the callback of the latest render through this ref.
  const onSubmit = useLatest(options.onSubmit);

  const [operations] = useState(() => ({
    setPromptValue: (value: string) => setPrompt(value, { source: 'input' }),
    clear: () => setPrompt('', { source: 'clear' }),
    submit: () => {
      // Reads the current value, not the drawn one, so a second submit before the next render
      // finds the prompt empty and sends nothing.
      const text = readPrompt().trim();
      if (!text) return;
      onSubmit.current?.(text);
      setPrompt('', { source: 'submit' });
    },
  }));

  return { promptValue, ...operations };
}
