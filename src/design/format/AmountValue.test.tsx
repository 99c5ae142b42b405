import { act, fireEvent, screen } from '@testing-library/react-native';
import { showWidget } from '@/testing/render';
import { AmountDisplayContext } from './amountDisplay';
import { Money } from './Money';
import type { AmountDisplayMode, AmountKind } from './money';

const show = (mode: AmountDisplayMode, kind?: AmountKind) =>
  showWidget(
    <AmountDisplayContext value={mode}>
      <Money amount={1_500_000} unit="ریال" testID="total" kind={kind} />
    </AmountDisplayContext>,
  );

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('a tap on a compact amount shows the full one for four seconds', async () => {
  await show('compact');
  const amount = screen.getByRole('button', { name: '۱٫۵ میلیون ریال، برای دیدن مبلغ کامل ضربه بزنید' });
  await fireEvent.press(amount);
  expect(screen.getByText('مبلغ کامل: ۱٬۵۰۰٬۰۰۰ ریال')).toBeTruthy();
  expect(screen.getByTestId('total')).toBeExpanded();
  await act(() => jest.advanceTimersByTime(3999));
  expect(screen.getByTestId('total-full')).toBeTruthy();
  await act(() => jest.advanceTimersByTime(1));
  expect(screen.queryByTestId('total-full')).toBeNull();
});

test('a row that is used again for another record hides the amount of the last one', async () => {
  const { rerender } = await showWidget(<Money amount={1_500_000} testID="total" />);
  await fireEvent.press(screen.getByTestId('total'));
  await rerender(<Money amount={2_000_000} testID="total" />);
  expect(screen.queryByTestId('total-full')).toBeNull();
});

test.each([
  ['exact', 'display'],
  ['compact', 'review'],
] as const)('in %s mode an amount for %s is whole and takes no taps', async (mode, kind) => {
  await show(mode, kind);
  expect(screen.getByText('۱٬۵۰۰٬۰۰۰ ریال')).toBeTruthy();
  expect(screen.queryByText('ریال')).toBeNull();
  expect(screen.queryByRole('button')).toBeNull();
});
