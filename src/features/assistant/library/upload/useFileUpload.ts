import { useInsertionEffect, useMemo, useState } from 'react';
import { useLatest } from '@/core/useLatest';
import { useControllableState } from '../../conversation/useControllableState';
import { type FileEntryMap, fromFileEntryMap, toFileEntryMap } from './entries';
import { computeAggregateProgress } from './progress';
import { createUploadQueue } from './queue';
import type { QueueOptions } from './queueOptions';
import type { FileEntry } from './records';

export type FileUploadOptions = QueueOptions & {
  files?: readonly FileEntry[];
  defaultFiles?: readonly FileEntry[];
  onFilesChange?: (files: readonly FileEntry[]) => void;
};

const NO_FILES: readonly FileEntry[] = [];

/** Checks, transforms and uploads a list of files. */
export function useFileUpload(options: FileUploadOptions) {
  const latest = useLatest(options);
  const [files, setFiles] = useControllableState({
    value: options.files,
    defaultValue: options.defaultFiles ?? NO_FILES,
    onChange: options.onFilesChange,
    warnOnSwitchKey: 'file:files-controlled-switch',
  });

  const [{ queue, adopt }] = useState(() => {
    /** Ahead of what is drawn: changes of one turn build on each other, also where the owner keeps the list. */
    let newest: FileEntryMap = toFileEntryMap(files);
    return {
      adopt(owned: readonly FileEntry[]) {
        newest = toFileEntryMap(owned);
      },
      queue: createUploadQueue({
        options: () => latest.current,
        entries: () => newest,
        write(change) {
          const next = change(newest);
          if (next === newest) return;
          newest = next;
          setFiles(fromFileEntryMap(next));
        },
      }),
    };
  });

  useInsertionEffect(() => {
    if (options.files) adopt(options.files);
  });
  // Not an ordinary effect: those also end when the screen is only hidden behind another tab.
  useInsertionEffect(
    () => () => {
      queue.release();
      // What ends late finds nothing left to start.
      adopt(NO_FILES);
    },
    [queue, adopt],
  );

  const derived = useMemo(
    () => ({
      overallProgress: computeAggregateProgress(files),
      isUploading: files.some(({ status }) => status === 'uploading' || status === 'retrying'),
      isProcessing: files.some(({ status }) => status === 'processing'),
    }),
    [files],
  );

  const { release, ...operations } = queue;
  return { files, ...derived, ...operations };
}
