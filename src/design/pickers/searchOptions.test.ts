/*
 * Tests how text is brought to its search form and how lists are filtered by it, including when
 * prepared texts may be reused.
 */
import { normalizeSearchText } from '@/core/text/searchText';
import { searchOptions } from './searchOptions';

// The first case covers Arabic letters, Persian and Arabic digits, capitals and surplus spaces at
// once.
it.each([
  ['  كالاي   ۱۲ ٣\tAB ', 'کالای 12 3 ab'],
  ['می‌خواهم', 'می‌خواهم'],
  ['الف\n\nب', 'الف ب'],
  [' ', ''],
])('normalises %j', (text, normalized) => {
  expect(normalizeSearchText(text)).toBe(normalized);
});

describe('searchOptions', () => {
  const goods = ['روغن موتور ۱۰', 'فیلتر روغن', 'لنت', 'پیش‌فروش Oil'].map((name) => ({ name }));
  // Gives the positions of the found items in `goods`, then the total: [[0], 2] means one returned
  // of two matches.
  const search = (query: string, limit = 60) => {
    const { items, total } = searchOptions(goods, query, (good) => good.name, limit);
    return [items.map((good) => goods.indexOf(good)), total];
  };

  // A blank query finds everything, and the order of words doesn't matter: '10 روغن' finds 'روغن
  // موتور ۱۰'.
  it.each([
    ['  ', [0, 1, 2, 3]],
    ['10 روغن', [0]],
    ['فيلتر', [1]],
    ['پیش فروش', [3]],
    ['OIL', [3]],
    ['نیست', []],
  ])('finds by %j', (query, found) => {
    expect(search(query)).toEqual([found, found.length]);
  });

  it('counts the matches beyond the limit', () => {
    expect(search('روغن', 1)).toEqual([[0], 2]);
    expect(search('', 1)).toEqual([[0], 4]);
    expect(search('', Number.POSITIVE_INFINITY)).toEqual([[0, 1, 2, 3], 4]);
  });

  it('searches the text that is asked for, and a list that has grown', () => {
    const list = [{ a: 'x', b: 'y' }];
    expect(searchOptions(list, 'x', (item) => item.a, 9).total).toBe(1);
    // The same array with another `textOf` must not reuse the texts prepared from `a`.
    expect(searchOptions(list, 'x', (item) => item.b, 9).total).toBe(0);
    const textOf = (item: { a: string }) => item.a;
    searchOptions(list, 'x', textOf, 9);
    // Growing the array in place changes its length from 1 to 2, which is enough to have the texts
    // prepared again.
    list.push({ a: 'x2', b: '' });
    expect(searchOptions(list, 'x', textOf, 9).total).toBe(2);
  });
});
