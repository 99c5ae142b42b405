import type { ImageSourcePropType } from 'react-native';
import { appConfig } from '@/core/config';

export const LOGO_ASPECT_RATIO = 552 / 221;

const tejorixLogo: ImageSourcePropType = require('../../../assets/intro/tejorix-logo.png');
const LOGOS: Readonly<Record<string, ImageSourcePropType>> = { tejorix: tejorixLogo, korvel: tejorixLogo };

/** The word mark of the product; nothing for a brand that has none. */
export const brandLogo = LOGOS[appConfig.brand];
export const introLogo = tejorixLogo;
