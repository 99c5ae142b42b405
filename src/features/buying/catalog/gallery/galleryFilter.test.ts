/*
 * Checks that a brand turned into a filter is recognised again as that brand, and that a filter
 * becomes the expected query and count. The brands below cover the three ways a brand can set its
 * part of the filter.
 */
import type { BrandChoice } from '../rules';
import { brandFilterOf, brandKeyOf, filterCountOf, galleryQueryOf, NO_FILTER } from './galleryFilter';

/**
 * Starts from a brand that sets nothing, so a test names just the fields that matter.
 */
const brand = (key: string, scope: Partial<BrandChoice>): BrandChoice => ({
  key,
  title: key,
  logoPath: 'logo',
  sourceIds: [],
  galleryOthersOnly: false,
  marketSourceIds: [],
  ...scope,
});
const BRANDS = [
  brand('one', { sourceIds: ['a', 'b'] }),
  brand('others', { galleryOthersOnly: true }),
  brand('source', { marketSourceIds: ['m'] }),
];

test('a brand of the strip is found again by its filter', () => {
  for (const choice of BRANDS) expect(brandKeyOf(brandFilterOf(choice), BRANDS)).toBe(choice.key);
  // The order of the ids does not matter, but a part of them, as in the next check, is not the
  // brand.
  expect(brandKeyOf({ ...NO_FILTER, sourceIds: ['b', 'a'] }, BRANDS)).toBe('one');
  expect(brandKeyOf({ ...NO_FILTER, sourceIds: ['a'] }, BRANDS)).toBeNull();
  expect(brandKeyOf(brandFilterOf(undefined), BRANDS)).toBeNull();
});

test('asks for the topmost categories, then for those of the vehicles', () => {
  const filter = {
    ...NO_FILTER,
    groupIds: ['brake', 'pad'],
    vehicles: ['v1,v2', 'brake'],
    marketSourceIds: ['m'],
  };
  const query = galleryQueryOf({
    kind: 'goods',
    ownerNetworkId: 'store',
    searchText: '',
    sort: 'popular',
    filter,
    categories: [{ id: 'brake', title: 'ترمز', children: [{ id: 'pad', title: 'لنت' }] }],
  });
  // 'pad' goes because it lies under 'brake', 'v1,v2' is split in two, and the 'brake' among the
  // vehicles is a repeat.
  expect(query.groupIds).toEqual(['brake', 'v1', 'v2']);
  expect(query.sellerItemsOnly).toBe(false);
  // 2 categories + 2 vehicle options + 1 for the market source. 'v1,v2' counts once, as one
  // option.
  expect(filterCountOf(filter)).toBe(5);
});
