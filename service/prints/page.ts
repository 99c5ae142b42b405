/** A printed page: who gives what to whom, how much of it, and what it comes to. */
import { html } from 'hono/html';
import { formatMoney } from '../../src/design/format/money';

/**
 * A value that is null, undefined or blank leaves the whole fact unprinted; a number is formatted
 * as an amount.
 */
export type Fact = readonly [name: string, value: string | number | null | undefined];
/**
 * Each row needs as many cells as there are columns. The row number is not among them, since
 * sheetOf adds it in front.
 */
export type Document = {
  title: string;
  facts: readonly Fact[];
  parties: readonly { title: string; facts: readonly Fact[] }[];
  columns: readonly string[];
  /** Numbers are written as amounts. */
  rows: readonly (readonly (string | number)[])[];
  sums: readonly Fact[];
  note?: string | null;
};

/** What is cut to fit a parcel is no sheet of paper. */
const ROLLS: ReadonlyMap<string, string> = new Map([
  ['label', '100mm 150mm'],
  ['r80', '80mm 200mm'],
]);

/** The second letter-and-number of a page size tells how the paper lies: a4l, a4p, a5lu ... */
function paperOf(pageSize: string): string {
  // Anchored at the start only, so trailing letters are ignored: a5lu gives a5 and l, thus a5
  // landscape. What matches nothing becomes a4 landscape. The raw text itself never gets into the
  // style, only a matched size or one from ROLLS.
  const [, size, turn] = /^(a\d)([lp])/.exec(pageSize) ?? [];
  return ROLLS.get(pageSize) ?? `${size ?? 'a4'} ${turn === 'p' ? 'portrait' : 'landscape'}`;
}

/** Codes keep their Latin digits, and read from left to right among the Persian words. */
const cell = (value: string | number) =>
  html`<bdi>${typeof value === 'number' ? formatMoney(value) : value}</bdi>`;
/**
 * Compared value by value because a plain truth test would also drop zero, and a VAT of 0 has to
 * be printed.
 */
const isKnown = ([, value]: Fact) => value !== null && value !== undefined && value !== '';
const factsOf = (facts: readonly Fact[]) =>
  facts.filter(isKnown).map(([name, value]) => html`<p><span>${name}:</span> ${cell(value ?? '')}</p>`);

/**
 * The html helper escapes plain strings and keeps nested html results as they are, so markup must
 * be passed as a template and never as a string.
 */
const sheetOf = ({ title, facts, parties, columns, rows, sums, note }: Document) => html`<section>
  <header>
    <h1>${title}</h1>
    <div>${factsOf(facts)}</div>
  </header>
  <div class="parties">
    ${parties.map((party) => html`<div><h2>${party.title}</h2>${factsOf(party.facts)}</div>`)}
  </div>
  <table>
    <thead>
      <tr><th>ردیف</th>${columns.map((name) => html`<th>${name}</th>`)}</tr>
    </thead>
    <tbody>
      ${rows.map(
        (
          row,
          index,
        ) => html`<tr><td>${cell(index + 1)}</td>${row.map((value) => html`<td>${cell(value)}</td>`)}</tr>
      `,
      )}
    </tbody>
  </table>
  <div class="sums">${factsOf(sums)}</div>
  ${note ? html`<p class="note">${note}</p>` : ''}
</section>`;

/**
 * Each document starts on a new sheet, and the last one sets no break, which would add a blank
 * page. Long tables repeat their head on every page and do not split a row. The sizes in ROLLS get
 * narrower margins and smaller type. With no documents the title is blank.
 */
export const pageOf = (documents: readonly Document[], pageSize: string) => html`<!doctype html>
<html lang="fa" dir="rtl">
  <head>
    <meta charset="utf-8" />
    <title>${documents[0]?.title ?? ''}</title>
    <style>
      @page { size: ${paperOf(pageSize)}; margin: ${ROLLS.has(pageSize) ? 4 : 12}mm; }
      body { margin: 0; font: ${ROLLS.has(pageSize) ? 8 : 10}pt Vazirmatn, Tahoma, sans-serif; }
      section { break-after: page; }
      section:last-child { break-after: auto; }
      header, .parties { display: flex; flex-wrap: wrap; justify-content: space-between; gap: 2mm 6mm; }
      h1 { font-size: 1.5em; margin: 0; }
      h2 { font-size: 1em; margin: 0 0 1mm; }
      p { margin: 0 0 1mm; }
      p span { color: #555; }
      .parties { margin: 3mm 0; }
      .parties > div { flex: 1 1 60mm; border: 1px solid #999; padding: 2mm; }
      table { width: 100%; border-collapse: collapse; }
      thead { display: table-header-group; }
      tr, .sums { break-inside: avoid; }
      th, td { border: 1px solid #999; padding: 1.5mm; text-align: start; }
      th { background: #eee; }
      .sums { margin: 3mm 0; margin-inline-start: auto; width: max-content; max-width: 100%; }
      .note { border-top: 1px solid #999; padding-top: 2mm; white-space: pre-line; }
    </style>
  </head>
  <body>
    ${documents.map(sheetOf)}
  </body>
</html>`;
