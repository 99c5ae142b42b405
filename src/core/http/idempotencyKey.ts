/** New for each request, so that the server knows a repeated one and sends no second SMS. */
export const newIdempotencyKey = (prefix: string): string =>
  `${prefix}:${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;
