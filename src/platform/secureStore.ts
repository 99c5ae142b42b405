/*
 * Passes reads, writes and removals unchanged to Expo's secure store, keeping no state.
 */
import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';
import type { KeyValueStore } from './keyValueStore.types';

export const secureStore: KeyValueStore = {
  get: getItemAsync,
  set: setItemAsync,
  remove: deleteItemAsync,
};
