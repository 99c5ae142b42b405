/*
 * Tests the popup that offers a campaign's banner and leads from it to a basket. Pressing the
 * banner makes a basket when the campaign has none, opens the one it has, or lists several to
 * choose from. The fake server keeps its drafts per call, while the session and the screen cover
 * are global stores that outlive a mounted popup. That is why the tests sign out, unmount and
 * mount again in a fixed order.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { screenCover } from '@/core/session/screenCover';
import { SIGNED_OUT, sessionStore } from '@/core/session/session';
import { currentToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { CampaignBannerPopup } from './CampaignBannerPopup';

const MENUS = ['/buyer/basket', '/buyer/sales-campaigns'];
const plain = { salesCampaignId: 'plain', title: 'بی‌بنر' };
const yalda = { salesCampaignId: 'yalda', title: 'یلدا', bannerPath: 'banners/yalda.jpg' };

/**
 * Every draft carries the campaign's title, so baskets in the list can be told apart by id alone.
 */
const draft = (orderHeaderId: string) => ({
  orderHeaderId,
  storeId: 'store',
  title: 'یلدا',
  isCampaignBasket: true,
  itemCount: 2,
  totalStr: '1,200 ریال',
});

type Server = {
  open?: string[];
  menus?: string[];
  campaigns?: object[];
  onCreate?: () => unknown;
};

/**
 * More drafts than `open` had means that a purchase has been made: with none open, the first order
 * makes it 1 against 0, and from then on the campaign list never answers. Each id in `open` also
 * gets a handler that ties it to `yalda`.
 */
function serve({ open = [], menus = MENUS, campaigns = [plain, yalda], onCreate }: Server = {}) {
  const drafts = open.map(draft);
  return answerRequests({
    'POST check': () => ({ roleList: [] }),
    'GET menus': () => menus.map((path) => ({ path })),
    'GET salesCampaign/buyer/mine': () =>
      // What is read again after a purchase must not keep the buyer from the new basket.
      drafts.length > open.length ? new Promise(() => {}) : [{ sellerOwnerId: 'seller', campaigns }],
    'GET ownerNetwork': () => [
      { ownerNetworkId: 'store', masterOwnerId: 'seller', masterOwnerBusinessName: 'پخش البرز' },
    ],
    'GET order/orderHeaderSummery': () => drafts,
    ...Object.fromEntries(
      open.map((id) => [`GET salesCampaign/buyer/order/${id}`, () => ({ salesCampaignId: 'yalda' })]),
    ),
    'POST order': async () => {
      // Runs before the draft is stored, so a callback that throws leaves no basket behind, and
      // one that waits keeps the popup busy.
      await onCreate?.();
      drafts.push(draft('new'));
    },
    'GET salesCampaign/buyer/order/new': () => null,
    'POST salesCampaign/buyer/order': () => null,
  });
}

const banner = () => screen.findByTestId('campaign-banner');
const isShown = () => !!screen.queryByTestId('campaign-banner-backdrop');
/**
 * Absence can't be waited for, so this gives the popup 50 ms of real time to appear before a test
 * says that it hasn't.
 */
const settle = () => act(async () => void (await new Promise((resolve) => setTimeout(resolve, 50))));
const basketRoute = (id: string) => ({
  pathname: '/basket/[id]',
  params: { id, storeId: 'store', storeName: 'پخش البرز', title: 'یلدا', kind: 'goods' },
});

beforeEach(async () => {
  // Signing out first clears what the popup remembers of an earlier test; otherwise a banner
  // already shown there could stay hidden here.
  await act(async () => sessionStore.set(SIGNED_OUT));
  await signInBuyer();
});

test('makes a basket for a campaign without one; the popup stays until it is made', async () => {
  let finish = () => {};
  const sent = serve({ onCreate: () => new Promise<void>((resolve) => (finish = resolve)) });
  await showInApp(<CampaignBannerPopup />);
  await fireEvent.press(await banner());
  await screen.findByText('در حال ساخت سبد خرید با این طرح…');
  // A press on the backdrop must not close the popup while the basket is being made.
  await fireEvent.press(screen.getByTestId('campaign-banner-backdrop'));
  expect(isShown()).toBe(true);

  await act(async () => finish());
  await waitFor(() => expect(router.push).toHaveBeenCalledWith(basketRoute('new')));
  expect(currentToast()).toMatchObject({ text: 'سبد خرید با طرح فروش افزوده شد.', tone: 'success' });
  expect(isShown()).toBe(false);
  // Exactly one order: the press on the backdrop and the wait must not have sent another.
  expect(linesOf(sent).filter((line) => line === 'POST order')).toHaveLength(1);
});

test('opens the only basket at once, and offers the choice among several', async () => {
  serve({ open: ['one'] });
  const first = await showInApp(<CampaignBannerPopup />);
  await fireEvent.press(await banner());
  await waitFor(() => expect(router.push).toHaveBeenCalledWith(basketRoute('one')));
  // The first popup has to go before the next is mounted, or the queries by test id could find
  // both.
  await first.unmount();

  serve({ open: ['one', 'two', 'three'] });
  await showInApp(<CampaignBannerPopup />);
  await fireEvent.press(await banner());
  await screen.findByText('۳ سبد باز از «یلدا» دارید؛ یکی را باز کنید.');
  // The service's own text holds the currency already.
  expect(screen.getAllByText('۲ قلم · ۱,۲۰۰ ریال')).toHaveLength(3);
  await fireEvent.press(screen.getByTestId('campaign-basket-two'));
  expect(router.push).toHaveBeenLastCalledWith(basketRoute('two'));
  expect(isShown()).toBe(false);
});

test('a failure is told, and the buyer can try again', async () => {
  // The count drops before it is tested: the first order brings it to 0 and fails, the second to
  // -1 and succeeds.
  let failures = 1;
  serve({
    onCreate: () => {
      failures -= 1;
      if (failures >= 0) throw new Error('lost');
    },
  });
  await showInApp(<CampaignBannerPopup />);
  await fireEvent.press(await banner());
  await waitFor(() => expect(currentToast()?.tone).toBe('danger'));
  // The toast alone doesn't show that the popup is free again, so the second press waits until the
  // busy text is gone.
  await waitFor(() => expect(screen.queryByText('در حال ساخت سبد خرید با این طرح…')).toBeNull());
  await fireEvent.press(await banner());
  await waitFor(() => expect(router.push).toHaveBeenCalledWith(basketRoute('new')));
});

// Each case takes away one condition and leaves the others at their defaults, so a popup that
// appears points to the check that failed.
test.each([
  ['no right to the baskets', { menus: ['/buyer/sales-campaigns'] }],
  ['no right to the campaigns', { menus: ['/buyer/basket'] }],
  ['no campaign with a banner', { campaigns: [plain] }],
])('stays away with %s', async (_, server) => {
  serve(server);
  await showInApp(<CampaignBannerPopup />);
  await settle();
  expect(isShown()).toBe(false);
});

test('shows to one account until it signs out, and waits while it is blocked or the app is locked', async () => {
  serve();
  const first = await showInApp(<CampaignBannerPopup blocked />);
  await settle();
  expect(isShown()).toBe(false);
  await first.unmount();

  await act(async () => screenCover.set(true));
  const second = await showInApp(<CampaignBannerPopup />);
  await settle();
  expect(isShown()).toBe(false);
  // The same mounted popup appears once the cover is lifted; it needs no new mount.
  await act(async () => screenCover.set(false));
  await banner();
  await fireEvent.press(screen.getByTestId('btn-campaign-banner-close'));
  expect(isShown()).toBe(false);
  await second.unmount();

  // Another account signs in without a sign-out between, and the popup stays away. After the
  // sign-out below, the same account does get it, so it is the sign-out that counts and not the
  // change of user.
  await signInBuyer('other');
  const third = await showInApp(<CampaignBannerPopup />);
  await settle();
  expect(isShown()).toBe(false);
  await third.unmount();

  await act(async () => sessionStore.set(SIGNED_OUT));
  await signInBuyer('other');
  await showInApp(<CampaignBannerPopup />);
  await banner();
});
