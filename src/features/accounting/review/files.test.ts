/*
 * Checks the parts that files are made of, without a screen: the CSV text and its escaping, the
 * file name, the reading of all turnover pages, and the server's workbook. The page tests use a
 * stubbed server, while the workbook tests replace the HTTP adapter to control raw bytes and
 * content type.
 */
import { api } from '@/core/http/services';
import { answerRequests } from '@/testing/server';
import { downloadServerExcel, EXPORT_PAGE_SIZE, fetchAllDocuments } from './api';
import { csvOf, stampedName } from './csv';

/**
 * Joins the pieces of the generator, so the tests see the file as a whole.
 */
const textOf = (rows: Record<string, string>[], header = 'شرح') =>
  [...csvOf([{ field: 'a', header }], rows, ({ a = '' }) => a)].join('');

test('a file begins with its byte order mark, and quotes what would break its lines', () => {
  expect(textOf([], 'الف,ب')).toBe('\ufeff"الف,ب"');
  // Line ends come before each row and not after it, so the file doesn't end in an empty line.
  // Spaces at the ends of a cell are kept.
  expect(textOf([{ a: ' x ' }, { a: 'a"b' }, { a: 'a\nb' }])).toBe('\ufeffشرح\r\n x \r\n"a""b"\r\n"a\nb"');
});

// Signed numbers must pass without an apostrophe: `-1,200` is only quoted, for its comma. `-2+3`
// gets one, as its second sign makes it no plain number. `\r=1` needs both, the apostrophe for its
// start and the quotes for its line break.
test.each([
  ['=1+1', "'=1+1"],
  ['@SUM(A1)', "'@SUM(A1)"],
  ['-2+3', "'-2+3"],
  ['+cmd', "'+cmd"],
  ['\t=1', "'\t=1"],
  ['\r=1', `"'\r=1"`],
  ['-', '-'],
  ['-۱٬۲۰۰', '-۱٬۲۰۰'],
  ['-1,200', '"-1,200"'],
  ['+98912', '+98912'],
  ['(۱۲)', '(۱۲)'],
])('a spreadsheet takes %j for data', (cell, written) =>
  expect(textOf([{ a: cell }])).toBe(`\ufeffشرح\r\n${written}`),
);

// Months count from 0 in `Date`, so month 0 must come out as 01.
test('a file is named after the local time', () =>
  expect(stampedName('گردش', new Date(2026, 0, 5, 7, 9), 'csv')).toBe('گردش 20260105-0709.csv'));

test('all pages of the turnover are read, and read again when lines have moved between them', async () => {
  // The first page tells of 3 lines beyond a full page and the second of 4. The totals differ, so
  // reading starts over: pages 1, 2, 1, 2, and one line more than at first.
  let total = EXPORT_PAGE_SIZE + 3;
  const sent = answerRequests({
    'POST document/detail': ({ body }) => {
      const { pageNumber } = body as { pageNumber: number };
      const from = (pageNumber - 1) * EXPORT_PAGE_SIZE;
      const count = Math.min(EXPORT_PAGE_SIZE, total - from);
      const list = Array.from({ length: count }, (_, index) => ({ documentId: from + index }));
      // Taken before the total grows, so that the first reply still tells the old count.
      const totalRecords = total;
      // Somebody writes a document after the first page was read.
      if (sent.length === 1) total += 1;
      // Only the first page describes the columns, and they must survive the reading of the
      // second.
      return { list, totalRecords, meta: pageNumber === 1 ? [{ field: 'a' }] : [] };
    },
  });
  const { rows, meta } = await fetchAllDocuments({ level: 5 });
  expect(sent.map(({ body }) => (body as { pageNumber: number }).pageNumber)).toEqual([1, 2, 1, 2]);
  expect(rows).toHaveLength(EXPORT_PAGE_SIZE + 4);
  // Each id equals its place, which proves that no line is missing, doubled or out of order after
  // the second reading.
  expect(rows.findIndex(({ documentId }, index) => Number(documentId) !== index)).toBe(-1);
  expect(meta).toHaveLength(1);
});

// The replies carry no `totalRecords`, so only the length of a page can tell the end: two full
// pages, then one of 7.
test('lines that the service has not counted are read to the first page that is not full', async () => {
  answerRequests({
    'POST document/detail': ({ body }) => ({
      list: Array((body as { pageNumber: number }).pageNumber < 3 ? EXPORT_PAGE_SIZE : 7).fill({
        documentId: 'a',
      }),
    }),
  });
  expect((await fetchAllDocuments({})).rows).toHaveLength(2 * EXPORT_PAGE_SIZE + 7);
});

describe('the workbook of the service', () => {
  const answer = (type: string, text: string) => {
    // Answers with bytes and a content type of the test's choice, always with status 200, so a
    // refusal can be known only from the type and the text.
    api.root.defaults.adapter = async (config) => ({
      config,
      data: new TextEncoder().encode(text).buffer,
      status: 200,
      statusText: '',
      headers: { 'content-type': type },
    });
    return downloadServerExcel({} as Parameters<typeof downloadServerExcel>[0]);
  };
  test('comes as bytes, with or without a name', async () => {
    const { bytes, disposition } = await answer('application/vnd.ms-excel', 'PK');
    // 0x50 and 0x4b are the letters PK; with no name in the headers the disposition is null.
    expect([[...bytes], disposition]).toEqual([[0x50, 0x4b], null]);
  });
  // A readable description is passed on as the error; text that is not JSON, or has no message,
  // gives the general one.
  test.each([
    ['{"success":false,"message":{"description":"ردیفی نیست"}}', 'ردیفی نیست'],
    ['<html>', 'دریافت فایل اکسل انجام نشد.'],
    ['{"message":null}', 'دریافت فایل اکسل انجام نشد.'],
  ])('is refused inside a successful reply: %s', (text, message) =>
    expect(answer('application/json; charset=utf-8', text)).rejects.toThrow(message),
  );
});
