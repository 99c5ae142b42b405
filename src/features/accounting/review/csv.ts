import type { FlatColumn, TableRow } from '@/frame/tables/columns';

const BYTE_ORDER_MARK = '\ufeff';
const LINE_END = '\r\n';
/** How many rows are written in one go: on a phone they take a few milliseconds. */
const ROWS_OF_PIECE = 200;

const FORMULA_START = /^[=+\-@\t\r]/;
const NUMBER = /^[-+]?[\d۰-۹][\d۰-۹,٬.٫]*$/;

/** A spreadsheet would run a text that begins like a formula; an apostrophe keeps it a text. */
const asData = (cell: string) =>
  FORMULA_START.test(cell) && cell !== '-' && !NUMBER.test(cell) ? `'${cell}` : cell;

function csvCell(cell: string): string {
  const data = asData(cell);
  return /[",\r\n]/.test(data) ? `"${data.replaceAll('"', '""')}"` : data;
}

const csvLine = (cells: readonly string[]) => cells.map(csvCell).join(',');

/** A file that spreadsheets read as UTF-8, in pieces: there may be very many rows. */
export function* csvOf<Row extends TableRow>(
  columns: readonly FlatColumn[],
  rows: readonly Row[],
  cellText: (row: Row, column: FlatColumn) => string,
): Generator<string> {
  yield BYTE_ORDER_MARK + csvLine(columns.map(({ header }) => header));
  for (let from = 0; from < rows.length; from += ROWS_OF_PIECE) {
    yield rows
      .slice(from, from + ROWS_OF_PIECE)
      .map((row) => LINE_END + csvLine(columns.map((column) => cellText(row, column))))
      .join('');
  }
}

const twoDigits = (number: number) => String(number).padStart(2, '0');

/** A file name with the local time at which the file was made. */
export function stampedName(prefix: string, when: Date, extension: string): string {
  const day = [when.getFullYear(), when.getMonth() + 1, when.getDate()].map(twoDigits).join('');
  const time = [when.getHours(), when.getMinutes()].map(twoDigits).join('');
  return `${prefix} ${day}-${time}.${extension}`;
}
