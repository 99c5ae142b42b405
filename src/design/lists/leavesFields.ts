import { Platform } from 'react-native';

/**
 * For lists with fields: whoever scrolls on has finished typing. The browser would also leave the fields that it scrolls
 * into view itself, in the middle of a number.
 */
export const LEAVES_FIELDS = Platform.OS === 'web' ? 'none' : 'on-drag';
