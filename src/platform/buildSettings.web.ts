import Constants from 'expo-constants';
import type { BuildSettings } from './buildSettings.types';

const extra: Record<string, string | undefined> = { ...Constants.expoConfig?.extra };

// The service's own host can also serve the browser build: an `apiRoot` such as "/erp" then means that host and port.
if (extra.apiRoot?.startsWith('/') && typeof window !== 'undefined') {
  extra.apiRoot = window.location.origin + extra.apiRoot;
}

export const buildSettings: BuildSettings = { extra, version: Constants.expoConfig?.version };
