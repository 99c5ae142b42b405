export type FileEntryStatus =
  | 'idle'
  | 'processing'
  | 'queued'
  | 'waiting'
  | 'uploading'
  | 'paused'
  | 'retrying'
  | 'failed'
  | 'completed'
  | 'canceled';

/** The message is for developers. */
export type FileError = { code: string; message: string };
export type ValidationResult = { valid: true } | { valid: false; errors: readonly FileError[] };

export type UploadResult = {
  /** The reply as the adapter read it. */
  data: unknown;
  url?: string;
};

/** One file on its way. Never changed in place. */
export type FileEntry = {
  /** Kept when the file is replaced. */
  id: string;
  file: File;
  /** The file as it was added, when a transform made another of it. */
  originalFile?: File;
  status: FileEntryStatus;
  /** 0 to 100. */
  progress: number;
  uploadedBytes: number;
  /** Bytes per second; null while not yet measured. */
  speed: number | null;
  retryCount: number;
  previewUrl?: string;
  error?: FileError;
  result?: UploadResult;
};

export type UploadMetadata = Readonly<Record<string, string>>;

export type UploadAdapter = {
  /** Fails with an `AbortError` once the signal has fired. */
  upload(
    file: File,
    options: {
      signal: AbortSignal;
      onProgress(sentBytes: number, totalBytes: number): void;
      chunkSize?: number;
      metadata?: UploadMetadata;
    },
  ): Promise<UploadResult>;
};

/** How many uploads run at once. */
export type Concurrency = 'sequential' | 'parallel' | number;
