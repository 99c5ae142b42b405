/*
 * Checks the search by itself, then the whole list screen with prepared answers in place of the
 * server. `show` is the shared way in: it sets the answers, signs a buyer in, renders the screen
 * for services and returns the requests that were sent.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen } from '@testing-library/react-native';
import { showInApp, signInBuyer } from '@/testing/render';
import { router } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import { orderCategoryFor } from '../../orders/kinds';
import { ORDER_STATE } from '../../orders/orderState';
import { NO_CAMPAIGN_ID } from '../campaigns/texts';
import { SaleKindProvider } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import { SaleListScreen } from './SaleListScreen';
import { searchSales } from './search';

/**
 * Both numbers begin with 520, so that query finds both rows; the customer and the purchase
 * request belong to the first alone.
 */
const ROWS: ConfirmedOrderRow[] = [
  { orderHeaderId: 'a', poNo: 5201, ownerBusinessName: 'پارس', purchaseNo: 'pr-7' },
  { orderHeaderId: 'b', poNo: 5202, salesCampaignId: 's', salesCampaignTitle: 'طرح نوروز' },
];
const PENDING = `GET order/orderConfirmdList/${ORDER_STATE.draft}`;

type Answer = Parameters<typeof answerRequests>[0][string];

/**
 * The answers must be in place before the screen renders, since it asks for its lists at once.
 * Without a second argument there are no campaigns.
 */
async function show(list: Answer, campaigns: Answer = () => ({ list: [] })) {
  const sent = answerRequests({ [PENDING]: list, 'POST salesCampaign/all': campaigns });
  await signInBuyer();
  await showInApp(
    <SaleKindProvider kind="service">
      <SaleListScreen />
    </SaleKindProvider>,
  );
  return sent;
}

// Blanks find all rows, case and the script of digits do not matter, and each word must be found.
// The last query would match if the texts of the first row were simply joined: 5201 ends in 1 and
// the customer begins with پ.
test.each([
  ['  ', 'ab'],
  ['PR-7', 'a'],
  ['۵۲۰۲', 'b'],
  ['520', 'ab'],
  ['پارس ۵۲۰', 'a'],
  ['1پ', ''],
])('the search for "%s" finds "%s"', (query, found) => {
  const rows = searchSales(ROWS, query);
  expect(rows.map(({ orderHeaderId }) => orderHeaderId).join('')).toBe(found);
});

test('sales are searched, and asked for anew by campaign', async () => {
  // A request with campaigns gets no rows and one without gets both, so an empty list shows that
  // the choice reached the request.
  const sent = await show(({ params }) => ({
    list: (params as { salesCampaignIds?: string[] }).salesCampaignIds ? [] : ROWS,
  }));
  expect(await screen.findByText('2 فاکتور در انتظار')).toBeTruthy();
  await fireEvent.changeText(screen.getByTestId('input-sale-search'), 'پارس');
  expect(await screen.findByText('1 فاکتور از 2')).toBeTruthy();
  await fireEvent.press(screen.getByLabelText('فروش خدمت ۵۲۰۱ برای پارس'));
  expect(router.push).toHaveBeenCalledWith('/create-service-invoice/a');

  await fireEvent.press(screen.getByTestId(`chips-sale-campaign-${NO_CAMPAIGN_ID}`));
  expect(await screen.findByText('فاکتوری با این مشخصات پیدا نشد.')).toBeTruthy();
  // The last request for orders is the one that the chip caused; the earlier one carried no
  // campaign.
  expect(sent.filter(({ url }) => url.startsWith('order/')).at(-1)?.params).toMatchObject({
    category: orderCategoryFor('service'),
    salesCampaignIds: [NO_CAMPAIGN_ID],
  });
});

test('sales stay where they are when it turns out that there is no campaign', async () => {
  // Replaced by the promise's own `resolve` once the campaigns are asked for, so the test decides
  // when they arrive.
  let answer = (_: object) => {};
  await show(
    () => ({ list: [ROWS[0]] }),
    () => new Promise((resolve) => (answer = resolve)),
  );
  await screen.findByText('1 فاکتور در انتظار');
  expect(screen.getByTestId('chips-sale-campaign')).toBeTruthy();
  await act(async () => answer({ list: [] }));
  // This chip appears only after the campaigns are answered, as there are no choices while they
  // load.
  expect(await screen.findByTestId(`chips-sale-campaign-${NO_CAMPAIGN_ID}`)).toBeTruthy();
});

test('a failed list can be asked for again', async () => {
  // Read anew at each request, so changing it later lets the retry succeed.
  let fails = true;
  await show(() => {
    if (fails) throw new Error('lost');
    return { list: [] };
  });
  expect(await screen.findByTestId('sale-error')).toBeTruthy();
  fails = false;
  await fireEvent.press(screen.getByTestId('btn-retry'));
  expect(await screen.findByText('فاکتور در انتظاری نیست.')).toBeTruthy();
});
