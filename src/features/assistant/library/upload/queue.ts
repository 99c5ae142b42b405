/*
 * Carries out what a user does to the list of files: adding, removing, replacing, retrying,
 * pausing and canceling. The entries belong to the host and change only through its write;
 * preparation brings a new file as far as queued, and uploads takes it from there. Most actions
 * therefore touch three places, the entry, its preparation and its upload, and end by pumping so
 * that a waiting file can use the place that came free. Preview addresses have to be revoked by
 * hand whenever an entry goes or gets another file.
 */
import { validateFileCount } from './checks';
import {
  addEntries,
  canTransition,
  clearEntryError,
  createFileEntry,
  fromFileEntryMap,
  nextFileEntryId,
  patchEntry,
  removeEntriesByStatus,
  removeEntry,
  transitionEntry,
} from './entries';
import { filesFromFileList } from './fileSources';
import { createPreparation } from './preparation';
import { revokePreviewUrl } from './previews';
import type { QueueHost } from './queueOptions';
import { createUploads } from './uploads';

/** The list of files with all that is done to them. Holds no drawn state. */
export function createUploadQueue(host: QueueHost) {
  const { options, entries, write } = host;
  const uploads = createUploads(host);
  // Needs the uploads to exist first, since a file that becomes queued sets their pump going.
  const preparation = createPreparation(host, uploads.pump);
  const listed = () => fromFileEntryMap(entries());

  /** The files that the list has room for; the others are reported. */
  function withinCount(files: File[]): File[] {
    const { maxFiles = Number.POSITIVE_INFINITY, maxFilesOverflow, onValidationError } = options();
    const result = validateFileCount(entries().size, files.length, options().maxFiles);
    if (result.valid) return files;
    // With maxFiles 5, 3 listed and 4 new files the room is 2: the first two are taken and the
    // last two reported. Without the overflow option the room is 0 and all four are refused.
    const room = maxFilesOverflow === 'accept-until-limit' ? Math.max(maxFiles - entries().size, 0) : 0;
    for (const file of files.slice(room)) onValidationError?.(file, result.errors);
    return files.slice(0, room);
  }

  function addFiles(input: ArrayLike<File> | null | undefined): void {
    const known = listed().map(({ file }) => file);
    const added = withinCount(filesFromFileList(input)).map((file) => {
      const entry = createFileEntry(file, nextFileEntryId());
      const errors = preparation.refusalsOf(file, known);
      if (errors.length) {
        options().onValidationError?.(file, errors);
        return { ...entry, status: 'failed' as const, error: errors[0] };
      }
      // Makes later files of the same batch count as repeats of this one. A refused file isn't
      // added, so it blocks no other.
      known.push(file);
      return { ...entry, previewUrl: preparation.previewOf(file) };
    });
    if (!added.length) return;
    write((map) => addEntries(map, added));
    // Runs after the write, because the checks change entries by id and would find nothing before.
    // Refused files are listed as failed and skipped here.
    for (const { id, file, status } of added) if (status === 'idle') void preparation.check(id, file);
  }

  function removeFile(id: string): void {
    const entry = entries().get(id);
    if (!entry) return;
    uploads.abort(id);
    preparation.forget(id);
    revokePreviewUrl(entry.previewUrl);
    write((map) => removeEntry(map, id));
    options().onRemove?.(entry);
    uploads.pump();
  }

  function replaceFile(id: string, file: File): void {
    const old = entries().get(id);
    if (!old) return;
    uploads.abort(id);
    preparation.forget(id);
    revokePreviewUrl(old.previewUrl);
    // Keeps the id, so addEntries puts the fresh entry in place of the old one, with its progress
    // and retry count back at the start.
    const fresh = { ...createFileEntry(file, id), previewUrl: preparation.previewOf(file) };
    write((map) => addEntries(map, [fresh]));
    options().onReplace?.(old, fresh);
    void preparation.check(id, file);
    uploads.pump();
  }

  function retryFile(id: string): void {
    const entry = entries().get(id);
    const { maxRetries = Number.POSITIVE_INFINITY, onRetry } = options();
    // With maxRetries 2, an entry whose retryCount is 0 or 1 may go again; at 2 the call does
    // nothing.
    if (entry?.status !== 'failed' || entry.retryCount >= maxRetries) return;
    const again = { retryCount: entry.retryCount + 1 };
    const anew = { ...again, progress: 0, uploadedBytes: 0 };

    // Has to be asked before isAccepted: an entry whose transform failed has passed its checks
    // too, and would otherwise be uploaded untransformed.
    if (preparation.hasFailedTransform(id)) {
      write((map) => patchEntry(map, id, again));
      onRetry?.(entry);
      // Starts from the file as it was added, so that a transform isn't applied to its own
      // outcome.
      preparation.transform(id, entry.originalFile ?? entry.file);
    } else if (preparation.isAccepted(id)) {
      write((map) => clearEntryError(transitionEntry(map, id, 'retrying', anew), id));
      onRetry?.(entry);
      uploads.pump();
    } else {
      // It never passed its checks, and goes through them like a new one.
      write((map) => clearEntryError(patchEntry(map, id, { ...anew, status: 'idle' }), id));
      onRetry?.(entry);
      preparation.recheck(id);
    }
  }

  function cancelFile(id: string): void {
    const entry = entries().get(id);
    if (!entry || !canTransition(entry.status, 'canceled')) return;
    // The status changes before the work is aborted, so that code set off by the abort finds the
    // entry canceled already.
    write((map) => transitionEntry(map, id, 'canceled'));
    uploads.abort(id);
    preparation.cancel(id);
    options().onCancel?.(entry);
    uploads.pump();
  }

  /** Ends all work and frees what the list holds in memory. */
  function release(): void {
    // Uploads and transforms end first, then the previews are revoked. The entries themselves stay
    // listed.
    uploads.abortAll();
    preparation.forgetAll();
    for (const { previewUrl } of listed()) revokePreviewUrl(previewUrl);
  }

  return {
    addFiles,
    removeFile,
    replaceFile,
    startUpload(id: string): void {
      if (entries().get(id)?.status === 'queued') uploads.start(id);
    },
    startAll: () => uploads.pump(),
    retryFile,
    // Goes through a list taken beforehand, so the changes that each retry writes don't disturb
    // the loop.
    retryAll: () => listed().forEach(({ id }) => void retryFile(id)),
    pauseFile(id: string): void {
      if (entries().get(id)?.status !== 'uploading') return;
      // As with canceling, the new status is in place before the abort. The freed place then goes
      // to the next file.
      write((map) => transitionEntry(map, id, 'paused'));
      uploads.abort(id);
      uploads.pump();
    },
    resumeFile(id: string): void {
      if (entries().get(id)?.status === 'paused') uploads.start(id);
    },
    cancelFile,
    cancelAll: () => listed().forEach(({ id }) => void cancelFile(id)),
    clear(): void {
      // Must come before the map is emptied, since release finds the preview addresses in the
      // entries.
      release();
      write(() => new Map());
    },
    clearCompleted(): void {
      for (const { id, status, previewUrl } of listed()) {
        if (status !== 'completed' && status !== 'canceled') continue;
        // Forgets each entry's checks and frees its preview while it is still listed; one write
        // then removes them together.
        preparation.forget(id);
        revokePreviewUrl(previewUrl);
      }
      write((map) => removeEntriesByStatus(map, ['completed', 'canceled']));
    },
    release,
  };
}
