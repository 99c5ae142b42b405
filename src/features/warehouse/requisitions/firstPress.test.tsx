/*
 * Plays whole sequences of typing and pressing on the collection and receipt screens, and checks
 * that the right writes go out in the right order without a failure being told. Each entry of
 * PRESSES holds a screen, its route parameters, the acts and the expected request bodies. The
 * table runs against three services made by serveDemo, which answer readings of the state history
 * without limit, once or not at all, so that no flow can come to depend on that history.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { ApiError } from '@/core/http/envelope';
import { setFailureTeller } from '@/core/writes/failures';
import { requisitionFixtures } from '@/fixtures/requisitions';
import { transferFixtures } from '@/fixtures/transfers';
import { demoId } from '@/fixtures/values';
import { servePreview } from '@/testing/preview';
import { comeToRest, showInApp, signInBuyer } from '@/testing/render';
import { standAt } from '@/testing/router';
import { CollectionGroupScreen } from '../collection/group/CollectionGroupScreen';
import { CollectionDetailScreen } from '../collection/picking/CollectionDetailScreen';
import { ReadyForCollectionScreen } from '../collection/ReadyForCollectionScreen';
import { PermanentReceiptScreen } from '../receipts/permanent/PermanentReceiptScreen';
import { ReceiptRegistrationScreen } from '../receipts/ReceiptRegistrationScreen';

// Printing is replaced by a mock, so a flow that prints reaches no device.
jest.mock('@/platform/printing', () => ({ printing: { printHtml: jest.fn() } }));

/**
 * Fixtures are named by small numbers here: id(31) is demoId(731).
 */
const id = (number: number) => demoId(700 + number);
const HISTORY = 'requisition/stateHistory/';

/** A service whose history never grows, which sums up what was asked for, and which knows no batches. */
function serveDemo(timesTold: number) {
  // Counts the history readings of all requisitions together; other requests stop at the first
  // condition and are not counted. With timesTold 1 the first reading is answered and the second
  // fails with 404; with 0 the first one fails already.
  let told = 0;
  const { sent } = servePreview([...requisitionFixtures(), ...transferFixtures()], (reply, { url }) => {
    if (!url.startsWith(HISTORY) || ++told <= timesTold) return reply();
    throw new ApiError('notFound', 'پیدا نشد', { status: 404 });
  });
  // Gives a function, not a list, so that each call filters anew and a waiting check sees writes
  // that arrived meanwhile. GET requests and writes to other paths are left out of the comparison.
  return () => sent.filter(({ method, url }) => method !== 'GET' && /^(requisition|collection)/.test(url));
}

/** A button, or a field and what is typed into it. */
type Act = string | readonly [testID: string, text: string];
const picksOf = (...lines: number[]) => lines.map((line) => `collection-item-${id(line)}-pick`);
const moved = (requisition: number, stateForward: boolean, more: object = {}) => ({
  requisitionHeaderId: id(requisition),
  stateForward,
  ...more,
});

/**
 * Where a quantity is typed, its body is expected before the state change, and as a number: '۲'
 * must arrive as 2. No act ends the typing by itself; the next press follows directly. The
 * permanent receipt of 42 also expects a carrier and a cost of 900,000 that no act types, so they
 * must come from the stored row.
 */
const PRESSES: [string, ReactElement, object, Act[], object[]][] = [
  [
    'a collection is accepted',
    <CollectionDetailScreen key="" />,
    { id: id(1) },
    [...picksOf(31, 32, 33), 'btn-collection-accept', 'sheet-collection-accept-confirm'],
    [moved(1, true)],
  ],
  [
    'a collection is accepted from the list',
    <ReadyForCollectionScreen key="" />,
    {},
    [`collection-${id(1)}-more`, 'sheet-collection-actions-accept', 'sheet-collection-accept-confirm'],
    [moved(1, true)],
  ],
  [
    'a collection is returned after less was collected',
    <CollectionDetailScreen key="" />,
    { id: id(2) },
    [
      [`collection-item-${id(35)}-qty`, '۲'],
      'btn-collection-return',
      ['sheet-collection-return-description', 'کسری'],
      'sheet-collection-return-confirm',
    ],
    [{ requisitionDetailId: id(35), qty: 2 }, moved(2, false, { description: 'کسری' })],
  ],
  [
    'a group is accepted',
    <CollectionGroupScreen key="" />,
    { ids: [id(2), id(3)].join() },
    [
      'group-line-0-pick',
      'group-line-1-pick',
      'group-line-2-pick',
      'btn-group-accept',
      'sheet-group-accept-confirm',
    ],
    [moved(2, true), moved(3, true)],
  ],
  [
    'goods are received for the time being',
    <ReceiptRegistrationScreen key="" />,
    {},
    [
      ['input-receipt-bill', '۴۴۱۰'],
      'btn-receipt-bill-search',
      'btn-receipt-temporary',
      'sheet-receipt-temporary-confirm',
    ],
    [moved(41, true, { description: '' })],
  ],
  [
    'counted goods are received for good',
    <PermanentReceiptScreen key="" />,
    { id: id(42) },
    [[`permanent-item-${id(61)}-qty`, '۹'], 'btn-permanent-receipt', 'sheet-permanent-receipt-submit'],
    [
      { requisitionDetailId: id(61), qty: 9 },
      moved(42, true, {
        description: '',
        transporterCompanyName: 'باربری تندر',
        transportationCost: 900_000,
      }),
    ],
  ],
  [
    'a receipt is sent back',
    <PermanentReceiptScreen key="" />,
    { id: id(43) },
    [
      'btn-permanent-return',
      ['sheet-permanent-return-description', 'کسری'],
      'sheet-permanent-return-confirm',
    ],
    [moved(43, false, { description: 'کسری' })],
  ],
  [
    'initial stock is called off',
    <PermanentReceiptScreen key="" />,
    { id: id(44) },
    ['btn-permanent-cancel', 'sheet-permanent-cancel-confirm'],
    [{ requisitionHeaderId: id(44) }],
  ],
];

describe.each([
  ['always', Number.POSITIVE_INFINITY],
  ['only once', 1],
  ['never', 0],
])('the first press sends where the service tells %s what has happened', (_, timesTold) => {
  test.each(PRESSES)('%s', async (_name, element, params, acts, expected) => {
    const told: string[] = [];
    // Failures are gathered in a list instead of being shown, so that the end of the test can
    // demand that there were none.
    setFailureTeller(({ message }) => told.push(message));
    // The sign-in, the route and the service must stand before the screen is shown, because its
    // first readings already need them.
    await signInBuyer();
    await standAt({ params: params as Record<string, string> });
    const writes = serveDemo(timesTold);
    const { queryClient } = await showInApp(element);
    for (const act of acts) {
      // A bare string leaves the text undefined, which makes the act a press. Only undefined
      // counts, so an empty text would still be typed.
      const [testID, text] = typeof act === 'string' ? [act] : act;
      const target = await screen.findByTestId(testID);
      if (text !== undefined) await fireEvent.changeText(target, text);
      else {
        // A press on a disabled button does nothing, so the test waits until it is enabled. The
        // button is then looked up again, since the screen may have rendered anew in between.
        await waitFor(() => expect(screen.getByTestId(testID)).toBeEnabled());
        await fireEvent.press(screen.getByTestId(testID));
      }
    }
    // The order counts, and so does the number of writes: one sent twice or too early fails the
    // test.
    await waitFor(() => expect(writes().map(({ body }) => body)).toEqual(expected));
    // Lets the remaining work settle first; otherwise a failure told after the last write would go
    // unnoticed.
    await comeToRest(queryClient);
    expect(told).toEqual([]);
  });
});
