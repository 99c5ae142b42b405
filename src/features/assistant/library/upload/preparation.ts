/*
 * Takes a file from its first checks through an optional transform to the queued status, and calls
 * onQueued when it may upload. A check that passes marks the entry as accepted and goes on to the
 * transform stage, where files wait in order until a place is free. The maps and sets here are
 * keyed by entry id and live beside the entry list, so whoever removes an entry or replaces its
 * file must call forget. Work that ends late is told apart by its symbol or its abort signal and
 * then changes nothing.
 */
import {
  duplicateError,
  isDuplicateFile,
  runAsyncValidation,
  toTransformErrorInfo,
  validateFile,
} from './checks';
import { clearEntryError, patchEntry, transitionEntry } from './entries';
import { createPreviewUrl, revokePreviewUrl } from './previews';
import type { QueueHost, QueueOptions } from './queueOptions';
import type { FileError } from './records';

/** Everything that happens to a file before it may be uploaded: its checks, and the transform that some owners set. */
export function createPreparation({ options, entries, write }: QueueHost, onQueued: () => void) {
  /** The latest run of each entry's check: an earlier one that ends late changes nothing. */
  const checks = new Map<string, symbol>();
  // Entries whose checks passed. They stay here when a transform or upload fails later, which lets
  // a retry skip the checks.
  const accepted = new Set<string>();
  /** Oldest first. */
  const pending = new Map<string, File>();
  // Running transforms only; its size is what counts against the limit.
  const transforms = new Map<string, AbortController>();
  const failedTransforms = new Set<string>();

  const previewOf = (file: File) =>
    options().generatePreview === false ? undefined : createPreviewUrl(file);

  /** What speaks against the file at first sight. */
  function refusalsOf(file: File, known: readonly File[]): readonly FileError[] {
    const result = validateFile(file, options());
    const errors = result.valid ? [] : result.errors;
    const isRepeated = options().allowDuplicates === false && isDuplicateFile(file, known);
    return isRepeated ? [...errors, duplicateError(file)] : errors;
  }

  function refuse(id: string, file: File, errors: readonly FileError[]): void {
    options().onValidationError?.(file, errors);
    // The entry keeps the first error, while onValidationError gets them all.
    write((map) => transitionEntry(map, id, 'failed', { error: errors[0] }));
  }

  async function check(id: string, file: File): Promise<void> {
    const { validate } = options();
    accepted.delete(id);
    if (validate) {
      const run = Symbol(id);
      checks.set(id, run);
      const result = await runAsyncValidation(file, [validate]);
      // During the wait the entry may have been forgotten or checked anew. In both cases the
      // stored symbol is no longer this one, and the result is dropped.
      if (checks.get(id) !== run) return;
      checks.delete(id);
      if (!result.valid) return refuse(id, file, result.errors);
    }
    accepted.add(id);
    transform(id, file);
  }

  /** Checks a refused file again, from the start. */
  function recheck(id: string): void {
    const entry = entries().get(id);
    if (!entry) return;
    // Files that were refused don't count as duplicates, but those that passed and failed later
    // do. The entry itself is left out, or it would repeat itself.
    const others = [...entries().values()].filter(
      (other) => other.id !== id && (other.status !== 'failed' || accepted.has(other.id)),
    );
    const errors = refusalsOf(
      entry.file,
      others.map(({ file }) => file),
    );
    if (errors.length) {
      refuse(id, entry.file, errors);
      return;
    }
    if (!entry.previewUrl) {
      const previewUrl = previewOf(entry.file);
      if (previewUrl) write((map) => patchEntry(map, id, { previewUrl }));
    }
    void check(id, entry.file);
  }

  // Goes by way of processing because the entry may stand in a status that doesn't lead straight
  // to queued. The patch is applied with the second step.
  function queue(id: string, patch = {}): void {
    // An entry whose transform has been taken out of the options may still stand as failed.
    write((map) => transitionEntry(transitionEntry(map, id, 'processing'), id, 'queued', patch));
    if (options().autoUpload !== false) onQueued();
  }

  function transform(id: string, file: File): void {
    const hasRunning = transforms.has(id);
    abortTransform(id);
    failedTransforms.delete(id);
    write((map) => clearEntryError(map, id));
    if (options().transform) {
      write((map) => transitionEntry(map, id, 'processing'));
      pending.set(id, file);
    } else {
      queue(id);
    }
    // An aborted run has freed a place, so others may start even if this entry no longer needs a
    // transform.
    if (hasRunning || pending.has(id)) pumpTransforms();
  }

  function pumpTransforms(): void {
    // A limit of 0 or less would leave every file waiting for good, so at least one may run.
    const limit = Math.max(options().transformConcurrency ?? 2, 1);
    for (const [id, file] of pending) {
      if (transforms.size >= limit) return;
      pending.delete(id);
      // An entry that was removed or has changed status while it waited is dropped, and takes no
      // place.
      if (entries().get(id)?.status !== 'processing') continue;
      const { transform: run } = options();
      if (run) void runTransform(id, file, run);
      else queue(id);
    }
  }

  async function runTransform(
    id: string,
    file: File,
    run: NonNullable<QueueOptions['transform']>,
  ): Promise<void> {
    const controller = new AbortController();
    const { signal } = controller;
    // Set before the first await, so the loop in pumpTransforms already counts this run when it
    // looks at the next file.
    transforms.set(id, controller);
    let made: File;
    try {
      made = await run(file, { signal });
    } catch (failure) {
      // Whoever aborted has removed the controller already, and a newer run of the same id may
      // have put its own there, so nothing may be deleted here.
      if (signal.aborted) return;
      transforms.delete(id);
      failedTransforms.add(id);
      pumpTransforms();
      write((map) => transitionEntry(map, id, 'failed', { error: toTransformErrorInfo(failure) }));
      // Read after the write, so that the callback gets the entry as failed and with its error.
      const entry = entries().get(id);
      if (entry) options().onTransformError?.(entry, failure);
      return;
    }
    if (signal.aborted) return;
    transforms.delete(id);
    pumpTransforms();
    // The same file back means nothing was made: the preview stays, and no originalFile is
    // recorded.
    if (made === file) return queue(id);
    // The old address has to be revoked before the patch overwrites the only record of it in the
    // entry.
    revokePreviewUrl(entries().get(id)?.previewUrl);
    queue(id, { file: made, originalFile: file, previewUrl: previewOf(made) });
  }

  function abortTransform(id: string): void {
    transforms.get(id)?.abort();
    transforms.delete(id);
  }

  /** Ends the transform of an entry, and lets the next one begin. */
  function cancel(id: string): void {
    pending.delete(id);
    failedTransforms.delete(id);
    // Without a running transform no place was freed, and there is nothing to pump.
    if (!transforms.has(id)) return;
    abortTransform(id);
    pumpTransforms();
  }

  return {
    previewOf,
    refusalsOf,
    check,
    recheck,
    transform,
    cancel,
    isAccepted: (id: string) => accepted.has(id),
    hasFailedTransform: (id: string) => failedTransforms.has(id),
    /** For an entry that leaves the list, or gets another file. */
    forget(id: string): void {
      checks.delete(id);
      accepted.delete(id);
      cancel(id);
    },
    forgetAll(): void {
      // Waiting files go first, and abortTransform doesn't pump, so no new transform starts while
      // all are being ended.
      pending.clear();
      for (const id of [...transforms.keys()]) abortTransform(id);
      failedTransforms.clear();
      checks.clear();
      accepted.clear();
    },
  };
}
