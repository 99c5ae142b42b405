/*
 * Runs LineCard against a fake server that holds a single line, and checks what is written when a
 * quantity is typed or the line is deleted. `showLine` sets up the server and renders the card;
 * the small helpers type, leave the field, wait and delete. The tests change `stored` directly to
 * play a colleague or a failing service, and the handlers read it at the moment of each request.
 * Time is real here, so the pauses must outlast the delay before a typed quantity is sent.
 */
import type { QueryClient } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { ApiError, kindFromStatus, type ServerMessage } from '@/core/http/envelope';
import { sessionStore } from '@/core/session/session';
import { settleFields } from '@/core/writes/fields';
import { useFinishedTyping } from '@/core/writes/useField';
import { comeToRest, createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, writesOf } from '@/testing/server';
import { useBasketLines } from '../queries';
import { LineCard } from './LineCard';

// Jest lifts this call above the imports, so the card already gets the fixed shop when its modules
// load.
jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

let client: QueryClient;
// A new client for each test keeps one test's cached lines from answering the next one's queries.
beforeEach(() => {
  client = createTestClient();
  sessionStore.set({ status: 'signedIn' });
});
afterEach(() => {
  client.clear();
  sessionStore.set({ status: 'signedOut' });
});

/** As the screen of the basket, which puts a failure in the place of its lines. */
function Basket() {
  useFinishedTyping(['basket', 'o']);
  const { data, isError } = useBasketLines('o');
  const line = data?.pages[0]?.lines[0];
  // After a failed reload the query still holds its earlier data, so `isError` has to be checked
  // too. Returning null unmounts the card, which the test of half a number relies on.
  if (!line || isError) return null;
  return (
    <LineCard
      line={line}
      orderHeaderId="o"
      ownerNetworkId="s"
      campaignItem={false}
      mandatory={false}
      onInfo={jest.fn()}
    />
  );
}

type Write = () => unknown;
/**
 * The server's side of the line, shared by all tests in this file. `showLine` puts it back to its
 * first values, so set it after that call and not before.
 */
const stored = { qty: 40, isGone: false, isUnreadable: false };

/** A basket with one line, of an item that comes in cartons of 40. `write` befalls each change of it. */
async function showLine(write: Write = () => {}) {
  Object.assign(stored, { qty: 40, isGone: false, isUnreadable: false });
  const line = {
    orderDetailId: 'l',
    msbiId: 'm',
    partNumber: 'LN',
    cartonQty: 40,
    itemDesc: 'لنت',
    price: 5,
  };
  // The list is built anew for every request, so a change to `stored` reaches the card with the
  // next fetch and not sooner.
  const sent = answerRequests({
    'GET order/orderHeaderListSummery/o': () => {
      if (stored.isUnreadable) throw new ApiError('business', 'خراب');
      return { list: stored.isGone ? [] : [{ ...line, qty: stored.qty }], totalRecords: 1 };
    },
    'GET favoriteList': () => [],
    'PUT order/orderDetail': async ({ body }) => {
      // `write` comes before the change: if it throws, the quantity stays as it was, and if it
      // stays pending, so does the request.
      await write();
      stored.qty = (body as { orderQty: number }).orderQty;
    },
    'DELETE order/orderDetail': async () => {
      await write();
      stored.isGone = true;
    },
  });
  const { unmount } = await render(<Basket />, { wrapper: queryFrame(client) });
  await screen.findByTestId('basket-line-l');
  // A function, so that each expectation sees the writes made up to that moment.
  return { writes: () => writesOf(sent), unmount };
}

/**
 * Looked up on each use, because the card may have been unmounted and shown again in between.
 */
const input = () => screen.getByTestId('line-qty-l-input');
const shown = () => input().props.value;
const type = (text: string) => fireEvent.changeText(input(), text);
const leave = () => fireEvent(input(), 'blur');
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
const pause = (ms = 800) => act(() => new Promise<void>((resolve) => setTimeout(resolve, ms)));
const settle = async () => {
  // A refused write may reject here. The tests look at the card for the outcome, so the rejection
  // is swallowed.
  await act(() => settleFields(['basket', 'o']).catch(() => {}));
  await comeToRest(client);
};
const remove = async () => {
  await press('btn-line-delete-l');
  await press('btn-line-delete-confirm');
};

// In cartons of 40, 41 is stored as 80 while the field keeps ۴۱. The 4 adds no write, and neither
// does 410, which 400 replaces at once. The emptied field falls back to ۴۰ without a write,
// leaving exactly 80, 400 and 40.
test('a quantity is written in whole cartons, and stays under the finger as it was typed', async () => {
  const { writes } = await showLine();
  await type('4');
  expect(screen.getByText(/مضربی از ۴۰/)).toBeVisible();
  await pause();
  await type('41');
  await pause();
  expect([shown(), stored.qty]).toEqual(['۴۱', 80]);
  await type('410');
  await type('400');
  await leave();
  await settle();
  expect([shown(), stored.qty]).toEqual(['۴۰۰', 400]);
  // Back to the first, and a field that was only emptied.
  await type('40');
  await leave();
  await settle();
  await type('');
  await pause();
  await leave();
  expect(shown()).toBe('۴۰');
  expect(writes()).toEqual([80, 400, 40].map((orderQty) => ({ orderDetailId: 'l', orderQty })));
});

test('half a number is stored neither when its list fails nor before its screen is left', async () => {
  const { writes, unmount } = await showLine();
  await type('80');
  stored.isUnreadable = true;
  await act(() => client.invalidateQueries());
  // Longer than the usual pause, so that a write merely delayed by the typing would have shown up
  // by now.
  await pause(1_000);
  expect(writes()).toEqual([]);
  stored.isUnreadable = false;
  await act(() => client.invalidateQueries());
  await screen.findByTestId('basket-line-l');
  expect([shown(), screen.getByText('هنوز ثبت نشده')]).toEqual(['۸۰', expect.anything()]);
  // Leaving the whole screen, unlike losing the list, does send the 80.
  await unmount();
  await waitFor(() => expect(stored.qty).toBe(80));
});

// On a refusal the field returns to the stored ۴۰, and the server's reason stays until the next
// typing, before anything new is sent.
test.each([400, 500, 503])('a refusal with %i stands on the card until one types again', async (status) => {
  const reason = 'سقف خرید این کالا ۴۰ عدد است.';
  const serverMessage = { description: reason } as ServerMessage;
  let isRefused = true;
  await showLine(() => {
    if (isRefused) throw new ApiError(kindFromStatus(status), reason, { status, serverMessage });
  });
  await type('80');
  await leave();
  await settle();
  expect([shown(), await screen.findByText(reason)]).toEqual(['۴۰', expect.anything()]);
  isRefused = false;
  await type('120');
  expect(screen.queryByText(reason)).toBeNull();
  await leave();
  await settle();
  expect(stored.qty).toBe(120);
});

describe('the deletion of a line', () => {
  test('takes along what was typed to it', async () => {
    const { writes } = await showLine();
    await type('80');
    await remove();
    await waitFor(() => expect(screen.queryByTestId('basket-line-l')).toBeNull());
    await pause();
    // The one write is the deletion; the typed 80 was never sent.
    expect(writes()).toEqual([{ orderHeaderId: 'o', orderDetailId: 'l' }]);
  });

  // The 80 and the 120 are set behind the card's back. Typing 200 over the unseen 80 is not
  // stored, and the deletion stops at the unseen 120. Once 120 is shown and the buyer changes it
  // to 160, the deletion goes through, since that last change is the buyer's own.
  test("asks again after a colleague's change, and not after one's own", async () => {
    const { writes } = await showLine();
    stored.qty = 80;
    await type('200');
    await leave();
    // It gives way to what is asked of the removal.
    await screen.findByText(/به «۸۰» تغییر کرده است و همان ماند/);
    stored.qty = 120;
    await remove();
    await screen.findByText(/«تعداد» به «۱۲۰»/);
    expect(writes()).toEqual([]);
    await waitFor(() => expect(shown()).toBe('۱۲۰'));
    await type('160');
    expect(screen.queryByText(/«تعداد» به «۱۲۰»/)).toBeNull();
    await leave();
    await remove();
    await waitFor(() => expect(stored.isGone).toBe(true));
  });

  test('says so where it takes long, and lets the buyer go on', async () => {
    let finish = () => {};
    // The promise holds the DELETE open until `finish` is called, which lets the test look at the
    // card while the removal is still running.
    await showLine(() => new Promise<void>((resolve) => (finish = resolve)));
    await remove();
    // The notice waits until the removal counts as slow, hence a timeout above the library's
    // default of one second.
    await screen.findByText(/حذف این قلم در جریان است/, {}, { timeout: 3_000 });
    await waitFor(() => expect(screen.queryByTestId('btn-line-delete-confirm')).toBeNull());
    await act(async () => finish());
    await waitFor(() => expect(screen.queryByTestId('basket-line-l')).toBeNull());
  });
});
