/*
 * Keeps the person's choice between exact and compact amounts in a stored choice and hands it down
 * through a context. Components read it there, while setAmountDisplay changes it.
 */
import type { PropsWithChildren } from 'react';
import { AmountDisplayContext } from '@/design/format/amountDisplay';
import type { AmountDisplayMode } from '@/design/format/money';
import { createStoredChoice } from '../start/storedChoice';

const mode = createStoredChoice<AmountDisplayMode>({
  key: 'amountDisplay',
  // Only the text 'exact' gives exact; any other text, such as 'full', falls back to compact.
  parse: (text) => (text === 'exact' ? 'exact' : 'compact'),
  format: (value) => value,
});

export function useAmountDisplayStored(): { loaded: boolean; mode: AmountDisplayMode } {
  const { value, loaded } = mode.useChoice();
  return { loaded, mode: value };
}

export const setAmountDisplay = mode.choose;

/** Gives every amount below it the mode that the person chose. */
export function AmountDisplayProvider({ children }: PropsWithChildren) {
  return <AmountDisplayContext value={mode.useChoice().value}>{children}</AmountDisplayContext>;
}
