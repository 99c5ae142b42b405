/*
 * Checks the home dashboards through signed-in test clients, from the session down to the figures
 * in the replies. The tests compare dashboards with one another instead of with fixed amounts: a
 * seller's target with the team's, what two sellers collected with the executive's total, one
 * warehouse with them all. They rest on what the books hold for these accounts, so a change there
 * can break them without any change in the dashboards.
 */
import { toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import type { SalesDashboardReply } from '../../src/features/home/dashboards/records';
import { HomeDashboardKind, KIND_PATHS } from '../../src/features/home/kinds';
import type { HomeResolve } from '../../src/features/home/records';
import { BUYER, SELLER, TRAINEE } from '../accounts';
import { WAREHOUSES } from '../books/warehouses';
import { type Call, createTestClient } from '../testClient';

const [CENTRAL, SHOP] = WAREHOUSES;
/**
 * Both ends count, so this is seven days, and the series below must have seven points.
 */
const PERIOD = { fromDate: '2026-10-01', toDate: '2026-10-07' };

test('each role gets its own dashboards, and no other', async () => {
  const { signIn } = createTestClient();
  const [buyer, seller, trainee] = [await signIn(BUYER), await signIn(SELLER), await signIn(TRAINEE)];
  expect((await buyer('POST', 'sal/home/dashboard/resolve', {})).status).toBe(404);
  const resolved = await trainee<HomeResolve>('POST', 'sal/home/dashboard/resolve', {});
  expect(resolved.data).toMatchObject({
    kind: HomeDashboardKind.Seller,
    allowed: [HomeDashboardKind.Seller],
  });
  const refused = await trainee('POST', 'sal/home/dashboard/executive', PERIOD);
  expect([refused.status, refused.description]).toEqual([403, 'این داشبورد برای نقش شما مجاز نیست.']);

  // This account may open each of the kinds, so the loop also shows that no path lacks a reply.
  // The path is part of the comparison to name the failing one.
  for (const path of Object.values(KIND_PATHS)) {
    const reply = await seller<{ series: object[] }>('POST', `sal/home/dashboard/${path}`, PERIOD);
    expect([path, reply.data.series.length]).toEqual([path, 7]);
  }
});

test('a month has one target for all who sell, and one for each of them', async () => {
  const seller = await createTestClient().signIn(SELLER);
  const ask = async (path: string) =>
    (await seller<SalesDashboardReply>('POST', `sal/home/dashboard/${path}`, PERIOD)).data;
  const [team, own] = [await ask('saleManager'), await ask('seller')];
  expect(own).toMatchObject({ regionTarget: null, myTarget: null });
  // The two dashboards select the seller's sales by different code, yet must arrive at the same
  // target.
  expect(team.myTarget).toMatchObject({ targetAmount: own.target?.targetAmount });
  expect(team.regionTarget?.targetAmount).toBeGreaterThan(team.myTarget?.targetAmount ?? 0);
});

test('what was collected is that of the period, for who earns no commission too', async () => {
  const { signIn } = createTestClient();
  const [seller, trainee] = [await signIn(SELLER), await signIn(TRAINEE)];
  const today = new Date();
  const collectedIn = async (days: number) => {
    // Today is one of the days, hence the 1: for 30 days the period starts 29 days ago.
    const period = { fromDate: toServerDate(addDays(today, 1 - days)), toDate: toServerDate(today) };
    const ask = async (call: Call, path: string) =>
      (await call<SalesDashboardReply>('POST', `sal/home/dashboard/${path}`, period)).data;
    const own = [await ask(seller, 'seller'), await ask(trainee, 'seller')];
    const amounts = own.map(({ commission }) => commission?.collected ?? 0);
    // The two sell to all customers.
    const { receivable } = await ask(seller, 'executive');
    // A walk-in customer's receipt would count for the executive but for neither seller, so the
    // sum also needs the period to be free of those.
    expect(amounts.reduce((sum, amount) => sum + amount)).toBe(receivable?.collectedAmount);
    return amounts;
  };
  const [year, month] = [await collectedIn(365), await collectedIn(30)];
  expect(Math.min(...month)).toBeGreaterThan(0);
  // The year contains the month, so equal amounts would mean that the period is ignored.
  year.forEach((amount, place) => void expect(amount).toBeGreaterThan(month[place] ?? 0));
});

test('the figures of a warehouse are its own', async () => {
  const seller = await createTestClient().signIn(SELLER);
  const ask = async (warehouseIds: string[] | null) =>
    (
      await seller<{ awaitingCollectionCount: number; priorityOrders: { warehouseId: string }[] }>(
        'POST',
        'sal/home/dashboard/warehouseManager',
        { ...PERIOD, warehouseIds },
      )
    ).data;
  const [central, shop] = [await ask([CENTRAL.warehouseId]), await ask([SHOP.warehouseId])];
  expect(shop.awaitingCollectionCount).toBe(1);
  // Null asks for the warehouses together; the one order more is the shop's.
  expect((await ask(null)).awaitingCollectionCount).toBe(central.awaitingCollectionCount + 1);
  // An empty list fails here too, since its set would lack the central warehouse.
  expect(new Set(central.priorityOrders.map(({ warehouseId }) => warehouseId))).toEqual(
    new Set([CENTRAL.warehouseId]),
  );
});
