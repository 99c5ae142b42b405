/*
 * Table-driven checks of the pure functions behind the text of an answer. Raw lines are first
 * parted into text and table blocks, a line of text is then sorted by its mark, and numbers, bold
 * parts and links are handled within a line. The last three groups turn links and records into
 * screens of the app, or into null. Nothing is shared between the cases but the helpers, so their
 * order does not matter.
 */
import { splitAnswer } from './answerBlocks';
import { inlineParts, markdownLineOf } from './markdownLines';
import { withOwnSigns } from './ownSigns';
import { recordRouteOf, textLinkRouteOf } from './recordRoutes';

/**
 * The header is fixed, so each case that expects a table has to begin it with the same two column
 * names. Parts override the empty lists.
 */
const table = (title: string, parts: object = {}) => ({
  kind: 'table',
  title,
  header: ['نام', 'مبلغ'],
  rows: [],
  totals: [],
  notes: [],
  ...parts,
});

// Blank lines at the edges of a text go and those inside stay. Within a table a row may have more
// cells than the header, a line without a separator becomes a note, and an empty line ends the
// table.
test.each<[string, string[], object[]]>([
  ['a text keeps its own lines', ['', 'یک', '', 'دو', ' '], [{ kind: 'text', text: 'یک\n\nدو' }]],
  ['a marker without a header is text', ['📊 فروش', 'هیچ'], [{ kind: 'text', text: '📊 فروش\nهیچ' }]],
  [
    'rows, both totals and notes',
    ['پیش', '📊 فروش: ', 'نام | مبلغ', 'الف | ۱ | ۹', 'ب', 'جمع: | ۱', 'جمع کل: | ۲', '', 'پس'],
    [
      { kind: 'text', text: 'پیش' },
      table('فروش', {
        rows: [['الف', '۱', '۹']],
        totals: [
          ['جمع:', '۱'],
          ['جمع کل:', '۲'],
        ],
        notes: ['ب'],
      }),
      { kind: 'text', text: 'پس' },
    ],
  ],
  [
    'one table ends where the next begins',
    ['📊 یک', 'نام | مبلغ', '📊 دو', 'نام | مبلغ'],
    [table('یک'), table('دو')],
  ],
])('an answer is parted: %s', (_, lines, blocks) => {
  expect(splitAnswer(lines.join('\n'))).toEqual(blocks);
});

// A heading needs a space after its signs and at most six of them. A number needs a space after
// its dot or bracket, or 12.5 would open a list.
test.each([
  ['  ', { kind: 'break' }],
  ['### تیتر', { kind: 'heading', text: 'تیتر' }],
  ['#تیتر', { kind: 'paragraph', text: '#تیتر' }],
  ['####### تیتر', { kind: 'paragraph', text: '####### تیتر' }],
  ['• مورد', { kind: 'bullet', text: 'مورد' }],
  ['**مهم** است', { kind: 'paragraph', text: '**مهم** است' }],
  ['۱۲) گام', { kind: 'number', marker: '۱۲', text: 'گام' }],
  ['12.5 درصد', { kind: 'paragraph', text: '12.5 درصد' }],
])('the line %j', (text, line) => {
  expect(markdownLineOf(text)).toEqual(line);
});

// One digit after the dot makes a decimal. The three digits of 12.500, the date and the address of
// a link stay as they are.
test.each([
  ['17.3% و 5 %', '17٫3٪ و 5٪'],
  ['۸۳.۷ میلیارد، ۲.۵ درصد', '۸۳٫۷ میلیارد، ۲٫۵ درصد'],
  ['12.500 ریال، 1405.01.02، [سند](/a?n=1.2%20b)', '12.500 ریال، 1405.01.02، [سند](/a?n=1.2%20b)'],
])('the numbers of %j', (text, shown) => {
  expect(withOwnSigns(text)).toBe(shown);
});

test('bold text and links within a line', () => {
  // A link label loses its bold marks, while a mark that is never closed stays in the text as
  // typed.
  expect(inlineParts('یک **دو** سه [**فاکتور** ۴](/a?id=4) **پنج')).toEqual([
    { bold: false, text: 'یک ' },
    { bold: true, text: 'دو' },
    { bold: false, text: ' سه ' },
    { bold: false, text: 'فاکتور ۴', link: '/a?id=4' },
    { bold: false, text: ' **پنج' },
  ]);
});

/**
 * Ends in a slash and has a path of its own, so the cases also cover the trimming of the root and
 * the match on whole path segments: /application does not count as /app.
 */
const PANEL = 'https://panel.test/app/';
const order = (id: string, kind: string) => ({ pathname: '/orders/[id]', params: { id, kind } });

// The id is decoded, so a%2Fb gives a/b. One that cannot be decoded makes decodeURIComponent
// throw, and idIn turns that into no id and so no route.
test.each([
  ['/accounting/documents/?id=a%2Fb', { pathname: '/documents/[id]', params: { id: 'a/b' } }],
  ['/accounting/incoming-receipt?x=1&id=5#top', { pathname: '/receipts/[id]', params: { id: '5' } }],
  ['/buyer/final-order-list?id=5', order('5', 'purchase')],
  ['/seller/final-seller-order-list?id=5', order('5', 'sale')],
  ['https://panel.test/app/accounting/documents?id=5', { pathname: '/documents/[id]', params: { id: '5' } }],
  ['https://panel.test.evil/app/accounting/documents?id=5', null],
  ['//evil.test/seller/final-order-list?id=5', null],
  ['https://panel.test/application/final-order-list?id=5', null],
  ['/seller/final-order-list', null],
  ['/seller/final-order-list?id=%E0%A4%A', null],
  ['/elsewhere?id=5', null],
])('the link %s', (target, route) => {
  expect(textLinkRouteOf(target, PANEL)).toEqual(route);
});

// Without a root only the shape of PANEL_PAGE decides: http or https, a host, and the known path
// directly after it. The extra /x before the list breaks that.
test.each([
  ['https://panel.test/accounting/documents?id=5', true],
  ['https://panel.test/seller/final-order-list?id=5', true],
  ['https://panel.test/x/final-order-list?id=5', false],
  ['mailto:a/accounting/documents?id=5', false],
])('where the panel is not named, %s is one of its pages: %s', (target, isPage) => {
  expect(!!textLinkRouteOf(target, '')).toBe(isPage);
});

// An id given by the record wins over the one in its url, and an empty one falls back to it:
// /x?id=6 gives 6. The url of another host yields no id at all, even for a known entity. An order
// without a path counts as a sale.
test.each([
  [{ entity: 'order', page_path: '/buyer/x', reference_id: '5' }, order('5', 'purchase')],
  [{ entity: 'order', reference_id: '5' }, order('5', 'sale')],
  [{ entity: 'invoice', reference_id: '', url: '/x?id=6' }, order('6', 'sale')],
  [{ entity: 'invoice', url: 'https://evil.test/x?id=6' }, null],
  [{ entity: 'invoice' }, null],
])('the record %j', (record, route) => {
  expect(recordRouteOf(record, PANEL)).toEqual(route);
});
