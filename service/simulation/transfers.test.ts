import { fetchRequisitionStateHistory } from '@/features/warehouse/requisitions/api';
import {
  fetchTransferItems,
  fetchTransfers,
  fetchTransfersInProgress,
  fetchWarehouseProducts,
} from '@/features/warehouse/transfers/api';
import { linesOfItem, withItems } from '@/features/warehouse/transfers/rules';
import { transferWrites } from '@/features/warehouse/transfers/writes';
import { WAREHOUSES } from '../books/warehouses';
import { FISCAL_YEARS } from '../business/routes';
import { groundOf } from './random/ground';
import { simulateAtRandom } from './random/user';
import { type Kind, simulate } from './simulate';
import type { World } from './world';

const [CENTRAL, SHOP, ARCADE] = WAREHOUSES;
const WAY = { senderWarehouseId: CENTRAL.warehouseId, receiverWarehouseId: SHOP.warehouseId };
const YEAR = FISCAL_YEARS.find(({ defaultFiscalYear }) => defaultFiscalYear)?.fiscalYearId ?? '';

const LINES = 'inv/transferbetweenwarehousesdetails';
const TO = { ...WAY, receiverWarehouseName: SHOP.warehouseName };

/** The transfers from now on: where each stands, where it goes, and what it holds. */
async function openTransfers({ colleague }: World) {
  const readAll = async () => [...(await fetchTransfers(true)), ...(await fetchTransfers(false))];
  const old = new Set((await readAll()).map((one) => one.transferBetweenWarehouseId));
  const read = async () => (await readAll()).filter((one) => !old.has(one.transferBetweenWarehouseId));
  const held = async () =>
    Promise.all(
      (await read()).map(async (one) => {
        const items = await fetchTransferItems(one.transferBetweenWarehouseId);
        const place = `${one.isApproved ? 'final' : 'draft'} ${one.receiverWarehouseName}`;
        return [place, ...items.map(({ qty }) => qty)].join(' ');
      }),
    );
  return { read, held, add: () => colleague('POST', 'inv/transferbetweenwarehouses', WAY) };
}

/** A draft with 5 and 4 of two items; there is a third. */
async function openDraft(world: World) {
  const { colleague } = world;
  const transfers = await openTransfers(world);
  await transfers.add();
  const [transfer] = await transfers.read();
  const stock = await fetchWarehouseProducts(CENTRAL.warehouseId, YEAR);
  const [first, second, third] = stock.filter(({ onHandOty }) => (onHandOty ?? 0) > 20);
  if (!transfer || !first || !second || !third) throw new Error('There is no draft, or nothing for it.');
  const { transferBetweenWarehouseId } = transfer;
  const put =
    (method: 'POST' | 'PUT', { ownerMarketSourceBaseItemId }: typeof first, qty: number) =>
    () =>
      colleague(method, LINES, { transferBetweenWarehouseId, ownerMarketSourceBaseItemId, qty });
  await put('POST', first, 5)();
  await put('POST', second, 4)();
  const items = await fetchTransferItems(transferBetweenWarehouseId);
  const seen = { ...withItems(transfer, items), items };
  const line = { transferBetweenWarehouseId, ...first, lines: linesOfItem(items, first) };
  return { ...transfers, seen, line, first, second, third, put };
}

type Meanwhile = 'is finalized' | 'is deleted' | 'holds more' | 'holds other items';

const settles = (
  step: 'delete' | 'finalize',
  request: string,
  after: string[],
  meanwhile: Meanwhile,
): Kind => ({
  name: `${step} a transfer that ${meanwhile} meanwhile`,
  writes: [request],
  cases: meanwhile === 'holds more' ? ['agreed'] : [],
  async open(world) {
    const { colleague } = world;
    const { seen, held, first, second, put } = await openDraft(world);
    const ways = {
      'is finalized': {
        act: () => colleague('PUT', 'inv/updatetransferbetweenwarehouses', seen),
        after: [`final ${SHOP.warehouseName} 5 4`],
      },
      'is deleted': {
        act: () => colleague('POST', 'inv/transferbetweenwarehousesHeader/del', seen),
        after: [],
      },
      // As many pieces of as many items.
      'holds other items': {
        act: async () => [await put('PUT', first, 4)(), await put('PUT', second, 5)()],
        after: [`draft ${SHOP.warehouseName} 4 5`],
      },
      'holds more': {
        act: put('PUT', first, 9),
        after: [`draft ${SHOP.warehouseName} 9 4`],
        agreed: step === 'delete' ? after : [`final ${SHOP.warehouseName} 9 4`],
      },
    };
    return {
      press: (form) => transferWrites[step](seen, form),
      held,
      after,
      opposite: { ...ways[meanwhile], stops: true },
    };
  },
});

const KINDS: Kind[] = [
  {
    name: 'create a transfer',
    writes: ['POST inv/transferbetweenwarehouses'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { held, add } = await openTransfers(world);
      const one = `draft ${SHOP.warehouseName}`;
      const other = {
        ...TO,
        receiverWarehouseId: ARCADE.warehouseId,
        receiverWarehouseName: ARCADE.warehouseName,
      };
      return {
        press: (form) => transferWrites.create(TO, form),
        held,
        after: [one],
        corrected: {
          press: (form) => transferWrites.create(other, form),
          after: [`draft ${ARCADE.warehouseName}`],
        },
        opposite: { act: add, after: [one, one], stops: false },
        elsewhere: { act: add, after: [one, one] },
      };
    },
  },
  settles('delete', 'POST inv/transferbetweenwarehousesHeader/del', [], 'is finalized'),
  settles('delete', 'POST inv/transferbetweenwarehousesHeader/del', [], 'holds more'),
  settles(
    'finalize',
    'PUT inv/updatetransferbetweenwarehouses',
    [`final ${SHOP.warehouseName} 5 4`],
    'is deleted',
  ),
  settles(
    'finalize',
    'PUT inv/updatetransferbetweenwarehouses',
    [`final ${SHOP.warehouseName} 5 4`],
    'holds more',
  ),
  settles(
    'finalize',
    'PUT inv/updatetransferbetweenwarehouses',
    [`final ${SHOP.warehouseName} 5 4`],
    'holds other items',
  ),
  {
    name: 'add an item to a transfer',
    writes: [`POST ${LINES}`, `PUT ${LINES}`],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { seen, held, first, third, put } = await openDraft(world);
      const write = (qty: number) => (form: object) =>
        transferWrites.addItem({ ...seen, ...third, seen: { qty: 0 }, typed: { qty } }, form);
      const draft = `draft ${SHOP.warehouseName}`;
      return {
        press: write(6),
        held,
        after: [`${draft} 5 4 6`],
        corrected: { press: write(7), after: [`${draft} 5 4 7`] },
        opposite: { act: put('POST', third, 2), after: [`${draft} 5 4 2`], stops: true },
        elsewhere: { act: put('PUT', first, 9), after: [`${draft} 9 4 6`] },
      };
    },
  },
  {
    name: 'delete an item of a transfer',
    writes: ['POST inv/transferbetweenwarehouses/del'],
    cases: ['agreed', 'elsewhere'],
    async open(world) {
      const { line, held, first, second, put } = await openDraft(world);
      const draft = `draft ${SHOP.warehouseName}`;
      return {
        press: (form) => transferWrites.deleteItem(line, form),
        held,
        after: [`${draft} 4`],
        opposite: {
          act: put('PUT', first, 15),
          after: [`${draft} 15 4`],
          stops: true,
          agreed: [`${draft} 4`],
        },
        elsewhere: { act: put('PUT', second, 9), after: [`${draft} 9`] },
      };
    },
  },
  {
    name: 'collect a transfer in progress',
    writes: ['PUT inv/requisition/stateChange'],
    cases: ['undone'],
    async open({ colleague }) {
      const [row] = await fetchTransfersInProgress();
      if (!row) throw new Error('No transfer is in progress.');
      const { requisitionHeaderId } = row;
      const round = (await fetchRequisitionStateHistory(requisitionHeaderId)).length;
      const move = (stateForward: boolean) => () =>
        colleague('PUT', 'inv/requisition/stateChange', {
          requisitionHeaderId,
          stateForward,
          description: 'همکار',
        });
      const moveOn = move(true);
      const back = move(false);
      return {
        press: (form) => transferWrites.collect({ row, round }, form),
        held: async () => (await fetchRequisitionStateHistory(requisitionHeaderId)).at(-1)?.toState,
        after: 'جمع آوری',
        opposite: { act: () => moveOn().then(moveOn), after: 'در انتظار بارنامه', stops: true },
        undone: { act: back, after: 'حواله سیستمی' },
      };
    },
  },
];

simulate(KINDS);

simulateAtRandom([
  {
    name: 'a transfer',
    async open(world) {
      const { read, seen, first, put } = await openDraft(world);
      const { transferBetweenWarehouseId } = seen;
      return groundOf({
        read: async () => {
          const [transfer] = await read();
          const items = await fetchTransferItems(transferBetweenWarehouseId);
          return { ...seen, ...transfer, ...(transfer && withItems(transfer, items)), items };
        },
        cellsOf: ({ items, isApproved }) => ({ تعداد: items[0]?.qty, نهایی: String(!!isApproved) }),
        sheets: [
          {
            name: 'finalize',
            does: { نهایی: 'true' },
            agreesTo: ['تعداد'],
            press: ({ screen }, form) => transferWrites.finalize(screen, form),
          },
        ],
        colleague: { counts: put('PUT', first, 9), 'counts back': put('PUT', first, 5) },
      });
    },
  },
]);
