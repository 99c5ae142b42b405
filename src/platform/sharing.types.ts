import type { CacheFile } from './files.types';

export type SharingPlatform = {
  isAvailable(): Promise<boolean>;
  /** Offers the file to other apps and ends when the system's sheet has closed. */
  share(file: CacheFile): Promise<void>;
};
