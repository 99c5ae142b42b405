import { fonts } from './theme';

/** The font files of the design font, keyed by the family names under which they are registered. */
export const designFontFiles = {
  [fonts.light]: require('../../assets/fonts/SolvaneSansFD-Light.ttf'),
  [fonts.regular]: require('../../assets/fonts/SolvaneSansFD-Regular.ttf'),
  [fonts.medium]: require('../../assets/fonts/SolvaneSansFD-Medium.ttf'),
  [fonts.bold]: require('../../assets/fonts/SolvaneSansFD-Bold.ttf'),
};
