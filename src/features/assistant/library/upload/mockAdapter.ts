/*
 * Plays an upload on a timer, for use where no server is at hand: it reports growing byte counts,
 * then succeeds or fails as shouldFail decides.
 */
import { untilAborted } from './aborting';
import type { UploadAdapter } from './records';

type MockOptions = { durationMs?: number; steps?: number; shouldFail?: (file: File) => boolean };

/** Uploads to nowhere, in even steps. */
export function createMockUploadAdapter(options: MockOptions = {}): UploadAdapter {
  const { durationMs = 1500, steps = 10, shouldFail } = options;
  return {
    upload: (file, { signal, onProgress }) =>
      untilAborted(signal, ({ resolve, reject }) => {
        const { name, size } = file;
        let step = 0;
        const timer = setInterval(() => {
          step += 1;
          if (step < steps) {
            // With 10 steps and 1000 bytes, the third tick reports 300.
            onProgress(Math.round((size * step) / steps), size);
            return;
          }
          clearInterval(timer);
          // Failure is decided on the last tick, after the partial progress has been reported.
          if (shouldFail?.(file)) {
            reject(new Error(`Mock upload failed for "${name}".`));
          } else {
            onProgress(size, size);
            resolve({ data: { name, size } });
          }
        }, durationMs / steps);
        // Gives untilAborted the means to stop the ticking.
        return () => clearInterval(timer);
      }),
  };
}
