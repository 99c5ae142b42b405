/*
 * Runs the basket sheets, the line card and the tab's view hook against a fake server, and judges
 * them by what is on screen and which writes were sent. Sending and quantity tests share the
 * basket id 'o', through which `lineWritesOf` reaches the same pending writes as the components.
 * The order of the writes matters in several tests, so whole lists of bodies are compared rather
 * than single calls.
 */
import type { QueryClient } from '@tanstack/react-query';
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { createTestClient, queryFrame } from '@/testing/render';
import { standAt } from '@/testing/router';
import { answerRequests, type SentRequest } from '@/testing/server';
import { lineWritesOf, nextTask } from '../quantity/lineWrites';
import { AddBasketSheet } from './AddBasketSheet';
import { useBasketView } from './basketView';
import { LineCard } from './LineCard';
import { useBasketLines } from './queries';
import { SendBasketSheet } from './SendBasketSheet';

// Stands in for the session, so that components can be rendered without its provider.
jest.mock('@/core/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

/**
 * New for each test and cleared afterwards, so no cached basket or mutation reaches the next one.
 */
let client: QueryClient;
beforeEach(() => {
  client = createTestClient();
});
afterEach(() => client.clear());

const show = (element: ReactElement) => render(element, { wrapper: queryFrame(client) });
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
/**
 * Used as a server reply or inside a write: throwing makes that request or write fail.
 */
const refuse = () => {
  throw new Error('refused');
};
/**
 * Bodies of everything but the reads, in the order sent. An empty list therefore proves that
 * nothing was written.
 */
const writesOf = (sent: SentRequest[]) =>
  sent.filter(({ method }) => method !== 'GET').map(({ body }) => body);

describe('sending a basket', () => {
  const LINES = 'GET order/orderHeaderListSummery/o';

  /** `refusals` says how often writing the warehouse fails first. */
  function sendServer(header: object, refusals = 0, warehouses = ['a', 'b']) {
    // Counts down on each warehouse write. With `refusals` 2 it goes to 1 and 0, which both
    // refuse, then to -1, which succeeds.
    let left = refusals;
    return answerRequests({
      [LINES]: () => ({ header, list: [], totalRecords: 0 }),
      'GET warehouse': () => warehouses.map((warehouseId) => ({ warehouseId, warehouseName: warehouseId })),
      'GET ownerNetwork': () => [],
      'GET salesCampaign/buyer/order/o': () => null,
      'PUT order': () => {
        left -= 1;
        if (left >= 0) refuse();
      },
      'PUT order/orderStateChange': () => null,
    });
  }
  const onSent = jest.fn();
  const showSheet = () =>
    show(
      <SendBasketSheet
        basket={{ orderHeaderId: 'o', storeId: 's', storeName: 'فروشگاه' }}
        kind="goods"
        onClose={jest.fn()}
        onSent={onSent}
      />,
    );
  // The confirm button is enabled only after the sheet has loaded what it needs, so a press before
  // this would do nothing.
  const isReady = () => waitFor(() => expect(screen.getByTestId('btn-basket-send-confirm')).toBeEnabled());

  beforeEach(() => onSent.mockClear());

  // Of 5 items 2 have quantity zero, which leaves 3 to send. The header names no warehouse and the
  // server offers only 'a', so that one is chosen without a press and must be stored before the
  // state changes.
  test('counts the rows that have a quantity, and writes the one warehouse first', async () => {
    const sent = sendServer({ itemCount: 5, zeroQtyCount: 2 }, 0, ['a']);
    await showSheet();
    await isReady();
    expect(screen.getByText('۳ ردیف آماده ارسال')).toBeTruthy();
    expect(screen.getByText('۲ ردیف خارج از ارسال')).toBeTruthy();
    await press('btn-basket-send-confirm');
    await waitFor(() => expect(onSent).toHaveBeenCalled());
    expect(writesOf(sent)).toEqual([
      { orderHeaderId: 'o', warehouseId: 'a' },
      expect.objectContaining({ orderHeaderId: 'o', stateForward: true }),
    ]);
  });

  // Both of the 2 items have quantity zero, so the button stays disabled although the warehouse is
  // already set.
  test('has nothing to send when no row has a quantity', async () => {
    sendServer({ itemCount: 2, zeroQtyCount: 2, warehouseId: 'a' });
    await showSheet();
    await screen.findByTestId('basket-send-none');
    expect(screen.getByTestId('btn-basket-send-confirm')).toBeDisabled();
  });

  // The basket starts with warehouse 'b'. Choosing 'a' writes it at once and is refused; the first
  // press on send writes it again, is refused too, and stops there. The second press makes the
  // third write, which succeeds, and only then is the basket sent.
  test('writes a refused warehouse again, and does not send when that fails too', async () => {
    const sent = sendServer({ itemCount: 1, warehouseId: 'b' }, 2);
    await showSheet();
    await isReady();
    await fireEvent(screen.getByTestId('basket-send-warehouse-search'), 'focus');
    await press('basket-send-warehouse-option-a');
    await screen.findByTestId('basket-send-error');
    await press('btn-basket-send-confirm');
    await waitFor(() => expect(writesOf(sent)).toHaveLength(2));
    await isReady();
    expect(onSent).not.toHaveBeenCalled();
    await press('btn-basket-send-confirm');
    await waitFor(() => expect(onSent).toHaveBeenCalled());
    // Only the first three writes are compared here; the state change comes after them.
    expect(writesOf(sent).slice(0, 3)).toEqual(Array(3).fill({ orderHeaderId: 'o', warehouseId: 'a' }));
  });

  test('tells on opening what was refused before, and then sends at the first press', async () => {
    sendServer({ itemCount: 1, warehouseId: 'a' });
    // Fails before the sheet is mounted, so the sheet has to learn of it from the basket's kept
    // writes. The rejection is caught here to keep it from failing the test itself.
    await lineWritesOf('o')
      .write('item', async () => refuse())
      .catch(() => {});
    await showSheet();
    await screen.findByTestId('basket-send-error');
    await isReady();
    await press('btn-basket-send-confirm');
    await waitFor(() => expect(onSent).toHaveBeenCalled());
  });

  test('does not send while a quantity could not be written', async () => {
    const sent = sendServer({ itemCount: 1, warehouseId: 'a' });
    await showSheet();
    await isReady();
    // Puts a quantity on hold that has not been written yet. Pressing send has to run it first,
    // and as it is refused, neither the warehouse nor the state change may go out.
    lineWritesOf('o').hold('item', () =>
      lineWritesOf('o')
        .write('item', async () => refuse())
        .catch(() => {}),
    );
    await press('btn-basket-send-confirm');
    await screen.findByTestId('basket-send-error');
    expect(writesOf(sent)).toEqual([]);
  });
});

/**
 * Reads its line through the query rather than from a fixed object, so the card gets the new
 * stored quantity after a refetch. Renders nothing until the first page is there.
 */
function Line() {
  const line = useBasketLines('o').data?.pages[0]?.lines[0];
  if (!line) return null;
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

describe('quantity of a line', () => {
  // What the fake server currently holds. A successful write changes it and later reads return it,
  // so the card is tested against a server that remembers.
  const stored = { qty: 6 };
  function lineServer(update?: () => void) {
    stored.qty = 6;
    return answerRequests({
      'GET order/orderHeaderListSummery/o': () => ({
        list: [{ orderDetailId: 'l', msbiId: 'm', batchSize: 6, itemDesc: 'لنت', price: 5, ...stored }],
        totalRecords: 1,
      }),
      'GET favoriteList': () => [],
      'PUT order/orderDetail': ({ body }) => {
        // Runs before the quantity is stored; if it throws, the old quantity stays, as with a real
        // refusal.
        update?.();
        stored.qty = (body as { orderQty: number }).orderQty;
      },
      'DELETE order/orderDetail': () => null,
    });
  }
  const shown = () => screen.getByTestId('line-qty-l-input').props.value;
  const type = (text: string) => fireEvent.changeText(screen.getByTestId('line-qty-l-input'), text);
  // Writes out what is pending, then waits until no mutation or fetch is running, with one more
  // task for the last render. A refused write makes no difference here, since its rejection is
  // swallowed.
  const settle = () =>
    act(async () => {
      await lineWritesOf('o')
        .flush()
        .catch(() => {});
      while (client.isMutating() || client.isFetching()) await nextTask();
      await nextTask();
    });

  // The pack size is 6 and so is the stored quantity. Typing 5 rounds up to 6, which changes
  // nothing and sends nothing; typing 7 rounds up to 12 and is written.
  test('is written in whole packs, and only when that changes it', async () => {
    const sent = lineServer();
    await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('5');
    await settle();
    // With no write there is no new value to show, so the field still holds the 5 as typed.
    expect([writesOf(sent), shown()]).toEqual([[], '۵']);
    await type('7');
    await settle();
    await waitFor(() => expect(shown()).toBe('۱۲'));
    // Back to the first quantity: what counts is the quantity that the earlier write left.
    await type('6');
    await settle();
    expect(writesOf(sent)).toEqual([
      { orderDetailId: 'l', orderQty: 12 },
      { orderDetailId: 'l', orderQty: 6 },
    ]);
  });

  // Unmounting comes right after typing, without `settle`, so the write has to be started by the
  // line's leaving.
  test('is not lost when the line leaves the screen', async () => {
    const sent = lineServer();
    const { unmount } = await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await unmount();
    await waitFor(() => expect(writesOf(sent)).toEqual([{ orderDetailId: 'l', orderQty: 18 }]));
  });

  // The typed 18 is still pending when the line is deleted. Only the DELETE body may appear:
  // neither the settling nor the unmount may write a quantity for a line that is gone.
  test('goes with its line when that is deleted', async () => {
    const sent = lineServer();
    const { unmount } = await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await press('btn-line-delete-l');
    await press('btn-line-delete-confirm');
    await settle();
    await unmount();
    expect(writesOf(sent)).toEqual([{ orderHeaderId: 'o', orderDetailId: 'l' }]);
  });

  // The server keeps 6 because the write of 18 fails, so the field returns to 6 and the card says
  // that the change was not saved.
  test('is the stored one again after a refusal', async () => {
    lineServer(refuse);
    await show(<Line />);
    await screen.findByTestId('basket-line-l');
    await type('18');
    await settle();
    await waitFor(() => expect(shown()).toBe('۶'));
    expect(screen.getByText('تغییر ثبت نشد؛ دوباره تلاش کنید.')).toBeTruthy();
  });
});

// Campaign 'c' belongs to seller 'y', whose store is 's2', so choosing it must select that store
// as well. The first save, made without a seller, shows only the validation message and posts
// nothing.
test('a campaign of another seller takes the new basket to a store of that seller', async () => {
  const sent = answerRequests({
    'GET ownerNetwork': () => [
      { ownerNetworkId: 's1', masterOwnerId: 'x', masterOwnerBusinessName: 'الف' },
      { ownerNetworkId: 's2', masterOwnerId: 'y', masterOwnerBusinessName: 'ب' },
    ],
    'GET salesCampaign/buyer/mine': () => [
      { sellerOwnerId: 'y', campaigns: [{ salesCampaignId: 'c', title: 'طرح' }] },
    ],
    'GET defaultlistHeaders/list/s2': () => [],
    'GET ownerSource/buyerSelectable': () => [],
    'GET order/orderHeaderSummery': () => [],
    'POST order': refuse,
  });
  await show(<AddBasketSheet kind="goods" onClose={jest.fn()} />);
  await press('btn-basket-add-save');
  expect(screen.getByText('انتخاب فروشنده الزامی است.')).toBeTruthy();
  // The buyer's own title gives way to the campaign's when one is chosen, but is remembered: after
  // the refused post, choosing no campaign brings it back.
  await fireEvent.changeText(screen.getByTestId('input-basket-add-title'), 'خودم');
  await fireEvent.press(await screen.findByTestId('select-basket-add-campaign-c'));
  expect(screen.getByTestId('input-basket-add-title').props.value).toBe('طرح');
  await press('btn-basket-add-save');
  await waitFor(() => expect(writesOf(sent)).toHaveLength(1));
  expect(writesOf(sent)[0]).toMatchObject({ ownerNetworkId: 's2', title: 'طرح' });
  await press('select-basket-add-campaign-none');
  expect(screen.getByTestId('input-basket-add-title').props.value).toBe('خودم');
});

test('each visit of the basket tab decides anew what it shows', async () => {
  // Read by the hook on each render through the closure, so `visit` can replace it and then render
  // again.
  let actions = { count: 0, loaded: false };
  const { result, rerender } = await renderHook(() => useBasketView(actions));
  // Sets focus and route parameters first, then the count, and renders once with all of them in
  // place.
  const visit = async (isFocused: boolean, count: number, params = {}) => {
    await standAt({ isFocused, params });
    actions = { count, loaded: true };
    await rerender({});
    return result.current[0];
  };
  expect(result.current[0]).toBe('draft');
  expect(await visit(true, 2)).toBe('tracking');
  // What waits for the buyer changes under his eyes; the view stays.
  expect(await visit(true, 0)).toBe('tracking');
  // A choice made by hand holds for the rest of the visit, even with 3 actions waiting. Losing
  // focus ends the visit, so the next one opens on tracking again.
  await act(async () => result.current[1]('draft'));
  expect(await visit(true, 3)).toBe('draft');
  await visit(false, 3);
  expect(await visit(true, 3)).toBe('tracking');
  await visit(false, 3);
  // Coming from the assistant wins over the 3 waiting actions and opens the drafts.
  expect(await visit(true, 3, { from: 'assistant' })).toBe('draft');
});
