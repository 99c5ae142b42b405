/*
 * Passes addresses and the settings request to React Native's `Linking`.
 */
import { Linking } from 'react-native';
import type { LinksPlatform } from './links.types';

export const links: LinksPlatform = {
  open: (url) => Linking.openURL(url),
  openAppSettings: () => Linking.openSettings(),
};
