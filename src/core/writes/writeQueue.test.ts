/*
 * Checks the order in which a write queue starts its tasks and what `flush` waits for, commits and
 * rejects with. Tasks that the tests finish by hand show what is still waiting, and a zero timeout
 * lets the queue's promise chains run before the mocks are counted.
 */
import { createWriteQueue } from './writeQueue';

const settled = () => new Promise((resolve) => setTimeout(resolve, 0));

/**
 * The promise runs its callback at once, so `finish` and `fail` already settle `done` when they
 * are returned.
 */
function openTask() {
  let finish = () => {};
  let fail = (_error: Error) => {};
  const done = new Promise<void>((resolve, reject) => {
    finish = resolve;
    fail = reject;
  });
  return { task: jest.fn(() => done), finish, fail };
}

test('writes to one line go out in turn, those to others at once', async () => {
  const writes = createWriteQueue();
  const [first, second, other] = [openTask(), openTask(), openTask()];
  writes.write('a', first.task).catch(() => {});
  writes.write('a', second.task);
  writes.write('b', other.task);
  await settled();
  expect([first, second, other].map(({ task }) => task.mock.calls.length)).toEqual([1, 0, 1]);
  // A refused write must not block its line: the second task starts all the same.
  first.fail(new Error('refused'));
  await settled();
  expect(second.task).toHaveBeenCalledTimes(1);
});

test('flush writes what is held and waits for it', async () => {
  const writes = createWriteQueue();
  const write = openTask();
  writes.hold('a', () => void writes.write('a', write.task));
  const withdrawn = jest.fn();
  // Withdrawn at once by calling what `hold` gave back, so `flush` must not commit it.
  writes.hold('b', withdrawn)();
  const flushed = jest.fn();
  const flush = writes.flush().then(flushed);
  await settled();
  expect(write.task).toHaveBeenCalledTimes(1);
  expect(flushed).not.toHaveBeenCalled();
  write.finish();
  await flush;
  expect(withdrawn).not.toHaveBeenCalled();
});

test('flush rejects once for a failure that no later write made good', async () => {
  const writes = createWriteQueue();
  const fail = async () => Promise.reject(new Error('refused'));
  await writes.write('a', fail).catch(() => {});
  // The success on the same line deletes the failure noted for it, so the flush below has nothing
  // to reject with.
  await writes.write('a', async () => {});
  await expect(writes.flush()).resolves.toBeUndefined();
  writes.write('a', fail).catch(() => {});
  await expect(writes.flush()).rejects.toThrow('refused');
  await expect(writes.flush()).resolves.toBeUndefined();
});
