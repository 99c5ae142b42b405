/*
 * Works out the figures shown for uploads: the speed from timed samples, totals over many entries,
 * and a readable size. The functions keep no state, so the caller has to collect the samples and
 * pass them in order of time.
 */
import { resolveNumberingLocale } from '../core/numberingLocale';
import type { FileEntry } from './records';

export type SpeedSample = { bytes: number; timestampMs: number };

const SPEED_WINDOW_MS = 3000;

/** Bytes per second over the last seconds, the oldest sample first; null when that can't be told. */
export function computeSpeed(samples: readonly SpeedSample[]): number | null {
  const last = samples.at(-1);
  const first = last && samples.find(({ timestampMs }) => last.timestampMs - timestampMs <= SPEED_WINDOW_MS);
  if (!last || !first) return null;
  // A single sample in the window is both first and last, which gives 0 seconds and so null
  // instead of a division by zero.
  const seconds = (last.timestampMs - first.timestampMs) / 1000;
  return seconds > 0 ? (last.bytes - first.bytes) / seconds : null;
}

export type AggregateProgress = {
  percentage: number;
  uploadedBytes: number;
  totalBytes: number;
  speed: number | null;
  remainingSeconds: number | null;
};

/** The progress of all files but the canceled ones. */
export function computeAggregateProgress(entries: readonly FileEntry[]): AggregateProgress {
  let totalBytes = 0;
  let uploadedBytes = 0;
  let speed: number | null = null;
  for (const entry of entries) {
    if (entry.status === 'canceled') continue;
    totalBytes += entry.file.size;
    // A completed file counts in full, whatever its last progress report said.
    uploadedBytes += entry.status === 'completed' ? entry.file.size : entry.uploadedBytes;
    // The speeds of parallel uploads add up; the sum stays null until one of them has been
    // measured.
    if (entry.status === 'uploading' && entry.speed !== null) speed = (speed ?? 0) + entry.speed;
  }
  return {
    percentage: totalBytes ? Math.min((uploadedBytes / totalBytes) * 100, 100) : 0,
    uploadedBytes,
    totalBytes,
    speed,
    remainingSeconds: speed ? Math.max(totalBytes - uploadedBytes, 0) / speed : null,
  };
}

const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

export function formatBytes(bytes: number, locale?: string): string {
  if (!Number.isFinite(bytes) || bytes < 0) return '';
  if (bytes === 0) return '0 B';
  let value = bytes;
  let unit = 0;
  // Stops at the last unit, so larger sizes grow in TB. 1536 is divided once and becomes 1.5 KB.
  while (value >= 1024 && unit < UNITS.length - 1) {
    value /= 1024;
    unit += 1;
  }
  const { format } = new Intl.NumberFormat(resolveNumberingLocale(locale), {
    maximumFractionDigits: unit ? 1 : 0,
  });
  return `${format(value)} ${UNITS[unit]}`;
}
