/*
 * Exercises the text widgets and their helpers with made-up layout and scroll events, because a
 * test run does no native layout of its own. The pure helpers are checked with plain numbers; the
 * components are rendered, sent `layout` events that decide whether their text fits, and then
 * queried by label or text. Fake timers surround each test, so waiting times are stepped through
 * rather than slept.
 */
import { act, fireEvent, renderHook, screen } from '@testing-library/react-native';
import { showWidget } from '@/testing/render';
import { fittedFontSize } from './FitText';
import { Marquee, marqueePass, marqueeTrack } from './Marquee';
import { useScrollToTop } from './ScrollToTopButton';
import { TwoLineTitle } from './TwoLineTitle';
import { VehicleBadges } from './VehicleBadges';

/**
 * Lets a query reach elements hidden from accessibility, such as the `m-items` row and the `…`
 * mark.
 */
const HIDDEN = { includeHiddenElements: true };

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

// The period is the copy width plus the gap: 301 + 24 = 325. At 40 per second a full pass takes
// 8.125 s, and from 125 the remaining 200 take 5 s. Content exactly as wide as the strip does not
// overflow, nor does a strip of width 0.
test('the track of a marquee', () => {
  expect(marqueeTrack(200, 300, 24)).toEqual({ overflows: true, copyWidth: 301, period: 325, copies: 2 });
  expect(marqueeTrack(300, 300, 24).overflows).toBe(false);
  expect(marqueeTrack(0, 300, 24).overflows).toBe(false);
  expect(marqueePass(0, 325, 40)).toEqual({ from: 0, duration: 8125 });
  expect(marqueePass(125, 325, 40)).toEqual({ from: 125, duration: 5000 });
  expect(marqueePass(324.6, 325, 40).from).toBe(0);
  expect(marqueePass(400, 325, 40).from).toBe(0);
});

describe('Marquee', () => {
  const items = [{ id: 'a', label: 'متن بلند' }];
  const layout = (width: number) => ({ nativeEvent: { layout: { x: 0, y: 0, width, height: 20 } } });
  const measure = async (strip: number, content: number) => {
    await fireEvent(screen.getByTestId('m'), 'layout', layout(strip));
    await fireEvent(screen.getByTestId('m-items', HIDDEN), 'layout', layout(content));
  };

  test('a tap pauses and resumes what does not fit, and its items are read once', async () => {
    await showWidget(<Marquee items={items} testID="m" autoPlay={false} />);
    expect(screen.queryByRole('button')).toBeNull();
    await measure(100, 300);
    expect(screen.getAllByText('متن بلند')).toHaveLength(1);
    expect(screen.getByText('…', HIDDEN)).toBeTruthy();
    await fireEvent.press(screen.getByLabelText('ادامهٔ حرکت نوار'));
    expect(screen.queryByText('…', HIDDEN)).toBeNull();
    expect(screen.getByLabelText('توقف حرکت نوار')).toBeTruthy();
    await measure(400, 300);
    expect(screen.queryByRole('button')).toBeNull();
  });

  test('with an action of its own a tap never moves it', async () => {
    const onPress = jest.fn();
    await showWidget(
      <Marquee items={items} testID="m" autoPlay={false} onPress={onPress} pressLabel="باز کردن" />,
    );
    await measure(100, 300);
    await fireEvent.press(screen.getByLabelText('باز کردن'));
    expect(onPress).toHaveBeenCalledTimes(1);
    expect(screen.getByText('…', HIDDEN)).toBeTruthy();
  });
});

test('a title turns into a strip only beyond two lines', async () => {
  await showWidget(<TwoLineTitle text="عنوان" testID="t" />);
  const layout = (width: number, height: number) => ({
    nativeEvent: { layout: { x: 0, y: 0, width, height } },
  });
  await fireEvent(screen.getByTestId('t').parent!, 'layout', layout(100, 42));
  // The second and third matches play the unlimited and the limited text: equal heights of 42 mean
  // it fits, 63 against 42 means a third line.
  const [, full, limited] = screen.getAllByText('عنوان', HIDDEN);
  await fireEvent(limited!, 'layout', layout(100, 42));
  await fireEvent(full!, 'layout', layout(100, 42));
  expect(screen.queryByTestId('t-marquee')).toBeNull();
  await fireEvent(full!, 'layout', layout(100, 63));
  expect(screen.getByTestId('t-marquee')).toBeTruthy();
});

// A width of 120 gives 10; in proportion 100 would give 8.33, but the size stops at 8.4, which is
// 60% of 14. A width of 0 keeps the full size.
test('a text shrinks to its width, down to a readable size', () => {
  expect(fittedFontSize(14, 100, 20)).toBeCloseTo(8.4);
  expect(fittedFontSize(14, 200, 20)).toBe(14);
  expect(fittedFontSize(14, 120, 20)).toBeCloseTo(10);
  expect(fittedFontSize(14, 0, 20)).toBe(14);
});

test('vehicles are named once each', async () => {
  await showWidget(<VehicleBadges vehicles={['الف', 'ب', 'الف'].map((title) => ({ title }))} />);
  expect(screen.getByLabelText('خودروهای سازگار: الف، ب')).toBeTruthy();
});

// The offset must exceed 400 and stay there for 500 ms before the button shows, while a return to
// 400 hides it at once.
test('the way back to the top shows once the list rests below it', async () => {
  const { result } = await renderHook(() => useScrollToTop());
  const { onScroll } = result.current;
  const scrollTo = (y: number) =>
    act(() => onScroll({ nativeEvent: { contentOffset: { x: 0, y } } } as Parameters<typeof onScroll>[0]));
  const rest = (ms: number) => act(() => jest.advanceTimersByTime(ms));
  await scrollTo(401);
  await rest(499);
  expect(result.current.visible).toBe(false);
  await rest(1);
  expect(result.current.visible).toBe(true);
  await scrollTo(400);
  expect(result.current.visible).toBe(false);
  await rest(500);
  expect(result.current.visible).toBe(false);
  // The handler was taken before the state changes, so this also proves that it keeps its identity
  // across renders.
  expect(result.current.onScroll).toBe(onScroll);
});
