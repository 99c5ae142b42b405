/*
 * Checks the bottom sheet, the sort dropdown and the filter button by drawing them and looking at
 * the resulting tree. Time is faked and animations are run by the script, so a test chooses with
 * `pass` how far a sheet has risen or fallen before it asserts. Presses and the keyboard are
 * simulated too, which lets the tests place a touch or a keyboard height exactly.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { pressBegins, pressEnds } from '@/core/writes/press';
import { moveKeyboard } from '@/testing/keyboard';
import { showWidget } from '@/testing/render';
import { BottomSheet } from './BottomSheet';
import { FilterButton } from './FilterButton';
import { SortDropdown } from './SortDropdown';

/**
 * Moves the fake clock inside `act`, so that state updates caused by timers and animation frames
 * are applied before the next assertion.
 */
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

// The stand-in of the native driver ends every animation after one frame; here the way matters.
const { timing } = Animated;
beforeEach(() => {
  jest.useFakeTimers();
  // The mock calls the `timing` taken above, before the spy replaced it; calling `Animated.timing`
  // here would call the mock itself without end.
  jest
    .spyOn(Animated, 'timing')
    .mockImplementation((value, config) => timing(value, { ...config, useNativeDriver: false }));
});
afterEach(() => jest.useRealTimers());

const SORTS = [
  { value: 'newest', label: 'جدیدترین' },
  { value: 'oldest', label: 'قدیمی‌ترین' },
];

/**
 * `onDraw` runs during rendering, so its calls count the draws of the screen and not those of the
 * dropdown inside it.
 */
function ScreenWithSort({ onDraw }: { onDraw: () => void }) {
  onDraw();
  return <SortDropdown options={SORTS} value="newest" onChange={() => {}} testID="sort" />;
}

describe('BottomSheet', () => {
  const onClose = jest.fn();
  beforeEach(() => onClose.mockClear());
  // Builds the same element with other props, so that `rerender` updates the mounted sheet instead
  // of replacing it.
  const sheet = (visible: boolean, body = 'متن') => (
    <BottomSheet visible={visible} title="فیلتر" onClose={onClose} testID="s">
      <Text>{body}</Text>
    </BottomSheet>
  );

  it('draws nothing until shown, and leaves once it has fallen', async () => {
    await showWidget(sheet(false));
    expect(screen.toJSON()).toBeNull();
    await screen.rerender(sheet(true));
    await pass(300);
    await screen.rerender(sheet(false));
    // The sheet is still mounted 200 ms after it was told to close, and gone after 300 ms.
    await pass(200);
    expect(screen.getByTestId('s')).toBeTruthy();
    await pass(100);
    expect(screen.toJSON()).toBeNull();
  });

  it('rises again when reopened on its way down, with the new content', async () => {
    await showWidget(sheet(true));
    await pass(300);
    await screen.rerender(sheet(false, ''));
    await pass(100);
    // What the owner cleared together with `visible` stays until the sheet is gone.
    expect(screen.getByText('متن')).toBeTruthy();
    await screen.rerender(sheet(true, 'متن تازه'));
    await pass(1000);
    expect(screen.getByText('متن تازه')).toBeTruthy();
    // Back at its resting place: the fall that was cut short no longer moves the sheet.
    expect(StyleSheet.flatten(screen.getByTestId('s').props.style).transform).toEqual([{ translateY: 0 }]);
  });

  it('asks its owner to close, once for each way, and stays', async () => {
    await showWidget(sheet(true));
    const outside = screen.getByLabelText('بستن فیلتر');
    await fireEvent.press(outside);
    await fireEvent.press(screen.getByTestId('s-close'));
    expect(onClose).toHaveBeenCalledTimes(2);
    // The layer is found by its `onRequestClose` handler. The event is the third way to close, the
    // one that the system asks for, as with the back button on Android.
    const layer = screen.container.queryAll((node) => node.props.onRequestClose !== undefined)[0]!;
    await fireEvent(layer, 'requestClose');
    expect(onClose).toHaveBeenCalledTimes(3);
    // `visible` was never changed, so three requests to close must leave the sheet where it is.
    await pass(1000);
    expect(screen.getByTestId('s')).toBeTruthy();
  });

  it('takes no press that was meant for what lay there before', async () => {
    const press = () => {
      pressBegins({ pageX: 100, pageY: 600 });
      pressEnds();
    };
    press();
    await showWidget(sheet(true));
    // Asks the first view with a capture handler whether it would take a touch at this point. True
    // means that the touch does not reach what lies inside that view.
    const isCaught = (pageX: number, pageY: number) =>
      screen.container
        .queryAll(({ props }) => props.onStartShouldSetResponderCapture)[0]
        ?.props.onStartShouldSetResponderCapture({ nativeEvent: { pageX, pageY } });
    // The last press was at (100, 600). The point (110, 590) is 10 points from it on each axis,
    // and (100, 500) is 100 points above it. Just after opening both are caught, after 300 ms only
    // the near one, and after 500 ms the near one is free as well.
    expect([isCaught(110, 590), isCaught(100, 500)]).toEqual([true, true]);
    // The second press of a double tap may come later.
    await pass(300);
    expect([isCaught(110, 590), isCaught(100, 500)]).toEqual([true, false]);
    await pass(200);
    expect(isCaught(110, 590)).toBe(false);

    // A press made while the sheet lies still blocks nothing after it. Once the keyboard moves,
    // the place of that press is guarded again, but not the far point.
    press();
    expect(isCaught(110, 590)).toBe(false);
    await moveKeyboard(300);
    expect([isCaught(110, 590), isCaught(100, 500)]).toEqual([true, false]);
    await moveKeyboard(0);
  });

  it('stands on top of the keyboard', async () => {
    await showWidget(sheet(true));
    const before = StyleSheet.flatten(screen.getByTestId('s').props.style);
    await moveKeyboard(300);
    const after = StyleSheet.flatten(screen.getByTestId('s').props.style);
    expect(after.marginBottom).toBe(300);
    // The height limit shrinks by 0.88 of the keyboard's height, here 264 points, and not by all
    // 300.
    expect(before.maxHeight - after.maxHeight).toBeCloseTo(0.88 * 300);
    expect(after.paddingBottom).toBe(before.paddingBottom);
    await moveKeyboard(0);
  });

  it('shares the footer by the weights of its items, without empty cells', async () => {
    await showWidget(
      <BottomSheet
        visible
        title="ت"
        onClose={onClose}
        footer={
          <>
            <View testID="one" style={{ flex: 1 }} />
            {false}
            <View testID="two" style={{ flex: 2 }} />
            <Text testID="plain">ا</Text>
          </>
        }
      />,
    );
    // Two steps up from an item, past its cell, is the row that holds the cells. The `false` child
    // gets no cell, and the text without a `flex` of its own counts as 1.
    const cells = screen.getByTestId('one').parent!.parent!.children;
    expect(
      cells.map((cell) => typeof cell !== 'string' && StyleSheet.flatten(cell.props.style).flex),
    ).toEqual([1, 2, 1]);
  });

  it('opens without drawing the screen behind it again', async () => {
    const onDraw = jest.fn();
    await showWidget(<ScreenWithSort onDraw={onDraw} />);
    await fireEvent.press(screen.getByTestId('sort'));
    await pass(300);
    expect(screen.getByTestId('sort-sheet')).toBeTruthy();
    // The one draw is the first; the press changes only state inside the dropdown.
    expect(onDraw).toHaveBeenCalledTimes(1);
  });
});

// The columns are the test's name, the value passed in, the row pressed and the expected calls.
// The value `gone` matches no option, so the press on `newest` counts as a change although the
// pill already shows that label.
it.each([
  ['the selected order', 'newest', 'newest', []],
  ['another order', 'newest', 'oldest', [['oldest']]],
  ['the first order while none is selected', 'gone', 'newest', [['newest']]],
])('SortDropdown closes on a press on %s', async (_, value, pressed, calls) => {
  const onChange = jest.fn();
  await showWidget(<SortDropdown options={SORTS} value={value} onChange={onChange} testID="sort" />);
  await fireEvent.press(screen.getByTestId('sort'));
  await fireEvent.press(screen.getByTestId(`sort-${pressed}`));
  expect(onChange.mock.calls).toEqual(calls);
  // The closed sheet stays mounted while it falls, so its absence can be checked only after this
  // wait.
  await pass(300);
  expect(screen.queryByTestId('sort-sheet')).toBeNull();
});

it('FilterButton tells how many filters are active', async () => {
  await showWidget(<FilterButton count={3} onPress={jest.fn()} />);
  // The visible count has Persian digits, while the spoken label has the plain number.
  expect(screen.getByText('فیلتر (۳)')).toBeTruthy();
  expect(screen.getByLabelText('فیلترها، 3 فیلتر فعال')).toBeTruthy();
});
