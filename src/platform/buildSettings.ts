/*
 * Takes the build's settings from the Expo config; without extra settings it gives an empty
 * object.
 */
import Constants from 'expo-constants';
import type { BuildSettings } from './buildSettings.types';

export const buildSettings: BuildSettings = {
  extra: Constants.expoConfig?.extra ?? {},
  version: Constants.expoConfig?.version,
};
