import { preferences } from '@/core/preferences';
import { sessionStore } from '@/core/session/session';
import { payloadOf } from '../../protocol/payloads';
import type { ConfirmRequest } from '../../protocol/records';

/** A decision that may still arrive, also when the app is started anew: whoever forgets it orders twice. */
export type SentDecision = { confirm: ConfirmRequest; sessionId: string | null; until: number };

/** Of one user in one business. */
function currentKey(): string {
  const { user, profile } = sessionStore.get();
  return `assistant.sent.${user?.userId}.${profile?.shopId}`;
}

async function read(key: string): Promise<SentDecision[]> {
  try {
    const stored: SentDecision[] = JSON.parse((await preferences.get(key)) ?? '[]');
    return stored.filter(({ confirm, until }) => until > Date.now() && payloadOf('confirm', confirm));
  } catch {
    return [];
  }
}

/** Changes reach the phone in the order in which they were made. */
let lastChange: Promise<void> = Promise.resolve();

function change(edit: (sent: SentDecision[]) => SentDecision[]): void {
  const key = currentKey();
  lastChange = lastChange.then(async () => {
    const sent = edit(await read(key));
    await preferences.set(key, sent.length ? JSON.stringify(sent) : null);
  });
}

const without = (sent: SentDecision[], { action_id: id }: ConfirmRequest) =>
  sent.filter(({ confirm }) => confirm.action_id !== id);

export const noteSent = (decision: SentDecision): void =>
  change((sent) => [...without(sent, decision.confirm), decision]);

/** What has come of it is known. */
export const forgetSent = (confirm: ConfirmRequest): void => change((sent) => without(sent, confirm));

export async function sentDecisions(sessionId: string): Promise<SentDecision[]> {
  await lastChange;
  return (await read(currentKey())).filter((sent) => sent.sessionId === sessionId);
}
