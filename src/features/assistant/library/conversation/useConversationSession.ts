/*
 * Keeps one conversation session, or null for none, held by the hook or by its owner through
 * useControllableState.
 */
import { useState } from 'react';
import type { ConversationSession } from '../../conversation/records';
import { useControllableState } from '../../conversation/useControllableState';

type SessionOptions = {
  /** Null while the owner holds no session. */
  session?: ConversationSession | null;
  defaultSession?: ConversationSession | null;
  onSessionChange?: (session: ConversationSession | null) => void;
};

export function useConversationSession(options: SessionOptions = {}) {
  const [session, setSession] = useControllableState<ConversationSession | null>({
    value: options.session,
    defaultValue: options.defaultSession ?? null,
    onChange: options.onSessionChange,
    warnOnSwitchKey: 'conversation-session-controlled-switch',
  });

  // Made once, so its identity holds between renders. It copies the current session with the new
  // status; with no session it passes null on, so a status alone never creates one.
  const [setStatus] = useState(
    () => (status: string) => setSession((current) => current && { ...current, status }),
  );

  return { session, setSession, setStatus };
}
