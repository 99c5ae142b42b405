/** New for each request that may send an SMS. The server knows a repeated request by it, and sends no second SMS. */
export const newIdempotencyKey = (prefix: string): string =>
  `${prefix}:${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
