import type { ReactNode } from 'react';
import { useShownFailure } from '@/core/lastingFailure';
import { ErrorState } from '@/design/feedback/ErrorState';
import { isDenied } from './api';

type UnlessDeniedProps = {
  query: { error: unknown };
  denied: string;
  children: ReactNode;
};

/** In place of what somebody may not read, or no more. Nobody gets in by trying again. */
export function UnlessDenied({ query, denied, children }: UnlessDeniedProps) {
  const isOut = isDenied(query.error);
  useShownFailure(query.error, isOut, false);
  return isOut ? <ErrorState message={denied} /> : children;
}
