/*
 * Drives the cropper from outside, through its buttons, a layout event and touch events, and reads
 * the results from one shared `onConfirm` mock. The tests cover the way from points on the screen
 * to pixels of the picture, the life of an edit when pictures change, and the moments when the
 * dialog must hold back. A drag needs `measure` first, since without a measured area there is no
 * frame to touch.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { screenCover } from '@/core/session/screenCover';
import { showWidget } from '@/testing/render';
import type { CropperImage } from './CropArea';
import { ImageCropper } from './ImageCropper';

const FIRST = { uri: 'file:///first.jpg', width: 4000, height: 3000 };
const SECOND = { uri: 'file:///second.jpg', width: 100, height: 100 };
const onConfirm = jest.fn();

/**
 * Only FIRST brings a box of its own; SECOND falls back to the inset box that the cropper works
 * out.
 */
const cropper = (image: CropperImage | null, busy = false) => (
  <ImageCropper
    image={image}
    title="برش"
    rotatable
    busy={busy}
    initialBox={image === FIRST ? { x: 100, y: 200, w: 1000, h: 500 } : null}
    onCancel={() => {}}
    onConfirm={onConfirm}
  />
);

const press = (part: string) => fireEvent.press(screen.getByTestId(`image-cropper-${part}`));
/**
 * No real layout runs in the test, so the size is sent by hand. 400 points for the 4000 pixels of
 * FIRST set the scale that the drags below rely on.
 */
const measure = () =>
  fireEvent(screen.getByTestId('image-cropper-area'), 'layout', {
    nativeEvent: { layout: { x: 0, y: 0, width: 400, height: 600 } },
  });
const touch = (part: string, event: string, pageX: number, pageY: number) =>
  fireEvent(screen.getByTestId(`image-cropper-${part}`), event, { nativeEvent: { pageX, pageY } });

beforeEach(() => {
  // The turn is a timed animation; with fake timers a test decides whether it ends or is cut
  // short.
  jest.useFakeTimers();
  onConfirm.mockClear();
});
afterEach(() => jest.useRealTimers());

test('before the area is measured only the whole picture can be confirmed', async () => {
  await showWidget(cropper(FIRST));
  await press('confirm');
  expect(onConfirm).not.toHaveBeenCalled();
  await press('whole');
  expect(onConfirm).toHaveBeenCalledWith(null, 0);
});

test('reports the dragged box in pixels of the picture as turned, and the turns as pressed', async () => {
  await showWidget(cropper(FIRST));
  await measure();
  // 0.1 points a pixel; a second move replaces the first, it does not add to it.
  await touch('move', 'responderGrant', 50, 50);
  await touch('move', 'responderMove', 90, 90);
  await touch('move', 'responderMove', 60, 50);
  await touch('move', 'responderRelease', 60, 50);
  await press('confirm');
  // The last move ends 10 points to the right of the grant, which is 100 pixels: x goes from 100
  // to 200.
  expect(onConfirm).toHaveBeenLastCalledWith({ x: 200, y: 200, w: 1000, h: 500 }, 0);
  await press('rotate-left');
  await press('confirm');
  // Turned left, the picture is 3000 by 4000. The old y of 200 becomes x, and the new y is 4000 -
  // 200 - 1000 = 2800.
  expect(onConfirm).toHaveBeenLastCalledWith({ x: 200, y: 2800, w: 500, h: 1000 }, -1);
});

test('a box shrunk to the smallest, where the handles lie on each other, can be pulled large again', async () => {
  await showWidget(cropper(FIRST));
  await measure();
  for (const [from, to] of [
    [300, 0],
    [50, 0],
  ] as const) {
    await touch('br', 'responderGrant', from, from);
    await touch('br', 'responderMove', to, to);
    await touch('br', 'responderRelease', to, to);
    await press('confirm');
  }
  // The first pull of -250 points asks for far less than 40 pixels, so the box stops at 40. The
  // second goes up and left, so the top left corner follows and stops at 0, while the right and
  // bottom edges stay at 140 and 240.
  expect(onConfirm.mock.calls).toEqual([
    [{ x: 100, y: 200, w: 40, h: 40 }, 0],
    [{ x: 0, y: 0, w: 140, h: 240 }, 0],
  ]);
});

test('the frame hides while the picture turns, and never for good', async () => {
  const { rerender } = await showWidget(cropper(FIRST));
  await measure();
  await press('rotate-right');
  expect(screen.queryByTestId('image-cropper-move')).toBeNull();
  await act(() => jest.advanceTimersByTime(1000));
  expect(screen.getByTestId('image-cropper-move')).toBeTruthy();

  // This turn is left unfinished. The next picture has another uri, hence a new stage that waits
  // for no turn, and the edit of FIRST doesn't apply to it.
  await press('rotate-right');
  await rerender(cropper(SECOND));
  expect(screen.getByTestId('image-cropper-move')).toBeTruthy();
  await press('confirm');
  expect(onConfirm).toHaveBeenLastCalledWith({ x: 5, y: 5, w: 90, h: 90 }, 0);

  // The edit of SECOND outlives the closing, with its turn counted but not ended. The stage
  // mounted on reopening must take that count as settled.
  await press('rotate-right');
  await rerender(cropper(null));
  await rerender(cropper(SECOND));
  await measure();
  expect(screen.getByTestId('image-cropper-move')).toBeTruthy();
});

test('a busy cropper takes no press', async () => {
  await showWidget(cropper(FIRST, true));
  await measure();
  for (const part of ['rotate-left', 'cancel', 'whole', 'confirm']) await press(part);
  expect(onConfirm).not.toHaveBeenCalled();
});

test('opens after the app lock, not over it, and stays when the lock comes', async () => {
  screenCover.set(true);
  const { rerender } = await showWidget(cropper(null));
  await rerender(cropper(FIRST));
  expect(screen.queryByTestId('image-cropper')).toBeNull();
  await act(async () => screenCover.set(false));
  expect(screen.getByTestId('image-cropper')).toBeTruthy();
  await act(async () => screenCover.set(true));
  expect(screen.getByTestId('image-cropper')).toBeTruthy();
  // The cover is shared state that outlives the test, so it is lowered again.
  await act(async () => screenCover.set(false));
});
