import Constants from 'expo-constants';
import type { BuildSettings } from './buildSettings.types';

const extra: Record<string, string | undefined> = { ...Constants.expoConfig?.extra };

// A browser build can be served by the very host that answers it, whatever its port: "/erp" names that host.
if (extra.apiRoot?.startsWith('/') && typeof window !== 'undefined') {
  extra.apiRoot = window.location.origin + extra.apiRoot;
}

export const buildSettings: BuildSettings = { extra, version: Constants.expoConfig?.version };
