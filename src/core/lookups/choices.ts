/** One of the things that a form chooses from. */
export type Choice = { value: string; label: string };

type ReplyRow = Record<string, string | number | null | undefined>;

const NAMELESS = '—';

/** The lists name their fields differently. Of `ids` and of `names`, the first field that a row has counts. */
export const choicesOf = (
  rows: readonly ReplyRow[],
  ids: readonly string[],
  names: readonly string[],
): Choice[] =>
  rows.flatMap((row) => {
    const textOf = (fields: readonly string[]) =>
      fields.map((field) => row[field] ?? '').find((text) => text !== '');
    const id = textOf(ids);
    return id === undefined ? [] : [{ value: String(id), label: String(textOf(names) ?? NAMELESS) }];
  });
