/*
 * Follows a receipt photo through `useReceiptPhotos`, from picking over cropping and turning to
 * the upload, without a camera or a network. `open` renders the hook and picks one photo, and
 * `holdUpload` leaves the upload open until the test ends it. The calls to `removeFile` show who
 * owns a file: the hook must keep it while it can still be sent and delete it afterwards.
 */
import { act, renderHook } from '@testing-library/react-native';
import { type PickedImage, pickImage, removeFile, turnImage } from '@/frame/camera/attachmentPhotos';
import { ReceiptUploadError } from '../../protocol/errors';
import { type ReceiptUpload, suggestReceiptBox, uploadReceipt } from '../../protocol/uploads';
import { useReceiptPhotos } from './useReceiptPhotos';

jest.mock('@/frame/camera/attachmentPhotos', () => ({
  AttachmentError: class extends Error {},
  pickImage: jest.fn(),
  removeFile: jest.fn(),
  turnImage: jest.fn(),
}));
// `ReceiptUploadError` comes from another module and stays real, so the hook sees genuine errors
// with their codes.
jest.mock('../../protocol/uploads', () => ({ suggestReceiptBox: jest.fn(), uploadReceipt: jest.fn() }));

const BOX = { x: 1, y: 2, w: 30, h: 40 };
const picture = (name: string, more: Partial<PickedImage> = {}): PickedImage => ({
  uri: `file:///${name}`,
  width: 300,
  height: 400,
  mimeType: 'image/jpeg',
  ...more,
});
/**
 * Read afresh at each call, in the order of deletion.
 */
const deleted = () => jest.mocked(removeFile).mock.calls.map(([uri]) => uri);

const onUploaded = jest.fn();
let error: string | null = null;

/** An upload that waits for the test. */
function holdUpload() {
  // Empty until the hook starts an upload, so `upload` may be read only after a confirmation. The
  // same object is filled later, which is why the caller can hold on to it from the start.
  const held = {} as { upload: ReceiptUpload; finish: (id: string) => void; fail: (error: unknown) => void };
  jest.mocked(uploadReceipt).mockImplementation(
    (upload) =>
      new Promise((resolve, reject) => {
        Object.assign(held, {
          upload,
          finish: (attachment_id: string) => resolve({ attachment_id }),
          fail: reject,
        });
        // Rejects on abort as a broken request would, so the hook has to tell leaving from
        // failing.
        upload.signal?.addEventListener('abort', () => reject(new Error('aborted')));
      }),
  );
  return held;
}

beforeEach(() => {
  // Clears the recorded calls but not the implementations: an upload set up by one test would
  // still answer in the next, so each test sets its own.
  jest.clearAllMocks();
  error = null;
  jest.mocked(suggestReceiptBox).mockResolvedValue(null);
});

/**
 * A photo with `autoSend` is uploaded within this very pick, so how the upload ends must be set
 * before calling this.
 */
async function open(picked = picture('a')) {
  const { result, unmount } = await renderHook(() =>
    useReceiptPhotos({
      getSessionId: () => 's',
      onUploaded,
      onError: (message) => {
        error = message;
      },
    }),
  );
  jest.mocked(pickImage).mockResolvedValue(picked);
  await act(() => result.current.pick('gallery'));
  return { photos: result, unmount };
}

test('a photo goes through the cropper to the service, turned and with its box', async () => {
  // Replaced once the hook asks for a box, so the suggestion arrives after the cropper has opened.
  let suggest = (_: typeof BOX) => {};
  jest.mocked(suggestReceiptBox).mockReturnValue(
    new Promise((resolve) => {
      suggest = resolve;
    }),
  );
  const { photos } = await open();
  await act(async () => suggest(BOX));
  expect(photos.current.photo).toMatchObject({ uri: 'file:///a', name: 'receipt.jpg', suggestion: BOX });

  const held = holdUpload();
  jest.mocked(turnImage).mockResolvedValue(picture('turned'));
  // The box already refers to the turned photo, so it goes to the service unchanged along with the
  // turned file.
  await act(async () => photos.current.confirm(BOX, -1));
  expect(held.upload).toMatchObject({ photo: { uri: 'file:///turned' }, box: BOX, sessionId: 's' });
  await act(async () => held.upload.progress?.onProgress?.(0.5));
  expect(photos.current.stage).toEqual({ step: 'sending', sent: 0.5 });
  await act(async () => held.upload.progress?.onSent?.());
  // Progress that arrives after everything was sent must not take the stage back from reading to
  // sending.
  await act(async () => held.upload.progress?.onProgress?.(1));
  expect(photos.current).toMatchObject({ busy: true, stage: { step: 'reading' } });
  await act(async () => held.finish('id'));
  expect(onUploaded).toHaveBeenCalledWith({ attachment_id: 'id' });
  expect(photos.current).toMatchObject({ busy: false, stage: null, photo: null });
  // Turning makes a second file, and both have to go once the upload is done.
  expect(deleted()).toEqual(['file:///a', 'file:///turned']);
});

test('leaving the cropper breaks the upload off, and its end changes nothing', async () => {
  const { photos } = await open();
  const held = holdUpload();
  await act(async () => photos.current.confirm(null, 0));
  await act(async () => photos.current.cancel());
  expect(held.upload.signal?.aborted).toBe(true);
  expect(photos.current).toMatchObject({ busy: false, photo: null });
  // The abort rejects the upload, yet the user left on purpose: neither a result nor an error may
  // be reported.
  expect([onUploaded.mock.calls, error]).toEqual([[], null]);
  expect(deleted()).toEqual(['file:///a']);
});

test('a photo of low quality is kept for as long as it can be sent all the same', async () => {
  jest.mocked(uploadReceipt).mockRejectedValue(new ReceiptUploadError('تار است', 422, 'low_quality'));
  const { photos } = await open(picture('a', { autoSend: true, box: BOX }));
  expect(photos.current).toMatchObject({
    photo: null,
    unsent: [{ message: 'تار است', box: BOX, isUnclear: true }],
  });

  const held = holdUpload();
  await act(async () => photos.current.sendAgain(photos.current.unsent[0]!));
  expect(held.upload).toMatchObject({ force: true, box: BOX, photo: { uri: 'file:///a' } });
  // The entry leaves the list at once, but its file must outlive the upload that is reading it.
  expect([photos.current.unsent, deleted()]).toEqual([[], []]);
  await act(async () => held.finish('id'));
  expect(deleted()).toEqual(['file:///a']);
});

// Where a photo ends up depends on what failed. If turning fails or the service wants a box, the
// cropper can put it right, so the photo stays there. After a network error there is nothing to
// change on it, so it moves to the unsent ones with its box.
test('what fails says so, and the cropper stays where the user can put it right', async () => {
  const { photos, unmount } = await open();
  jest.mocked(turnImage).mockRejectedValue(new Error('no memory'));
  await act(async () => photos.current.confirm(BOX, 1));
  expect([error, photos.current.photo?.uri]).toEqual([
    'چرخاندن عکس انجام نشد؛ دوباره تلاش کنید.',
    'file:///a',
  ]);
  jest.mocked(uploadReceipt).mockRejectedValue(new ReceiptUploadError('کادر بکشید', 422, 'crop_required'));
  await act(async () => photos.current.confirm(null, 0));
  expect([error, photos.current.photo?.uri, deleted()]).toEqual(['کادر بکشید', 'file:///a', []]);
  jest.mocked(uploadReceipt).mockRejectedValue(new Error('Network Error'));
  await act(async () => photos.current.confirm(BOX, 0));
  expect(photos.current).toMatchObject({
    photo: null,
    unsent: [{ message: 'عکس رسید خوانده نشد؛ دوباره تلاش کنید.', photo: { uri: 'file:///a' }, box: BOX }],
  });
  // The unsent entry still points at the file, so deleting it now would make another attempt
  // impossible.
  expect(deleted()).toEqual([]);

  const held = holdUpload();
  jest.mocked(pickImage).mockResolvedValue(picture('b'));
  await act(() => photos.current.pick('gallery'));
  await act(async () => photos.current.confirm(BOX, 0));
  expect(photos.current.unsent).toHaveLength(1);
  // Nobody can send the unsent photo any more, so unmounting has to delete its file and also break
  // off the upload of the second one.
  await unmount();
  expect(deleted()).toContain('file:///a');
  expect(held.upload.signal?.aborted).toBe(true);
});
