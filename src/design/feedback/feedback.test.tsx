/*
 * Checks the feedback widgets by what a user can see, press or hear of them. The toast tests run
 * on fake timers against the real store, which lives at module level and so carries its state from
 * one test to the next; the first test ends with its toast expired. The remaining tests render a
 * widget in its variants and compare roles, colours and handler calls.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { StyleSheet } from 'react-native';
import { showWidget } from '@/testing/render';
import { createTheme } from '../theme';
import { AppButton } from './AppButton';
import { ErrorState } from './ErrorState';
import { InfoHint } from './InfoHint';
import { InlineMessage } from './InlineMessage';
import { showToast, ToastHost } from './toast';

const theme = createTheme('tejorix');
/**
 * Merges a style array into one object, so that a single property can be compared whichever entry
 * set it.
 */
const styleOf = (testID: string) => StyleSheet.flatten(screen.getByTestId(testID).props.style);

describe('toasts', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());
  // Runs inside `act`, because a timer that fires changes the store and makes the host render
  // again.
  const advance = (ms: number) => act(() => jest.advanceTimersByTime(ms));

  test('a newer toast replaces the shown one and has its whole time', async () => {
    await showWidget(<ToastHost />);
    await act(() => showToast('اول'));
    await advance(1000);
    await act(() => showToast('دوم', 'warning'));
    expect(screen.queryByText('اول')).toBeNull();
    expect(screen.getByText('دوم')).toHaveStyle({ color: theme.color.statusWarningText });
    // 1000 + 2600 = 3600 ms since the first toast: its timer, had it survived, would have fired by
    // now. The second toast still has 900 ms of its 3500 left.
    await advance(2600);
    // The same text and tone again still make a new toast with a new id, so the time starts
    // afresh.
    await act(() => showToast('دوم', 'warning'));
    // One millisecond short of the whole time, counted from the repeat; the next step of 1 ms
    // takes the toast away.
    await advance(3499);
    expect(screen.getByText('دوم')).toBeTruthy();
    await advance(1);
    expect(screen.queryByText('دوم')).toBeNull();
  });

  test('a toast raised before there is a host waits for one, and touches fall through it', async () => {
    showToast('زود');
    // Far longer than a toast is shown, yet nothing expires: the timer is started by the host, and
    // none is mounted yet.
    await advance(10_000);
    await showWidget(<ToastHost />);
    expect(screen.getByText('زود')).toHaveStyle({ color: theme.color.statusSuccessText });
    expect(styleOf('toast-host')).toMatchObject({ pointerEvents: 'none', zIndex: 1000, top: 32 });
    await advance(3500);
    expect(screen.queryByText('زود')).toBeNull();
  });
});

test('a busy or disabled button takes no taps', async () => {
  const onPress = jest.fn();
  await showWidget(
    <>
      <AppButton testID="busy" title="ثبت" loading onPress={onPress} />
      <AppButton testID="off" title="حذف" variant="danger" disabled onPress={onPress} />
      <AppButton testID="danger" title="حذف" variant="danger" onPress={onPress} />
    </>,
  );
  expect(screen.getByRole('button', { name: 'ثبت' })).toBeBusy();
  // Busy isn't the same state as disabled: the button reports itself enabled, and still has to
  // ignore the press below.
  expect(screen.getByTestId('busy')).toBeEnabled();
  // The title isn't drawn while loading, though the button is still found by it as its accessible
  // name.
  expect(screen.queryByText('ثبت')).toBeNull();
  expect(styleOf('busy').backgroundColor).toBe(theme.component.buttonPrimaryBg);
  expect(screen.getByTestId('off')).toBeDisabled();
  expect(styleOf('off').backgroundColor).toBe(theme.component.buttonDisabledBg);
  expect(styleOf('danger').backgroundColor).toBe(theme.component.buttonSecondaryBg);
  await fireEvent.press(screen.getByTestId('busy'));
  await fireEvent.press(screen.getByTestId('off'));
  expect(onPress).not.toHaveBeenCalled();
  // The same handler does fire from a usable button, which shows that the silence of the other two
  // comes from their state.
  await fireEvent.press(screen.getByTestId('danger'));
  expect(onPress).toHaveBeenCalledTimes(1);
});

test('an error offers a retry only where there is one', async () => {
  const { rerender } = await showWidget(<ErrorState message="خطا" />);
  expect(screen.queryByTestId('btn-retry')).toBeNull();
  const onRetry = jest.fn();
  await rerender(<ErrorState message="خطا" onRetry={onRetry} />);
  await fireEvent.press(screen.getByRole('button', { name: 'تلاش دوباره' }));
  expect(onRetry).toHaveBeenCalled();
});

test('only a danger message is an alert', async () => {
  await showWidget(
    <>
      <InlineMessage text="خطر" tone="danger" testID="danger" />
      <InlineMessage text="نکته" tone="accent" testID="accent" />
    </>,
  );
  expect(screen.getByTestId('danger').props.accessibilityRole).toBe('alert');
  expect(screen.getByTestId('accent').props.accessibilityRole).toBeUndefined();
});

test('a help popup closes by its backdrop and its button, not by a tap inside', async () => {
  await showWidget(<InfoHint testID="hint" title="سقف اعتبار" text="توضیح" />);
  // The popup is opened anew for each way of closing it. The tap on the text must leave it open,
  // or the lookup of the backdrop or button right after it would throw.
  for (const way of ['hint-backdrop', 'hint-close']) {
    await fireEvent.press(screen.getByRole('button', { name: 'راهنمای سقف اعتبار' }));
    await fireEvent.press(screen.getByText('توضیح'));
    await fireEvent.press(screen.getByTestId(way));
    expect(screen.queryByText('توضیح')).toBeNull();
  }
});
