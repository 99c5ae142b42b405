import type { KeyValueStore } from './keyValueStore.types';

/**
 * The browser has no keystore. The values lie encrypted in a database of this origin, under a key that the
 * browser made and never gives out. Where encryption is missing (a plain http address other than this
 * machine's own), they are kept in memory alone.
 */
const STORE = 'values';
const KEY_NAME = 'key';
const memory = new Map<string, string>();
const canEncrypt = typeof crypto !== 'undefined' && !!crypto.subtle && typeof indexedDB !== 'undefined';

type Sealed = { iv: Uint8Array<ArrayBuffer>; data: ArrayBuffer };

function answered<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });
}

let opened: Promise<{ database: IDBDatabase; key: CryptoKey }> | undefined;

function open() {
  opened ??= (async () => {
    const request = indexedDB.open('secure-store', 1);
    request.onupgradeneeded = () => request.result.createObjectStore(STORE);
    const database = await answered(request);
    const values = () => database.transaction(STORE, 'readwrite').objectStore(STORE);
    const stored = (await answered(values().get(KEY_NAME))) as CryptoKey | undefined;
    if (stored) return { database, key: stored };
    const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ]);
    // Of two windows that start together, the one that stores its key first gives the key to both.
    await answered(values().add(key, KEY_NAME)).catch(() => {});
    return { database, key: (await answered(values().get(KEY_NAME))) as CryptoKey };
  })();
  opened.catch(() => {
    opened = undefined;
  });
  return opened;
}

const nameOf = (key: string) => `value:${key}`;

export const secureStore: KeyValueStore = {
  async get(name) {
    if (!canEncrypt) return memory.get(name) ?? null;
    const { database, key } = await open();
    const store = database.transaction(STORE, 'readonly').objectStore(STORE);
    const sealed = (await answered(store.get(nameOf(name)))) as Sealed | undefined;
    if (!sealed) return null;
    const plain = await crypto.subtle.decrypt({ name: 'AES-GCM', iv: sealed.iv }, key, sealed.data);
    return new TextDecoder().decode(plain);
  },
  async set(name, value) {
    if (!canEncrypt) {
      memory.set(name, value);
      return;
    }
    const { database, key } = await open();
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(value));
    const store = database.transaction(STORE, 'readwrite').objectStore(STORE);
    await answered(store.put({ iv, data } satisfies Sealed, nameOf(name)));
  },
  async remove(name) {
    memory.delete(name);
    if (!canEncrypt) return;
    const { database } = await open();
    await answered(database.transaction(STORE, 'readwrite').objectStore(STORE).delete(nameOf(name)));
  },
};
