import { act, renderHook } from '@testing-library/react-native';
import { attachmentPartFromFileEntry, useConversationAttachments } from '../conversation/attachments';
import type { UploadAdapter, UploadResult, ValidationResult } from './records';
import type { FileUploadOptions } from './useFileUpload';
import { useFileUpload } from './useFileUpload';

const fileOf = (name: string, size = 10, type = 'image/png') => ({ name, size, type }) as File;
const REFUSED: ValidationResult = { valid: false, errors: [{ code: 'own', message: 'no' }] };

type Sending = Parameters<UploadAdapter['upload']>[1] & {
  file: File;
  finish(result?: UploadResult): Promise<void>;
  fail(message: string): Promise<void>;
};

const openUrls = new Set<string>();
let urls = 0;
beforeEach(() => {
  openUrls.clear();
  URL.createObjectURL = () => {
    urls += 1;
    openUrls.add(`blob:${urls}`);
    return `blob:${urls}`;
  };
  URL.revokeObjectURL = (url) => void openUrls.delete(url);
});

/** An adapter whose uploads the test ends, and which takes no notice of an abort. */
async function openQueue(options: Partial<FileUploadOptions> = {}) {
  const sent: Sending[] = [];
  const adapter: UploadAdapter = {
    upload: (file, sending) =>
      new Promise((resolve, reject) => {
        sent.push({
          ...sending,
          file,
          finish: (result = { data: null }) => act(async () => resolve(result)),
          fail: (message) => act(async () => reject(new Error(message))),
        });
      }),
  };
  const view = await renderHook(
    (changed: Partial<FileUploadOptions>) => useFileUpload({ adapter, ...options, ...changed }),
    { initialProps: {} },
  );
  const queue = view.result;
  return {
    ...view,
    queue,
    sent,
    add: (...files: File[]) => act(async () => queue.current.addFiles(files)),
    statuses: () => queue.current.files.map(({ status }) => status).join(' '),
    idOf: (index: number) => queue.current.files[index]!.id,
  };
}

test('uploads one after the other, with progress, to the end', async () => {
  const onUploadSuccess = jest.fn();
  const { queue, sent, add, statuses } = await openQueue({ concurrency: 'sequential', onUploadSuccess });
  await add(fileOf('1'), fileOf('2'), fileOf('3'));
  expect(statuses()).toBe('uploading queued queued');
  await act(async () => sent[0]!.onProgress(4, 8));
  expect(queue.current.files[0]).toMatchObject({ progress: 50, uploadedBytes: 4 });
  await sent[0]!.finish({ data: 'kept', url: 'there' });
  expect(statuses()).toBe('completed uploading queued');
  expect(onUploadSuccess).toHaveBeenCalledWith(expect.objectContaining({ progress: 100, uploadedBytes: 10 }));
  expect(attachmentPartFromFileEntry(queue.current.files[0]!)).toMatchObject({ fileName: '1', url: 'there' });
  await act(async () => queue.current.clearCompleted());
  expect(statuses()).toBe('uploading queued');
  expect(openUrls.size).toBe(2);
});

test('a paused upload frees its place; what it still reports is not taken for the resumed one', async () => {
  const { queue, sent, add, statuses, idOf } = await openQueue({ concurrency: 1 });
  await add(fileOf('1'), fileOf('2'));
  await act(async () => queue.current.pauseFile(idOf(0)));
  expect(sent[0]!.signal.aborted).toBe(true);
  expect(statuses()).toBe('paused uploading');
  await act(async () => queue.current.resumeFile(idOf(0)));
  expect(statuses()).toBe('uploading uploading');
  await act(async () => sent[0]!.onProgress(9, 10));
  await sent[0]!.fail('late');
  expect(queue.current.files[0]).toMatchObject({ status: 'uploading', progress: 0 });
  await sent[2]!.finish();
  expect(statuses()).toBe('completed uploading');
});

test('a failed upload can be retried as often as allowed', async () => {
  const { queue, sent, add, idOf } = await openQueue({ maxRetries: 2 });
  await add(fileOf('1'));
  for (const attempt of [0, 1, 2]) {
    await sent[attempt]!.fail(`broken ${attempt}`);
    expect(queue.current.files[0]).toMatchObject({
      status: 'failed',
      retryCount: attempt,
      error: { code: 'SV-file-007', message: `broken ${attempt}` },
    });
    await act(async () => queue.current.retryFile(idOf(0)));
  }
  expect(sent).toHaveLength(3);
  expect(queue.current.files[0]).toMatchObject({ status: 'failed', retryCount: 2 });
});

test('a refused file stays refused at a retry, until its check accepts it', async () => {
  const validate = jest.fn(async () => REFUSED);
  const { queue, sent, add, statuses, rerender } = await openQueue({
    validate,
    maxSize: 10,
    allowDuplicates: false,
  });
  await add(fileOf('large', 11), fileOf('1'), fileOf('1'));
  expect(queue.current.files.map(({ error }) => error?.code)).toEqual(['SV-file-002', 'own', 'SV-file-006']);
  await act(async () => queue.current.retryAll());
  expect(statuses()).toBe('failed failed failed');
  expect(sent).toHaveLength(0);

  await rerender({ validate: async () => ({ valid: true }), maxSize: 11 });
  await act(async () => queue.current.retryAll());
  expect(statuses()).toBe('uploading uploading failed');
  expect(queue.current.files[0]!.previewUrl).toBeDefined();
});

test('a late check says nothing about the file that took the place', async () => {
  const answers: ((result: ValidationResult) => void)[] = [];
  const { queue, sent, add, statuses, idOf } = await openQueue({
    validate: () => new Promise((resolve) => answers.push(resolve)),
  });
  await add(fileOf('old'));
  await act(async () => queue.current.cancelFile(idOf(0)));
  expect(statuses()).toBe('idle');
  await act(async () => queue.current.replaceFile(idOf(0), fileOf('new')));
  await act(async () => answers[0]!(REFUSED));
  expect(statuses()).toBe('idle');
  await act(async () => answers[1]!({ valid: true }));
  expect(sent.map(({ file }) => file.name)).toEqual(['new']);
  expect(openUrls.size).toBe(1);
});

test('too many files are refused together, or from the first that has no room', async () => {
  const onValidationError = jest.fn();
  const { add, queue, rerender } = await openQueue({ maxFiles: 4, onValidationError, autoUpload: false });
  await add(fileOf('1'), fileOf('2'));
  await add(fileOf('3'), fileOf('4'), fileOf('5'));
  expect(queue.current.files).toHaveLength(2);
  expect(onValidationError).toHaveBeenCalledTimes(3);
  await rerender({ maxFilesOverflow: 'accept-until-limit' });
  await add(fileOf('3'), fileOf('4'), fileOf('5'));
  expect(queue.current.files).toHaveLength(4);
  expect(onValidationError).toHaveBeenLastCalledWith(expect.objectContaining({ name: '5' }), [
    expect.objectContaining({ code: 'SV-file-004' }),
  ]);
});

test('a transform gives another file, and begins with the added one again after a failure', async () => {
  const runs: { file: File; end(made: File | Error): Promise<void> }[] = [];
  const { queue, sent, add, statuses, idOf } = await openQueue({
    transformConcurrency: 1,
    transform: (file) =>
      new Promise((resolve, reject) => {
        runs.push({
          file,
          end: (made) => act(async () => (made instanceof Error ? reject(made) : resolve(made))),
        });
      }),
  });
  const added = fileOf('added');
  await add(added, fileOf('next'));
  expect(statuses()).toBe('processing processing');
  expect(runs).toHaveLength(1);
  await runs[0]!.end(new Error('odd'));
  expect(queue.current.files[0]).toMatchObject({ status: 'failed', error: { code: 'SV-file-008' } });
  await act(async () => queue.current.retryFile(idOf(0)));
  await act(async () => queue.current.cancelFile(idOf(1)));
  await runs[1]!.end(fileOf('ignored'));
  expect(runs[2]!.file).toBe(added);
  await runs[2]!.end(fileOf('made'));
  expect(statuses()).toBe('uploading canceled');
  expect(queue.current.files[0]).toMatchObject({ file: { name: 'made' }, originalFile: added });
  expect(sent.map(({ file }) => file.name)).toEqual(['made']);
  expect(openUrls.size).toBe(2);
});

test('everything ends with the screen', async () => {
  const { sent, add, unmount } = await openQueue({ concurrency: 1 });
  await add(fileOf('1'), fileOf('2'));
  await unmount();
  expect(sent[0]!.signal.aborted).toBe(true);
  await sent[0]!.fail('aborted');
  expect(sent).toHaveLength(1);
  expect(openUrls.size).toBe(0);
});

test('attachments upload without a service', async () => {
  jest.useFakeTimers();
  const { result } = await renderHook(() => useConversationAttachments());
  await act(async () => result.current.addFiles([fileOf('a')]));
  expect(result.current.isUploading).toBe(true);
  await act(async () => jest.advanceTimersByTime(200));
  const [entry] = result.current.pendingAttachments;
  expect(entry).toMatchObject({ status: 'completed', result: { data: { name: 'a', size: 10 } } });
  expect(attachmentPartFromFileEntry(entry!)).toMatchObject({
    attachmentId: entry!.id,
    url: entry!.previewUrl,
  });
  jest.useRealTimers();
});
