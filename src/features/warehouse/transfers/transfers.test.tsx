/*
 * Checks the transfer screens and the writes beneath them against a fake service that keeps
 * transfers and items in memory. A test sets up its answers first, then shows a screen or calls a
 * write, and looks at the screen, the toast, the kept data and the bodies that were sent. Several
 * tests change the kept data and then throw, or change it between two presses, to prove that a
 * write is neither repeated nor made over what others have done.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { sessionStore } from '@/core/session/session';
import { fieldOf } from '@/core/writes/fields';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { comeToRest, showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { TransferDetailScreen } from './detail/TransferDetailScreen';
import { NewTransferScreen } from './NewTransferScreen';
import { FINALIZE_ROLE, type Transfer, type TransferItem } from './records';
import { TransferListScreen } from './TransferListScreen';
import { TRANSFER_QTY, transferWrites } from './writes';

const WAREHOUSES = ['a', 'b'].map((id) => ({ warehouseId: id, warehouseName: `انبار ${id}` }));
/**
 * Of each item 30 lie there but 20 may be sent, so the limit for a typed quantity is 20.
 */
const STOCK = ['x', 'y'].map((id) => ({
  ownerMarketSourceBaseItemId: id,
  partNumber: id.toUpperCase(),
  display: `کالای ${id}`,
  invQty: 30,
  onHandOty: 20,
}));
/**
 * The flag has to be set: the fake list compares it strictly with the one asked for, so a transfer
 * without it would stand in neither list.
 */
const DRAFT: Transfer = {
  transferBetweenWarehouseId: 't',
  transferBetweenWarehouseNo: 7,
  senderWarehouseId: 'a',
  senderWarehouseName: 'انبار a',
  receiverWarehouseName: 'انبار b',
  isApproved: false,
};

/**
 * A timeout leaves open whether the service did the work, so the code under test has to find out.
 * The return type never lets this stand in for an answer of whatever type.
 */
const lose = (): never => {
  throw new ApiError('timeout', 'دیر شد');
};
/**
 * Unlike a timeout, this is a clear no from the service, with a text for the user.
 */
const refuse = (text: string): never => {
  throw new ApiError('business', text);
};

type Answers = Parameters<typeof answerRequests>[0];
type Body = Partial<Transfer> & { ownerMarketSourceBaseItemId: string; qty: number };
const asBody = (body: unknown) => body as Body;

/** Keeps transfers as the service does: an item that is added again gets both quantities. */
function serve(
  answers: (kept: { transfers: Transfer[]; items: Map<string, number> }) => Answers = () => ({}),
) {
  // Copied for each call, because the answers below change transfers in place and DRAFT is shared
  // by the tests.
  const transfers = [{ ...DRAFT }];
  const items = new Map<string, number>();
  const itemOf = ([id, qty]: [string, number]): TransferItem => ({
    senderRequisitionHeaderId: 'r',
    ownerMarketSourceBaseItemId: id,
    partNumber: id.toUpperCase(),
    qty,
  });
  const all: Answers = {
    'POST check': () => ({ roleList: [FINALIZE_ROLE] }),
    'GET menus': () => [],
    'GET warehouse': () => WAREHOUSES,
    'GET FiscalYear': () => [{ fiscalYearId: 'year', defaultFiscalYear: true }],
    'POST warehouse/repinv': () => STOCK,
    'POST transferbetweenwarehouses/list': ({ body }) => {
      const { isApproved } = (body as { transferBetweenWarehousesDto: Transfer })
        .transferBetweenWarehousesDto;
      // Counted at each request, so the list follows the kept items. In the reply these figures
      // stand before the spread of the transfer, and a test that gives a transfer its own figures
      // overrides them.
      const itemCount = items.size;
      const totalItems = [...items.values()].reduce((sum, qty) => sum + qty, 0);
      return {
        list: transfers
          .filter((transfer) => transfer.isApproved === isApproved)
          .map((transfer) => ({ itemCount, totalItems, ...transfer })),
      };
    },
    'POST transferbetweenwarehousesDetails/list': () => [...items].map(itemOf),
    'POST transferbetweenwarehousesdetails': ({ body }) => {
      const { ownerMarketSourceBaseItemId: id, qty } = asBody(body);
      // Adds to what is there, so an addition that is sent twice shows: 4 and again 4 would leave
      // 8.
      items.set(id, (items.get(id) ?? 0) + qty);
    },
    'PUT transferbetweenwarehousesdetails': ({ body }) => {
      const { ownerMarketSourceBaseItemId: id, qty } = asBody(body);
      // A new quantity replaces the old one but is cut at the 20 on hand, and the reply is what
      // was taken: 25 would be stored and answered as 20.
      items.set(id, Math.min(qty, 20));
      return items.get(id);
    },
    'PUT updatetransferbetweenwarehouses': () => {
      // The id in the request is not looked at: whatever is kept becomes final.
      for (const transfer of transfers) transfer.isApproved = true;
    },
    'POST transferbetweenwarehousesHeader/del': () => void transfers.splice(0),
    'GET requisition/stateHistory/r': () => [],
  };
  // The answers of a test are spread last and so replace the defaults for the same request. They
  // get the kept transfers and items themselves, not copies, and can fill them beforehand or
  // change them while answering.
  const sent = answerRequests({ ...all, ...answers({ transfers, items }) });
  // Method and path are compared letter by letter, capitals included. The length of the result
  // tells how often a request was made.
  const bodiesOf = (line: string) =>
    sent.filter(({ method, url }) => `${method} ${url}` === line).map(({ body }) => body);
  return { transfers, items, bodiesOf };
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = async (testID: string, text: string) =>
  fireEvent.changeText(await screen.findByTestId(testID), text);
const says = (text: string) => waitFor(() => expect(currentToast()?.text).toBe(text));

beforeEach(async () => {
  // The toast lives in a store outside the screens, so one left by an earlier test could satisfy a
  // check too early.
  expireToast(currentToast()?.id ?? 0);
  await signInBuyer();
});

describe('a draft', () => {
  const ADD = 'POST transferbetweenwarehousesdetails';

  // The route names 't', the id of DRAFT, and the answers are in place before the screen appears,
  // since it starts reading as soon as it is shown.
  const show = async (...given: Parameters<typeof serve>) => {
    await standAt({ params: { id: 't' } });
    const service = serve(...given);
    const { queryClient } = await showInApp(<TransferDetailScreen />);
    return { ...service, queryClient };
  };
  const choose = async (name: string) => {
    await press('select-transfer-item');
    await fireEvent.press(await screen.findByText(name));
  };
  const typeQty = (text: string) => type('transfer-item-x-qty', text);

  test('gets an item once though the answer is lost, and is finalized with what was typed last', async () => {
    const { items, bodiesOf } = await show(({ items: kept }) => ({
      [ADD]: ({ body }) => {
        // The item is kept before the answer is lost, so reading the items afterwards shows that
        // the addition went through.
        kept.set('x', asBody(body).qty);
        lose();
      },
    }));
    await press('btn-transfer-finalize');
    await says('برای نهایی‌کردن ابتدا کالا اضافه کنید.');
    await press('btn-transfer-add-item');
    await choose('کالای x');
    // The first two entries break a rule each: ۱۲٫۵ is not a whole number, and ٢١, in Arabic
    // digits, is above the 20 on hand. The third, ۲٬۰, holds a thousands separator instead of a
    // decimal mark and is accepted.
    await type('input-transfer-item-qty', '۱۲٫۵');
    await press('btn-transfer-add-item-submit');
    expect(await screen.findByText('مقدار معتبری جهت انتقال وارد کنید.')).toBeTruthy();
    await type('input-transfer-item-qty', '٢١');
    await press('btn-transfer-add-item-submit');
    expect(await screen.findByText('تعداد انتقال بیشتر از موجودی در دست است.')).toBeTruthy();
    await type('input-transfer-item-qty', '۲٬۰');
    await press('btn-transfer-add-item-submit');
    await says('کالا به حواله افزوده شد.');
    // The refused entries sent nothing, and the lost answer was not followed by a second addition.
    expect(bodiesOf(ADD)).toHaveLength(1);
    await press('btn-transfer-add-item-close');

    // Finalizing is pressed without leaving the field first, so the typed 8 must be written before
    // the transfer is made final.
    await typeQty('۸');
    await press('btn-transfer-finalize');
    await press('sheet-transfer-confirm-confirm');
    await waitFor(() =>
      expect(router.dismissTo).toHaveBeenCalledWith({
        pathname: '/warehouse/transfer',
        params: { status: 'final' },
      }),
    );
    expect(items).toEqual(new Map([['x', 8]]));
    expect(currentToast()?.text).toBe('حواله صادر شد.');
  });

  test('gets nothing twice when its items cannot be read after an item was added', async () => {
    let isDown = false;
    const { items, bodiesOf } = await show(({ items: kept }) => ({
      [ADD]: ({ body }) => {
        kept.set('x', (kept.get('x') ?? 0) + asBody(body).qty);
        // From here on the items can't be read either, so there is no way to tell whether the
        // addition arrived.
        isDown = true;
      },
      'POST transferbetweenwarehousesDetails/list': () =>
        isDown
          ? lose()
          : [...kept].map(([id, qty]) => ({ ownerMarketSourceBaseItemId: id, partNumber: 'X', qty })),
    }));
    await press('btn-transfer-add-item');
    await choose('کالای x');
    await type('input-transfer-item-qty', '4');
    await press('btn-transfer-add-item-submit');
    await waitFor(() => expect(bodiesOf(ADD)).toHaveLength(1));
    await waitFor(() =>
      expect(screen.getByTestId('btn-transfer-add-item-submit').props.accessibilityState.busy).toBe(false),
    );
    // While the outcome is unknown, no toast may speak of success.
    expect(currentToast()).toBeNull();
    isDown = false;
    // By now 4 is kept. The item is found when the items can be read again, so its quantity is
    // changed to 5 by a PUT; another addition would have made it 9.
    await type('input-transfer-item-qty', '5');
    await press('btn-transfer-add-item-submit');
    await says('کالا به حواله افزوده شد.');
    expect(bodiesOf(ADD)).toHaveLength(1);
    expect(items.get('x')).toBe(5);
  });

  test('is finalized with the quantities that the question shows, and no others', async () => {
    const { items, transfers, queryClient } = await show(({ items: kept }) => {
      kept.set('x', 5);
      return {};
    });
    await screen.findByTestId('transfer-item-x');
    await press('btn-transfer-finalize');
    expect(await screen.findByText(/با مجموع ۵ کالا/)).toBeTruthy();
    // Somebody else fills it too.
    items.set('x', 15);
    // This press agreed to 5, but 15 is found, so the sheet asks again with the new sum and
    // nothing is made final.
    await press('sheet-transfer-confirm-confirm');
    expect(await screen.findByText(/با مجموع ۱۵ کالا/)).toBeTruthy();
    expect(transfers[0]?.isApproved).toBe(false);

    // What was agreed to in one sheet isn't in the next.
    await press('sheet-transfer-confirm-cancel');
    items.set('x', 5);
    // Brings the screen back to 5 before the next sheet opens. Were the 15 from the cancelled
    // sheet still held as agreed to, the confirmation below would go through at once.
    await act(() => queryClient.invalidateQueries());
    await press('btn-transfer-finalize');
    expect(await screen.findByText(/با مجموع ۵ کالا/)).toBeTruthy();
    items.set('x', 15);
    await press('sheet-transfer-confirm-confirm');
    expect(await screen.findByText(/«تعداد انتقال X» به «۱۵»/)).toBeTruthy();
    expect(transfers[0]?.isApproved).toBe(false);
    // The 15 has now been shown in this very sheet, so this press counts.
    await press('sheet-transfer-confirm-confirm');
    await says('حواله صادر شد.');
  });

  /** Several have added the same item, each of which got a line. */
  function serveLines(...quantities: number[]) {
    // These lines share one item. They are changed in place, the first by a new quantity and all
    // of them by a deletion, so a test can look at the same array afterwards.
    const lines = quantities.map((qty) => ({
      senderRequisitionHeaderId: 'r',
      ownerMarketSourceBaseItemId: 'x',
      partNumber: 'X',
      qty,
    }));
    const answers: Answers = {
      'POST transferbetweenwarehousesDetails/list': () => lines,
      'PUT transferbetweenwarehousesdetails': ({ body }) => {
        Object.assign(lines[0] ?? {}, { qty: asBody(body).qty });
        return asBody(body).qty;
      },
      'POST transferbetweenwarehouses/del': () => void lines.splice(0),
    };
    return { lines, answers };
  }

  test('changes the first line of an item, and takes all of them away together', async () => {
    const { lines, answers } = serveLines(5, 35);
    const { queryClient } = await show(() => answers);
    expect(await screen.findByTestId('transfer-item-x-2')).toBeTruthy();
    // The second line is shown without a field of its own, since a new quantity goes to the first.
    expect(screen.queryByTestId('transfer-item-x-2-qty')).toBeNull();
    // The first line goes from 5 to 35 and the second keeps its 35, so the question must name 70,
    // the sum over the lines and not the typed quantity.
    await typeQty('35');
    await press('btn-transfer-finalize');
    expect(await screen.findByText(/با مجموع ۷۰ کالا/)).toBeTruthy();
    expect(lines.map(({ qty }) => qty)).toEqual([35, 35]);
    await press('sheet-transfer-confirm-cancel');
    await press('transfer-item-x-2-delete');
    expect(await screen.findByText(/هر ۲ ردیف آن با هم می‌رود/)).toBeTruthy();
    await press('sheet-transfer-confirm-confirm');
    await says('کالا از حواله حذف شد.');
    await comeToRest(queryClient);
    expect(lines).toEqual([]);
  });

  test('gets no more of an item that others have meanwhile added in several lines', async () => {
    const { lines, answers } = serveLines(5, 35);
    serve(() => answers);
    // Entered when nothing of x had been seen and 4 was typed, while its lines already hold 5 + 35
    // = 40.
    const addition = { ...DRAFT, ownerMarketSourceBaseItemId: 'x', seen: { qty: 0 }, typed: { qty: 4 } };
    // Both attempts share this object. The first is refused with the total of 40 that has come up
    // meanwhile, the second because the item stands in several lines, and neither changes a
    // quantity.
    const form = {};
    await expect(transferWrites.addItem(addition, form)).rejects.toThrow('به «۴۰»');
    await expect(transferWrites.addItem(addition, form)).rejects.toThrow('در چند ردیف');
    expect(lines.map(({ qty }) => qty)).toEqual([5, 35]);
  });

  test.each([
    ['finalize', 'PUT updatetransferbetweenwarehouses'],
    ['delete', 'POST transferbetweenwarehousesHeader/del'],
  ] as const)('takes one press to %s with an item in two lines', async (step, request) => {
    const { lines, answers } = serveLines(5, 35);
    const { bodiesOf } = serve(() => answers);
    // The items handed over equal those of the service, so nothing has changed since they were
    // seen. That x occurs twice must not be taken for a change that needs a second press.
    await transferWrites[step]({ ...DRAFT, items: [...lines] });
    expect(bodiesOf(request)).toHaveLength(1);
  });

  // In the first case the single line holds 5 while the list tells of 3 items and 9 pieces; in the
  // second the lines are refused altogether. Neither may hold up the deletion.
  test.each([
    ['are others than those of its lines', () => serveLines(5).answers],
    ['are all that is told', () => ({ 'POST transferbetweenwarehousesDetails/list': () => refuse('نشد') })],
  ])('is deleted from the list at the first press where its figures %s', async (_, answers) => {
    const { transfers } = serve(answers);
    const figures = { itemCount: 3, totalItems: 9 };
    // The kept transfer gets the same figures as the one passed below, so the list itself shows no
    // change.
    Object.assign(transfers[0] ?? {}, figures);
    await transferWrites.delete({ ...DRAFT, ...figures });
    expect(transfers).toEqual([]);
  });

  test('is not finalized while a quantity may still arrive, which an item that is deleted takes along', async () => {
    const { items } = await show(({ items: kept }) => {
      kept.set('x', 5).set('y', 7);
      return {
        'PUT transferbetweenwarehousesdetails': lose,
        'POST transferbetweenwarehouses/del': ({ body }) =>
          void kept.delete(asBody(body).ownerMarketSourceBaseItemId),
      };
    });
    await typeQty('8');
    // The answer to the 8 is lost and the service still holds 5, so the 8 may yet arrive. No sheet
    // opens, and the typed text stays in the field.
    await press('btn-transfer-finalize');
    // Waits until the attempt has ended; before that, a missing sheet would prove nothing.
    await waitFor(() => expect(screen.getByTestId('btn-transfer-finalize')).not.toBeBusy());
    expect(screen.queryByTestId('sheet-transfer-confirm')).toBeNull();
    expect(screen.getByTestId('transfer-item-x-qty').props.value).toBe('۸');

    // Deleting x must also drop its unsettled quantity, which would otherwise keep the remaining y
    // from being finalized.
    await press('transfer-item-x-delete');
    await press('sheet-transfer-confirm-confirm');
    await says('کالا از حواله حذف شد.');
    expect([...items.keys()]).toEqual(['y']);
    await press('btn-transfer-finalize');
    expect(await screen.findByTestId('sheet-transfer-confirm')).toBeTruthy();
  });

  test('says in its sheet that somebody else has finalized it, so that it is not deleted', async () => {
    const { transfers, bodiesOf, queryClient } = await show(({ items: kept }) => {
      kept.set('x', 5);
      return {};
    });
    await screen.findByTestId('transfer-item-x');
    await press('btn-transfer-delete');
    // Changed while the sheet is open and the screen still shows a draft, so the deletion has to
    // ask the service for the present state before it sends anything.
    Object.assign(transfers[0] ?? {}, { isApproved: true });
    await press('sheet-transfer-confirm-confirm');
    await waitFor(() => expect(screen.queryByTestId('btn-transfer-delete')).toBeNull());
    await comeToRest(queryClient);
    expect(screen.getByText('این حواله در این فاصله نهایی شده است و حذف نمی‌شود.')).toBeTruthy();
    expect(bodiesOf('POST transferbetweenwarehousesHeader/del')).toEqual([]);
  });

  test('tells when the warehouse has nothing left, and keeps what was entered', async () => {
    // The service answers true but keeps nothing, so the reply alone doesn't prove the addition;
    // the items that are read afterwards lack y.
    await show(() => ({ [ADD]: () => true }));
    await press('btn-transfer-add-item');
    await choose('کالای y');
    await type('input-transfer-item-qty', '3');
    await press('btn-transfer-add-item-submit');
    await says('برای این کالا موجودی قابل استفاده‌ای در انبار مبدأ باقی نمانده است.');
    expect(screen.getByTestId('input-transfer-item-qty').props.value).toBe('3');
  });

  test('shows the stored quantity after a refused or lowered one, and is not finalized over a refusal', async () => {
    let isRefused = false;
    const { items, bodiesOf } = await show(({ items: kept }) => {
      kept.set('x', 5);
      return {
        'PUT transferbetweenwarehousesdetails': () => {
          if (isRefused) refuse('نشد');
          kept.set('x', 4);
          // The lowered quantity comes wrapped in data here, where the default answer is a bare
          // number.
          return { data: 4 };
        },
      };
    });
    const stores = (text: string) =>
      waitFor(() => expect(screen.getByTestId('transfer-item-x-qty').props.value).toBe(text));
    await typeQty('10');
    // Leaving the field is enough to write the 10; no button is pressed.
    await fireEvent(screen.getByTestId('transfer-item-x-qty'), 'blur');
    await says('تعداد به موجودی قابل استفاده انبار کاهش یافت: ۴');
    await stores('۴');

    // An empty field is no quantity, so finalizing stops with a message, and the field returns to
    // the stored 4.
    await typeQty('');
    await press('btn-transfer-finalize');
    expect(await screen.findByText('مقدار معتبری جهت انتقال وارد کنید.')).toBeTruthy();
    await stores('۴');
    isRefused = true;
    await typeQty('9');
    await press('btn-transfer-finalize');
    await stores('۴');
    expect(screen.queryByTestId('sheet-transfer-confirm')).toBeNull();
    // One request for the 10 that was lowered and one for the 9 that was refused; the empty field
    // sent none.
    expect(bodiesOf('PUT transferbetweenwarehousesdetails')).toHaveLength(2);
    // The refusal was told; the next press counts.
    await press('btn-transfer-finalize');
    expect(await screen.findByTestId('sheet-transfer-confirm')).toBeTruthy();
    expect(items.get('x')).toBe(4);
  });
});

test('a final transfer is only shown, with the history of its requisition', async () => {
  await standAt({ params: { id: 't' } });
  serve(({ transfers, items }) => {
    // Approved before the first read, so the row comes from the final list. The id 'r' is the one
    // whose history the default answers give, and that history is empty.
    Object.assign(transfers[0] ?? {}, { isApproved: true, receiverRequisitionHeaderId: 'r' });
    items.set('x', 1500);
    return {};
  });
  await showInApp(<TransferDetailScreen />);
  expect(await screen.findByText('تغییر وضعیتی ثبت نشده است.')).toBeTruthy();
  expect(within(screen.getByTestId('transfer-item-x')).getByText('۱٬۵۰۰')).toBeTruthy();
  expect(screen.queryByTestId('btn-transfer-delete')).toBeNull();
  expect(screen.queryByTestId('transfer-item-x-delete')).toBeNull();
});

describe('the list', () => {
  test('keeps the search from tab to tab, and the filters within one', async () => {
    serve();
    await showInApp(<TransferListScreen />);
    await press('btn-transfer-filter');
    await press('filter-transfer-senderWarehouse');
    await fireEvent.press(await screen.findByTestId('filter-transfer-senderWarehouse-picker-option-انبار a'));
    await press('btn-transfer-filters-apply');
    // The filter alone would let the draft through, as it is sent from the chosen warehouse; the
    // search is what leaves 0 of 1.
    await type('input-transfer-search', 'نیست');
    expect(await screen.findByText('۰ از ۱ حواله')).toBeTruthy();
    await press('transfer-tabs-final');
    expect(router.setParams).toHaveBeenCalledWith({ status: 'final' });
    await standAt({ params: { status: 'final' } });
    expect(await screen.findByText('حواله نهایی‌شده‌ای وجود ندارد.')).toBeTruthy();
    expect(screen.queryByTestId('btn-transfer-new')).toBeNull();
    // The bare label shows that the filter set among the drafts does not count in this tab.
    expect(screen.getByText('فیلتر')).toBeTruthy();
    await standAt({ params: { status: 'draft' } });
    // The search has come along and still hides the draft, so clearing has to empty it too before
    // the row can appear.
    await press('btn-transfer-clear-filters');
    expect(await screen.findByTestId('transfer-t')).toBeTruthy();
  });

  test('deletes a draft with the quantity that still waits to be written to it', async () => {
    let isCut = true;
    const { bodiesOf } = serve(({ items: kept }) => {
      kept.set('x', 5);
      return {
        'POST transferbetweenwarehousesDetails/list': () => {
          // As long as this fails, the stored quantity can't be read and the typed one can't be
          // settled.
          if (isCut) throw new ApiError('network', 'قطع است');
          return [...kept].map(([id, qty]) => ({ ownerMarketSourceBaseItemId: id, partNumber: 'X', qty }));
        },
      };
    });
    const line = { transferBetweenWarehouseId: 't', ownerMarketSourceBaseItemId: 'x', partNumber: 'X' };
    // Uses the field directly, without the detail screen: 9 is typed where 5 was seen, and leaving
    // the field starts the write.
    const qty = fieldOf(TRANSFER_QTY, line);
    qty.change({ value: 9 }, { seen: 5 });
    qty.leave();
    // The write has to have met the cut connection before it is mended; only then is there a
    // waiting quantity for the deletion to deal with.
    await waitFor(() => expect(qty.get().stand).toBe('cut'));
    isCut = false;
    await showInApp(<TransferListScreen />);
    await press('transfer-t-more');
    await press('sheet-transfer-actions-delete');
    await press('sheet-transfer-delete-confirm');
    await says('حواله ۷ حذف شد.');
    // The waiting 9 goes away with the transfer and is not written to it first.
    expect(bodiesOf('PUT transferbetweenwarehousesdetails')).toEqual([]);
  });

  test('deletes a draft whose answer was lost once', async () => {
    const { bodiesOf } = serve(({ transfers }) => ({
      'POST transferbetweenwarehousesHeader/del': () => {
        // Removed before the answer is lost, so the list no longer holds the transfer when it is
        // read again, and that counts as success without a second request.
        transfers.splice(0);
        lose();
      },
    }));
    await showInApp(<TransferListScreen />);
    await press('transfer-t-more');
    await press('sheet-transfer-actions-delete');
    await press('sheet-transfer-delete-confirm');
    await says('حواله ۷ حذف شد.');
    expect(await screen.findByText('حواله پیش نویسی ثبت نشده است.')).toBeTruthy();
    expect(bodiesOf('POST transferbetweenwarehousesHeader/del')).toHaveLength(1);
  });
});

describe('a new transfer', () => {
  const CREATE = 'POST transferbetweenwarehouses';
  // With CheckUser the service gives just the first warehouse, otherwise both. One sender then
  // leaves one receiver, so the form can fill in both by itself.
  const onlyOwn = {
    'GET warehouse': ({ params }: { params: unknown }) =>
      WAREHOUSES.slice(0, (params as { CheckUser?: boolean })?.CheckUser ? 1 : 2),
  };

  test('begins between the only two warehouses, and is found when the answer is lost', async () => {
    // The first name is spelled with an Arabic yeh, while the transfer below has the Persian one,
    // so the names match only once both are brought to one form.
    const user = { userId: 'u', firstName: 'علي', lastName: 'رضایی', mobileNumber: '', profileImage: null };
    await act(async () => sessionStore.set({ user }));
    const { bodiesOf } = serve(({ transfers }) => ({
      ...onlyOwn,
      // Two drafts between the same warehouses appear before the answer is lost. The name of the
      // user who entered them tells which is one's own, so 'new' must be opened and not 'other'.
      [CREATE]: () => {
        // A colleague begins one too.
        transfers.push(
          { ...DRAFT, transferBetweenWarehouseId: 'other', insertUser: 'سارا احمدی' },
          { ...DRAFT, transferBetweenWarehouseId: 'new', insertUser: 'علی رضایی' },
        );
        lose();
      },
    }));
    await showInApp(<NewTransferScreen />);
    expect(await screen.findByText('انبار b')).toBeTruthy();
    await press('btn-transfer-new-submit');
    await waitFor(() =>
      expect(router.replace).toHaveBeenCalledWith({
        pathname: '/warehouse/transfer/[id]',
        params: { id: 'new' },
      }),
    );
    // Sent once despite the lost answer, with warehouses that nobody had to pick.
    expect(bodiesOf(CREATE)).toEqual([{ senderWarehouseId: 'a', receiverWarehouseId: 'b' }]);
  });

  test('stands among the drafts when the reply does not name it', async () => {
    // The reply true carries no id, and no new draft is kept either, so there is no transfer to
    // open and the user is taken back to the list.
    serve(() => ({ ...onlyOwn, [CREATE]: () => true }));
    await showInApp(<NewTransferScreen />);
    expect(await screen.findByText('انبار b')).toBeTruthy();
    await press('btn-transfer-new-submit');
    await waitFor(() => expect(router.dismissTo).toHaveBeenCalled());
    expect(currentToast()?.text).toBe('درخواست حواله ثبت شد؛ کالاها را بیفزایید.');
  });

  test('needs a warehouse to send from', async () => {
    // With no warehouse there is no sender to choose, so a press on submit ends in a message and
    // no transfer is requested.
    const { bodiesOf } = serve(() => ({ 'GET warehouse': () => [] }));
    await showInApp(<NewTransferScreen />);
    expect(await screen.findByTestId('transfer-new-no-permission')).toBeTruthy();
    await press('btn-transfer-new-submit');
    expect(await screen.findByText('انبار مبدا را انتخاب کنید.')).toBeTruthy();
    expect(bodiesOf(CREATE)).toEqual([]);
  });
});
