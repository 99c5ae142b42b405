/*
 * Checks the upload helpers through the folder's index, with plain objects that carry just the
 * members the helpers read in place of real files, folders and clipboard data. The first tests
 * take an entry map through its status changes and the choice of what starts next; after them come
 * the file checks with their error codes, then the progress figures and size texts. The last group
 * feeds the readers of dropped and pasted data with faked entries that call back at once. Each
 * test builds its own entries, so their order doesn't matter.
 */
import {
  addEntries,
  classifyPreviewKind,
  clearEntryError,
  computeAggregateProgress,
  computeSpeed,
  createFileEntry,
  type FileEntry,
  filesFromClipboard,
  filesFromDataTransfer,
  formatBytes,
  fromFileEntryMap,
  patchEntry,
  removeEntriesByStatus,
  removeEntry,
  resolveConcurrencyLimit,
  runAsyncValidation,
  selectNextToStart,
  toFileEntryMap,
  toTransformErrorInfo,
  transitionEntry,
  validateFile,
  validateFileCount,
} from '.';

const fileOf = (name: string, size = 1, type = ''): File => ({ name, size, type }) as File;
/**
 * The id doubles as the file's name, and the patch is spread last so that it wins over the values
 * of a new entry.
 */
const entryOf = (id: string, patch: Partial<FileEntry> = {}): FileEntry => ({
  ...createFileEntry(fileOf(id), id),
  ...patch,
});

test('an entry moves only where its status allows, and a map without a change is the same map', () => {
  const map = toFileEntryMap([entryOf('a'), entryOf('b', { status: 'uploading' })]);
  const error = { code: 'SV-file-001', message: '' };
  // The patch carries a status of its own: the target status passed to transitionEntry has to win,
  // so the entry ends as failed, not completed.
  const patch = { error, status: 'completed' } as const;
  const failed = transitionEntry(map, 'a', 'failed', patch);
  expect(failed.get('a')).toMatchObject({ status: 'failed', error });
  expect(clearEntryError(failed, 'a').get('a')).not.toHaveProperty('error');
  // None of these calls has anything to change: b is uploading already, a can't go straight to
  // uploading, c isn't listed, a has no error in this map, and no entry here has failed. An equal
  // copy would not pass, as the comparison is by identity.
  expect(
    [
      transitionEntry(map, 'b', 'uploading'),
      transitionEntry(map, 'a', 'uploading'),
      patchEntry(map, 'c', {}),
      removeEntry(map, 'c'),
      clearEntryError(map, 'a'),
      removeEntriesByStatus(map, ['failed']),
    ].every((same) => same === map),
  ).toBe(true);
  // A known id is replaced where it stands: a stays first with its new progress of 5, and c joins
  // at the end.
  const replaced = addEntries(map, [entryOf('a', { progress: 5 }), entryOf('c')]);
  expect(fromFileEntryMap(replaced).map(({ id, progress }) => [id, progress])).toEqual([
    ['a', 5],
    ['b', 0],
    ['c', 0],
  ]);
});

test('the first ready entries take the free places', () => {
  // Numbers are cut to whole ones and never fall below 1, so 2.9 gives 2 and -2 gives 1.
  expect(([0, -2, 2.9, 'parallel', 'sequential'] as const).map(resolveConcurrencyLimit)).toEqual([
    1, 1, 2, 3, 1,
  ]);
  const entries = (['queued', 'failed', 'retrying', 'queued'] as const).map((status, index) =>
    entryOf(String(index), { status }),
  );
  // One upload of three is running, which leaves two places. Entry 1 has failed and is passed
  // over, so 0 and 2 take them and 3 has to wait.
  expect(selectNextToStart(entries, 1, 3).map(({ id }) => id)).toEqual(['0', '2']);
  // With 4 running under a limit of 3 the room is negative, and that must not be taken as a count
  // from the end of the list.
  expect(selectNextToStart(entries, 4, 3)).toEqual([]);
});

test.each([
  [fileOf('report.PDF'), { accept: [' .pdf'] }, []],
  [fileOf('a', 1, 'image/PNG'), { accept: ['image/*'] }, []],
  [fileOf('a'), { accept: ['image/*'] }, ['SV-file-001']],
  [fileOf('a', 9, 'text/plain'), { accept: ['text/html'], maxSize: 8 }, ['SV-file-001', 'SV-file-002']],
  [fileOf('a', 8), { minSize: 8, maxSize: 8 }, []],
  [fileOf('a', 7), { minSize: 8 }, ['SV-file-003']],
])('%j under %j gives %j', (file, limits, codes) => {
  const result = validateFile(file, limits);
  expect(result.valid ? [] : result.errors.map(({ code }) => code)).toEqual(codes);
});

test('counts, asynchronous checks and transforms say what they refuse', async () => {
  expect(validateFileCount(2, 1, 3)).toEqual({ valid: true });
  expect(validateFileCount(3, 1, 3)).toEqual({
    valid: false,
    errors: [{ code: 'SV-file-004', message: 'Only 3 file(s) are allowed.' }],
  });
  // Stands behind the check that throws: a throw counts as a refusal, and the checks after it are
  // not run.
  const later = jest.fn();
  const broken = async () => {
    throw new Error('?');
  };
  expect(await runAsyncValidation(fileOf('a'), [broken, later])).toEqual({
    valid: false,
    errors: [{ code: 'SV-file-005', message: 'Validation failed for "a".' }],
  });
  expect(later).not.toHaveBeenCalled();
  // An object with a code and a message is taken over without its other fields; an ordinary error
  // gets the general code and keeps its message.
  expect(toTransformErrorInfo({ code: 'SV-x', message: 'own', more: 1 })).toEqual({
    code: 'SV-x',
    message: 'own',
  });
  expect(toTransformErrorInfo(new Error('odd'))).toEqual({ code: 'SV-file-008', message: 'odd' });
  expect(toTransformErrorInfo(null).message).toBe('Processing the file failed.');
});

test('speed looks back three seconds, and canceled files count for nothing', () => {
  const sample = (timestampMs: number, bytes: number) => ({ timestampMs, bytes });
  // Seen from 5000 ms, the sample at 0 lies outside the window, so the speed is (6000 - 4000)
  // bytes over 1 second.
  expect(computeSpeed([sample(0, 0), sample(4000, 4000), sample(5000, 6000)])).toBe(2000);
  // Only the last sample is left in the window here, and one sample spans no time.
  expect(computeSpeed([sample(0, 0), sample(4000, 4000)])).toBeNull();
  const completed = entryOf('a', { status: 'completed', file: fileOf('a', 100) });
  const canceled = entryOf('b', { status: 'canceled', file: fileOf('b', 900) });
  const running = entryOf('c', {
    status: 'uploading',
    file: fileOf('c', 300),
    uploadedBytes: 100,
    speed: 50,
  });
  expect(computeAggregateProgress([completed, canceled])).toMatchObject({ percentage: 100, totalBytes: 100 });
  // 100 bytes are done in full and 100 of 300 are sent: 200 of 400 is 50 percent, and the other
  // 200 at 50 a second take 4 seconds.
  expect(computeAggregateProgress([completed, running])).toEqual({
    percentage: 50,
    uploadedBytes: 200,
    totalBytes: 400,
    speed: 50,
    remainingSeconds: 4,
  });
});

test.each([
  [-1, ''],
  [Number.POSITIVE_INFINITY, ''],
  [0, '0 B'],
  [1023, '1,023 B'],
  [1536, '1.5 KB'],
  [1024 ** 2, '1 MB'],
  [1024 ** 3, '1 GB'],
  [2048 * 1024 ** 4, '2,048 TB'],
])('%d bytes are "%s"', (bytes, text) => {
  expect(formatBytes(bytes, 'en')).toBe(text);
});

test('previews go by the type first, then by the name', () => {
  const kinds = [fileOf('a.pdf', 1, 'image/png'), fileOf('A.PDF'), fileOf('a.xlsx'), fileOf('a.txt')];
  expect(kinds.map(classifyPreviewKind)).toEqual(['image', 'pdf', 'office', 'generic']);
});

describe('dropped and pasted files', () => {
  const dropped = (file: File, fullPath = `/${file.name}`) => ({
    isFile: true,
    fullPath,
    file: (found: (file: File) => void) => found(file),
  });
  const folder = (...portions: object[][]) => ({
    isDirectory: true,
    // Hands out one portion a call and then empty ones, as a browser does. A reader that stopped
    // after the first portion would miss the rest.
    createReader: () => ({
      readEntries: (found: (entries: object[]) => void) => found(portions.shift() ?? []),
    }),
  });
  const dataOf = (entries: object[]) =>
    ({
      items: entries.map((entry) => ({ kind: 'file', webkitGetAsEntry: () => entry })),
      files: [],
    }) as unknown as DataTransfer;

  test('a folder is read to its end, and its files know their place', async () => {
    const deep = fileOf('deep');
    // The frozen file can't take a folder path, yet it has to appear in the result like the
    // others.
    const data = dataOf([
      dropped(fileOf('top')),
      folder(
        [dropped(fileOf('1'))],
        [folder([dropped(deep, '/in/side/deep')])],
        [dropped(Object.freeze(fileOf('3')), '/in/3')],
      ),
    ]);
    const files = await filesFromDataTransfer(data);
    expect(files.map(({ name }) => name)).toEqual(['top', '1', 'deep', '3']);
    expect(deep.webkitRelativePath).toBe('in/side/deep');
    await expect(filesFromDataTransfer(dataOf([{ isFile: true }]))).rejects.toThrow(
      'Entry has no file() method.',
    );
  });

  test('a paste gives its items, else its list', () => {
    const [item, listed] = [fileOf('item'), fileOf('listed')];
    // An item of kind string is no file, so that paste falls back to the listed file.
    const paste = (kind: string) =>
      filesFromClipboard({
        items: [{ kind, getAsFile: () => item }],
        files: [listed],
      } as unknown as DataTransfer);
    expect([paste('file'), paste('string'), filesFromClipboard(null)]).toEqual([[item], [listed], []]);
  });
});
