// Written by `npm run icons`.
export const MDI_GLYPHS = {
  'home': 'M10,20V14H14V20H19V12H22L12,3L2,12H5V20H10Z',
} as const;
