import { keyValueStore } from '@/platform/keyValueStore';

const PREFIX = 'tejor.pref.';

/** Small choices that outlive a restart. A preference is a hint: neither reading nor writing ever fails. */
export const preferences = {
  async get(key: string): Promise<string | null> {
    try {
      return await keyValueStore.get(PREFIX + key);
    } catch {
      return null;
    }
  },
  async set(key: string, value: string | null | undefined): Promise<void> {
    try {
      if (value === null || value === undefined) await keyValueStore.remove(PREFIX + key);
      else await keyValueStore.set(PREFIX + key, value);
    } catch {}
  },
};
