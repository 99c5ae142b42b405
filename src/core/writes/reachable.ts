import { api } from '../http/services';
import { sessionStore } from '../session/session';

const FIRST_WAIT_MS = 4_000;
const LONGEST_WAIT_MS = 60_000;

let waiting: Promise<void> | null = null;

async function untilAnswered() {
  const session = sessionStore.sessionId();
  for (let wait = FIRST_WAIT_MS; ; wait = Math.min(2 * wait, LONGEST_WAIT_MS)) {
    await new Promise((resolve) => setTimeout(resolve, wait));
    // Nobody waits for the data of an ended session.
    if (sessionStore.sessionId() !== session) return new Promise<void>(() => {});
    const answers = await api.sec.post('check', undefined, { background: true, silentError: true }).then(
      () => true,
      () => false,
    );
    if (answers) return;
  }
}

/** Resolves when the service answers again. What the phone says of the network comes late, or never. */
export function whenReachable(): Promise<void> {
  waiting ??= untilAnswered().finally(() => {
    waiting = null;
  });
  return waiting;
}
