/*
 * Plays one visit to the inventory report against a fake server: choose a warehouse, filter, fail,
 * retry, clear, search and filter again. The order matters, because each step builds on the state
 * the one before it left behind. The recorded requests show which steps reach the server and which
 * are settled on the phone.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { InventoryReportScreen } from './InventoryReportScreen';

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));

test('the phone narrows by itself what the server was asked for once; a late fiscal year wipes no filter', async () => {
  // Replaced by the resolver of the waiting request once the fiscal years are asked for, so the
  // test decides when they arrive.
  let tellYears = () => {};
  let fails = true;
  const sent = answerRequests({
    'GET FiscalYear': async () => {
      await new Promise<void>((done) => (tellYears = done));
      return { list: [{ fiscalYearId: 'y', fiscalYear: 1404, defaultFiscalYear: true }] };
    },
    'GET warehouse': () => [{ warehouseId: 'w', warehouseName: 'مرکزی' }],
    'POST warehouse/repInv': () => {
      // The first report fails with a message the screen is expected to show; the retry succeeds
      // once `fails` is false.
      if (fails) throw new ApiError('server', 'خراب');
      return {
        list: [{ partNumber: 'A', invQty: 3 }, { partNumber: 'B', invQty: 30 }, { partNumber: 'BB' }],
      };
    },
  });
  await signInBuyer();
  await showInApp(<InventoryReportScreen />);
  await press('inventory-warehouse-w');
  await press('btn-inventory-filter');
  await fireEvent.changeText(await screen.findByTestId('inventory-filter-min-quantity'), '۱۰');
  // The years arrive while the filter sheet is open and holds a typed but unapplied bound. That
  // bound has to survive.
  await act(async () => tellYears());
  await press('btn-inventory-filter-apply');
  expect(await screen.findByText('خراب')).toBeTruthy();
  fails = false;
  await press('btn-retry');

  // The lower bound of 10, typed in Persian digits, keeps B with 30. A has 3 and BB has no
  // quantity, so one of three remains.
  expect(await screen.findByText('۱ از ۳ قلم کالا')).toBeTruthy();
  expect(screen.getByText('سال ۱۴۰۴ · مرکزی · تجمیع')).toBeTruthy();
  await press('btn-inventory-clear-filters');
  expect(screen.getByText('۳ قلم کالا')).toBeTruthy();
  // A small "b" finds both B and BB, so case does not matter.
  await fireEvent.changeText(screen.getByTestId('input-inventory-search'), 'b');
  expect(screen.getByText('۲ از ۳ قلم کالا')).toBeTruthy();
  const reports = () => sent.filter(({ url }) => url === 'warehouse/repInv').map(({ body }) => body);
  // The failed request and its retry. Clearing the filters and searching added none.
  expect(reports()).toHaveLength(2);

  await press('btn-inventory-filter');
  // Turns `withoutSource` from its default of true to false, which the server has to answer, hence
  // a third request.
  await press('inventory-filter-aggregate');
  await press('btn-inventory-filter-apply');
  await waitFor(() => expect(reports()).toHaveLength(3));
  expect(reports().at(-1)).toEqual({
    fiscalYearId: 'y',
    warehouseId: 'w',
    withoutSource: false,
    onlyInStock: false,
    includeImage: true,
  });
  await waitFor(() => expect(screen.queryByTestId('inventory-filter-sheet')).toBeNull());
});
