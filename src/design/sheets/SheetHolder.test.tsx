/*
 * Follows one sheet through opening, closing and opening again in a `SheetHolder`. The counter
 * inside the sheet shows whether its state was kept or started afresh.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { useState } from 'react';
import { showWidget } from '@/testing/render';
import { AppText } from '../AppText';
import { AppButton } from '../feedback/AppButton';
import { BottomSheet } from './BottomSheet';
import { SheetHolder } from './SheetHolder';

function Owner() {
  // Each opening sets a new object, and closing sets null at once, so it is the holder that keeps
  // drawing the sheet after that.
  const [sheet, show] = useState<{ name: string } | null>(null);
  return (
    <>
      <AppButton title="باز" onPress={() => show({ name: 'یک' })} />
      <SheetHolder sheet={sheet}>
        {({ name }) => <Counter name={name} onClose={() => show(null)} />}
      </SheetHolder>
    </>
  );
}

function Counter({ name, onClose }: { name: string; onClose: () => void }) {
  // This state lives as long as the holder keeps the sheet mounted.
  const [count, setCount] = useState(0);
  return (
    <BottomSheet visible title={name} testID="sheet" onClose={onClose}>
      <AppButton title="بیشتر" onPress={() => setCount(count + 1)} />
      <AppText testID="count">{count}</AppText>
    </BottomSheet>
  );
}

test('keeps a closed sheet while it slides away, and starts the next one anew', async () => {
  // The holder removes a closed sheet by a timer, which the test moves on by hand.
  jest.useFakeTimers();
  await showWidget(<Owner />);
  await fireEvent.press(screen.getByText('باز'));
  await fireEvent.press(screen.getByText('بیشتر'));
  expect(screen.getByTestId('count')).toHaveTextContent('1');

  await fireEvent.press(screen.getByTestId('sheet-close'));
  expect(screen.getByTestId('count')).toHaveTextContent('1');
  // 500 ms is past the 400 ms the holder waits; `act` lets the resulting unmount take effect
  // before the next check.
  await act(async () => jest.advanceTimersByTime(500));
  expect(screen.queryByTestId('count')).toBeNull();

  await fireEvent.press(screen.getByText('باز'));
  // A kept state would still show 1 here.
  expect(screen.getByTestId('count')).toHaveTextContent('0');
  jest.useRealTimers();
});
