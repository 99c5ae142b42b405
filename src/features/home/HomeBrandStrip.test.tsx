/*
 * Checks the strip of brands and campaigns against faked services: what it shows, where its
 * buttons lead and which requests it makes. `show` signs a user in with the given menu paths,
 * renders the strip and waits until the requests have settled. It hands back what the `inv` and
 * `sal` clients were sent, so a test can also prove that nothing was asked.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { api } from '@/core/http/services';
import { sessionStore } from '@/core/session/session';
import { showInApp } from '@/testing/render';
import { router } from '@/testing/router';
import { answerClient } from '@/testing/server';
import { HomeBrandStrip } from './HomeBrandStrip';

const CAMPAIGNS = [
  { sellerOwnerId: 's', campaigns: [{ salesCampaignId: 'c1', title: 'پاییز', benefitSummary: '۵٪ تخفیف' }] },
];
const card = (key: string, title: string | null) => ({ kind: 'brand', key, title, logoPath: null });
/**
 * `canOrder: null` counts as orderable and `false` doesn't, so only the first store is left. Its
 * two cards make the ۲ (2) that the summary is expected to show.
 */
const STORES = [
  { ownerNetworkId: 'n1', sellerName: 'یدک', canOrder: null, cards: [card('b1', 'آذرخش'), card('b2', null)] },
  { ownerNetworkId: 'n2', sellerName: 'بسته', canOrder: false, cards: [card('b3', 'کوهسار')] },
];

async function show(menus: string[], stores: unknown = STORES) {
  sessionStore.set({ status: 'signedIn', tokens: { accessToken: 'a', refreshToken: 'r', expiresAt: 9e15 } });
  answerClient(api.sec, { check: () => ({ roleList: [] }) });
  answerClient(api.user, { menus: () => menus.map((path) => ({ path })) });
  const sent = {
    inv: answerClient(api.inv, { 'items/catalog-brands': () => stores }),
    sal: answerClient(api.sal, { 'salesCampaign/buyer/mine': () => CAMPAIGNS }),
  };
  const { queryClient } = await showInApp(<HomeBrandStrip />);
  // The rights come first; what they allow is asked after them.
  for (const _step of ['rights', 'brands']) {
    // One wait isn't enough: fetching can drop to 0 between the reply with the rights and the
    // queries that this reply enables.
    await waitFor(() => expect(queryClient.isFetching()).toBe(0));
    await act(async () => {});
  }
  return sent;
}

test('opens the brand of a store, and a campaign', async () => {
  await show(['/buyer/basket', '/buyer/sales-campaigns']);
  await waitFor(() => screen.getByText('۲ برند'));
  await fireEvent.press(screen.getByTestId('home-brand-strip-toggle'));
  // With a single store left, its name isn't printed as a heading.
  expect(screen.queryByText('یدک')).toBeNull();
  await fireEvent.press(screen.getByTestId('home-brand-b1'));
  expect(router.push).toHaveBeenLastCalledWith({
    pathname: '/seller-catalog',
    params: { seller: 'n1', brand: 'b1' },
  });
  await fireEvent.press(screen.getByLabelText('طرح پاییز'));
  expect(router.push).toHaveBeenLastCalledWith({ pathname: '/buyer-campaigns', params: { campaign: 'c1' } });
});

test('asks for nothing that the user may not use', async () => {
  // The path for campaigns is worth nothing without the one for the basket, so neither client is
  // called.
  expect(await show(['/buyer/sales-campaigns'])).toEqual({ inv: {}, sal: {} });
  expect(screen.queryByTestId('home-brand-strip')).toBeNull();
});

test('vanishes when there is nothing to order', async () => {
  const sent = await show(['/buyer/basket'], []);
  await waitFor(() => expect(Object.keys(sent.inv)).toHaveLength(1));
  await waitFor(() => expect(screen.queryByTestId('home-brand-strip')).toBeNull());
  // This user has no path for campaigns, so they aren't asked for even though buying is allowed.
  expect(sent.sal).toEqual({});
});
