/** A spreadsheet file with one sheet: a zip archive of a few XML files, none of them compressed. */
import { crc32 } from 'node:zlib';

/**
 * One pass over the text, so the & of a replacement is not escaped again: < becomes &#60; and
 * stays so.
 */
const escaped = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

const XML = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const MAIN = 'http://schemas.openxmlformats.org/spreadsheetml/2006/main';
const PACKAGE = 'http://schemas.openxmlformats.org/package/2006';
const OFFICE = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships';
const TYPE = 'application/vnd.openxmlformats-officedocument.spreadsheetml';

/**
 * Each relationship file holds a single entry, so the id can be fixed; the sheet element in
 * workbook.xml refers to the same rId1.
 */
const relation = (type: string, target: string) =>
  `${XML}<Relationships xmlns="${PACKAGE}/relationships"><Relationship Id="rId1" Type="${OFFICE}/${type}" Target="${target}"/></Relationships>`;

type Cell = string | number;

/**
 * Text stands in the cell itself, which spares the archive a separate part for shared strings.
 */
const cellOf = (cell: Cell) =>
  typeof cell === 'number'
    ? `<c><v>${cell}</v></c>`
    : `<c t="inlineStr"><is><t>${escaped(cell)}</t></is></c>`;

const sheetOf = (rows: readonly (readonly Cell[])[]) =>
  `${XML}<worksheet xmlns="${MAIN}"><sheetViews><sheetView rightToLeft="1" workbookViewId="0"/></sheetViews><sheetData>${rows
    .map((cells) => `<row>${cells.map(cellOf).join('')}</row>`)
    .join('')}</sheetData></worksheet>`;

/** A record of the archive: a signature, then numbers of two or four bytes. */
function record(signature: number, ...fields: readonly [size: 2 | 4, value: number][]): Buffer {
  const bytes = Buffer.alloc(4 + fields.reduce((length, [size]) => length + size, 0));
  bytes.writeUInt32LE(signature, 0);
  let at = 4;
  // writeUIntLE returns the place after the bytes it wrote, which is where the next field begins.
  // It throws when a value does not fit its size.
  for (const [size, value] of fields) at = bytes.writeUIntLE(value, at, size);
  return bytes;
}

function archiveOf(files: Readonly<Record<string, string>>): Buffer {
  const entries: Buffer[] = [];
  const directory: Buffer[] = [];
  let start = 0;
  for (const [path, text] of Object.entries(files)) {
    const [name, content] = [Buffer.from(path), Buffer.from(text)];
    // These fields stand alike in the header before a file and in its directory entry, so they are
    // built once. The length appears twice because an uncompressed file is stored at its full
    // size. Name and content are measured as buffers, in bytes and not characters.
    const shared: [2 | 4, number][] = [
      [2, 20],
      [2, 0],
      [2, 0],
      [4, 0x210000],
      [4, crc32(content)],
      [4, content.length],
      [4, content.length],
      [2, name.length],
      [2, 0],
    ];
    const entry = Buffer.concat([record(0x04034b50, ...shared), name, content]);
    // The directory entry needs the place where its file begins, so it is written before start
    // moves on. Files of 300 and 200 bytes, headers included, begin at 0 and 300.
    directory.push(record(0x02014b50, [2, 20], ...shared, [2, 0], [2, 0], [2, 0], [4, 0], [4, start]), name);
    entries.push(entry);
    start += entry.length;
  }
  const index = Buffer.concat(directory);
  const count = entries.length;
  // By now start is the length of all files together, and so the place of the directory: 500 in
  // that example.
  const end = record(
    0x06054b50,
    [2, 0],
    [2, 0],
    [2, count],
    [2, count],
    [4, index.length],
    [4, start],
    [2, 0],
  );
  return Buffer.concat([...entries, index, end]);
}

const workbookOf = (sheet: string, rows: readonly (readonly Cell[])[]): Buffer =>
  archiveOf({
    '[Content_Types].xml': `${XML}<Types xmlns="${PACKAGE}/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/xl/workbook.xml" ContentType="${TYPE}.sheet.main+xml"/><Override PartName="/xl/sheet.xml" ContentType="${TYPE}.worksheet+xml"/></Types>`,
    '_rels/.rels': relation('officeDocument', 'xl/workbook.xml'),
    'xl/_rels/workbook.xml.rels': relation('worksheet', 'sheet.xml'),
    'xl/workbook.xml': `${XML}<workbook xmlns="${MAIN}" xmlns:r="${OFFICE}"><sheets><sheet name="${escaped(sheet)}" sheetId="1" r:id="rId1"/></sheets></workbook>`,
    'xl/sheet.xml': sheetOf(rows),
  });

/** A workbook of one sheet, as a file to be kept under a name. */
export const workbookReply = (fileName: string, ...sheet: Parameters<typeof workbookOf>) =>
  new Response(new Uint8Array(workbookOf(...sheet)), {
    headers: {
      'content-type': 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
      'content-disposition': `attachment; filename="report.xlsx"; filename*=UTF-8''${encodeURIComponent(fileName)}`,
    },
  });
