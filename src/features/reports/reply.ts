import { arrayOf, listOf } from '@/core/http/replies';
import type { ColumnMeta } from '@/frame/tables/columns';

/** What a report comes as: one record over the whole, the columns that it names, and its rows. */
export type Report<Summary, Row> = { header: Summary | null; columns: ColumnMeta[]; rows: Row[] };

export function readReport<Summary, Row>(reply: unknown): Report<Summary, Row> {
  const { header, meta, list } = (reply ?? {}) as Record<'header' | 'meta' | 'list', unknown>;
  return {
    header: listOf<Summary>(header)[0] ?? null,
    columns: arrayOf(meta),
    rows: arrayOf(list),
  };
}
