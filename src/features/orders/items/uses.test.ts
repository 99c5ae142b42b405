/*
 * Checks how uses are picked from the category tree, how vehicles are merged into options and how
 * untyped input is read. The tests of the first group share one small index, built once from a
 * tree with a foreign root, two makers' models of the same title and one place of use.
 */
import type { FacetCategory } from './uses';
import { usesIndex, usesOf, vehicleChoices, vehicleOptions, vehiclesFrom } from './uses';

describe('uses of an item', () => {
  const node = (id: string, title: string, ...children: FacetCategory[]) => ({ id, title, children });
  // The spaces around the root's title check that titles are trimmed before they are compared.
  const index = usesIndex([
    node('other', 'لوازم', node('x', 'x')),
    node(
      'root',
      ' خودروهای سبک ',
      node('makers', 'سازندگان', node('maker', 'ی', node('model', 'پ'), node('twin', 'پ'))),
      node('places', 'محل مصرف', node('engine', 'موتور')),
    ),
  ]);

  // `maker` goes because its models are present, `x` lies under another root and `makers` is a
  // heading. `twin` wins over `model` because it comes first in the ids.
  test('keeps the deepest categories and one of each title', () => {
    expect(usesOf(['maker', 'twin', 'model', 'engine', 'x', 'makers'], index)).toEqual({
      vehicles: [{ id: 'twin', title: 'پ' }],
      places: [{ id: 'engine', title: 'موتور' }],
    });
    expect(usesOf(null, index)).toEqual({ vehicles: [], places: [] });
  });

  test('joins the vehicles of one title', () => {
    expect(vehicleChoices(index)).toEqual([
      { value: 'model,twin', label: 'پ' },
      { value: 'maker', label: 'ی' },
    ]);
    const vehicles = [
      { id: '1', title: 'ی' },
      { id: '2', title: 'پ' },
    ];
    // The options keep the order of the input here; sorting belongs to `vehicleChoices`.
    expect(vehicleOptions(vehicles).map(({ label }) => label)).toEqual(['ی', 'پ']);
  });
});

test('reads vehicles from what may be anything', () => {
  expect(vehiclesFrom({ 0: { id: 'a', title: 'b' } })).toEqual([]);
  expect(vehiclesFrom([null, { id: 1, title: 'b' }, { id: 'a', title: 'b' }])).toEqual([
    { id: 'a', title: 'b' },
  ]);
});
