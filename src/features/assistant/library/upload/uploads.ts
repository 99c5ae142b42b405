import { messageOfFailure } from '../../conversation/failures';
import {
  canTransition,
  fromFileEntryMap,
  patchEntry,
  resolveConcurrencyLimit,
  selectNextToStart,
  transitionEntry,
} from './entries';
import { computeSpeed, type SpeedSample } from './progress';
import type { QueueHost } from './queueOptions';
import type { FileError, UploadResult } from './records';

const SAMPLES_KEPT = 20;

/** The uploads in flight. One that ends, or reports, after it was aborted changes no entry. */
export function createUploads({ options, entries, write }: QueueHost) {
  const running = new Map<string, AbortController>();

  /** Starts what is ready, as far as there are free places. */
  function pump(): void {
    const limit = resolveConcurrencyLimit(options().concurrency ?? 'parallel');
    for (const { id } of selectNextToStart(fromFileEntryMap(entries()), running.size, limit)) start(id);
  }

  /** Starts an upload whatever the limit. */
  async function start(id: string): Promise<void> {
    const entry = entries().get(id);
    if (!entry || !canTransition(entry.status, 'uploading')) return;
    const { file } = entry;
    const { adapter, chunkSize, metadata, onBeforeUpload } = options();
    const controller = new AbortController();
    const { signal } = controller;
    running.set(id, controller);
    write((map) => transitionEntry(map, id, 'uploading'));

    let result: UploadResult;
    try {
      onBeforeUpload?.(file);
      result = await adapter.upload(file, {
        signal,
        onProgress: progressOf(id, signal),
        ...(chunkSize === undefined ? {} : { chunkSize }),
        ...(metadata === undefined ? {} : { metadata }),
      });
    } catch (failure) {
      if (!signal.aborted) fail(id, messageOfFailure(failure, 'Upload failed.'));
      return pump();
    }
    if (!signal.aborted) {
      running.delete(id);
      write((map) =>
        transitionEntry(map, id, 'completed', { progress: 100, uploadedBytes: file.size, result }),
      );
      const completed = entries().get(id);
      if (completed) options().onUploadSuccess?.(completed);
    }
    pump();
  }

  function fail(id: string, message: string): void {
    const error: FileError = { code: 'SV-file-007', message };
    running.delete(id);
    write((map) => transitionEntry(map, id, 'failed', { error }));
    const failed = entries().get(id);
    if (failed) options().onUploadError?.(failed, error);
  }

  function progressOf(id: string, signal: AbortSignal) {
    const samples: SpeedSample[] = [];
    return (sentBytes: number, totalBytes: number) => {
      samples.push({ bytes: sentBytes, timestampMs: Date.now() });
      if (samples.length > SAMPLES_KEPT) samples.shift();
      if (signal.aborted || entries().get(id)?.status !== 'uploading') return;
      const progress = totalBytes > 0 ? Math.min((sentBytes / totalBytes) * 100, 100) : 0;
      write((map) =>
        patchEntry(map, id, { uploadedBytes: sentBytes, progress, speed: computeSpeed(samples) }),
      );
      const entry = entries().get(id);
      if (entry) options().onUploadProgress?.(entry);
    };
  }

  /** Frees the place of the upload. */
  function abort(id: string): void {
    const controller = running.get(id);
    running.delete(id);
    controller?.abort();
  }

  return {
    pump,
    start: (id: string) => void start(id),
    abort,
    abortAll: () => [...running.keys()].forEach(abort),
  };
}
