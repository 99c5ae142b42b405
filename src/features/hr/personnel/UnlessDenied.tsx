import type { ReactNode } from 'react';
import { useLastingFailure } from '@/core/lastingFailure';
import { ErrorState } from '@/design/feedback/ErrorState';
import { isDenied } from './api';

type UnlessDeniedProps = {
  query: Parameters<typeof useLastingFailure>[0];
  denied: string;
  children: ReactNode;
};

/** In place of what somebody may not read, or no more. Nobody gets in by trying again. */
export function UnlessDenied({ query, denied, children }: UnlessDeniedProps) {
  const isOut = isDenied(query.error);
  useLastingFailure(query, isOut, false);
  return isOut ? <ErrorState message={denied} /> : children;
}
