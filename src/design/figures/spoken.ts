/** What a screen reader says of an element that shows one figure: its texts, without the missing ones. */
export function spokenLabel(...texts: (string | null | undefined)[]): string {
  return texts.filter(Boolean).join('، ');
}
