/*
 * Checks that a transfer in progress is collected, and that a user without a warehouse is told so,
 * against a fake server that answers by method and path. In the first test the write takes effect
 * but its answer is lost, so the screen has to learn the outcome by reading.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { STATE_COLLECTION } from '../../requisitions/records';
import { STATE_PRIORITY_COLLECTION } from '../records';
import { InProgressDetailScreen } from './InProgressDetailScreen';
import { TransfersInProgressScreen } from './TransfersInProgressScreen';

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));

beforeEach(() => signInBuyer());

test('a transfer is collected once, though the answer is lost, and the screen is left', async () => {
  const rows = ['a', 'b'].map((id) => ({
    requisitionHeaderId: id,
    factorId: id.toUpperCase(),
    state: STATE_PRIORITY_COLLECTION,
  }));
  const sent = answerRequests({
    'GET sellerRequisition': ({ params }) =>
      rows.filter(({ state }) => state === (params as { rStateId: string }).rStateId),
    'GET requisitionDetail/a': () => [{ requisitionDetailId: 'l', qty: 2 }],
    'GET requisition/stateHistory/a': () => [],
    'PUT requisition/stateChange': () => {
      // The state changes before the throw, so the work is done and just the answer is missing. A
      // read for the old state now gives b alone, and one for STATE_COLLECTION gives a.
      Object.assign(rows[0] ?? {}, { state: STATE_COLLECTION });
      throw new ApiError('timeout', 'دیر شد');
    },
  });
  await standAt({ params: { id: 'a' } });
  await showInApp(<InProgressDetailScreen />);
  await press('btn-in-progress-collect');
  await press('sheet-in-progress-collect-confirm');
  await waitFor(() => expect(router.replace).toHaveBeenCalledWith('/warehouse/transfers-in-progress'));
  // A single PUT may be sent: the timeout must not lead to a second one.
  expect(sent.filter(({ method }) => method === 'PUT').map(({ body }) => body)).toEqual([
    { requisitionHeaderId: 'a', stateForward: true, currentState: STATE_PRIORITY_COLLECTION },
  ]);
  // The user is told of success although the request itself failed, since the new state was found.
  expect(currentToast()?.text).toBe('درخواست A به جمع‌آوری رفت.');
});

test('who works in no warehouse is told so', async () => {
  answerRequests({ 'GET sellerRequisition': () => ({ noWarehouseAccess: true }) });
  await showInApp(<TransfersInProgressScreen />);
  expect(await screen.findByTestId('in-progress-no-warehouse')).toBeTruthy();
});
