/**
 * Cuts an answer into blocks of text and tables, in the order they are written. A table starts at
 * a line with the marker, if the line after it contains the separator, and ends before the next
 * empty line or marker, or with the answer. Within it, lines without a separator become notes, and
 * rows whose first cell ends in a colon become totals. A marked line without such a header remains
 * text.
 */
export type TableBlock = {
  kind: 'table';
  title: string;
  /** As many cells as the table has columns. */
  header: readonly string[];
  rows: readonly (readonly string[])[];
  totals: readonly (readonly string[])[];
  notes: readonly string[];
};
export type AnswerBlock = { kind: 'text'; text: string } | TableBlock;

const MARKER = '📊 ';
const SEPARATOR = ' | ';

const cellsOf = (line: string) => line.split(SEPARATOR).map((cell) => cell.trim());

function tableOf(title: string, header: string, body: readonly string[]): TableBlock {
  const cells = body.filter((line) => line.includes(SEPARATOR)).map(cellsOf);
  const isTotal = ([first = '']: readonly string[]) => first.endsWith(':');
  return {
    kind: 'table',
    title: title.slice(MARKER.length).replace(/:\s*$/, '').trim(),
    header: cellsOf(header),
    rows: cells.filter((row) => !isTotal(row)),
    totals: cells.filter(isTotal),
    notes: body.filter((line) => !line.includes(SEPARATOR)).map((line) => line.trim()),
  };
}

/** Parts the text of an answer into what is read and the tables that are written in it. */
export function splitAnswer(answer: string): AnswerBlock[] {
  const lines = answer.split('\n');
  const blocks: AnswerBlock[] = [];
  let textStart = 0;
  const endText = (end: number) => {
    const text = lines.slice(textStart, end).join('\n').trim();
    if (text) blocks.push({ kind: 'text', text });
  };
  let index = 0;
  while (index < lines.length) {
    const [line = '', header] = lines.slice(index, index + 2);
    if (!line.startsWith(MARKER) || !header?.includes(SEPARATOR)) {
      index += 1;
      continue;
    }
    // The text before the table has to be added first, while textStart still points to its
    // beginning.
    endText(index);
    const isEnd = (each: string, at: number) => at > index + 1 && (!each.trim() || each.startsWith(MARKER));
    const end = lines.findIndex(isEnd);
    const next = end < 0 ? lines.length : end;
    blocks.push(tableOf(line, header, lines.slice(index + 2, next)));
    index = next;
    textStart = next;
  }
  endText(lines.length);
  return blocks;
}
