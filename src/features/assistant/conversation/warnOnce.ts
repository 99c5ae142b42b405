const warned = new Set<string>();

/** Off in the app's build; a host that develops with the kits turns it on. */
export const kitWarnings = { isOn: false };

/** Prints a warning for developers, once for each key. */
export function warnOnce(key: string, message: string): void {
  if (!kitWarnings.isOn || warned.has(key)) return;
  warned.add(key);
  console.warn(`[solvane] ${message}`);
}

export const resetWarnOnceCache = (): void => warned.clear();
