import { sharing } from '@/platform/sharing';
import {
  amountText,
  codeText,
  columnText,
  displayValue,
  filterRowsBySearch,
  flattenMeta,
  jalaliText,
} from './columns';
import { fileNameOfDisposition, safeFileName, shareFile } from './shareFile';

const mockWritten: [string, number[], string][] = [];
jest.mock('@/platform/files', () => ({
  files: {
    writeToCache: async (name: string, content: Iterable<Uint8Array>, mimeType: string) => {
      mockWritten.push([name, [...content].flatMap((piece) => [...piece]), mimeType]);
      return { uri: `file:///cache/${name}`, name, mimeType };
    },
  },
}));
jest.mock('@/platform/sharing', () => ({
  sharing: { isAvailable: jest.fn(async () => true), share: jest.fn() },
}));

test('the columns of groups are named after the group that they lie in', () => {
  const meta = [
    null,
    { field: 'code', headerName: 'کد', children: [] },
    { headerName: 'بدون فیلد' },
    {
      headerName: 'بیرونی',
      children: [{ headerName: 'مانده', children: [{ field: 'a', headerName: 'بدهکار' }, { field: 'b' }] }],
    },
    { children: [{ field: 'c' }] },
  ];
  expect(flattenMeta(meta)).toEqual([
    { field: 'code', header: 'کد' },
    { field: 'a', header: 'مانده · بدهکار' },
    { field: 'b', header: 'مانده · b' },
    { field: 'c', header: 'c' },
  ]);
  expect(flattenMeta(undefined)).toEqual([]);
});

test.each([
  [{ v: 5, vStr: 'پنج', vstr: 'five' }, 'پنج'],
  [{ v: 5, vStr: null, vstr: 'five' }, 'five'],
  [{ v: 1234.5, vStr: '', vstr: 'five' }, '۱۲۳۴.۵'],
  [{}, '—'],
  [{ v: '' }, '—'],
  [{ v: 0 }, '۰'],
  [{ v: false }, 'خیر'],
  [{ v: 'true' }, 'بله'],
  [{ v: '05/11/1403' }, '05/11/1403'],
  [{ v: '2025-03-21' }, '۱۴۰۴/۰۱/۰۱'],
  [{ v: '2025-03-21T14:05:09' }, '۱۴۰۴/۰۱/۰۱ ۱۴:۰۵'],
  [{ v: '2025-03-21 14:05' }, '۱۴۰۴/۰۱/۰۱ ۱۴:۰۵'],
  [{ v: '2025-13-41' }, '—'],
])('the cell of %j', (row, text) => expect(codeText(row, 'v')).toBe(text));

test('amounts are grouped, other numbers are not', () => {
  const row = { v: 1234567 };
  expect(amountText(row, 'v')).toBe('۱٬۲۳۴٬۵۶۷');
  expect(columnText(row, { field: 'v', header: 'مبلغ کل' })).toBe('۱٬۲۳۴٬۵۶۷');
  expect(columnText(row, { field: 'v', header: 'شماره' })).toBe('۱۲۳۴۵۶۷');
  expect(displayValue(row, 'v', (value) => `#${value}`)).toBe('#1234567');
  expect(jalaliText(null)).toBe('—');
});

test('a search finds the rows that hold all its words, in any field and either spelling', () => {
  const rows = [
    { code: 1203, name: 'علی' },
    { code: 7, name: null },
  ];
  const columns = [
    { field: 'code', header: '' },
    { field: 'name', header: '' },
  ];
  const find = (search: string) => filterRowsBySearch(rows, columns, search);
  expect(find('علي  ۱۲')).toEqual([rows[0]]);
  expect(find('علی 7')).toEqual([]);
  expect(find('null')).toEqual([]);
  expect(find('  ')).toEqual(rows);
  expect(find('  ')).not.toBe(rows);
});

test.each([
  [undefined, 'گزارش.xlsx'],
  ['attachment; filename="a:b.xlsx"', 'a b.xlsx'],
  ["attachment; filename=x.xlsx; filename*=UTF-8''%DA%AF%D8%B1%D8%AF%D8%B4.xlsx", 'گردش.xlsx'],
  ["attachment; filename*=UTF-8''%E0%A4%A; filename=plain.xlsx", 'plain.xlsx'],
  ["attachment; filename*=UTF-8''%2E%2E%2Fdatabases%2Fx", '.. databases x'],
  ["attachment; filename*=UTF-8''%2E%2E", 'گزارش.xlsx'],
])('the file name of %s', (header, name) => expect(fileNameOfDisposition(header, 'گزارش.xlsx')).toBe(name));

test('no name leads out of the cache folder, whoever shares the file', async () => {
  const names = ['../shared_prefs/a.xml', '..', '.', 'a\\b/c', ' / ', 'فاکتور.html'];
  for (const name of names) await shareFile('ب', name, 'text/html');
  expect(mockWritten.map(([name]) => name)).toEqual([
    '.. shared_prefs a.xml',
    'file',
    'file',
    'a b c',
    'file',
    'فاکتور.html',
  ]);
  expect(mockWritten[0]?.[1]).toEqual([0xd8, 0xa8]);
  expect(safeFileName('...', 'x')).toBe('x');
});

test('a phone without a share sheet says so', async () => {
  jest.mocked(sharing.isAvailable).mockResolvedValueOnce(false);
  await expect(shareFile('', 'a.csv', 'text/csv')).rejects.toThrow('اشتراک‌گذاری فایل');
});
