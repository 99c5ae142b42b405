const ID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;
const ID_LENGTH = 36;

/**
 * These name no record: the service looks for them just as it has written them. In a token, small and capital letters
 * differ.
 */
const KEPT_AS_WRITTEN = /^(?:.*token|captchaId|session_id|action_id|attachment_id)$/i;

/**
 * A reply of the service with the ids of its records in small letters. The service writes the same id sometimes in
 * small, sometimes in capital letters, and the app compares ids as plain texts. Changes records in place.
 */
export function plainIds<Reply>(reply: Reply): Reply {
  if (typeof reply === 'string') {
    return (reply.length === ID_LENGTH && ID.test(reply) ? reply.toLowerCase() : reply) as Reply;
  }
  if (typeof reply !== 'object' || !reply) return reply;
  for (const name of Object.keys(reply) as (keyof Reply)[]) {
    const value = reply[name];
    if (typeof value !== 'string' && typeof value !== 'object') continue;
    const plain = plainIds(value);
    if (plain !== value && !KEPT_AS_WRITTEN.test(String(name))) reply[name] = plain;
  }
  return reply;
}
