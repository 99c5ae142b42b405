/*
 * Runs useListBelowAtStart and useOpenFromOutside inside a small copy of the app's routes and
 * checks where the way back leads. Each test calls start first: it renders the routes at an
 * address and fills app, while drawing App fills openFromOutside. After that the tests move only
 * through the router or that function, and compare addresses.
 */
import { act } from '@testing-library/react-native';
import { router, Stack } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { type RenderRouterResult, renderRouter } from 'expo-router/testing-library';
import { useListBelowAtStart, useOpenFromOutside } from './fromOutside';

// The hooks read and reset the navigation state itself, which takes the real router.
jest.unmock('expo-router');

let app: RenderRouterResult;
/**
 * Set anew whenever App is drawn, so it can be called only after start.
 */
let openFromOutside: (route: string) => void;

function App() {
  useListBelowAtStart();
  openFromOutside = useOpenFromOutside();
  return <Stack />;
}
/**
 * Holds the list of each detail below: a list that is no tab here would be left alone by both
 * hooks.
 */
const TABS = ['index', 'more', 'orders', 'products', 'basket', 'warehouse'];
const AppTabs = () => (
  <Tabs backBehavior="history">
    {TABS.map((name) => (
      <Tabs.Screen key={name} name={name} />
    ))}
  </Tabs>
);
const Nothing = () => null;

/** The routes of the app as they lie in their folders, with empty screens. */
const start = async (initialUrl: string) => {
  // The anchor puts the tabs under a detail that is opened by its address; without them there
  // would be no state in which to lay its list.
  app = await renderRouter(
    {
      '(app)/_layout': { default: App, unstable_settings: { anchor: '(tabs)' } },
      '(app)/(tabs)/_layout': AppTabs,
      ...Object.fromEntries(
        TABS.filter((name) => name !== 'warehouse').map((name) => [`(app)/(tabs)/${name}`, Nothing]),
      ),
      '(app)/(tabs)/warehouse/_layout': () => <Stack />,
      '(app)/(tabs)/warehouse/another': Nothing,
      '(app)/(tabs)/warehouse/list/index': Nothing,
      '(app)/orders/[id]': Nothing,
      '(app)/products/[id]/index': Nothing,
      '(app)/products/[id]/pricing': Nothing,
      '(app)/receipts/[id]/index': Nothing,
      '(app)/buyer-proforma-payment/[id]': Nothing,
    },
    { initialUrl },
  );
};
// The router also hands the tabs the id of the detail that has started the app.
const place = () => app.getPathnameWithParams().replace(/\?id=1&?$|(?<=\?)id=1&/, '');
const goBack = () => act(async () => router.back());

afterEach(() => jest.useRealTimers());

/**
 * Each detail with its list: by the first part of the address, or, for receipts and the proforma
 * payment, by the map of exceptions.
 */
const LISTS = [
  ['/orders/1?kind=sale', '/orders'],
  ['/products/1/pricing', '/products'],
  ['/receipts/1', '/orders'],
  ['/buyer-proforma-payment/1', '/basket?tab=tracking'],
] as const;

it.each(LISTS)(
  'the way back from %s leads to %s when the address has started the app',
  async (detail, list) => {
    await start(detail);
    // Laying the list must not take the detail away.
    expect(place()).toBe(detail);
    await goBack();
    expect(place()).toBe(list);
  },
);

it.each(LISTS)('the way back from %s leads to %s after a notification', async (detail, list) => {
  await start('/more');
  await act(async () => openFromOutside(detail));
  expect(place()).toBe(detail);
  // Another one, while the first is still open.
  await act(async () => openFromOutside('/orders/2'));
  // Each call clears what lies above the tabs first, so a single step back reaches the list, not
  // the order opened in between.
  await act(async () => openFromOutside(detail));
  await goBack();
  expect(place()).toBe(list);
});

it('who comes through the app goes back to where they came from', async () => {
  await start('/');
  await act(async () => openFromOutside('/more'));
  // A plain push leaves the tabs as they are, so the way back is the More screen and not the list
  // of orders.
  await act(async () => router.push('/orders/1'));
  await goBack();
  expect(place()).toBe('/more');
});

it('a screen that belongs to a detail leads there first, however it was opened', async () => {
  // Goes back to the detail if it lies below, and otherwise puts it in place of the open screen;
  // so one step back at the end reaches the list.
  const toDetail = () =>
    act(async () => router.dismissTo({ pathname: '/products/[id]', params: { id: '1' } }));
  await start('/products/1/pricing');
  await toDetail();
  expect(place()).toBe('/products/1');
  await act(async () => router.push('/products/1/pricing'));
  await toDetail();
  expect(place()).toBe('/products/1');
  await goBack();
  expect(place()).toBe('/products');
});

it('a screen of a tab with several opens by its address', async () => {
  // The address has a second part, as a detail has, but warehouse is exempt: its stack must not be
  // reset.
  await start('/warehouse/list');
  expect(place()).toBe('/warehouse/list');
});
