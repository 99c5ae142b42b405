import { preferences } from '@/core/preferences';
import type { ShopId } from '@/core/queries';

/** The conversation that goes on at the next start: one on the phone, of one user in one business. */
const KEY = 'assistant.session.v1';

/** Changes reach the phone in the order in which they were made. */
let lastChange: Promise<void> = Promise.resolve();

export async function readStoredSession(userId: string, shopId: ShopId): Promise<string | null> {
  await lastChange;
  try {
    const stored = JSON.parse((await preferences.get(KEY)) ?? 'null');
    // Records of earlier versions do not name the business.
    const isOwn = stored?.userId === userId && (stored.shopId === undefined || stored.shopId === shopId);
    return isOwn && typeof stored.sessionId === 'string' ? stored.sessionId || null : null;
  } catch {
    return null;
  }
}

/** Without a session id the record goes. */
export function writeStoredSession(
  userId: string,
  sessionId: string | null,
  shopId: ShopId = null,
): Promise<void> {
  const record = sessionId ? JSON.stringify({ userId, shopId, sessionId }) : null;
  lastChange = lastChange.then(() => preferences.set(KEY, record));
  return lastChange;
}
