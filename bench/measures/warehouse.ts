import type { Page } from 'playwright-core';
import { SELLER } from '../../service/accounts';
import type { DiscrepancyLine } from '../../src/features/warehouse/discrepancy/records';
import type { StockRow } from '../../src/features/warehouse/inventory/records';
import { REQUISITION_KIND, type RequisitionHeader } from '../../src/features/warehouse/requisitions/records';
import {
  type Bench,
  busyAfterKeys,
  byId,
  control,
  longestTask,
  type Measure,
  reply,
  scrollTo,
  signIn,
  watchLongTasks,
  withPage,
} from '../measure';

const STOCK_ROWS = 100_000;
const REQUISITIONS = 10_000;
const PICKED_LINES = 500;
const RECEIPT_LINES = 100_000;
const DISCREPANCY_LINES = 500;
const MOST_ALIVE = 60;
const KEY_MS = 50;

const listOf = <Row>(count: number, rowOf: (place: number) => Row) =>
  Array.from({ length: count }, (_, index) => rowOf(index + 1));

const requisition = (place: number): RequisitionHeader => ({
  requisitionHeaderId: `long-${place}`,
  factorId: place,
  requisitionKind: REQUISITION_KIND.purchaseReceipt,
  detailOwnerBusinessName: 'پخش قطعات ملکی',
  fromWarehouseId: 'from',
  fromWarehouseName: `انبار p${place}.`,
  transporterCompanyName: `باربری p${place}.`,
  toWarehouseId: 'to',
  toWarehouseName: 'انبار فروشگاه',
});
const line = (place: number) => ({
  requisitionDetailId: `long-${place}`,
  partNumber: String(place),
  itemName: `لنت جلو p${place}.`,
  assignmentQty: 2,
  qty: 2,
});

type Fiber = {
  flags: number;
  child: Fiber | null;
  sibling: Fiber | null;
  alternate: Fiber | null;
  type: unknown;
  memoizedProps: { testID?: unknown } | null;
};

/** From now on the page notes which components with such a `testID` are drawn. To be called before it loads. */
const noteDrawings = (page: Page, testID: string) =>
  page.addInitScript((name) => {
    const DRAWN = 1;
    const pattern = new RegExp(`^${name}$`);
    // Methods alone: other functions would be named by a helper that the page lacks.
    const notes = {
      drawn: new Set<string>(),
      visit({ alternate, type, memoizedProps, flags, child: first }: Fiber) {
        const isDrawn = !alternate || (flags & DRAWN) !== 0;
        const testID = String(memoizedProps?.testID);
        if (isDrawn && typeof type === 'function' && pattern.test(testID)) notes.drawn.add(testID);
        // What React has left out keeps its children.
        if (alternate && alternate.child === first) return;
        for (let child = first; child; child = child.sibling) notes.visit(child);
      },
    };
    Object.assign(window, {
      drawingNotes: notes,
      __REACT_DEVTOOLS_GLOBAL_HOOK__: {
        supportsFiber: true,
        renderers: new Map(),
        inject() {
          return 1;
        },
        onCommitFiberUnmount() {},
        onPostCommitFiberRoot() {},
        onCommitFiberRoot(_: number, root: { current: Fiber }) {
          notes.visit(root.current);
        },
      },
    });
  }, testID);

type Noting = { drawingNotes: { drawn: Set<string> } };

/** How many were drawn since this was asked last. */
const takeDrawn = (page: Page) =>
  page.evaluate(() => {
    const { drawn } = (window as unknown as Noting).drawingNotes;
    const { size } = drawn;
    drawn.clear();
    return size;
  });

async function measureTick(bench: Bench): Promise<Measure[]> {
  const { requisitionHeaderId: id } = await control<RequisitionHeader>(bench, 'requisitions', {
    mobileNumber: SELLER,
  });
  return withPage(bench.browser, async (page) => {
    await noteDrawings(page, 'collection-item-long-\\d+');
    await signIn(page, bench, SELLER);
    await page.route(`**/requisitionDetail/${id}*`, (route) =>
      reply(route, { list: listOf(PICKED_LINES, line) }),
    );
    await page.goto(`${bench.app}/warehouse/ready-for-collection/${id}`);
    await byId(page, 'collection-item-long-1').waitFor();
    await page.waitForTimeout(1000);
    await watchLongTasks(page);
    if (!(await takeDrawn(page))) throw new Error('No drawing was noted.');
    await byId(page, 'collection-item-long-1-pick').click();
    await page.waitForTimeout(500);
    return [
      {
        name: `cards drawn by a tick in ${PICKED_LINES} lines`,
        value: await takeDrawn(page),
        unit: '',
        limit: 1,
      },
      { name: 'longest task of it (0: under 50)', value: await longestTask(page), unit: 'ms', limit: KEY_MS },
    ];
  });
}

const measureInventory = (bench: Bench): Promise<Measure> =>
  withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    const rows = listOf<StockRow>(STOCK_ROWS, (place) => ({
      ownerMarketSourceBaseItemId: `long-${place}`,
      partNumber: String(1_000_000 + place),
      baseItemName: `لنت جلو سمند مدل ${place}`,
      invQty: place % 100,
    }));
    await page.route('**/warehouse/repInv', (route) => reply(route, { list: rows }));
    await page.goto(`${bench.app}/warehouse/inventory`);
    await page.locator('[data-testid^="inventory-warehouse-"]:visible').first().click();
    await byId(page, 'inventory-row-long-1').waitFor();
    await page.waitForTimeout(3000);
    return {
      name: `busy after a key, inventory of ${STOCK_ROWS} rows (0: under 50)`,
      value: await busyAfterKeys(page, byId(page, 'input-inventory-search'), 'لنت مدل 99'),
      unit: 'ms',
      limit: KEY_MS,
    };
  });

type LongList = {
  name: string;
  count: number;
  path: string;
  /** What the service answers in its place. */
  requests: string;
  data: () => object;
  list: string;
  card: string;
  /** Leads to the list from the opened screen. */
  open?: (page: Page) => Promise<void>;
};

const LONG_LISTS: readonly LongList[] = [
  {
    name: 'requisitions to collect',
    count: REQUISITIONS,
    path: 'ready-for-collection',
    requests: '**/sellerRequisition?*',
    data: () => ({ list: listOf(REQUISITIONS, requisition) }),
    list: 'collection-list',
    card: 'collection-long-',
  },
  {
    name: 'permanent receipts',
    count: REQUISITIONS,
    path: 'receipt-registration',
    requests: '**/requisition/bol/bol*',
    data: () => ({ list: listOf(REQUISITIONS, requisition) }),
    list: 'permanent-list',
    card: 'permanent-long-',
    open: (page) => byId(page, 'receipt-tabs-permanent').click(),
  },
  {
    name: 'discrepancy lines',
    count: DISCREPANCY_LINES,
    path: 'discrepancy/long',
    requests: '**/inv/discrepancy/long',
    data: () => ({
      rows: listOf<DiscrepancyLine>(DISCREPANCY_LINES, (place) => ({
        discrepancyDetailId: `long-${place}`,
        baseItemName: `لنت جلو p${place}.`,
      })),
    }),
    list: 'discrepancy-detail-list',
    card: 'discrepancy-row-long-',
  },
];

const measureList = (bench: Bench, { name, count, path, requests, data, list, card, open }: LongList) =>
  withPage(bench.browser, async (page): Promise<Measure> => {
    await signIn(page, bench, SELLER);
    await page.route(requests, (route) => reply(route, data()));
    await page.goto(`${bench.app}/warehouse/${path}`);
    await open?.(page);
    await byId(page, `${card}1`).waitFor();
    const cards = `[data-testid^="${card}"]:not([data-testid*="-more"], [data-testid*="-vehicles"])`;
    return {
      name: `cards alive at most, ${count} ${name} scrolled end to end`,
      value: await scrollTo(page, list, cards, `p${count}.`),
      unit: '',
      limit: MOST_ALIVE,
    };
  });

/** Its lines show little by little: more of them only on demand. */
async function measureReceipt(bench: Bench): Promise<Measure> {
  const { bill } = await control<{ bill: string }>(bench, 'requisitions', {
    mobileNumber: SELLER,
    stage: 'temporary',
  });
  return withPage(bench.browser, async (page) => {
    await signIn(page, bench, SELLER);
    await page.route('**/requisition/bol/rhid/*', (route) =>
      reply(route, { list: listOf(RECEIPT_LINES, line), totalRecords: RECEIPT_LINES }),
    );
    await page.goto(`${bench.app}/warehouse/receipt-registration`);
    await byId(page, 'input-receipt-bill').fill(bill);
    await byId(page, 'btn-receipt-bill-search').click();
    await byId(page, 'receipt-item-long-1').waitFor();
    await scrollTo(page, 'receipt-lines', '[data-testid^="receipt-item-long-"]', 'p30.');
    await byId(page, 'btn-receipt-items-more').click();
    return {
      name: `lines alive at most, temporary receipt of ${RECEIPT_LINES}`,
      value: await scrollTo(page, 'receipt-lines', '[data-testid^="receipt-item-long-"]', 'p60.'),
      unit: '',
      limit: MOST_ALIVE,
    };
  });
}

export async function measureWarehouse(bench: Bench): Promise<Measure[]> {
  const measures = [await measureInventory(bench), ...(await measureTick(bench))];
  for (const list of LONG_LISTS) measures.push(await measureList(bench, list));
  return [...measures, await measureReceipt(bench)];
}
