let isWanted = false;

/** Notes whether the sign-in asked for a password to be set. */
export function notePasswordSetup(value: unknown): void {
  isWanted = Boolean(value);
}

/** Gives the note once. */
export function takePasswordSetup(): boolean {
  const taken = isWanted;
  isWanted = false;
  return taken;
}
