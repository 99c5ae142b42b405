/*
 * Checks the table feature from its pure helpers up to the rendered component. The first tests
 * feed single cells, header presses, rows and chart specs to the helpers and compare exact
 * results, down to the coordinates of the drawn paths. The last ones render `StructuredTable` for
 * a signed-in buyer, press its controls and look at the router, the labels or the buttons that
 * remain.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { showInApp, signInBuyer } from '@/testing/render';
import { router } from '@/testing/router';
import { answerStreams } from '@/testing/stream';
import type { ChartSpec, StructuredTableData, TableRow } from '../protocol/records';
import { columnWidths, formatCell } from './cells';
import { chartDataOf, chartModesOf } from './chartData';
import { drawChart } from './chartDrawing';
import { StructuredTable } from './StructuredTable';
import { nextSort, sortRows } from './sorting';

// Jest hoists this call above the imports, so the component already gets the fake when its modules
// load.
jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));

// Text that reads as a number is regrouped and rounded, so '۱۲٬۵۰۰٫۷' gives ۱۲٬۵۰۱. Text that does
// not, such as '12,5' with its group of one digit, keeps its form and only has its digits changed.
// Percentages keep decimals, and 0.1 + 0.2 must not show its floating-point tail.
test.each([
  ['money', 1234.6, '۱٬۲۳۵'],
  ['money', '12,500 ریال', '۱۲٬۵۰۰'],
  ['money', '۱۲٬۵۰۰٫۷', '۱۲٬۵۰۱'],
  ['money', '-123456789012345', '-۱۲۳٬۴۵۶٬۷۸۹٬۰۱۲٬۳۴۵'],
  ['money', 'توافقی', 'توافقی'],
  ['money', '12,5', '۱۲,۵'],
  ['number', 12.5, '۱۳'],
  ['percent', 0.1 + 0.2, '۰٫۳٪'],
  ['number', '۱۲ از ۲۰', '۱۲ از ۲۰'],
  ['number', '12%', '۱۲٪'],
  ['text', '17.3% کمتر', '۱۷٫۳٪ کمتر'],
  ['percent', '12.5', '۱۲٫۵٪'],
  ['percent', -0.25, '-۰٫۲۵٪'],
  ['text', 'F-1405', 'F-۱۴۰۵'],
  ['text', 0, '۰'],
  ['number', '', '—'],
  ['unknown', null, '—'],
])('a cell of type %s shows %j as %s', (type, value, text) => {
  expect(formatCell({ type }, value)).toBe(text);
});

const AMOUNT = { key: 'v', label: 'مبلغ', type: 'money' };
const NAME = { key: 'name', label: 'نام', type: 'text' };
/**
 * One row for each value, under the key `v` that `AMOUNT` and `SPEC` read.
 */
const rowsOf = (...values: unknown[]): TableRow[] => values.map((v) => ({ v }));

test('a header is pressed through its orders', () => {
  const down = nextSort(null, AMOUNT);
  const up = nextSort(down, AMOUNT);
  expect([down, up, nextSort(up, AMOUNT)]).toEqual([
    { key: 'v', direction: 'desc' },
    { key: 'v', direction: 'asc' },
    null,
  ]);
  // Pressing another column starts afresh instead of continuing the old cycle. A text column
  // begins with 'asc', so its second press already ends the sorting.
  const names = nextSort(down, NAME);
  expect([names, nextSort(names, NAME)]).toEqual([{ key: 'name', direction: 'asc' }, null]);
});

// The two missing values keep their input order at the end of both lists, because the sort is
// stable and the direction is not applied to them.
test.each([
  ['asc', [9, '۱۲', '1,250', 'آب', 'پنیر', '', null]],
  ['desc', ['پنیر', 'آب', '1,250', '۱۲', 9, '', null]],
] as const)('rows are sorted by value, %s', (direction, sorted) => {
  const rows = rowsOf('پنیر', '', '1,250', 'آب', null, 9, '۱۲');
  expect(sortRows(rows, { key: 'v', direction }).map(({ v }) => v)).toEqual(sorted);
});

test('columns are as wide as their longest text, within limits', () => {
  const table = (value: unknown, total = {}) => ({ columns: [NAME, AMOUNT], rows: rowsOf(value, 1), total });
  // A short column is held at the minimum of 96. Thirty letters would need 30 * 9 + 24 = 294 and
  // are cut to 260.
  expect(columnWidths(table(5))).toEqual([96, 96]);
  expect(columnWidths(table('x'.repeat(30)))[1]).toBe(260);
  // The total counts too: twelve digits and three separators make 15 characters, wider than the 5
  // and the 1 in the rows.
  expect(columnWidths(table(5, { v: 123456789012 }))[1]).toBe(15 * 9 + 24);
});

const SPEC: ChartSpec = {
  type: 'pie',
  types: ['bar', 'pie', 'cloud', 'radar', 'stacked_bar'],
  x: 'name',
  series: [{ key: 'v', label: 'مبلغ' }],
};
const dataOf = (values: unknown[], series = SPEC.series) =>
  chartDataOf({ columns: [AMOUNT] }, rowsOf(...values), { ...SPEC, series });
const TWO = [...SPEC.series, { key: 'w', label: 'سود' }];

// The spec's own `type` comes first when the data allows it, then the rest in the order of
// `types`; 'cloud' is never offered. The '-3' shows that numbers written as text count as well.
test.each([
  ['all that fit one series', dataOf([1, 2, 3]), ['pie', 'bar', 'radar']],
  ['no pie of a loss', dataOf([1, 2, '-3']), ['bar', 'radar']],
  ['no radar of two', dataOf([1, 2]), ['pie', 'bar']],
  ['nothing round of thirteen', dataOf(Array(13).fill(1)), ['bar']],
  ['stacked bars of two series', dataOf([1, 2], TWO), ['bar', 'stacked_bar']],
])('the kinds of a chart: %s', (_, data, kinds) => {
  expect(chartModesOf(SPEC, data)).toEqual(kinds);
});

describe('a drawing', () => {
  const draw = (kind: Parameters<typeof drawChart>[0], values: unknown[], chosen: number | null = null) =>
    drawChart(kind, { ...dataOf(values), width: 324, chosen });

  it('breaks its line where a value is missing', () => {
    // A height of 180 stands for 1000, so 500 lies at 192 - 90 = 102 and 250 at 192 - 45 = 147.
    // The missing value keeps its place at x = 112, and the path starts again with an M after it.
    const [line] = draw('line', ['1,000', null, '۵۰۰', 250]).shapes;
    expect(line?.path).toBe('M12 12M212 102L312 147');
  });

  it('hangs negative bars below zero and dims those that were not chosen', () => {
    const { shapes, categoryAt } = draw('bar', [20, -10], 1);
    // The range from -10 to 20 covers 180, six for each unit, which puts zero at 12 + 120 = 132.
    // Each category is 150 wide and its bar takes 105 of that.
    expect(shapes.map(({ path, opacity }) => [path, opacity])).toEqual([
      ['M34.5 12h105v120h-105z', 0.35],
      ['M184.5 132h105v60h-105z', undefined],
      ['M12 132H312', 0.2],
    ]);
    expect([categoryAt(20, 100), categoryAt(300, 5)]).toEqual([0, 1]);
  });

  it('finds the slice of a pie that was pressed', () => {
    const { shapes, categoryAt } = draw('pie', [1, 0, 3]);
    // The zero gets no slice, yet the third value keeps fill 2, so colours and presses follow the
    // category and not the position among the shapes.
    expect(shapes.map(({ fill }) => fill)).toEqual([0, 2]);
    expect([categoryAt(200, 70), categoryAt(120, 110), categoryAt(2, 2)]).toEqual([0, 2, null]);
  });

  it.each(['line', 'area', 'bar', 'stacked_bar', 'pie', 'radar'] as const)(
    'copes with nothing: %s',
    (kind) => {
      for (const values of [[], [null], [0, 0, 0]]) {
        const { shapes } = draw(kind, values);
        // JSON writes a NaN or Infinite number as null, while inside a path string it stays
        // spelled out; the pattern catches both.
        expect(JSON.stringify(shapes)).not.toMatch(/NaN|Infinity|null/);
      }
    },
  );
});

const TABLE: StructuredTableData = {
  title: 'فاکتورها',
  columns: [NAME, AMOUNT],
  rows: [
    { name: 'الف', v: 1, _links: { name: { entity: 'invoice', reference_id: 'o1' } } },
    { name: 'ب', v: 20 },
  ],
  default_view: 'chart',
  chart: null,
};
const show = (table = TABLE) => showInApp(<StructuredTable testID="t" table={table} />);

beforeEach(() => signInBuyer());

test('a linked cell of the large table closes it and opens the record', async () => {
  await show();
  // `default_view` asks for a chart, but without a `chart` there is nothing to switch to.
  expect(screen.queryByTestId('t-view-chart')).toBeNull();
  await fireEvent.press(screen.getByTestId('t-expand'));
  // The card stays mounted behind the window, so the label is found twice and the second match is
  // the one in the window.
  const [, inWindow] = screen.getAllByLabelText('باز کردن الف');
  await fireEvent.press(inWindow!);
  expect(router.push).toHaveBeenCalledWith({ pathname: '/orders/[id]', params: { id: 'o1', kind: 'sale' } });
});

test('what was chosen stays when the row of the card is drawn anew', async () => {
  // Both renders get this same object, a copy so that the choice does not reach tests that use
  // `TABLE`.
  const table = { ...TABLE };
  await show(table);
  await fireEvent.press(screen.getByLabelText('مرتب‌سازی بر اساس مبلغ'));
  await screen.unmount();
  await show(table);
  expect(screen.getByText('مبلغ ▼')).toBeOnTheScreen();
});

test('a service without workbooks is asked once; any other failure can be tried again', async () => {
  let status = 500;
  // The callback reads `status` for each request, so assigning it later changes the replies that
  // follow.
  answerStreams(() => ({ status, json: {} }));
  await show({ ...TABLE });
  await fireEvent.press(screen.getByTestId('t-xlsx'));
  await fireEvent.press(await screen.findByTestId('t-xlsx'));
  status = 404;
  await act(async () => {});
  await fireEvent.press(await screen.findByTestId('t-xlsx'));
  await act(async () => {});
  expect(screen.queryByTestId('t-xlsx')).toBeNull();
});
