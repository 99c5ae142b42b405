/**
 * The writes to the lines of one record: a basket, an invoice, a requisition. Those to one line go out one after
 * another, so that the last quantity typed is the one that stays; different lines do not wait for each other. A line
 * of a basket is named by its item (`marketSourceBaseItemId`), as the basket may not hold it yet.
 */
export type WriteQueue = {
  write<Result>(line: string, task: () => Promise<Result>): Promise<Result>;
  /**
   * Announces a change that still waits for more typing. `commitNow` hands it to `write` before the next task.
   * Gives the function that withdraws the announcement, to be called when the change was written or dropped.
   */
  hold(line: string, commitNow: () => unknown, drop?: () => unknown): () => void;
  /** Forgets what is held and was not written yet. */
  drop(): void;
  /**
   * Writes what is held and waits for all writes. Rejects with the first failure since the last flush that no
   * later write to the same line made good.
   */
  flush(): Promise<void>;
};

/** Lets pending promises settle, and the caches of the server's state reach the screen. */
export const nextTask = () => new Promise((resolve) => setTimeout(resolve, 0));

export function createWriteQueue(): WriteQueue {
  const tails = new Map<string, Promise<void>>();
  const held = new Map<string, { commitNow: () => unknown; drop?: () => unknown }>();
  const failures = new Map<string, unknown>();

  return {
    write(line, task) {
      const result = (tails.get(line) ?? Promise.resolve()).then(task);
      const tail = result
        .then(
          () => void failures.delete(line),
          (error: unknown) => void failures.set(line, error),
        )
        .then(() => {
          if (tails.get(line) === tail) tails.delete(line);
        });
      tails.set(line, tail);
      return result;
    },
    hold(line, commitNow, drop) {
      const change = { commitNow, drop };
      held.set(line, change);
      return () => {
        if (held.get(line) === change) held.delete(line);
      };
    },
    drop() {
      const changes = [...held.values()];
      held.clear();
      for (const change of changes) change.drop?.();
    },
    async flush() {
      const commits = [...held.values()];
      held.clear();
      // Their ends are not awaited, as whoever commits may go on to read the basket anew.
      Promise.allSettled(commits.map(({ commitNow }) => commitNow()));
      await nextTask();
      while (tails.size) await Promise.all(tails.values());
      const [failure] = failures.values();
      const hasFailed = failures.size > 0;
      failures.clear();
      if (hasFailed) throw failure;
    },
  };
}

const queues = new Map<string, WriteQueue>();

/** The same queue for every widget and screen that shows the record. */
export function writeQueueOf(recordId: string): WriteQueue {
  let writes = queues.get(recordId);
  if (!writes) {
    writes = createWriteQueue();
    queues.set(recordId, writes);
  }
  return writes;
}
