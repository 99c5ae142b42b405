/*
 * Loads the header and the journal of a document as two queries, so that each is cached, fails and
 * is refetched on its own.
 */
import { useQuery } from '@tanstack/react-query';
import { MINUTE_MS, useShopId } from '@/core/queries';
import { documentsKeys } from '../keys';
import { fetchDocumentHeader, fetchDocumentJournal } from './api';

/**
 * A failure shows at once and is left to the user to retry. Data younger than a minute is reused
 * when the screen opens again.
 */
const SHARED = { staleTime: MINUTE_MS, retry: false } as const;

export function useDocument(id: string) {
  const shop = useShopId();
  return {
    header: useQuery({
      ...SHARED,
      queryKey: documentsKeys.header(shop, id),
      queryFn: ({ signal }) => fetchDocumentHeader(id, signal),
    }),
    journal: useQuery({
      ...SHARED,
      queryKey: documentsKeys.journal(shop, id),
      queryFn: ({ signal }) => fetchDocumentJournal(id, signal),
    }),
  };
}
