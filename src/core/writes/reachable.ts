import { api } from '../http/services';
import { sessionEnd, sessionStore } from '../session/session';

const FIRST_WAIT_MS = 4_000;
const LONGEST_WAIT_MS = 60_000;

let waiting: { session: number; answered: Promise<void> } | null = null;

async function untilAnswered(session: number) {
  for (let wait = FIRST_WAIT_MS; ; wait = Math.min(2 * wait, LONGEST_WAIT_MS)) {
    await new Promise((resolve) => setTimeout(resolve, wait));
    if (sessionStore.sessionId() !== session) return;
    const answers = await api.sec.post('check', undefined, { background: true, silentError: true }).then(
      () => true,
      () => false,
    );
    if (answers) return;
  }
}

/**
 * Resolves when the service answers again, or the session has ended. It asks the service itself, as the phone reports a
 * returning network late or never.
 */
export function whenReachable(): Promise<void> {
  const session = sessionStore.sessionId();
  if (waiting?.session === session) return waiting.answered;
  const mine = { session, answered: Promise.race([untilAnswered(session), sessionEnd()]) };
  waiting = mine;
  void mine.answered.then(() => {
    if (waiting === mine) waiting = null;
  });
  return mine.answered;
}
