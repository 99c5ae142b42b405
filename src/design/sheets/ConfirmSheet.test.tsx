/*
 * Checks that a failed confirmation is told once, inside the sheet, and leaves the button usable.
 * A spy stands in for the app-wide failure teller, so a second message elsewhere would be noticed.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { reportFailure, setFailureTeller } from '@/core/writes/failures';
import { showInApp } from '@/testing/render';
import { ConfirmSheet } from './ConfirmSheet';

test('a failure shows in the sheet alone, which can be confirmed again', async () => {
  const report = jest.fn();
  setFailureTeller(report);
  // Reports the error and then throws the same object, so both ways of telling the user are open
  // to it.
  const onConfirm = async () => {
    const error = new ApiError('business', 'رسید بسته است');
    reportFailure(error);
    throw error;
  };
  await showInApp(
    <ConfirmSheet
      testID="ask"
      title="حذف"
      message="حذف شود؟"
      confirmLabel="حذف"
      onConfirm={onConfirm}
      onClose={() => {}}
    />,
  );
  await fireEvent.press(await screen.findByTestId('ask-confirm'));
  expect(await screen.findByText('رسید بسته است')).toBeTruthy();
  // Gives a late report time to arrive; checked at once, its absence would prove little.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(report).not.toHaveBeenCalled();
  expect(screen.getByTestId('ask-confirm')).toBeEnabled();
});
