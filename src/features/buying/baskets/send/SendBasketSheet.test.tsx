/*
 * Renders the sheet against a fake server, presses its buttons and compares the writes that
 * reached the server with the expected ones, in order. `sendServer` answers from one mutable
 * header: a test changes it to play a colleague, and an accepted warehouse is stored in it, so
 * that the next read tells it. The query client is made anew before each test and cleared once its
 * work has come to rest. The inner group adds a quantity field that is typed outside the sheet,
 * and steers it through `write` and `stored`.
 */
import type { QueryClient } from '@tanstack/react-query';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { ApiError } from '@/core/http/envelope';
import { sessionStore } from '@/core/session/session';
import type { FieldKind } from '@/core/writes/field';
import { fieldOf } from '@/core/writes/fields';
import { comeToRest, createTestClient, queryFrame } from '@/testing/render';
import { answerRequests, linesOf, writesOf } from '@/testing/server';
import { ORDER_STATE } from '../../../orders/orderState';
import { SendBasketSheet } from './SendBasketSheet';

jest.mock('@/core/session/SessionProvider', () => ({ useSession: () => ({ profile: { shopId: 'shop' } }) }));

let client: QueryClient;
beforeEach(() => {
  client = createTestClient();
});
afterEach(async () => {
  await comeToRest(client);
  client.clear();
});

const show = (element: ReactElement) => render(element, { wrapper: queryFrame(client) });
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));
const refuse = () => {
  throw new Error('refused');
};

describe('sending a basket', () => {
  // Serves both as the key of the handler and as the text that `linesOf` gives for such a request,
  // so a test can check that the header has not been read yet.
  const LINES = 'GET order/orderHeaderListSummery/o';

  /** `refusals` says how often writing the warehouse fails first. */
  function sendServer(
    header: Record<string, unknown>,
    refusals = 0,
    warehouses = ['a', 'b'],
    told?: () => object,
  ) {
    // Counts down before it is tested: with 2 refusals the first two writes leave 1 and 0 and
    // fail, and the third leaves -1 and is kept. With 0 the first one passes.
    let left = refusals;
    return answerRequests({
      // Where `told` is given, reads come from it and not from `header`, so a written warehouse
      // never shows up in them. Being a function, it can also throw and so refuse the read.
      [LINES]: () => ({ header: told ? { itemCount: 1, ...told() } : header, list: [], totalRecords: 0 }),
      'GET warehouse': () => warehouses.map((warehouseId) => ({ warehouseId, warehouseName: warehouseId })),
      'GET ownerNetwork': () => [],
      'GET salesCampaign/buyer/order/o': () => null,
      'GET order/orderHeaderId/o': () => ({ ...told?.(), orderState: ORDER_STATE.draft }),
      'GET order/orderHeaderSummery': () => [{ orderHeaderId: 'o', storeId: 's' }],
      'POST order/orderStateList': () => [],
      'PUT order': ({ body }) => {
        left -= 1;
        if (left >= 0) refuse();
        // Reached only by a write that was not refused, so a failed one leaves the header as it
        // was.
        header.warehouseId = (body as { warehouseId: string }).warehouseId;
      },
      'PUT order/orderStateChange': () => null,
    });
  }
  // Shared by the tests of this group, hence the clearing before each; a call left from one test
  // would let the next pass too early.
  const onSent = jest.fn();
  const showSheet = () =>
    show(
      <SendBasketSheet
        basket={{ orderHeaderId: 'o', storeId: 's', storeName: 'فروشگاه', itemCount: 1 }}
        kind="goods"
        onClose={jest.fn()}
        onSent={onSent}
      />,
    );
  // Both are needed, as the sheet sets them apart: while the totals are read again, the button is
  // loading though nothing disables it.
  const isReady = () =>
    waitFor(() => {
      expect(screen.getByTestId('btn-basket-send-confirm')).toBeEnabled();
      expect(screen.getByTestId('btn-basket-send-confirm')).not.toBeBusy();
    });

  beforeEach(() => onSent.mockClear());

  test('counts the rows that have a quantity, and writes the one warehouse first', async () => {
    // Of 5 rows 2 are at zero, which leaves 3 to send. The header holds no warehouse, so the only
    // one on the list is chosen but still has to be written.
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

  test('shows what a colleague has changed since, and sends that only when asked again', async () => {
    const header = { itemCount: 1, totalItems: 5, totalAmount: 500, warehouseId: 'a' };
    const sent = sendServer(header);
    await showSheet();
    await isReady();
    // Changes the server's header in place after the sheet has read it: the screen still says 5
    // pieces and 500 when the button is pressed.
    Object.assign(header, { totalItems: 50, totalAmount: 5000, warehouseId: 'b' });
    await press('btn-basket-send-confirm');
    await screen.findByText('ارزش سبد: ۵٬۰۰۰ ریال · تعداد کالا: ۵۰');
    expect(screen.getByTestId('basket-send-error')).toBeTruthy();
    expect(writesOf(sent)).toEqual([]);
    await isReady();
    await press('btn-basket-send-confirm');
    await waitFor(() => expect(onSent).toHaveBeenCalled());
    // No warehouse is written on the second press: the colleague's `b` is by then both the stored
    // and the chosen one.
    expect(writesOf(sent)).toEqual([expect.objectContaining({ stateForward: true })]);
  });

  // The header of the buyer tells neither the warehouse nor a plain amount, or isn't told at all.
  test.each([
    ['tells no more than texts', (): object => ({ totalItems: 3, totalAmountStr: '۱۰٬۰۰۰٬۰۰۰ ریال' })],
    [
      'is refused',
      () => {
        throw new ApiError('forbidden', 'دسترسی ندارید.');
      },
    ],
    [
      'breaks',
      () => {
        throw new ApiError('server', 'خراب', { status: 500 });
      },
    ],
  ])('a first press sends where the header %s', async (_, read) => {
    const sent = sendServer({ itemCount: 1 }, 0, ['a'], read);
    await showSheet();
    // Where the read fails the sheet has no header, and the button goes by the `itemCount` of 1
    // that the basket itself brings.
    await isReady();
    await press('btn-basket-send-confirm');
    await waitFor(() => expect(onSent).toHaveBeenCalled());
    expect(sent.filter(({ method }) => method === 'PUT').map(({ body }) => body)).toEqual([
      { orderHeaderId: 'o', warehouseId: 'a' },
      expect.objectContaining({ stateForward: true }),
    ]);
  });

  test('has nothing to send when no row has a quantity', async () => {
    // A warehouse is stored, so the lack of rows alone disables the button: 2 rows less 2 at zero.
    sendServer({ itemCount: 2, zeroQtyCount: 2, warehouseId: 'a' });
    await showSheet();
    await screen.findByTestId('basket-send-none');
    expect(screen.getByTestId('btn-basket-send-confirm')).toBeDisabled();
  });

  test('says which warehouse is missing, and sends nothing', async () => {
    // With two warehouses and none stored, none is chosen for the buyer. The button stays enabled,
    // since there is something to pick, and the press brings up the message.
    const sent = sendServer({ itemCount: 1 });
    await showSheet();
    await isReady();
    await press('btn-basket-send-confirm');
    await screen.findByText('انتخاب انبار الزامی است.');
    expect(writesOf(sent)).toEqual([]);
  });

  test('writes a refused warehouse again, and does not send when that fails too', async () => {
    // The two refusals are used up by the pick and by the first press; the second press writes the
    // warehouse and goes on to send.
    const sent = sendServer({ itemCount: 1, warehouseId: 'b' }, 2);
    await showSheet();
    await isReady();
    await fireEvent(screen.getByTestId('basket-send-warehouse-search'), 'focus');
    await press('basket-send-warehouse-option-a');
    await screen.findByTestId('basket-send-error');
    await press('btn-basket-send-confirm');
    // Waits for the second write, so that the check on `onSent` comes after the press has really
    // tried and failed.
    await waitFor(() => expect(writesOf(sent)).toHaveLength(2));
    await isReady();
    expect(onSent).not.toHaveBeenCalled();
    await press('btn-basket-send-confirm');
    await waitFor(() => expect(onSent).toHaveBeenCalled());
    expect(writesOf(sent).slice(0, 3)).toEqual(Array(3).fill({ orderHeaderId: 'o', warehouseId: 'a' }));
  });

  describe('with a quantity that was typed just before', () => {
    // How the field's write ends is up to each test. It does not touch `stored`, which is what a
    // reading of the field gives.
    let write: () => unknown;
    let stored: number;
    beforeEach(() => {
      stored = 1;
    });
    const qty: FieldKind<null, number, { qty: number }> = {
      // Starts with `basket` and the id of the basket, which is how the sheet finds the quantities
      // that belong to it.
      record: () => ['basket', 'o', 'items', 'm'],
      nameOf: () => 'تعداد «LN»',
      read: async () => ({ qty: stored }),
      valueOf: (row) => row.qty,
      send: async () => {
        await write();
        return null;
      },
    };
    const typeQty = () => fieldOf(qty, null).change({ text: '5', value: 5 }, { seen: 1 });
    afterEach(() => sessionStore.set({ status: 'signedOut' }));

    test('it is written first; the sheet says why it waits, and what was refused', async () => {
      const sent = sendServer({ itemCount: 1, warehouseId: 'a' });
      // Does nothing until the write begins and puts its own rejection here; until that is called
      // the write stays open and the sheet waits.
      let refuseIt = () => {};
      write = () =>
        new Promise((_, reject) => {
          refuseIt = () => reject(new ApiError('business', 'موجودی کافی نیست.'));
        });
      typeQty();
      await showSheet();
      await waitFor(() => expect(screen.getByTestId('basket-send-unsaved')).toBeTruthy(), { timeout: 3_000 });
      // The header is not asked for while a quantity is settling, or its totals would lack what
      // was typed.
      expect(linesOf(sent)).not.toContain(LINES);
      await act(async () => refuseIt());
      await screen.findByText('تعداد «LN»: موجودی کافی نیست.');
      expect(screen.queryByTestId('basket-send-unsaved')).toBeNull();
      await isReady();
      await press('btn-basket-send-confirm');
      await waitFor(() => expect(onSent).toHaveBeenCalled());
    });

    test('nothing is sent while it may still arrive, and that is said no longer than it is so', async () => {
      const sent = sendServer({ itemCount: 1, warehouseId: 'a' });
      // A timeout leaves open whether the quantity arrived, so the field stays unsaved and a press
      // may not send.
      write = () => {
        throw new ApiError('timeout', 'دیر');
      };
      typeQty();
      await showSheet();
      await screen.findByText(/شاید هنوز در راه باشد/);
      await isReady();
      await press('btn-basket-send-confirm');
      await screen.findByText(/شاید هنوز در راه باشد/);
      // From now on a reading shows the typed 5, though each write still fails. With fewer
      // quantities unsaved than when the problem was noted, the sheet settles again and drops the
      // message.
      stored = 5;
      await waitFor(() => expect(screen.queryByTestId('basket-send-error')).toBeNull(), { timeout: 4_000 });
      await isReady();
      // The quantity is written through the field and not through this server, so an empty list
      // means that neither the warehouse nor the sending was tried.
      expect(writesOf(sent)).toEqual([]);
      await press('btn-basket-send-confirm');
      await waitFor(() => expect(onSent).toHaveBeenCalled());
    });
  });
});
