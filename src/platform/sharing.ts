/*
 * Shares a file by its address through Expo; its name becomes the dialog's title.
 */
import { isAvailableAsync, shareAsync } from 'expo-sharing';
import type { SharingPlatform } from './sharing.types';

export const sharing: SharingPlatform = {
  isAvailable: isAvailableAsync,
  share: ({ uri, name, mimeType }) => shareAsync(uri, { mimeType, dialogTitle: name }),
};
