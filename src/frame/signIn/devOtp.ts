const LIFETIME_MS = 120_000;

/** Outside production the service answers a code request with the code; the sign-in screens offer it. */
let last: { mobile: string; code: string; at: number } | null = null;

export function setDevOtp(mobile: string, code: string | null, at = Date.now()): void {
  last = code ? { mobile, code, at } : null;
}

export function devOtpFor(mobile: string, now = Date.now()): string | null {
  return last?.mobile === mobile && now - last.at <= LIFETIME_MS ? last.code : null;
}

/** The code in the reply to a code request, where the reply is one. */
export function codeOfReply(reply: unknown): string | null {
  return typeof reply === 'string' || typeof reply === 'number' ? String(reply) : null;
}
