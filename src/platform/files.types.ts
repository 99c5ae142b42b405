/** A file in the app's cache folder, as other apps are shown it. */
export type CacheFile = { uri: string; name: string; mimeType: string };

export type FilesPlatform = {
  /** Writes a file into the cache folder and replaces one of the same name. The name must be a plain file name. */
  writeToCache(name: string, content: Uint8Array<ArrayBuffer>, mimeType: string): Promise<CacheFile>;
};
