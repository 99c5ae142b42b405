/*
 * Runs the real camera screen against a fake phone, from the request for a photo to its answer.
 * The tests set the scene, the lenses and the permission on one shared object, which the mocked
 * platform module reads; the fake preview leaves its latest props there, so that a test can report
 * a start or an error as the phone would. A test first shows the host, then opens the camera, then
 * starts the preview, and watches the answer arrive. The shared object and the stored settings are
 * put back before each test.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { type Ref, useImperativeHandle } from 'react';
import type {
  CameraLens,
  CameraPreviewProps,
  PreviewHandle,
  RawPixels,
} from '@/platform/documentCamera.types';
import { showWidget } from '@/testing/render';
import { CAPTURE_HINT_TEXT, FOCUSING_TEXT } from './capture';
import {
  DocumentCameraHost,
  type DocumentShot,
  documentCameraAvailable,
  openDocumentCamera,
} from './documentCamera';
import { photoSetting, setPhotoSetting } from './photoSettings';

/** The phone's camera: what it sees, what it can do, and the preview that is on the screen. */
const mockPhone = {
  granted: true,
  lenses: [] as CameraLens[],
  ask: jest.fn(async () => {}),
  focus: jest.fn(async (_point: { x: number; y: number }) => {}),
  takePhoto: jest.fn(),
  preview: null as CameraPreviewProps | null,
  scene: null as RawPixels | null,
  photoScene: null as RawPixels | null,
};

// Jest lifts these mocks above the imports and lets their factories use outer variables only when
// the names begin with "mock". The phone is read inside functions, which run after it has been set
// up.
jest.mock('./liveCameraModule', () => ({
  // The screen itself stays real; only the way it is loaded is replaced.
  importLiveCamera: async () => jest.requireActual('./LiveCamera'),
}));
jest.mock('@/platform/documentCamera', () => ({
  documentCamera: {
    // Read anew at each render, so a change to the phone shows only once something renders again.
    // With an empty list of lenses `backLens` is undefined.
    useCameraAccess: () => ({
      granted: mockPhone.granted,
      canAsk: !mockPhone.granted,
      ask: mockPhone.ask,
      backLens: mockPhone.lenses[0],
      lenses: mockPhone.lenses,
    }),
    CameraPreview: (props: CameraPreviewProps) => <MockPreview {...props} />,
  },
}));

function MockPreview(props: CameraPreviewProps) {
  // Stored at each render, so tests call the current callbacks and see the current lens, zoom and
  // torch.
  mockPhone.preview = props;
  useImperativeHandle(props.ref as Ref<PreviewHandle>, () => ({
    snapshot: async () => imageOf(mockPhone.scene),
    focus: mockPhone.focus,
    async photo() {
      // Called inside the async method, so a mock that throws here turns into a rejected photo.
      mockPhone.takePhoto();
      // A separate photo scene lets the photo show something else than the preview did.
      return imageOf(mockPhone.photoScene ?? mockPhone.scene);
    },
  }));
  return null;
}

function imageOf(scene: RawPixels | null) {
  if (!scene) throw new Error('nothing to see');
  // Ten times the scene, so a photo of a 60 by 80 scene reports 600 by 800 while its pixels stay
  // those of the scene.
  const image = {
    width: scene.width * 10,
    height: scene.height * 10,
    resizeAsync: async () => image,
    toRawPixelDataAsync: async () => scene,
    saveToTemporaryFileAsync: async () => '/cache/photo.jpg',
    dispose() {},
  };
  return image;
}

/** A printed sheet on a dark table: a frame of 60 by 80, or 80 by 60 when the phone lies across. */
function sceneOf({ across = false, sideways = false, paper = true } = {}): RawPixels {
  const [width, height] = across ? [80, 60] : [60, 80];
  const bytes = new Uint8Array(width * height * 4).fill(20);
  for (let y = 10; paper && y < height - 10; y += 1) {
    for (let x = 10; x < width - 10; x += 1) {
      // The outer three pixels of the paper stay blank on each side. The bright rim keeps the
      // outline at 10 pixels from the frame's edges, whichever way the print runs.
      const isMargin = Math.min(x, y, width - 1 - x, height - 1 - y) < 13;
      // A line of print on every fourth row, or on every fourth column when the text lies
      // sideways.
      const isPrint = !isMargin && (sideways ? x : y) % 4 === 0;
      bytes.fill(isPrint ? 100 : 240, (y * width + x) * 4, (y * width + x) * 4 + 4);
    }
  }
  return { buffer: bytes.buffer, width, height, pixelFormat: 'RGBA' };
}

const BACK: CameraLens = {
  id: 'back',
  localizedName: 'Back',
  type: 'wide-angle',
  position: 'back',
  supportsFocusMetering: true,
  hasTorch: true,
  minZoom: 0.5,
  maxZoom: 1.5,
};
/**
 * Has no torch, so the light switch must be missing while this lens is in use.
 */
const CLOSE: CameraLens = { ...BACK, id: 'close', type: 'ultra-wide-angle', hasTorch: false };

beforeEach(async () => {
  jest.clearAllMocks();
  // Clearing the mocks forgets their calls but keeps their implementations, so the focus that
  // never ends in one test would stay for the next ones.
  mockPhone.focus.mockImplementation(async () => {});
  Object.assign(mockPhone, {
    granted: true,
    lenses: [BACK],
    preview: null,
    scene: sceneOf(),
    photoScene: null,
  });
  for (const name of ['autoCapture', 'autoSend', 'grayscale', 'macro'] as const)
    await setPhotoSetting(name, true);
});

const showHost = () => showWidget(<DocumentCameraHost diagnostics />);

/** Opens the camera and gives the place where its answer will stand. */
async function open(options?: Parameters<typeof openDocumentCamera>[0]) {
  // `answer` is undefined while the request is open and null when it ended without a photo. The
  // promise itself cannot be returned: an async function would wait for it, and so for the end of
  // the camera.
  const asked: { answer?: DocumentShot | null } = {};
  await act(async () => {
    openDocumentCamera(options).then((shot) => {
      asked.answer = shot;
    });
  });
  await screen.findByTestId('document-camera');
  // Missing when there is no permission or no lens, so its absence is no failure here.
  const area = screen.queryByTestId('camera-preview-area');
  if (area) await fireEvent(area, 'layout', { nativeEvent: { layout: { width: 300, height: 800 } } });
  return asked;
}
async function startPreview() {
  const layout = { width: 300, height: 400 };
  // Nothing is laid out in a test, so the size has to be handed in. Points for the focus are
  // counted in it: the middle is 150, 200.
  await fireEvent(screen.getByTestId('camera-preview'), 'layout', { nativeEvent: { layout } });
  await act(async () => mockPhone.preview?.onStarted());
}
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
const status = () => screen.getByTestId('camera-status').props.children;

it('answers null when nobody shows the camera, when it is closed, and when a newer request comes', async () => {
  await expect(openDocumentCamera()).resolves.toBeNull();
  const host = await showHost();
  expect(documentCameraAvailable()).toBe(true);
  const first = await open();
  // The newer request ends the older one with null and stays open itself.
  const second = await open({ gray: true });
  expect(first.answer).toBeNull();
  expect(second.answer).toBeUndefined();
  expect(screen.getByTestId('switch-camera-gray')).toBeTruthy();
  await press('btn-camera-close');
  expect(second.answer).toBeNull();
  expect(screen.queryByTestId('document-camera')).toBeNull();
  const third = await open();
  await host.unmount();
  await waitFor(() => expect(third.answer).toBeNull());
  expect(documentCameraAvailable()).toBe(false);
});

it('takes a steady receipt by itself', async () => {
  mockPhone.scene = sceneOf({ sideways: true });
  await showHost();
  await setPhotoSetting('autoSend', false);
  const asked = await open();
  // With automatic capture on, still nothing may be taken before the preview reports that it has
  // started.
  expect(mockPhone.takePhoto).not.toHaveBeenCalled();
  await startPreview();
  await waitFor(() => expect(status()).toBe(CAPTURE_HINT_TEXT.hold));
  expect(screen.getByTestId('camera-outline')).toHaveStyle({ left: `${(10 / 60) * 100}%`, top: '12.5%' });
  await waitFor(() => expect(asked.answer).toBeTruthy(), { timeout: 3000 });
  // Focused once, on the middle of the receipt, although several steady frames follow one another.
  expect(mockPhone.focus.mock.calls).toEqual([[{ x: expect.closeTo(150), y: expect.closeTo(200) }]]);
  expect(asked.answer).toMatchObject({
    uri: 'file:///cache/photo.jpg',
    width: 600,
    height: 800,
    autoSend: false,
    steps: 1,
  });
  // The answer holds the box with its margin of 0.02, as a fraction of the picture, while the
  // outline on the screen is drawn without that margin.
  expect(asked.answer?.box?.x).toBeCloseTo(10 / 60 - 0.02);
  expect(screen.queryByTestId('document-camera')).toBeNull();
});

it('does not wait for ever for the focus, and goes back to the start when the photo fails', async () => {
  jest.useFakeTimers();
  try {
    // A focus that never ends: only a time limit can lead to the photo.
    mockPhone.focus.mockImplementation(() => new Promise(() => {}));
    mockPhone.takePhoto.mockImplementationOnce(() => {
      throw new Error('busy');
    });
    await showHost();
    const asked = await open();
    await startPreview();
    await act(() => jest.advanceTimersByTimeAsync(400));
    expect(status()).toBe(FOCUSING_TEXT);
    // 2800 ms after the start the limit has not passed; the next 200 ms bring the first attempt,
    // which fails and leaves the request open.
    await act(() => jest.advanceTimersByTimeAsync(2400));
    expect(mockPhone.takePhoto).not.toHaveBeenCalled();
    await act(() => jest.advanceTimersByTimeAsync(200));
    expect(mockPhone.takePhoto).toHaveBeenCalledTimes(1);
    expect(asked.answer).toBeUndefined();
    // The focus still hangs, so the second attempt needs the whole wait again. The mock throws
    // only once, and this photo succeeds.
    await act(() => jest.advanceTimersByTimeAsync(3500));
    expect(asked.answer).toBeTruthy();
  } finally {
    // The fake clock would otherwise carry over into the tests that follow.
    jest.useRealTimers();
  }
});

it('leaves the photo to the user when they switch that on', async () => {
  await showHost();
  const asked = await open();
  await press('switch-camera-auto');
  expect(await photoSetting('autoCapture')).toBe(false);
  await startPreview();
  expect(status()).toContain('دکمهٔ عکس را بزنید');
  expect(screen.queryByTestId('camera-outline')).toBeNull();
  // The preview still shows a receipt but the photo does not. With automatic capture off, nothing
  // from the preview fills the gap, so the box is null.
  mockPhone.photoScene = sceneOf({ paper: false });
  await press('btn-camera-shutter');
  await waitFor(() => expect(asked.answer).toMatchObject({ box: null, steps: 0 }));
  expect(mockPhone.focus).not.toHaveBeenCalled();
});

it.each([
  ['keeps what the preview saw', false, true],
  ['forgets what the preview saw once the phone is turned', true, false],
])('%s when the photo shows no receipt', async (_name, across, keeps) => {
  mockPhone.scene = sceneOf({ sideways: true });
  // Across, the photo is 80 by 60 while the preview was 60 by 80. A box found in the one has no
  // meaning in the other, so box and turns are both dropped.
  mockPhone.photoScene = sceneOf({ paper: false, across });
  await showHost();
  const asked = await open();
  await startPreview();
  await waitFor(() => expect(asked.answer).toBeTruthy(), { timeout: 3000 });
  expect(asked.answer?.box !== null).toBe(keeps);
  expect(asked.answer?.steps).toBe(keeps ? 1 : 0);
});

it('offers the switches that the lenses have, and waits for the other lens', async () => {
  mockPhone.lenses = [BACK, CLOSE];
  // Without a receipt the automatic photo cannot go off and close the screen in the middle of the
  // test.
  mockPhone.scene = sceneOf({ paper: false });
  await showHost();
  await open();
  expect(mockPhone.preview).toMatchObject({ lens: CLOSE, zoom: 1 });
  expect(screen.queryByTestId('switch-camera-light')).toBeNull();
  await startPreview();
  expect(screen.getByTestId('btn-camera-shutter')).toBeEnabled();
  await press('switch-camera-macro');
  expect(mockPhone.preview).toMatchObject({ lens: BACK, zoom: 1.5, torch: false });
  // The new lens has to report its own start before a photo is possible again; the start of the
  // former lens does not count.
  expect(screen.getByTestId('btn-camera-shutter')).toBeDisabled();
  await startPreview();
  expect(screen.getByTestId('btn-camera-shutter')).toBeEnabled();
  await press('switch-camera-light');
  expect(mockPhone.preview?.torch).toBe(true);
  await act(async () => mockPhone.preview?.onError());
  expect(screen.getByTestId('btn-camera-shutter')).toBeDisabled();
  expect(screen.getByTestId('camera-debug')).toHaveTextContent(
    'Back · wide-angle · focus yes · zoom 1.5× (0.5–1.5) · last focus: —',
  );
});

it('says what is missing', async () => {
  mockPhone.granted = false;
  await showHost();
  await open({ paper: 'برگه' });
  expect(screen.getByText('عکس برگه')).toBeTruthy();
  expect(screen.queryByText(/رسید/)).toBeNull();
  // Opening asks for permission by itself; the button asks once more.
  expect(mockPhone.ask).toHaveBeenCalledTimes(1);
  await press('btn-camera-permission');
  expect(mockPhone.ask).toHaveBeenCalledTimes(2);
  await press('btn-camera-close');
  // Changed while the camera is closed, so the next opening renders with permission but without a
  // lens.
  Object.assign(mockPhone, { granted: true, lenses: [] });
  await open();
  expect(screen.getByText('دوربین پشت گوشی پیدا نشد.')).toBeTruthy();
  expect(screen.getByTestId('btn-camera-shutter')).toBeDisabled();
});
