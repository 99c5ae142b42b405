import { ApiError } from '@/core/envelope';

/** What the service said of a failure; `fallback` where it said nothing. */
export const failureText = (error: unknown, fallback: string): string =>
  error instanceof ApiError ? error.message : fallback;
