const ID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;
const ID_LENGTH = 36;

/**
 * What the service has said, with its ids in small letters. It writes them in either case, and everywhere here one is told
 * from another by its text. Changes a record in place.
 */
export function plainIds<Said>(said: Said): Said {
  if (typeof said === 'string') {
    return (said.length === ID_LENGTH && ID.test(said) ? said.toLowerCase() : said) as Said;
  }
  if (typeof said !== 'object' || !said) return said;
  for (const name of Object.keys(said) as (keyof Said)[]) {
    const value = said[name];
    if (typeof value !== 'string' && typeof value !== 'object') continue;
    const plain = plainIds(value);
    // A secret is compared letter by letter.
    if (plain !== value && !/token$/i.test(String(name))) said[name] = plain;
  }
  return said;
}
