/*
 * Keeps the ids of those who are typing, held by the hook or by its owner, and changes them
 * through one setter that can be called repeatedly with the same answer.
 */
import { useState } from 'react';
import { useControllableState } from '../../conversation/useControllableState';

type TypingOptions = {
  typingParticipantIds?: readonly string[];
  defaultTypingParticipantIds?: readonly string[];
  onTypingParticipantIdsChange?: (participantIds: readonly string[]) => void;
};

/**
 * Shared between renders, so an empty default keeps its identity.
 */
const NOBODY: readonly string[] = [];

export function useConversationTyping(options: TypingOptions = {}) {
  const [typingParticipantIds, setTypingIds] = useControllableState({
    value: options.typingParticipantIds,
    defaultValue: options.defaultTypingParticipantIds ?? NOBODY,
    onChange: options.onTypingParticipantIdsChange,
    warnOnSwitchKey: 'conversation-typing-controlled-switch',
  });

  const [setTyping] = useState(
    () => (participantId: string, isTyping: boolean) =>
      setTypingIds((current) => {
        // Returns the same array when nothing changes. A second true for one id therefore adds no
        // duplicate, and a false for an absent id is harmless.
        if (current.includes(participantId) === isTyping) return current;
        return isTyping ? [...current, participantId] : current.filter((id) => id !== participantId);
      }),
  );

  return { typingParticipantIds, setTyping };
}
