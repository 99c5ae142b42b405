/** The phone's engine, Hermes, which has less than this browser. `scripts/hermes.grit` tells lint the same. */

const LACKING: [owner: object, names: string[]][] = [
  [globalThis, ['Temporal']],
  [Array, ['fromAsync']],
  [Array.prototype, ['toSorted']],
  [Map.prototype, ['getOrInsert', 'getOrInsertComputed']],
  [WeakMap.prototype, ['getOrInsert', 'getOrInsertComputed']],
  [Uint8Array, ['fromBase64']],
  [Uint8Array.prototype, ['toBase64', 'setFromBase64']],
  [RegExp, ['escape']],
  [
    Intl,
    [
      'PluralRules',
      'RelativeTimeFormat',
      'Locale',
      'DisplayNames',
      'ListFormat',
      'Segmenter',
      'DurationFormat',
    ],
  ],
  [Intl.DateTimeFormat.prototype, ['formatRange', 'formatRangeToParts']],
  [Intl.NumberFormat.prototype, ['formatRange', 'formatRangeToParts']],
];

/** Names that the app must not find either: it would work here alone, or take the phone for a browser. */
export const ONLY_IN_BROWSERS = [
  'document',
  'location',
  'history',
  'localStorage',
  'sessionStorage',
  'indexedDB',
  'crypto',
  'getComputedStyle',
  'matchMedia',
  'DOMMatrix',
  'DOMParser',
  'Image',
  'MessageChannel',
  'Worker',
].join();

/** So that whoever calls what a phone lacks fails here as well: our own code, and the libraries. */
export function takeAwayWhatHermesLacks(): void {
  for (const [owner, names] of LACKING) for (const name of names) Reflect.deleteProperty(owner, name);
}
