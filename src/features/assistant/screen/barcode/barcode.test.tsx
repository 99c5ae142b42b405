import { act, fireEvent, screen } from '@testing-library/react-native';
import { type Ref, useImperativeHandle } from 'react';
import type { BarcodeCameraHandle, BarcodeCameraProps } from '@/platform/barcodeCamera.types';
import { imagePicker } from '@/platform/imagePicker';
import { imageTools } from '@/platform/imageTools';
import { showWidget } from '@/testing/render';
import { BarcodeRequestError } from '../../protocol/errors';
import { scanBarcodeFrame } from '../../protocol/uploads';
import { BarcodeScanner } from './BarcodeScanner';

/**
 * The name has to begin with "mock": Jest lifts jest.mock above the imports and lets its factories
 * refer to such outer variables only.
 */
const mockPhone = { granted: true, ask: jest.fn(), onCode: () => {} };

jest.mock('@/platform/documentCamera', () => ({
  documentCamera: { useCameraAccess: () => ({ granted: mockPhone.granted, ask: mockPhone.ask }) },
}));
jest.mock('@/platform/barcodeCamera', () => ({
  barcodeCamera: { BarcodeCamera: (props: BarcodeCameraProps) => <MockCamera {...props} /> },
}));
jest.mock('@/platform/imagePicker', () => ({ imagePicker: { pickPhoto: jest.fn() } }));
jest.mock('@/platform/imageTools', () => ({ imageTools: { deleteFile: jest.fn(async () => {}) } }));
jest.mock('../../protocol/uploads', () => ({ scanBarcodeFrame: jest.fn() }));

/**
 * Hands out the same frame address for each photo, which is the one the tests expect to be
 * deleted.
 */
function MockCamera({ ref, onCode }: BarcodeCameraProps) {
  mockPhone.onCode = onCode;
  useImperativeHandle(ref as Ref<BarcodeCameraHandle>, () => ({ photo: async () => 'file:///frame' }));
  return null;
}

const scan = jest.mocked(scanBarcodeFrame);
const handlers = { onResult: jest.fn(), onFail: jest.fn(), onClose: jest.fn() };
const seeCode = () => act(async () => mockPhone.onCode());
/**
 * The fake clock moves Date.now along with the timers, so this drives both the timeout and the
 * pause between frames.
 */
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

beforeEach(() => {
  jest.useFakeTimers();
  // Forgets the calls but keeps implementations, so each test sets the answer of scan that it
  // needs.
  jest.clearAllMocks();
  mockPhone.granted = true;
});
afterEach(() => jest.useRealTimers());

test('reads one frame at a time, with a pause between them, until a code is found', async () => {
  await showWidget(<BarcodeScanner {...handlers} />);
  let answer = (_: Awaited<ReturnType<typeof scan>>) => {};
  // Stays open until answer is called, so the second code comes while the first frame is still
  // being read.
  scan.mockImplementation(
    () =>
      new Promise((resolve) => {
        answer = resolve;
      }),
  );
  await seeCode();
  await seeCode();
  expect(scan).toHaveBeenCalledTimes(1);
  await act(async () => answer({ codes: [], message: 'خوانا نبود' }));
  expect(screen.getByText('خوانا نبود')).toBeTruthy();
  expect(imageTools.deleteFile).toHaveBeenCalledWith('file:///frame');
  // 2900 ms is short of the pause of 3000; the 200 that follow make 3100 and let the next frame
  // through.
  await pass(2900);
  await seeCode();
  expect(scan).toHaveBeenCalledTimes(1);
  await pass(200);
  await seeCode();
  const found = { codes: [{ type: 'ean13', text: '1' }] };
  await act(async () => answer(found));
  expect(handlers.onResult).toHaveBeenCalledWith(found);
});

test('gives up after half a minute, and begins again when told to', async () => {
  await showWidget(<BarcodeScanner {...handlers} />);
  // A 429 is no refusal, and its empty message falls back to the hint.
  scan.mockRejectedValue(new BarcodeRequestError('', 429));
  await seeCode();
  expect(screen.getByText('بارکد یا QR را جلوی دوربین نگه دارید…')).toBeTruthy();
  // The pause is long over by now, so only the timeout can hold back the next frame.
  await pass(30_000);
  await seeCode();
  expect(scan).toHaveBeenCalledTimes(1);
  await fireEvent.press(screen.getByTestId('btn-scanner-retry'));
  await seeCode();
  expect(scan).toHaveBeenCalledTimes(2);
});

test('a refusal closes it; what comes after it was closed changes nothing', async () => {
  const { unmount } = await showWidget(<BarcodeScanner {...handlers} />);
  scan.mockRejectedValue(new BarcodeRequestError('وارد شوید', 401));
  await seeCode();
  expect(handlers.onFail).toHaveBeenCalledWith('وارد شوید');
  // Without this the pause would swallow the next code, and no reading would be open when the
  // scanner is unmounted.
  await pass(3000);
  let answer = (_: Awaited<ReturnType<typeof scan>>) => {};
  scan.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  await seeCode();
  await unmount();
  await act(async () => answer({ codes: [{ type: 'qr', text: '1' }] }));
  expect(handlers.onResult).not.toHaveBeenCalled();
});

test('reads a photo of the library, also without a camera', async () => {
  mockPhone.granted = false;
  await showWidget(<BarcodeScanner {...handlers} />);
  await fireEvent.press(screen.getByTestId('btn-scanner-permission'));
  expect(mockPhone.ask).toHaveBeenCalled();
  jest
    .mocked(imagePicker.pickPhoto)
    .mockResolvedValue({ uri: 'file:///p', width: 1, height: 1, mimeType: undefined });
  scan.mockResolvedValue({ codes: [], message: 'کدی نبود' });
  await fireEvent.press(screen.getByTestId('btn-scanner-gallery'));
  // The picked photo has no type and no name, so the defaults are sent.
  expect(scan.mock.calls[0]?.[0]).toEqual({ uri: 'file:///p', mimeType: 'image/jpeg', name: 'barcode.jpg' });
  expect(handlers.onResult).toHaveBeenCalledWith({ codes: [], message: 'کدی نبود' });
});
