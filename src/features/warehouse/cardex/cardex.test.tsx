/*
 * Drives the whole screen by presses against prepared replies. The show helper merges the replies,
 * signs in, draws the screen and returns the requests sent, while choose walks from the warehouse
 * through the picker to a product. One test follows a product through a change of mode, the other
 * follows a failure with its retry and the dates of the filter sheet.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { CardexScreen } from './CardexScreen';

/**
 * Item b has no supplier id, so it can be chosen in the aggregate mode but has no counterpart in
 * the other. Item a is 'a' in one mode and 'a-supplier' in the other.
 */
const ITEMS = [
  { id: 'a', partNumber: 'P-1', baseItemName: 'لنت' },
  { id: 'b', partNumber: 'P-2', baseItemName: 'شمع', isOnlyHeld: true },
].map(({ id, isOnlyHeld, ...names }) => ({
  ...names,
  buyerOwnerMarketSourceBaseItemId: id,
  purchaseOwnerMarketSourceBaseItemId: isOnlyHeld ? null : `${id}-supplier`,
}));

type Answers = Parameters<typeof answerRequests>[0];
/**
 * Answers given by a test are spread last, so it can replace a single reply and keep the others.
 */
async function show(answers: Answers = {}) {
  const sent = answerRequests({
    'GET FiscalYear': () => ({ list: [{ fiscalYearId: 7, fiscalYear: 1404, defaultFiscalYear: true }] }),
    'GET warehouse': () => [{ warehouseId: 'w', warehouseName: 'مرکزی' }],
    'GET PurchaseOwnerMarketSourceBaseItem/owner': () => ITEMS,
    'POST omsbiCardex': () => ({ list: [{ action: { type: 'فروش' }, import: { quantity: 3 } }] }),
    'GET cardex': () => ({ list: [] }),
    ...answers,
  });
  await signInBuyer();
  await showInApp(<CardexScreen />);
  return sent;
}
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const choose = async (id: string) => {
  await press('cardex-warehouse-w');
  await press('btn-cardex-product');
  await press(`cardex-product-sheet-option-${id}`);
};

test('the product goes along to the other mode, and is asked for where that lacks it', async () => {
  const sent = await show();
  // The year is not asked for, as year 7 is marked as the default.
  expect(await screen.findByText('برای دیدن کاردکس انبار، کالا را انتخاب کنید.')).toBeTruthy();
  await choose('a');
  expect(await screen.findByText('۱ عملیات')).toBeTruthy();
  // toEqual passes over undefined fields, so the dates that were not set need no mention.
  expect(sent.at(-1)?.body).toEqual({ FiscalYearId: 7, WarehouseId: 'w', OwnerSourceBaseItemId: 'a' });

  await press('cardex-mode-supplier');
  expect(await screen.findByTestId('cardex-empty')).toBeTruthy();
  expect(sent.at(-1)).toMatchObject({
    url: 'cardex',
    params: { fiscalYearId: 7, warehouseId: 'w', purchaseOwnerSourceBaseItemId: 'a-supplier' },
  });

  await press('cardex-mode-aggregate');
  await screen.findByText('۱ عملیات');
  await press('btn-cardex-product');
  await press('cardex-product-sheet-option-b');
  await press('cardex-mode-supplier');
  // Item b is missing in the supplier mode, so the picker opens by itself with its part number
  // typed in, and finds nothing.
  await waitFor(() => expect(screen.getByTestId('cardex-product-sheet-search').props.value).toBe('P-2'));
  expect(screen.getByTestId('cardex-product-sheet-empty')).toBeTruthy();
});

test('dates count once they are applied, and a failure can be tried again', async () => {
  let fails = true;
  await show({
    'POST omsbiCardex': ({ body }) => {
      // Read anew at each request, so setting fails to false is enough to let the retry succeed.
      if (fails) throw new ApiError('server', 'خراب');
      // Two rows without a start date and none with one: the screen shows by this which request
      // was answered.
      return { list: (body as { FromDate?: string }).FromDate ? [] : [{}, {}] };
    },
  });
  await choose('a');
  expect(await screen.findByText('خراب')).toBeTruthy();
  fails = false;
  await press('btn-retry');
  expect(await screen.findByText('۲ عملیات')).toBeTruthy();

  await press('btn-cardex-filter');
  await press('cardex-range-days30');
  // Closing without applying drops the draft, so the count of two must still stand.
  await press('cardex-filter-sheet-close');
  expect(screen.getByText('۲ عملیات')).toBeTruthy();
  // The old sheet has to be gone before the next press, or the test could find its chips instead
  // of those of the new one.
  await waitFor(() => expect(screen.queryByTestId('cardex-filter-sheet')).toBeNull());
  await press('btn-cardex-filter');
  await press('cardex-range-days30');
  await press('btn-cardex-apply');
  expect(await screen.findByTestId('cardex-empty')).toBeTruthy();
  await press('btn-cardex-clear-dates');
  expect(await screen.findByText('۲ عملیات')).toBeTruthy();
});
