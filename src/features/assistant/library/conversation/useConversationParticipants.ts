/*
 * Keeps the list of a conversation's participants, held by the hook or by its owner through
 * useControllableState. Changes are functions of the current list, while lookups read the latest
 * one through a ref.
 */
import { useState } from 'react';
import { useLatest } from '@/core/useLatest';
import type { ConversationParticipant } from '../../conversation/records';
import { useControllableState } from '../../conversation/useControllableState';

type ParticipantsOptions = {
  participants?: readonly ConversationParticipant[];
  defaultParticipants?: readonly ConversationParticipant[];
  onParticipantsChange?: (participants: readonly ConversationParticipant[]) => void;
};

/**
 * One shared array, so the default is the same object on every render.
 */
const NOBODY: readonly ConversationParticipant[] = [];

export function useConversationParticipants(options: ParticipantsOptions = {}) {
  const [participants, setParticipants] = useControllableState({
    value: options.participants,
    defaultValue: options.defaultParticipants ?? NOBODY,
    onChange: options.onParticipantsChange,
    warnOnSwitchKey: 'conversation-participants-controlled-switch',
  });
  // The operations are made once and would otherwise look through the first render's list for
  // good.
  const drawn = useLatest(participants);

  const [operations] = useState(() => ({
    // Ids aren't compared here: adding one twice gives two entries, a lookup finds the first, and
    // a removal drops both.
    addParticipant: (participant: ConversationParticipant) =>
      setParticipants((current) => [...current, participant]),
    removeParticipant: (participantId: string) =>
      setParticipants((current) => current.filter(({ id }) => id !== participantId)),
    getParticipant: (participantId: string) => drawn.current.find(({ id }) => id === participantId),
  }));

  return { participants, ...operations };
}
