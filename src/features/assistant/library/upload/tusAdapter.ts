import { type PreviousUpload, Upload, type UrlStorage } from 'tus-js-client';
import { untilAborted } from './aborting';
import type { UploadAdapter } from './records';

type TusOptions = {
  endpoint: string;
  headers?: Readonly<Record<string, string>>;
  /** Where the addresses of unfinished uploads are kept; without it a paused upload begins anew. */
  store?: UrlStorage;
};

/** Uploads that go on where they stopped. */
export function createTusUploadAdapter({ endpoint, headers, store }: TusOptions): UploadAdapter {
  /** Two entries with the same file must not write to one address. */
  const inUse = new Set<string>();

  return {
    async upload(file, { signal, onProgress, chunkSize, metadata }) {
      let address: string | null = null;
      const use = (url: string | null) => {
        if (address) inUse.delete(address);
        address = url;
        if (url) inUse.add(url);
      };

      try {
        return await untilAborted(signal, ({ resolve, reject }) => {
          const upload = new Upload(file, {
            endpoint,
            headers: { ...headers },
            metadata: { filename: file.name, filetype: file.type, ...metadata },
            ...(chunkSize === undefined ? {} : { chunkSize }),
            ...(store ? { urlStorage: store } : {}),
            storeFingerprintForResuming: Boolean(store),
            removeFingerprintOnSuccess: true,
            onProgress,
            onUploadUrlAvailable: () => use(upload.url),
            onSuccess: ({ lastResponse }) =>
              resolve({
                data: lastResponse.getBody() || undefined,
                ...(upload.url ? { url: upload.url } : {}),
              }),
            onError: reject,
          });

          const begin = async () => {
            const earlier = store ? await upload.findPreviousUploads() : [];
            if (signal.aborted) return;
            const unfinished = earlier.findLast(({ uploadUrl }) => uploadUrl && !inUse.has(uploadUrl));
            if (unfinished) {
              use(unfinished.uploadUrl);
              upload.resumeFromPreviousUpload(unfinished);
            }
            upload.start();
          };
          begin().catch(reject);
          return () => void upload.abort().catch(() => {});
        });
      } finally {
        use(null);
      }
    },
  };
}

const DEFAULT_KEY = 'solvane.uploads';

/** Keeps unfinished uploads in the browser, over its restarts. */
export function createLocalStorageTusStore(key: string = DEFAULT_KEY): UrlStorage {
  type Kept = PreviousUpload & { fingerprint: string };
  const read = (): Kept[] => {
    try {
      const kept = JSON.parse(localStorage.getItem(key) ?? '[]');
      return Array.isArray(kept) ? kept : [];
    } catch {
      return [];
    }
  };
  const write = (uploads: readonly Kept[]) => {
    try {
      localStorage.setItem(key, JSON.stringify(uploads));
    } catch {
      // A full store costs the resuming, not the upload.
    }
  };

  return {
    findAllUploads: async () => read(),
    findUploadsByFingerprint: async (wanted) => read().filter(({ fingerprint }) => fingerprint === wanted),
    removeUpload: async (storageKey) =>
      write(read().filter(({ urlStorageKey }) => urlStorageKey !== storageKey)),
    addUpload: async (fingerprint, upload) => {
      const urlStorageKey = `${fingerprint}:${upload.uploadUrl}`;
      write([...read(), { ...upload, fingerprint, urlStorageKey }]);
      return urlStorageKey;
    },
  };
}
