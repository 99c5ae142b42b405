/*
 * Covers the way from flat group lists to the category tree, and the helpers for brand cards and
 * title search. Trees are compared as short text outlines, so nesting, order and disabled marks
 * show in one string. The cases centre on irregular input: unknown parents, cycles, missing counts
 * and mixed types.
 */
import { itemTypeFor } from '../../orders/kinds';
import {
  brandScopeOf,
  type CategoryNode,
  catalogTreeOf,
  categorySubtitle,
  displayableBrands,
  normalizeForMatch,
} from './catalogTree';
import type { CatalogGroup } from './records';

/**
 * The id doubles as the title, so an outline can be read as ids. Without a patch there is no
 * `itemCount`, which counts as stocked.
 */
const group = (id: string, parent?: string, patch: Partial<CatalogGroup> = {}): CatalogGroup => ({
  groupItemId: id,
  masterGroupItemId: parent,
  description: id,
  ...patch,
});
/**
 * Takes all descendants in one flat list, whatever their depth; nesting comes from the parent ids.
 */
const root = (id: string, children: CatalogGroup[], patch: Partial<CatalogGroup> = {}) =>
  group(id, undefined, { ...patch, children });

/** Names with their children in brackets; disabled ones end in "-". */
const outline = (nodes: readonly CategoryNode[]): string =>
  nodes
    .map(({ title, disabled, children }) => {
      const below = children.length ? `(${outline(children)})` : '';
      return title + (disabled ? '-' : '') + below;
    })
    .join(' ');

test('links descendants, and hangs those of unknown parents under the root', () => {
  // `c` names a parent outside the list and `d` names none; both land beside `a`, which names the
  // root itself.
  const roots = [root('r', [group('a', 'r'), group('b', 'a'), group('c', 'elsewhere'), group('d')])];
  expect(outline(catalogTreeOf(roots, null, 'goods'))).toBe('r(a(b) c d)');
});

test('ends where groups name one another as parents', () => {
  // The second `a` is its own parent and is cut off below the first. `x` and `y` hang only from
  // each other, so the walk from the root never reaches them.
  const roots = [root('r', [group('a'), group('a', 'a'), group('x', 'y'), group('y', 'x')])];
  expect(outline(catalogTreeOf(roots, null, 'goods'))).toBe('r(a)');
});

test('shows the branch below the shallowest parts group', () => {
  // `deep` comes earlier in the list but lies one level further down than `p`. Codes match
  // regardless of case and outer spaces, and the matching group itself is left out.
  const roots = [
    root('r', [
      group('a', 'r'),
      group('deep', 'a', { code: 'PARTS' }),
      group('p', 'r', { code: ' parts ' }),
      group('q', 'p'),
    ]),
  ];
  expect(outline(catalogTreeOf(roots, null, 'goods'))).toBe('q');
});

test('keeps the roots of the kind', () => {
  const plain = [root('a', []), root('b', [])];
  expect(outline(catalogTreeOf(plain, null, 'goods'))).toBe('a b');
  expect(catalogTreeOf(plain, null, 'service')).toEqual([]);
  // One typed root is enough to make types count for all, so the untyped `a` drops out for both
  // kinds.
  const typed = [root('a', []), root('b', [], { itemType: itemTypeFor('service') })];
  expect(outline(catalogTreeOf(typed, null, 'service'))).toBe('b');
  expect(catalogTreeOf(typed, null, 'goods')).toEqual([]);
});

test('lends a category the nearest picture below it', () => {
  // `/c` climbs from `c` to `b`, `a` and `r`. `d` has nothing below it and stays without a
  // picture; it doesn't borrow from a sibling.
  const roots = [
    root('r', [group('a', 'r'), group('b', 'a'), group('c', 'b', { imagePath: '/c' }), group('d', 'r')]),
  ];
  const [top] = catalogTreeOf(roots, null, 'goods');
  expect([top?.imagePath, ...(top?.children ?? []).map(({ imagePath }) => imagePath)]).toEqual([
    '/c',
    '/c',
    null,
  ]);
});

test('lists categories without items last', () => {
  const roots = [
    root('r', [
      group('empty', 'r', { itemCount: 0 }),
      group('null', 'r', { itemCount: null }),
      group('some', 'r', { itemCount: 2 }),
      group('unknown', 'r'),
    ]),
  ];
  // Counts of 0 and null disable a category, a missing count doesn't. The original order survives
  // within both halves.
  expect(outline(catalogTreeOf(roots, null, 'goods'))).toBe('r(some unknown empty- null-)');
  // With brand groups given, their presence decides instead of the counts: `empty` is enabled
  // despite its 0, while `some` is disabled despite its 2.
  expect(outline(catalogTreeOf(roots, [root('r', [group('empty', 'r')])], 'goods'))).toBe(
    'r(empty null- some- unknown-)',
  );
  // An empty list is a chosen brand without items, unlike null, so everything is disabled.
  const [none] = catalogTreeOf(roots, [], 'goods');
  expect(categorySubtitle(none!, String)).toBe('بدون کالا');
  // The children are still disabled, so the subtitle counts none of the four.
  expect(categorySubtitle({ ...none!, disabled: false }, String)).toBe('0 زیردسته');
});

test('scopes the items of a brand card', () => {
  expect(brandScopeOf(null)).toBeNull();
  // A single market source id outweighs the kind of the card: its `sourceIds` are ignored and
  // `galleryOthersOnly` stays false.
  expect(brandScopeOf({ kind: 'others', key: 'o', marketSourceIds: ['m'], sourceIds: ['s'] })).toEqual({
    sellerItemsOnly: false,
    sourceIds: [],
    galleryOthersOnly: false,
    marketSourceIds: ['m'],
  });
  expect(brandScopeOf({ kind: 'brand', key: 'b', sourceIds: ['s'] })).toEqual({
    sellerItemsOnly: true,
    sourceIds: ['s'],
    galleryOthersOnly: false,
    marketSourceIds: [],
  });
  expect(displayableBrands([{ kind: 'others', key: 'o' }])).toEqual([]);
  expect(
    displayableBrands([
      { kind: 'others', key: 'o' },
      { kind: 'source', key: 's' },
    ]),
  ).toHaveLength(2);
});

test('searches titles without regard to letter forms and joiners', () => {
  // Arabic yeh, alef maksura and kaf become their Persian forms; the joiner and the two spaces
  // after it shrink to one space.
  expect(normalizeForMatch(' \u064A\u0649\u0643\u200C  A ')).toBe('\u06CC\u06CC\u06A9 a');
});
