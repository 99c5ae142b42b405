function uploadAborted(): Error {
  const error = new Error('Upload aborted.');
  error.name = 'AbortError';
  return error;
}

type Ending<T> = { resolve(result: T): void; reject(failure: unknown): void };

/** Runs a task whose promise fails as soon as the signal fires. What `begin` gives back stops the task itself. */
export async function untilAborted<T>(
  signal: AbortSignal,
  begin: (ending: Ending<T>) => () => void,
): Promise<T> {
  if (signal.aborted) throw uploadAborted();
  let abort = () => {};
  try {
    return await new Promise<T>((resolve, reject) => {
      const stop = begin({ resolve, reject });
      abort = () => {
        reject(uploadAborted());
        stop();
      };
      signal.addEventListener('abort', abort);
    });
  } finally {
    signal.removeEventListener('abort', abort);
  }
}
