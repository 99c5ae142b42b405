/*
 * Renders the layout components and checks the styles and texts that result, with the keyboard and
 * layout events driven by hand.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { StyleSheet, Text } from 'react-native';
import { moveKeyboard } from '@/testing/keyboard';
import { showWidget } from '@/testing/render';
import { Badge } from './Badge';
import { BottomBarHeight } from './bottomBarHeight';
import { Card } from './Card';
import { CountBadge } from './CountBadge';
import { EnvironmentBadge } from './EnvironmentBadge';
import { GradientFill } from './GradientFill';
import { Screen } from './Screen';
import { ScreenHeader } from './ScreenHeader';

/**
 * Components pass arrays of styles; flattening merges them, later entries winning, so that single
 * values can be compared.
 */
const styleOf = (testID: string) => StyleSheet.flatten(screen.getByTestId(testID).props.style);

// Undoes spies after each test, so that a replaced method doesn't carry over into the next one.
afterEach(() => jest.restoreAllMocks());

test('a screen makes room for the status bar and an open keyboard', async () => {
  await showWidget(
    <>
      <Screen testID="plain" />
      <Screen testID="bare" insetTop={false} avoidKeyboard={false} />
      <BottomBarHeight value={64}>
        <Screen testID="tab" />
      </BottomBarHeight>
    </>,
  );
  expect(styleOf('plain')).toMatchObject({ paddingTop: 24, paddingBottom: 0 });
  await moveKeyboard(300);
  expect(styleOf('plain').paddingBottom).toBe(300);
  // The bottom bar's 64 already lies under the keyboard, so only 300 - 64 = 236 is left to clear.
  expect(styleOf('tab').paddingBottom).toBe(236);
  expect(styleOf('bare')).toMatchObject({ paddingTop: 0, paddingBottom: 0 });
  // For the tab screen 0 - 64 would be negative; the lower limit of 0 in `Screen` is what this
  // checks.
  await moveKeyboard(0);
  expect([styleOf('plain').paddingBottom, styleOf('tab').paddingBottom]).toEqual([0, 0]);
});

test('a header goes back only where it can', async () => {
  const onBack = jest.fn();
  await showWidget(
    <>
      <ScreenHeader title="سفارش‌ها" onBack={onBack} testID="own" />
      <ScreenHeader title="فاکتورها" belowAppHeader testID="below" />
    </>,
  );
  await fireEvent.press(screen.getByRole('button', { name: 'بازگشت' }));
  expect(onBack).toHaveBeenCalledTimes(1);
  // The second header has no `onBack`, so it draws the gap, which has no test ID.
  expect(screen.getAllByTestId('btn-back')).toHaveLength(1);
  expect([styleOf('own').paddingTop, styleOf('below').paddingTop]).toEqual([24, 0]);
});

test('a card without a title has no heading, an empty one no content', async () => {
  await showWidget(
    <>
      <Card live subtitle="زیرعنوان">
        <Text>محتوا</Text>
      </Card>
      <Card title="فروش" live isEmpty>
        <Text>پنهان</Text>
      </Card>
    </>,
  );
  expect(screen.queryByText('زیرعنوان')).toBeNull();
  // Both cards are `live`, but only the one with a title has a heading to hold the badge.
  expect(screen.getAllByText('اکنون')).toHaveLength(1);
  expect(screen.getByText('محتوا')).toBeTruthy();
  expect(screen.getByText('در این بازه داده‌ای نیست')).toBeTruthy();
  expect(screen.queryByText('پنهان')).toBeNull();
});

test('badges', async () => {
  await showWidget(
    <>
      <EnvironmentBadge env="production" />
      <Badge label="حالت" />
      {[-1, 0, 3, 9, 10].map((count) => (
        <CountBadge key={count} count={count} testID="count" />
      ))}
    </>,
  );
  expect(screen.queryByTestId('badge-environment')).toBeNull();
  // `CountBadge` is hidden from screen readers, and queries skip such elements unless told
  // otherwise.
  const bubbles = screen.getAllByTestId('count', { includeHiddenElements: true });
  // -1 and 0 draw nothing, which leaves 3, 9 and 10. Of these 9 is the last shown in full, and 10
  // the first shortened.
  expect(bubbles).toHaveLength(3);
  for (const text of ['۳', '۹', '۹+']) {
    expect(screen.getByText(text, { includeHiddenElements: true })).toBeTruthy();
  }
});

test('a gradient is drawn once its size is known', async () => {
  const { root } = await showWidget(<GradientFill from="#000" to="#fff" />);
  const drawn = () => JSON.stringify(screen.toJSON()).includes('RNSVGLinearGradient');
  // No layout event has arrived yet, so the size is still null and the SVG is left out.
  expect(drawn()).toBe(false);
  // The root is the view that listens for its layout; the event supplies the size that the drawing
  // waits for.
  await fireEvent(root!, 'layout', { nativeEvent: { layout: { x: 0, y: 0, width: 80, height: 40 } } });
  expect(drawn()).toBe(true);
});
