/*
 * Reads a document's header and its journal from the finance service, each with a POST that the
 * given signal can abort. The journal reply is split into flat columns, without those that only
 * hold controls, and a list of rows, so that a screen can draw each row by walking the columns.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { type ColumnMeta, type FlatColumn, flattenMeta, type TableRow } from '@/frame/tables/columns';

export type AccountingDocument = {
  documentNoStr?: string | null;
  tempRegNumber?: string | number | null;
  regDate?: string | null;
  description?: string | null;
  /** In Rial, or as the server writes it. */
  amount?: number | string | null;
  author?: string | null;
  status?: string | null;
};

export type Journal = { columns: FlatColumn[]; rows: TableRow[] };

const CONTROLS = ['action', 'actions'];

/** Null for a document that does not exist. */
export async function fetchDocumentHeader(
  documentId: string,
  signal?: AbortSignal,
): Promise<AccountingDocument | null> {
  const { data } = await api.fin.post<AccountingDocument | null>('document/byId', { documentId }, { signal });
  // An undefined reply becomes null because TanStack Query takes undefined from a query function
  // for an error.
  return data ?? null;
}

export async function fetchDocumentJournal(documentId: string, signal?: AbortSignal): Promise<Journal> {
  const { data } = await api.fin.post<{ meta?: ColumnMeta[] } | null>(
    'journal/doc',
    { documentId },
    { signal },
  );
  return {
    columns: flattenMeta(data?.meta).filter(({ field }) => !CONTROLS.includes(field)),
    rows: listOf(data),
  };
}
