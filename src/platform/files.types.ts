/** A file in the app's cache folder, as other apps are shown it. */
export type CacheFile = { uri: string; name: string; mimeType: string };

export type FilesPlatform = {
  /**
   * Writes a file into the cache folder and replaces one of the same name. The name must be a plain file name. The
   * content comes piece by piece, and the app goes on between them.
   */
  writeToCache(
    name: string,
    content: Iterable<Uint8Array<ArrayBuffer>>,
    mimeType: string,
  ): Promise<CacheFile>;
};
