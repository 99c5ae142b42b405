/*
 * Runs the new sale screen against a fake server and checks what is sent, what is told and where
 * the seller ends up. `show` sets up the answers, signs in, renders the screen and returns the log
 * of requests, which the tests read through `bodiesOf` and `linesOf`. Most of the cases are about
 * trouble: lost answers, failed orders and campaigns, and a screen that is left too early. They
 * check that trying again creates no second customer or order.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { ORDER_STATE } from '../../orders/orderState';
import { CAMPAIGN_NOT_APPLIED } from '../campaigns/texts';
import { type SaleKind, SaleKindProvider } from '../kinds';
import { NewSaleScreen } from './NewSaleScreen';

/**
 * The number has no leading zero, unlike what the form holds, so a test that matches on it also
 * covers that difference.
 */
const BUYER = {
  shopNetworkId: 'b',
  detailCode: 12,
  legalType: 1,
  firstName: 'سارا',
  lastName: 'کریمی',
  mobileNumber: '9120000001',
};

type Answers = Parameters<typeof answerRequests>[0];

/**
 * A test passes only the answers that differ: they are spread last and so replace the defaults
 * under the same key.
 */
async function show(answers: Answers = {}, kind: SaleKind = 'goods') {
  const sent = answerRequests({
    'POST check': () => ({ roleList: ['CustomerDefinition'] }),
    'GET menus': () => [],
    'POST buyer/lov/search': ({ body }) => ({
      list: (body as { legalType: number }).legalType === 1 ? [BUYER] : [],
    }),
    // The list of draft orders, where an order whose answer was lost is looked for.
    [`GET order/orderConfirmdList/${ORDER_STATE.draft}`]: () => ({ list: [] }),
    'POST buyer': () => ({ shopNetworkId: 'n', warehouseId: 'w' }),
    'POST order': () => ({ list: [{ orderHeaderId: 'o' }] }),
    'GET shopGrade/list': () => ({ list: [] }),
    'GET provinceList': () => [{ id: 'p', meaning: 'یزد' }],
    'GET cityList/p': () => [{ id: 'c', meaning: 'میبد' }],
    'GET warehouse': () => [{ warehouseId: 'only', warehouseName: 'انبار' }],
    'GET ownerSource/buyerSelectable': () => [],
    'POST salesCampaign/all': () => ({ list: [{ salesCampaignId: 's', title: 'طرح نوروز' }] }),
    ...answers,
  });
  // Signing in comes before rendering, so the screen starts with a session and the role that shows
  // the new customer button.
  await signInBuyer();
  await showInApp(
    <SaleKindProvider kind={kind}>
      <NewSaleScreen />
    </SaleKindProvider>,
  );
  return sent;
}

/**
 * Waits for the element, so it also works for what appears only after an answer. `type` below does
 * not wait, and its field must be on the screen already.
 */
const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const type = (field: string, text: string) =>
  fireEvent.changeText(screen.getByTestId(`input-new-sale-${field}`), text);
const typedIn = (field: string) => screen.getByTestId(`input-new-sale-${field}`).props.value;
/**
 * Bodies of the requests to one line such as "POST order", in the order they were sent, so that
 * index 1 is the second try.
 */
const bodiesOf = (sent: Awaited<ReturnType<typeof show>>, line: string) =>
  sent.filter(({ method, url }) => `${method} ${url}` === line).map(({ body }) => body);
const opensInvoice = () =>
  waitFor(() =>
    expect(router.replace).toHaveBeenCalledWith({ pathname: '/create-invoice/[id]', params: { id: 'o' } }),
  );
const chooseBuyer = async () => {
  await press('select-new-sale-buyer');
  await press('buyer-option-b');
};

test('a walk-in sale under the number of a known customer becomes a sale to that customer', async () => {
  const sent = await show();
  await press('seg-sale-type-walkIn');
  await type('walkInName', 'سارا');
  await type('mobileNumber', '+98 912 000 0001');
  // Pressing the type that is already chosen must not empty the form, which the next line checks.
  await press('seg-sale-type-walkIn');
  expect([typedIn('walkInName'), typedIn('mobileNumber')]).toEqual(['سارا', '09120000001']);

  // The first submit finds the typed number among the customers and offers that customer instead
  // of creating an order.
  await press('btn-new-sale-submit');
  await press('btn-walk-in-as-fixed');
  expect(await screen.findByTestId('new-sale-buyer-summary')).toBeTruthy();
  expect(linesOf(sent)).not.toContain('POST order');

  // Taking the customer only fills the form; the order needs a second submit. It goes without a
  // warehouse, because the sale is still to be handed over in person.
  await press('btn-new-sale-submit');
  await opensInvoice();
  expect(bodiesOf(sent, 'POST order')).toEqual([
    expect.objectContaining({ ownerNetworkId: 'b', warehouseId: null }),
  ]);
});

test('a sale goes to the only warehouse, and opens even when its campaign fails', async () => {
  const sent = await show({
    'GET salesCampaign/order/o': () => null,
    'POST salesCampaign/order': () => {
      // The server's own words must reach the seller, so they are expected as the second line of
      // the toast.
      const description = 'طرح پر شده است';
      const serverMessage = { description, code: 0, color: 0, type: 0, timeout: 0 };
      throw new ApiError('business', description, { serverMessage });
    },
  });
  // Without a customer nothing is sent and the mistake is shown.
  await press('btn-new-sale-submit');
  expect(await screen.findByText('مشتری را انتخاب کنید.')).toBeTruthy();
  await chooseBuyer();
  // Handing over in person is on at first; this press turns it off and brings up the warehouse
  // field.
  await press('check-face-to-face');
  await press('select-new-sale-campaign');
  await fireEvent.press(await screen.findByText('طرح نوروز'));
  // Nobody picks the warehouse: being the only one, it is filled in once the list arrives.
  // Submitting before that would leave it empty.
  await waitFor(() => expect(screen.getByText('انبار')).toBeTruthy());
  await press('btn-new-sale-submit');
  await opensInvoice();
  expect(bodiesOf(sent, 'POST order')).toEqual([expect.objectContaining({ warehouseId: 'only' })]);
  expect(bodiesOf(sent, 'POST salesCampaign/order')).toEqual([{ orderHeaderId: 'o', salesCampaignId: 's' }]);
  expect(currentToast()?.text).toBe(`${CAMPAIGN_NOT_APPLIED}\nطرح پر شده است`);
});

test('a service sale has a campaign too, and nothing to deliver', async () => {
  const answers = { 'GET salesCampaign/order/o': () => null, 'POST salesCampaign/order': () => null };
  const sent = await show(answers, 'service');
  await chooseBuyer();
  expect(screen.queryByTestId('check-face-to-face')).toBeNull();
  await press('select-new-sale-campaign');
  await fireEvent.press(await screen.findByText('طرح نوروز'));
  await press('btn-new-sale-submit');
  // Only checks that some screen is opened, since `opensInvoice` expects the path for goods and a
  // service has another.
  await waitFor(() => expect(router.replace).toHaveBeenCalled());
  expect(bodiesOf(sent, 'POST salesCampaign/order')).toEqual([{ orderHeaderId: 'o', salesCampaignId: 's' }]);
});

/**
 * Fills in what a new private customer needs. The national code is typed in Persian digits on
 * purpose, and the province comes before the city because the city field is disabled without it.
 */
async function typeNewCustomer() {
  await press('btn-new-customer');
  await type('nationalCode', '۰۰۱۲۳۴۵۶۷۸');
  await type('firstName', 'علی');
  await type('mobileNumber', '09120000009');
  await type('address', 'خیابان یک');
  await press('select-new-sale-province');
  await fireEvent.press(await screen.findByText('یزد'));
  await press('select-new-sale-city');
  await fireEvent.press(await screen.findByText('میبد'));
}

test('a customer whose answer was lost is found among the customers', async () => {
  const list = [BUYER];
  const sent = await show({
    'POST buyer': () => {
      // The server has stored the customer although the answer never comes. It spells the name
      // with an Arabic yeh and drops the zero of the number, so finding the customer again has to
      // see past both.
      list.push({ ...BUYER, shopNetworkId: 'n', firstName: 'علي', lastName: '', mobileNumber: '9120000009' });
      throw new ApiError('timeout', 'دیر شد');
    },
    'POST buyer/lov/search': () => ({ list }),
  });
  await typeNewCustomer();
  await press('btn-new-sale-submit');
  // One press is enough: the screen searches for the customer itself and goes on to the order with
  // id "n", without a second "POST buyer".
  await opensInvoice();
  expect(bodiesOf(sent, 'POST buyer')).toHaveLength(1);
  expect(bodiesOf(sent, 'POST order')).toEqual([expect.objectContaining({ ownerNetworkId: 'n' })]);
});

// Each row holds what is corrected, what is then sent to "PUT buyer" and what the toast says. A
// new mobile number is stored, while the first name goes out as it was and the seller is told so.
// With only the national code changed, nothing is sent at all.
test.each([
  [
    { firstName: 'علیرضا', mobileNumber: '09120000008' },
    [expect.objectContaining({ firstName: 'علی', mobileNumber: '09120000008', city: 'میبد' })],
    'نام او در فهرست مشتریان همان قبلی ماند',
  ],
  [{ nationalCode: '0012345679' }, [], 'کد ملی او در فهرست مشتریان همان قبلی ماند'],
])(
  'a customer is created once, though the order fails, and gets what is corrected since: %j',
  async (corrected, stored, told) => {
    // The first order fails and the second goes through, after the test flips this.
    let fails = true;
    // The customer as the server has it after the first try, before any correction.
    const customer = {
      shopId: 's',
      userId: 'u',
      shopNetworkId: 'n',
      legalType: 1,
      firstName: 'علی',
      nationalCode: '0012345678',
      mobileNumber: '09120000009',
      address: 'خیابان یک',
      provinceId: 'p',
      cityId: 'c',
    };
    const sent = await show({
      'POST buyer/aggrid': () => ({ list: [customer], totalCount: 1 }),
      'PUT buyer': () => null,
      'POST order': () => {
        if (fails) throw new ApiError('server', 'خراب');
        return { list: [{ orderHeaderId: 'o' }] };
      },
    });
    await typeNewCustomer();
    await press('btn-new-sale-submit');
    await waitFor(() => expect(bodiesOf(sent, 'POST order')).toHaveLength(1));
    // The button is disabled while the sale is under way, so a press before this would do nothing.
    await waitFor(() => expect(screen.getByTestId('btn-new-sale-submit')).toBeEnabled());
    // A failed order leaves the typed values in place to be corrected.
    expect(typedIn('firstName')).toBe('علی');

    fails = false;
    for (const [name, text] of Object.entries(corrected)) await type(name, text);
    await press('btn-new-sale-submit');
    await opensInvoice();
    expect(bodiesOf(sent, 'POST buyer')).toHaveLength(1);
    expect(bodiesOf(sent, 'PUT buyer')).toEqual(stored);
    expect(currentToast()?.text).toContain(told);
    // The second order goes to the customer created in the first try.
    expect(bodiesOf(sent, 'POST order')[1]).toMatchObject({ ownerNetworkId: 'n' });
  },
);

test('an order whose answer was lost is found again, not created twice', async () => {
  // An older draft of the same customer is there from the start, so the owner alone is not enough
  // to recognise the new order.
  const rows = [{ orderHeaderId: 'older', ownerNetworkId: 'b' }];
  const sent = await show({
    'POST order': () => {
      // The order exists from here on, though the screen only sees a timeout.
      rows.push({ orderHeaderId: 'o', ownerNetworkId: 'b' });
      throw new ApiError('timeout', 'دیر شد');
    },
    [`GET order/orderConfirmdList/${ORDER_STATE.draft}`]: () => {
      // Nobody can look for it at once.
      if (linesOf(sent).filter((line) => line.startsWith('GET order/')).length === 2) {
        throw new ApiError('network', 'قطع');
      }
      // Returns the live array, so a later request also sees the order that was pushed meanwhile.
      return { list: rows };
    },
  });
  await chooseBuyer();
  await press('btn-new-sale-submit');
  await waitFor(() => expect(bodiesOf(sent, 'POST order')).toHaveLength(1));
  await waitFor(() => expect(screen.getByTestId('btn-new-sale-submit')).toBeEnabled());
  // The second press has to look for the order before sending anything. It finds "o", and the
  // count of orders sent stays at one.
  await press('btn-new-sale-submit');
  await opensInvoice();
  expect(bodiesOf(sent, 'POST order')).toHaveLength(1);
});

test('an order that is created behind another screen opens on coming back, and cannot be sent again', async () => {
  // Does nothing until the order is sent; then it becomes the `resolve` of that request, which
  // lets the test choose when the answer comes.
  let answer = (_: unknown) => {};
  await show({ 'POST order': () => new Promise((resolve) => (answer = resolve)) });
  await chooseBuyer();
  await press('btn-new-sale-submit');
  // Puts another screen in front while the answer is still out.
  await standAt({ isFocused: false });
  answer({ list: [{ orderHeaderId: 'o' }] });
  await waitFor(() => expect(screen.getByTestId('btn-new-sale-submit')).toBeDisabled());
  // The order is known by now, but moving on would pull the seller away from the screen in front.
  expect(router.replace).not.toHaveBeenCalled();
  // Coming back is what opens the invoice; no further press is needed.
  await standAt({ isFocused: true });
  await opensInvoice();
});
