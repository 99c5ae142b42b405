import { secondsLeft } from '../signIn/rules';

/** A code that was sent for a change of password. */
export type PasswordFlow = {
  mobile: string;
  sentAt: number;
  devOtp: string | null;
  /** A password whose change got no answer: the code may have been used up for it. */
  unsettled?: string;
};

/** Outlives the screen, so that a user who leaves it to read the SMS finds the code step again. */
let current: PasswordFlow | null = null;

export function getPasswordFlow(mobile: string): PasswordFlow | null {
  return current?.mobile === mobile ? current : null;
}

export function setPasswordFlow(flow: PasswordFlow | null): void {
  current = flow;
}

export function remainingSeconds(flow: PasswordFlow | null, now = Date.now()): number {
  return flow ? secondsLeft(flow.sentAt, now) : 0;
}
