const KEYWORDS = /-u(?:-[a-z\d]{2,8})+/;
const NUMBERING = /-nu((?:-[a-z\d]{3,8})*)(?=-|$)/;

/**
 * The locale's tag with a numbering system: the one given, else its own, else Latin digits. It works on the text of the
 * tag, for the phone's engine has no `Intl.Locale`.
 */
export function resolveNumberingLocale(
  locale: string = new Intl.NumberFormat().resolvedOptions().locale,
  numberingSystem?: string,
): string {
  const [tag = locale] = Intl.getCanonicalLocales(locale);
  const privateAt = tag.indexOf('-x-');
  const known = privateAt < 0 ? tag : tag.slice(0, privateAt);
  const keywords = KEYWORDS.exec(known)?.[0] ?? '-u';
  const system = numberingSystem ?? (NUMBERING.exec(keywords)?.[1]?.slice(1) || 'latn');
  const numbered = `${known.replace(KEYWORDS, '')}${keywords.replace(NUMBERING, '')}-nu-${system}`;
  const [canonical = numbered] = Intl.getCanonicalLocales(numbered + tag.slice(known.length));
  return canonical;
}
