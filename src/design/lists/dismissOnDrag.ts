import { Platform } from 'react-native';

/**
 * The `keyboardDismissMode` of lists with fields: scrolling ends the typing. Not so in the browser, which scrolls by
 * itself to bring a field into view: that would end the typing in the middle of a number.
 */
export const DISMISS_ON_DRAG = Platform.OS === 'web' ? 'none' : 'on-drag';
