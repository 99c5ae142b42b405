/*
 * Runs the whole orders screen against answered requests and checks what the user sees and what is
 * sent. `show` signs in with the given menus, renders the screen and returns a reader for the
 * bodies sent to the list endpoint. The tests then press, type or scroll and compare the last
 * body, the stored preference or the query cache.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { preferences } from '@/core/preferences';
import { showInApp, signInBuyer } from '@/testing/render';
import { router } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { ordersKeys } from '../keys';
import { ORDER_STATE } from '../orderState';
import type { OrderListPage, OrderStateRow } from '../records';
import { OrdersScreen } from './OrdersScreen';
import { MENU_PATH, type OrderListBody } from './request';

/**
 * Leaves out the amount, date and state, so a test names just the fields it is about.
 */
const row = (n: number, more: Partial<OrderStateRow> = {}): OrderStateRow => ({
  orderHeaderId: `o${n}`,
  poNoStr: `SO-${n}`,
  sellerBusinessName: 'بهار',
  ...more,
});
/**
 * Has no order number, so the card's spoken label starts with the bare word for request.
 */
const FIRST = row(1, {
  poNoStr: null,
  orderState: ORDER_STATE.invoice,
  orderStateStr: 'فاکتور',
  netAmount: 5000,
  insertDate: '2026-10-14',
});
/**
 * `totalRecords` can be set above the length of `list`, to make the screen expect a further page.
 */
const pageOf = (list: OrderStateRow[], totalRecords = list.length): OrderListPage => ({
  list,
  totalRecords,
  summary: { totalCount: totalRecords },
  statusOptions: [{ value: 'فاکتور', label: 'فاکتور', count: 1 }],
  prevOptions: [{ value: 'تهران', label: 'تهران', count: 2 }],
});

/**
 * `menus` are the paths the account may open, which decide the kinds on offer. `reply` gets the
 * parsed body and may throw to stand for a failed request.
 */
async function show(menus: string[], reply: (body: OrderListBody) => unknown = () => pageOf([FIRST])) {
  const sent = answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => menus.map((path) => ({ path })),
    'POST order/orderStateSellerList': ({ body }) => reply(body as OrderListBody),
  });
  await signInBuyer();
  const { queryClient } = await showInApp(<OrdersScreen />);
  // Filters `sent` anew at each call, so a call after a press also sees the requests that the
  // press caused.
  const bodies = () =>
    sent.filter(({ url }) => url.endsWith('SellerList')).map(({ body }) => body as OrderListBody);
  return { bodies, queryClient };
}
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));

test('who holds neither menu is told so, and who holds one needs no switch', async () => {
  await show([]);
  expect(await screen.findByText('دسترسی ندارید')).toBeTruthy();
  // The first screen has to go before the second is shown, or the queries could find elements of
  // both.
  await screen.unmount();

  const { bodies } = await show([MENU_PATH.purchase]);
  expect(await screen.findByText('درخواست‌های خرید')).toBeTruthy();
  expect(screen.queryByTestId('orders-kind')).toBeNull();
  // A request kind of 0 stands for purchases.
  await waitFor(() => expect(bodies()).toMatchObject([{ requestKind: 0 }]));
  await press('btn-orders-filter');
  expect(await screen.findByTestId('filter-rejected')).toBeTruthy();
  // The province belongs to sales, so the picker is missing although the reply does bring
  // provinces.
  expect(screen.queryByTestId('picker-province')).toBeNull();
});

test('filters leave the status alone, and go with the kind', async () => {
  const { bodies } = await show(Object.values(MENU_PATH));
  // The names of the filtered columns in the last request, in the order in which they were added.
  const lastFilters = () => Object.keys(bodies().at(-1)?.agGridRequest.filterModel ?? {});
  await press('orders-status-فاکتور');
  await press('btn-orders-filter');
  await press('filter-days-closed');
  await press('btn-orders-filter-apply');
  // "Closed" among the day options is sent as a filter on `isOpen`, not as a number of days.
  await waitFor(() => expect(lastFilters()).toEqual(['orderStateStr', 'isOpen']));
  await press('btn-orders-clear-filters');
  // The clear button goes while the status is still chosen, which shows that the status isn't
  // counted as a filter.
  await waitFor(() => expect(screen.queryByTestId('btn-orders-clear-filters')).toBeNull());
  expect(await screen.findByTestId('orders-status-فاکتور')).toBeChecked();
  await press('orders-kind-purchase');
  await waitFor(() =>
    expect(bodies().at(-1)).toMatchObject({ requestKind: 0, agGridRequest: { filterModel: {} } }),
  );
  // `toMatchObject` accepts extra keys, so an empty `filterModel` in the pattern proves nothing;
  // the empty list is checked here on its own.
  expect(lastFilters()).toEqual([]);
  expect(await screen.findByTestId('order-o1')).toBeTruthy();
});

test('a chosen order is kept, and a search that finds nothing says so', async () => {
  // A search brings neither rows nor statuses, so the chosen status can stay visible only if the
  // header adds it itself.
  const { bodies } = await show([MENU_PATH.sale], ({ searchText }) =>
    searchText ? { ...pageOf([]), statusOptions: [] } : pageOf([FIRST]),
  );
  await press('orders-sort');
  await press('orders-sort-amountAsc');
  await waitFor(() =>
    expect(bodies().at(-1)?.agGridRequest.sortModel).toEqual([{ colId: 'netAmount', sort: 'asc' }]),
  );
  // The choice is written under the same key from which the screen reads it at the next start.
  expect(await preferences.get('orders.sort.v1')).toBe('amountAsc');
  await press('orders-status-فاکتور');
  await fireEvent.changeText(screen.getByTestId('input-orders-search'), ' یدکی ');
  expect(await screen.findByText('درخواستی با این فیلترها پیدا نشد.')).toBeTruthy();
  // The text was typed with spaces on both sides and is sent without them.
  expect(bodies().at(-1)?.searchText).toBe('یدکی');
  expect(screen.getByTestId('orders-status-فاکتور')).toBeChecked();
  await fireEvent.press(screen.getByTestId('input-orders-search-clear'));
  expect(screen.getByTestId('order-o1')).toBeTruthy();
});

test('a failed page is asked for again only by hand', async () => {
  let fails = true;
  // The first page brings 20 of 22 rows, so the list has a reason to ask from row 20; that request
  // fails until `fails` is cleared.
  const { bodies } = await show([MENU_PATH.sale], ({ agGridRequest: { startRow } }) => {
    if (startRow === 0)
      return pageOf(
        Array.from({ length: 20 }, (_, n) => row(n)),
        22,
      );
    if (fails) throw new Error('lost');
    return pageOf([row(20), row(21)], 22);
  });
  await fireEvent(await screen.findByTestId('orders-list'), 'endReached');
  const retry = await screen.findByText('دریافت ادامهٔ فهرست ناموفق بود — تلاش دوباره');
  await fireEvent(screen.getByTestId('orders-list'), 'endReached');
  // Reaching the end a second time sends nothing: there are still the first page and the one
  // failed attempt.
  expect(bodies()).toHaveLength(2);
  fails = false;
  await fireEvent.press(retry);
  expect(await screen.findByText('پایان فهرست')).toBeTruthy();
  // The third request comes from the retry and starts again at row 20, so the rows already loaded
  // are not fetched anew.
  expect(bodies().map(({ agGridRequest }) => agGridRequest.startRow)).toEqual([0, 20, 20]);
});

test('a request opens with its row, but not over a later reading of it', async () => {
  const { queryClient } = await show([MENU_PATH.sale]);
  // The label joins the parts of `FIRST`: no number, the state, the customer, 5000 with grouping
  // and 2026-10-14 as the Jalali date 1405/07/22.
  const card = await screen.findByLabelText('درخواست، فاکتور، مشتری بهار، ۵٬۰۰۰ ریال، ۱۴۰۵/۰۷/۲۲');
  const key = ordersKeys.row('shop', 'sale', 'o1');
  await fireEvent.press(card);
  expect(router.push).toHaveBeenCalledWith({ pathname: '/orders/[id]', params: { id: 'o1', kind: 'sale' } });
  // Pressing the card has put the list's row into the cache under the key of the single order.
  expect(queryClient.getQueryData(key)).toEqual(FIRST);
  // `updatedAt` lies one millisecond ahead to make this reading newer than the list's. The second
  // press must then leave it in place.
  queryClient.setQueryData(key, { ...FIRST, orderStateStr: 'ابطال' }, { updatedAt: Date.now() + 1 });
  await fireEvent.press(card);
  expect(queryClient.getQueryData(key)).toMatchObject({ orderStateStr: 'ابطال' });
});
