/*
 * Checks how selected categories are reduced to the topmost ones, and which brand cards become
 * choices and with which fields.
 */
import type { FacetCategory } from '../../orders/items/uses';
import type { BrandCard } from './records';
import { brandChoicesOf, topMostCategories, validBrandCards } from './rules';

test('a selected category hides those below it', () => {
  const node = (id: string, title: string, ...children: FacetCategory[]) => ({ id, title, children });
  // Two roots with one child each: 'b' under 'a', and 'd' under 'c'.
  const tree = [node('a', 'a', node('b', 'b')), node('c', 'c', node('d', 'd'))];
  // 'b' is covered by its selected parent 'a'. 'd' stays, since 'c' above it is not selected.
  expect(topMostCategories(tree, new Set(['a', 'b', 'd']))).toEqual(['a', 'd']);
});

test('brand cards count when they name one market source at most', () => {
  const card = (patch: Partial<BrandCard>): BrandCard => ({
    kind: 'brand',
    key: 'k',
    logoPath: '/l',
    ...patch,
  });
  // In order: two market sources, a source with a blank key, one id written twice, no source at
  // all, and the others. The first two do not count.
  const cards = [
    card({ marketSourceIds: ['a', 'b'] }),
    card({ kind: 'source', key: ' ' }),
    card({ key: 'twice', marketSourceIds: ['a', ' a '], sourceIds: ['s'] }),
    card({ key: 'plain', logoPath: null }),
    card({ kind: 'others', key: 'others', sourceIds: ['s'] }),
  ];
  expect(validBrandCards(cards).map(({ key }) => key)).toEqual(['twice', 'plain', 'others']);
  // 'twice' ends with one market source after trimming and loses its `sourceIds`, while 'others'
  // has no market source and keeps them.
  expect(brandChoicesOf({ ownerNetworkId: 'store', cards })).toEqual([
    {
      key: 'twice',
      title: '',
      logoPath: '/l',
      sourceIds: [],
      galleryOthersOnly: false,
      marketSourceIds: ['a'],
    },
    {
      key: 'plain',
      title: '',
      logoPath: null,
      sourceIds: [],
      galleryOthersOnly: false,
      marketSourceIds: [],
    },
    {
      key: 'others',
      title: '',
      logoPath: '/l',
      sourceIds: ['s'],
      galleryOthersOnly: true,
      marketSourceIds: [],
    },
  ]);
});
