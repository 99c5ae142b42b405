/*
 * Keeps the texts in `localStorage`; the async wrappers turn its thrown errors, such as a full
 * quota, into rejections.
 */
import type { KeyValueStore } from './keyValueStore.types';

export const keyValueStore: KeyValueStore = {
  get: async (key) => window.localStorage.getItem(key),
  set: async (key, value) => window.localStorage.setItem(key, value),
  remove: async (key) => window.localStorage.removeItem(key),
};
