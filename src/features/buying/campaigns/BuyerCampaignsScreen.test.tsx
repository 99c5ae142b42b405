/*
 * Runs the campaign screen against request handlers that remember what was posted, so a later read
 * sees the basket an earlier press made. The tests follow a purchase from the button to the basket
 * route, then its reuse, a buyer who leaves too early, the optional parts of a campaign, and a
 * buyer without the menu right. The last table checks how a single value is written in the item
 * and report tables.
 */
import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { BuyerCampaignsScreen } from './BuyerCampaignsScreen';
import { metaValueText } from './MetaRows';

/**
 * The two campaigns complement each other: this one has a credit of zero and no item conditions,
 * the next has a condition and no credit. Each optional part can thus be checked as present on one
 * and absent on the other.
 */
const yalda = { salesCampaignId: 'yalda', title: 'یلدا', remainingExtraCredit: 0 };
const nowruz = {
  salesCampaignId: 'nowruz',
  title: 'نوروز',
  itemConditions: [{ conditionType: 4, refId: 'filter' }],
};

/**
 * The drafts and the tied campaign live in this call's closure, so each test starts with no
 * basket. The first order becomes `new0`, the one id whose campaign can be read back here.
 */
function serve(menus = ['/buyer/sales-campaigns'], tieCampaign: () => unknown = () => null) {
  const drafts: object[] = [];
  let salesCampaignId: unknown = null;
  return answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => menus.map((path) => ({ path })),
    'GET salesCampaign/buyer/mine': () => [{ sellerOwnerId: 'seller', campaigns: [yalda, nowruz] }],
    'GET ownerNetwork': () => [
      { ownerNetworkId: 'store', masterOwnerId: 'seller', masterOwnerBusinessName: 'پخش البرز' },
    ],
    'GET order/orderHeaderSummery': () => drafts,
    'POST order': ({ body }) => {
      const { title } = body as { title: string };
      drafts.push({ orderHeaderId: `new${drafts.length}`, storeId: 'store', title });
    },
    'GET salesCampaign/buyer/order/new0': () => ({ salesCampaignId }),
    'POST salesCampaign/buyer/order': async ({ body }) => {
      // The tie is stored after this wait, so a test that holds the promise keeps the purchase
      // unfinished with its draft already made.
      await tieCampaign();
      ({ salesCampaignId } = body as { salesCampaignId: string });
    },
    'POST salesCampaign/buyer/items': () => ({
      meta: [{ field: 'name', headerName: 'کالا' }],
      list: [{ name: 'فیلتر' }],
    }),
  });
}

beforeEach(() => signInBuyer());

test('begins a purchase, and goes on with its basket the next time', async () => {
  serve();
  await showInApp(<BuyerCampaignsScreen />);
  const buy = await screen.findByTestId('btn-buyer-campaign-buy-yalda');
  await fireEvent.press(buy);
  await waitFor(() =>
    expect(router.push).toHaveBeenCalledWith({
      pathname: '/basket/[id]',
      params: { id: 'new0', storeId: 'store', storeName: 'پخش البرز', title: 'یلدا', kind: 'goods' },
    }),
  );
  expect(currentToast()).toBeNull();
  await fireEvent.press(buy);
  await waitFor(() => expect(router.push).toHaveBeenCalledTimes(2));
  expect(router.push.mock.lastCall).toEqual(router.push.mock.calls[0]);
  expect(currentToast()?.text).toBe('سبد باز همین طرح باز شد.');
});

test('a basket that is ready after the buyer has left opens no screen', async () => {
  let finish = () => {};
  serve(undefined, () => new Promise<void>((resolve) => (finish = resolve)));
  await showInApp(<BuyerCampaignsScreen />);
  const buy = await screen.findByTestId('btn-buyer-campaign-buy-yalda');
  await fireEvent.press(buy);
  await standAt({ isFocused: false });
  await act(async () => finish());
  // The button is enabled again once the purchase has ended; checking the router earlier would
  // pass even if a screen were opened later.
  await waitFor(() => expect(buy).toBeEnabled());
  expect(router.push).not.toHaveBeenCalled();
});

test('shows what a campaign has, and its items', async () => {
  serve();
  await showInApp(<BuyerCampaignsScreen />);
  await screen.findByText('مانده اعتبار طرح: ۰ ریال');
  expect(screen.getAllByText(/^مانده اعتبار/)).toHaveLength(1);
  expect(screen.queryByTestId('btn-buyer-campaign-items-yalda')).toBeNull();
  await fireEvent.press(screen.getByTestId('btn-buyer-campaign-items-nowruz'));
  await screen.findByText('فیلتر');
  await act(async () => {});
});

test('reads nothing without the right to the campaigns', async () => {
  const sent = serve([]);
  await showInApp(<BuyerCampaignsScreen />);
  await screen.findByText('دسترسی ندارید');
  // Gives late requests a chance to go out before they are counted. The lines are sorted because
  // the order of the two doesn't matter.
  await act(async () => {});
  expect(linesOf(sent).sort()).toEqual(['GET menus', 'POST check']);
});

test.each([
  [true, 'بله'],
  [false, 'خیر'],
  [1234567, '۱٬۲۳۴٬۵۶۷'],
  ['', '—'],
  [null, '—'],
  ['A12', 'A۱۲'],
])('writes the value %p of a table', (value, text) => {
  expect(metaValueText(value)).toBe(text);
});
