import type { AsyncCheck, FileLimits } from './checks';
import type { FileEntryMap } from './entries';
import type { Concurrency, FileEntry, FileError, UploadAdapter, UploadMetadata } from './records';

export type QueueOptions = FileLimits & {
  adapter: UploadAdapter;
  maxFiles?: number;
  /** Too many files at once are all refused, unless the first that fit are to be taken. */
  maxFilesOverflow?: 'accept-until-limit';
  /** Duplicates are allowed unless this is false. */
  allowDuplicates?: boolean;
  validate?: AsyncCheck;
  /** Gives the file to upload in place of the one that was added. */
  transform?: (file: File, options: { signal: AbortSignal }) => Promise<File>;
  transformConcurrency?: number;
  generatePreview?: boolean;
  /** False leaves the files queued until they are started. */
  autoUpload?: boolean;
  concurrency?: Concurrency;
  /** Of one file; without it, as often as wanted. */
  maxRetries?: number;
  chunkSize?: number;
  metadata?: UploadMetadata;

  onBeforeUpload?: (file: File) => void;
  onUploadProgress?: (entry: FileEntry) => void;
  onUploadSuccess?: (entry: FileEntry) => void;
  onUploadError?: (entry: FileEntry, error: FileError) => void;
  onValidationError?: (file: File, errors: readonly FileError[]) => void;
  onTransformError?: (entry: FileEntry, failure: unknown) => void;
  onRemove?: (entry: FileEntry) => void;
  onReplace?: (old: FileEntry, fresh: FileEntry) => void;
  /** Told the entry as it was before. */
  onRetry?: (entry: FileEntry) => void;
  onCancel?: (entry: FileEntry) => void;
};

/** What the stages of an upload share. */
export type QueueHost = {
  /** As they are now. */
  options(): QueueOptions;
  entries(): FileEntryMap;
  /** The one way in which the list changes; changes of one turn build on each other. */
  write(change: (entries: FileEntryMap) => FileEntryMap): void;
};
