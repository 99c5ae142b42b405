/*
 * Holds fixed data whose parts depend on one another by position. The four categories run in step
 * with their ids, parents, values, samples and dimension values, so adding a category means
 * extending all of these lists. The points of `x` and `y` lie inside the two squares of the map,
 * and the links have node names of their own and form a loop.
 */
import type { ChartDataset, ChartGeoMap } from './types';

/**
 * The bounds come as west, south, east, north. The first corner is repeated at the end because a
 * GeoJSON ring must close.
 */
const square = (name: string, [west, south, east, north]: [number, number, number, number]) => ({
  type: 'Feature' as const,
  properties: { name },
  geometry: {
    type: 'Polygon' as const,
    coordinates: [
      [
        [west, south],
        [east, south],
        [east, north],
        [west, north],
        [west, south],
      ],
    ],
  },
});

/**
 * The squares touch at 54, so the fourth point, at 59, falls in the eastern one.
 */
const geoMap: ChartGeoMap = {
  name: 'regions',
  geoJson: {
    type: 'FeatureCollection',
    features: [square('west', [44, 25, 54, 40]), square('east', [54, 25, 63, 38])],
  },
};

/** One dataset that holds what every chart kind asks for; the gallery and the tests draw it in all of them. */
export const everyKindDataset: ChartDataset = {
  categories: ['تهران', 'اصفهان', 'شیراز', 'مشهد'],
  categoryIds: ['thr', 'isf', 'shz', 'mhd'],
  parentIds: [null, 'thr', 'thr', null],
  links: [
    { source: 'a', target: 'b' },
    { source: 'a', target: 'c' },
    { source: 'b', target: 'c' },
    { source: 'c', target: 'a' },
  ],
  geoMap,
  series: [
    {
      id: 'sales',
      label: 'فروش',
      values: [3, 1, 4, 2],
      samples: [[1, 2, 3, 4, 9], [2, 2, 3], [4, 5, 9, 12], [2]],
      dimensions: [
        { role: 'target', label: 'هدف', values: [2, 2, 3, 3] },
        { role: 'low', label: 'کف', values: [1, 0.5, 1, 1] },
        { role: 'high', label: 'سقف', values: [5, 4, 6, 5] },
        { role: 'q1', label: 'q1', values: [2, 1, 2, 2] },
        { role: 'median', label: 'median', values: [3, 2, 4, 3] },
        { role: 'q3', label: 'q3', values: [4, 3, 5, 4] },
        { role: 'x', label: 'x', values: [51, 52, 53, 59] },
        { role: 'y', label: 'y', values: [35, 32, 29, 36] },
        { role: 'to-x', label: 'to-x', values: [59, 51, 51, null] },
        { role: 'to-y', label: 'to-y', values: [36, 35, 35, null] },
        { role: 'metric', label: 'سود', values: [10, 40, 20, 30] },
        { role: 'metric', label: 'مشتری', values: [7, 5, 9, 6] },
      ],
    },
  ],
};
