/*
 * Puts the writes of the warehouse's requisitions through three sorts of tests: set cases, typed
 * counts that come late or are cut off, and random use. A case has a colleague prepare a
 * requisition, reads it as its user would, and returns the write to press, a reading of what the
 * service then holds, and the value expected of that reading. What was read at the opening is kept
 * as it was, so a colleague's change afterwards makes the pressed input stale. Histories are
 * listed whole and start empty, unless a step belongs to the preparation.
 */
import type { Field } from '@/core/writes/field';
import { fieldOf } from '@/core/writes/fields';
import type { Opening } from '@/core/writes/write';
import { type PickedQuantities, pickedQuantityOf } from '@/features/warehouse/collection/picking/rules';
import { collectedQuantity, collectionWrites } from '@/features/warehouse/collection/writes';
import { receiptWrites, receivedQuantity } from '@/features/warehouse/receipts/writes';
import {
  fetchBills,
  fetchCollectionList,
  fetchOrderForPrint,
  fetchPermanentList,
  fetchReceiptItems,
  fetchRequisitionById,
  fetchRequisitionItems,
  fetchRequisitionStateHistory,
  fetchShippingList,
} from '@/features/warehouse/requisitions/api';
import { type TransportValues, transportValuesFromRow } from '@/features/warehouse/requisitions/documents';
import { NO_FREIGHT_VALUES } from '@/features/warehouse/requisitions/freight';
import type { RequisitionDetail, RequisitionHeader } from '@/features/warehouse/requisitions/records';
import { isInitialStock } from '@/features/warehouse/requisitions/rules';
import { billOfLadingOf, shippingWrites } from '@/features/warehouse/shipping/writes';
import { SELLER } from '../accounts';
import type { Stage } from '../warehouse/requisition';
import { groundOf } from './random/ground';
import { simulateAtRandom } from './random/user';
import { type Kind, type Opened, simulate } from './simulate';
import { createWorld, type World } from './world';

const STEP = 'PUT inv/requisition/stateChange';
/**
 * Counts of a line go by this path and steps by the one above, so the tests of late and cut counts
 * can strike the first and leave the second alone.
 */
const LINE = 'PUT inv/requisitionDetail';

// The stages as the history names them.
const WAITING = 'حواله سیستمی';
const COLLECTING = 'جمع آوری';
/**
 * One step forward from the collection list ends here, and one step back ends in the waiting
 * state. From there a step forward leads to collecting again, so it takes two to get here.
 */
const COLLECTED = 'در انتظار بارنامه';
const ARRIVED = 'در انتظار رسید موقت';
const TO_BE_COUNTED = 'در انتظار رسید دائم';
const RECEIVED = 'رسید دائم شده';

const idOf = ({ requisitionHeaderId }: RequisitionHeader) => requisitionHeaderId;

/** Every change since it was made, with its reason: a step done twice shows. */
const wayOf = async (id: string) =>
  (await fetchRequisitionStateHistory(id)).map(({ toState, reason }) =>
    [toState, reason].filter(Boolean).join(': '),
  );

/** Requisitions of two lines with four pieces each, and what a colleague can do with them. */
async function openStage(
  { colleague }: World,
  stage: Stage,
  list: () => Promise<RequisitionHeader[]>,
  count = 1,
) {
  // The ids have to be read before anything is made. What is new is found by comparing the two
  // readings, since the list may hold other requisitions of the same stage already.
  const known = new Set((await list()).map(idOf));
  await colleague('POST', '/control/requisitions', { mobileNumber: SELLER, stage, count, qty: 4 });
  const rows = (await list()).filter((row) => !known.has(idOf(row)));
  // With a count of 2 both are in `rows`, but `id` and the three actions below concern the first
  // one. Cases with two requisitions rely on that: the colleague moves one and leaves the other.
  const [row] = rows;
  if (!row) throw new Error(`Nothing was made for ${stage}.`);
  const id = idOf(row);
  return {
    rows,
    row,
    id,
    // `more` is spread last, so it can add a description or a cost. Without a description the
    // history shows the bare state, with no colon after it.
    forward: (more: object = {}) =>
      colleague('PUT', 'inv/requisition/stateChange', {
        requisitionHeaderId: id,
        stateForward: true,
        ...more,
      }),
    // The reason marks the step as the colleague's. In the history it reads «state: همکار», which
    // differs from the reasons that the user gives in the cases below, such as «کسری».
    back: () =>
      colleague('PUT', 'inv/requisition/stateChange', {
        requisitionHeaderId: id,
        stateForward: false,
        description: 'همکار',
      }),
    count: (line: RequisitionDetail | undefined, qty: number) =>
      colleague('PUT', 'inv/requisitionDetail', { requisitionDetailId: line?.requisitionDetailId, qty }),
  };
}

/**
 * Keyed by the id of the line, so the order of the lines doesn't matter; without lines it is an
 * empty object.
 */
const pickedOf = (lines: readonly RequisitionDetail[]): PickedQuantities =>
  Object.fromEntries(lines.map((line) => [line.requisitionDetailId, pickedQuantityOf(line, 0)]));

/**
 * An omitted `count` is passed on as undefined, which lets the default of `openStage` apply: one
 * requisition.
 */
async function openCollection(world: World, count?: number) {
  const opened = await openStage(world, 'collection', fetchCollectionList, count);
  const gathered = await Promise.all(
    opened.rows.map(async (row) => {
      const lines = await fetchRequisitionItems(idOf(row));
      return { row, lines, picked: pickedOf(lines) };
    }),
  );
  // `Promise.all` keeps the order of the rows, so these lines belong to the same requisition as
  // `opened.id`.
  const lines = gathered[0]?.lines ?? [];
  // Reads anew at each call, whereas `lines` and `gathered` stay as they were at the opening. A
  // count by the colleague shows here and not there.
  const quantities = async () => (await fetchRequisitionItems(opened.id)).map(({ qty }) => qty);
  return { ...opened, gathered, lines, quantities, held: () => wayOf(opened.id) };
}

async function openReceipt(world: World) {
  const opened = await openStage(world, 'permanent', () => fetchPermanentList(''));
  // Called once for `lines`, which then stay as the user first saw them, and again whenever
  // `quantities` is asked for.
  const readLines = async () => (await fetchReceiptItems(opened.id)).items;
  return {
    ...opened,
    lines: await readLines(),
    quantities: async () => (await readLines()).map(({ qty }) => qty),
    held: () => wayOf(opened.id),
  };
}

/** Accepts what was seen in the list, or what was gathered. */
const accept = (isGathered: boolean): Kind => ({
  name: isGathered ? 'accept what was gathered' : 'accept a collection from the list',
  writes: [STEP],
  async open(world) {
    const { row, gathered, held, back, forward } = await openCollection(world);
    // What was gathered brings its lines and picked quantities along. From the list there is just
    // the row, with round 0: the history is still empty, and the random tests below take the round
    // from its length.
    const input = isGathered && gathered[0] ? gathered[0] : { row, round: 0 };
    return {
      press: (form) => collectionWrites.accept(input, form),
      held,
      after: [COLLECTED],
      // Though it is taken up again, what was seen or gathered before is no longer meant.
      opposite: {
        // The order matters: back to waiting first, then forward to collecting. The requisition
        // ends in the stage where it began, but its history has grown from no entries to two, and
        // that is all that tells the two visits apart.
        act: async () => [await back(), await forward()],
        after: [`${WAITING}: همکار`, COLLECTING],
        stops: true,
      },
    };
  },
});

/** The quantities that are asked about are no longer the same. */
const recounted = (kind: Kind): Kind => ({
  ...kind,
  name: `${kind.name}, counted anew meanwhile`,
  // A tick belongs to the quantity that it was made for: there is nothing to agree to.
  cases: [...(kind.cases ?? []), ...(kind.name.includes('gathered') ? [] : (['agreed'] as const))],
  // The wrapped kind's name decides what is counted: with «receipt» in it the permanent list and
  // its items are read, otherwise the collection list. Renaming a kind can therefore make this
  // look in the wrong list.
  async open(world) {
    const list = () => (kind.name.includes('receipt') ? fetchPermanentList('') : fetchCollectionList());
    // What `kind.open` returns doesn't tell the id of its requisition. So the list is read before
    // and after the opening, and the one that has been added is taken.
    const known = new Set((await list()).map(idOf));
    const opened = await kind.open(world);
    const id = (await list()).map(idOf).find((listed) => !known.has(listed)) ?? '';
    const act = async () => {
      const [line] = kind.name.includes('receipt')
        ? (await fetchReceiptItems(id)).items
        : await fetchRequisitionItems(id);
      // The first line goes from 4 to 3 while the input of the wrapped kind still says 4.
      await world.colleague('PUT', 'inv/requisitionDetail', {
        requisitionDetailId: line?.requisitionDetailId,
        qty: 3,
      });
    };
    const agreed = kind.name.includes('gathered') ? undefined : opened.after;
    // Replaces the wrapped kind's own opposite. `held` is read here, before the colleague counts,
    // because a count is no step: the history is expected to stay as it was at the opening. Once
    // agreed to, the outcome is that of the undisturbed press.
    return { ...opened, opposite: { act, after: await opened.held(), stops: true, agreed } };
  },
});

const BATCH = 'inv/collectionBatch';

/** Two requisitions that go together; `isMade`: they are a batch already. */
async function openBatch(world: World, isMade: boolean) {
  const opened = await openCollection(world, 2);
  const ids = opened.rows.map(idOf);
  // Has to come before the members are read, since the id of the batch is taken from their rows.
  if (isMade) await world.colleague('POST', BATCH, { requisitionHeaderIds: ids });
  // A requisition that has left the collection list drops out instead of being reported. So
  // `batched` gives two entries while both wait, `[false]` once one of two unbatched ones was sent
  // back, and `[]` once the batch was accepted.
  const members = async () => (await fetchCollectionList()).filter((row) => ids.includes(idOf(row)));
  const collectionBatchId = (await members())[0]?.collectionBatchId ?? '';
  return {
    ...opened,
    ids,
    batch: { batchId: collectionBatchId, members: opened.gathered },
    dissolve: () => world.colleague('PUT', `${BATCH}/dissolve`, { collectionBatchId }),
    confirm: () => world.colleague('PUT', `${BATCH}/stateChange`, { collectionBatchId }),
    /** Of those that still wait, whether they are in a batch. */
    batched: async () => (await members()).map((row) => !!row.collectionBatchId),
    // In the order of `ids`, so the first history is that of the requisition which `back` and
    // `forward` move.
    ways: () => Promise.all(ids.map(wayOf)),
  };
}

/** `isSale`: with its freight. */
const billOfLading = (isSale: boolean): Kind => ({
  name: `register the bill of lading of a ${isSale ? 'sale' : 'transfer'}`,
  writes: ['PUT inv/requisition'],
  cases: ['corrected', 'elsewhere'],
  async open(world) {
    // A transfer is made for the case; a sale is looked for among what the shipping list of the
    // new world holds already.
    if (!isSale) await openStage(world, 'shipping', fetchShippingList);
    // A sale is known by its invoice number, a transfer by having neither an order nor a return
    // behind it. Rows with a bill of lading are left out, so that the first registration is what
    // gets tried.
    const isIt = (row: RequisitionHeader) =>
      !row.billOfLanding && (isSale ? !!row.invoiceNo : !row.orderHeaderId && !row.orderHeaderReturnId);
    const row = (await fetchShippingList()).find(isIt);
    if (!row) throw new Error('Nothing waits for its bill of lading.');
    const id = idOf(row);
    const seen = transportValuesFromRow(row);
    const freight = { party: 'customer', mode: 'collect', settlement: null, carrierDetailId: null } as const;
    // `seen` is fixed at the opening and `typed` varies, so the corrected press still starts from
    // what was on the screen before the first one.
    const write =
      (values: Partial<TransportValues>): Opened['press'] =>
      (form) =>
        shippingWrites.billOfLading(
          {
            row,
            isSale,
            seen: billOfLadingOf({ ...seen, ...(isSale && { freight: NO_FREIGHT_VALUES }) }),
            typed: billOfLadingOf({ ...(isSale && { freight }), ...values }),
          },
          form,
        );
    // The description ends in a space and `held` trims what it reads, so the case holds whether or
    // not the space is stored.
    const typed = { billOfLanding: '71', description: 'شکستنی ', transportationCost: 500 };
    // Sends an empty description unless `part` has one. After the colleague's bill «9» the
    // expected reading is therefore «9», an empty text and two nulls.
    const put = (part: object) =>
      world.colleague('PUT', 'inv/requisition', { requisitionHeaderId: id, description: '', ...part });
    return {
      press: write(typed),
      // Should the row have left the shipping list, the fallback object makes all four values
      // undefined, which matches none of the expected readings.
      held: async () => {
        const { billOfLanding, description, transportationCost, transporterCompanyName } =
          (await fetchShippingList()).find((one) => idOf(one) === id) ?? {};
        return [billOfLanding, description?.trim(), transportationCost, transporterCompanyName];
      },
      after: ['71', 'شکستنی', 500, null],
      corrected: { press: write({ ...typed, billOfLanding: '72' }), after: ['72', 'شکستنی', 500, null] },
      opposite: { act: () => put({ billOfLanding: '9' }), after: ['9', '', null, null], stops: true },
      elsewhere: {
        // The colleague gives the very bill number that the user types, and a transporter that the
        // user leaves alone. Both must survive: «71» and «تندر» stand beside the user's own
        // description and 500.
        act: () => put({ billOfLanding: '71', transporterCompanyName: 'تندر' }),
        after: ['71', 'شکستنی', 500, 'تندر'],
      },
    };
  },
});

/** `isRivalled`: a colleague registers it in the same words, but with another quantity. */
const register = (isRivalled: boolean): Kind => ({
  name: `register a receipt${isRivalled ? ' that a colleague registers otherwise' : ''}`,
  writes: [STEP],
  cases: ['corrected'],
  async open(world) {
    const { id, row, lines, held, back, count, forward } = await openReceipt(world);
    const write =
      (transportationCost: number): Opened['press'] =>
      (form) => {
        // Starts from the row's own transport values, so that what isn't typed here is sent as it
        // was seen.
        const values = { ...transportValuesFromRow(row), description: 'سالم', transportationCost };
        return receiptWrites.register({ row, round: 0, lines, values }, form);
      };
    const received = `${RECEIVED}: سالم`;
    return {
      press: write(500),
      // The cost is added because the history doesn't show it: registering with 500 and correcting
      // to 700 leave the same single entry, and the last value alone tells them apart.
      held: async () => [...(await held()), (await fetchRequisitionById(id)).transportationCost],
      after: [received, 500],
      corrected: { press: write(700), after: [received, 700] },
      opposite: isRivalled
        ? {
            // Counted first, then registered in the user's words and with the user's cost. The
            // reading is `[received, 500]`, exactly as after the user's own press; the first
            // line's 3 instead of 4 is the difference.
            act: async () => [
              await count(lines[0], 3),
              await forward({ description: 'سالم', transportationCost: 500 }),
            ],
            after: [received, 500],
            stops: true,
          }
        : { act: back, after: [`${ARRIVED}: همکار`, null], stops: true },
    };
  },
});

/** `isRenumbered`: its sender corrects the bill number that it was found by. */
const receive = (isRenumbered: boolean): Kind => ({
  name: `receive for the time being${isRenumbered ? ' what has another number by then' : ''}`,
  writes: [STEP],
  cases: isRenumbered ? ['agreed'] : [],
  async open(world) {
    const sender = await openStage(world, 'shipping', fetchShippingList);
    const giveBill = (billOfLanding: string) =>
      world.colleague('PUT', 'inv/requisition', { requisitionHeaderId: sender.id, billOfLanding });
    // Giving the bill is what makes it arrive, so it has to precede the search. It also leaves the
    // first entry in the history.
    await giveBill('71');
    const [found] = await fetchBills('71', '');
    if (!found) throw new Error('Nothing has arrived.');
    // Not every service repeats the number that was searched.
    const { billOfLanding: _, ...row } = found;
    // Taken from what the search found, while `giveBill` goes on writing to the sender's id.
    const id = idOf(row);
    const { items: lines } = await fetchReceiptItems(id);
    // Gives a reason in both directions, unlike `forward` of `openStage`, so both of the
    // colleague's steps can be told from the user's.
    const move = (stateForward: boolean) =>
      world.colleague('PUT', 'inv/requisition/stateChange', {
        requisitionHeaderId: id,
        stateForward,
        description: 'همکار',
      });
    const after = [ARRIVED, `${TO_BE_COUNTED}: سالم`];
    return {
      // The number is passed by itself, as the row has lost it above. The round is 1 and not 0
      // because the arrival is in the history already.
      press: (form) => receiptWrites.receive({ row, bill: '71', lines, round: 1, description: 'سالم' }, form),
      held: () => wayOf(id),
      after,
      opposite: isRenumbered
        ? { act: () => giveBill('72'), after: [ARRIVED], stops: true, agreed: after }
        : {
            // It stands in the same list again, for a reason.
            act: async () => [await move(true), await move(false)],
            after: [ARRIVED, `${TO_BE_COUNTED}: همکار`, `${ARRIVED}: همکار`],
            stops: true,
          },
    };
  },
});

const KINDS: Kind[] = [
  accept(false),
  accept(true),
  recounted(accept(false)),
  recounted(accept(true)),
  {
    name: 'return a collection',
    writes: [STEP],
    cases: ['corrected'],
    async open(world) {
      const { row, held, forward } = await openCollection(world);
      const write = (description: string) => (form: Opening) =>
        collectionWrites.return({ row, round: 0, description }, form);
      return {
        press: write('کسری'),
        held,
        after: [`${WAITING}: کسری`],
        corrected: { press: write('شکسته'), after: [`${WAITING}: شکسته`] },
        opposite: { act: forward, after: [COLLECTED], stops: true },
      };
    },
  },
  {
    name: 'accept several, each by itself',
    writes: [STEP],
    async open(world) {
      // No batch is made: the two are accepted one by one. After the colleague takes the first
      // back, the second is still expected to go through.
      const { gathered, ways, back } = await openBatch(world, false);
      return {
        async press(form) {
          // Failures come back in the reply, so they are turned into an error here; otherwise the
          // press would look like a success.
          const { failed } = await collectionWrites.acceptEach(gathered, form);
          if (failed.length) throw new Error(failed[0]?.message);
        },
        held: ways,
        after: [[COLLECTED], [COLLECTED]],
        opposite: { act: back, after: [[`${WAITING}: همکار`], [COLLECTED]], stops: true },
      };
    },
  },
  {
    name: 'make a batch',
    writes: [`POST ${BATCH}`],
    async open(world) {
      // Sending the first back takes it off the list, which is why one `false` is expected then
      // and not two.
      const { ids, batched, back } = await openBatch(world, false);
      return {
        press: (form) => collectionWrites.createBatch(ids, form),
        held: batched,
        after: [true, true],
        opposite: { act: back, after: [false], stops: true },
      };
    },
  },
  {
    name: 'take a batch apart',
    writes: [`PUT ${BATCH}/dissolve`],
    async open(world) {
      // `confirm` moves both on, so neither waits any more and the reading is empty. After the
      // user's own press both still wait, outside a batch.
      const { batch, batched, confirm } = await openBatch(world, true);
      return {
        press: (form) => collectionWrites.dissolveBatch(batch, form),
        held: batched,
        after: [false, false],
        opposite: { act: confirm, after: [], stops: true },
      };
    },
  },
  {
    name: 'accept a batch',
    writes: [`PUT ${BATCH}/stateChange`],
    async open(world) {
      // Dissolving isn't a step of the requisitions: both histories are expected to stay empty.
      const { batch, ways, dissolve } = await openBatch(world, true);
      return {
        press: (form) => collectionWrites.confirmBatch(batch, form),
        held: ways,
        after: [[COLLECTED], [COLLECTED]],
        opposite: { act: dissolve, after: [[], []], stops: true },
      };
    },
  },
  billOfLading(false),
  billOfLading(true),
  {
    name: 'describe an invoice',
    writes: ['PUT sal/order'],
    cases: ['corrected'],
    async open(world) {
      const orderHeaderId = (await fetchShippingList()).find((row) => row.invoiceNo)?.orderHeaderId ?? '';
      const read = async () => (await fetchOrderForPrint(orderHeaderId)).factorDescription ?? '';
      // Read once, before the press, so a description that the colleague writes later differs from
      // what was seen.
      const seen = { factorDescription: await read() };
      const write = (factorDescription: string) => (form: Opening) =>
        shippingWrites.factorDescription({ orderHeaderId, seen, typed: { factorDescription } }, form);
      return {
        press: write('نو'),
        held: read,
        after: 'نو',
        corrected: { press: write('نوتر'), after: 'نوتر' },
        opposite: {
          act: () => world.colleague('PUT', 'sal/order', { orderHeaderId, factorDescription: 'همکار' }),
          after: 'همکار',
          stops: true,
        },
      };
    },
  },
  receive(false),
  receive(true),
  register(false),
  register(true),
  recounted(register(false)),
  {
    name: 'send a receipt back',
    writes: [STEP],
    async open(world) {
      const { row, lines, held, forward } = await openReceipt(world);
      return {
        press: (form) => receiptWrites.return({ row, round: 0, lines, description: 'کسری' }, form),
        held,
        after: [`${ARRIVED}: کسری`],
        opposite: { act: forward, after: [RECEIVED], stops: true },
      };
    },
  },
  {
    name: 'call off initial stock',
    writes: ['POST inv/requisition/del'],
    async open(world) {
      const row = (await fetchPermanentList('')).find(isInitialStock);
      if (!row) throw new Error('No initial stock waits.');
      const id = idOf(row);
      const { items: lines } = await fetchReceiptItems(id);
      return {
        press: (form) => receiptWrites.cancel({ row, round: 0, lines }, form),
        // Calling it off and accepting it both take the row off the list, so the first value is
        // false either way. The history decides: empty after the first, one entry after the
        // second.
        held: async () => [(await fetchPermanentList('')).some((one) => idOf(one) === id), await wayOf(id)],
        after: [false, []],
        opposite: {
          act: () =>
            world.colleague('PUT', 'inv/requisition/stateChange', {
              requisitionHeaderId: id,
              stateForward: true,
            }),
          after: [false, [RECEIVED]],
          stops: true,
        },
      };
    },
  },
];

simulate(KINDS);

/**
 * The field and the move have to concern the same requisition, since the test expects a count that
 * is on its way to hold the move up.
 */
type Counting = { quantity: Field<number>; move: Opened['press']; quantities: () => Promise<unknown> };
const COUNTS: [string, (world: World) => Promise<Counting>][] = [
  [
    'a collection',
    async (world) => {
      const { row, lines, gathered, quantities } = await openCollection(world);
      return {
        quantity: fieldOf(collectedQuantity, { row, line: lines[0] as RequisitionDetail }),
        // The spread comes last and brings the same row with its lines and picked quantities. It
        // has no round, so 0 stays.
        move: (form) => collectionWrites.accept({ row, round: 0, ...gathered[0] }, form),
        quantities,
      };
    },
  ],
  [
    'a batch',
    async (world) => {
      const { row, lines, batch, quantities } = await openBatch(world, true);
      return {
        quantity: fieldOf(collectedQuantity, { row, line: lines[0] as RequisitionDetail }),
        // The members in `batch` were read at the opening and still say 4 after the field has
        // stored 3.
        move: (form) => collectionWrites.confirmBatch(batch, form),
        quantities,
      };
    },
  ],
  [
    'a receipt',
    async (world) => {
      const { row, lines, quantities } = await openReceipt(world);
      const values = transportValuesFromRow(row);
      return {
        quantity: fieldOf(receivedQuantity, { row, line: lines[0] as RequisitionDetail }),
        move: (form) => receiptWrites.register({ row, round: 0, lines, values }, form),
        quantities,
      };
    },
  ],
];

describe.each(COUNTS)('%s does not move on', (_, open) => {
  test.each([
    ['late', 'در راه باشد'],
    ['cut', 'ارتباط برقرار نیست'],
  ] as const)('while a count is %s', async (fate, told) => {
    const world = await createWorld();
    const { quantity, move, quantities } = await open(world);
    // Strikes the count alone; the step itself could get through. If the move is refused, it is
    // because of the count.
    world.befall(fate, [LINE]);
    // The field starts from the 4 that was seen. The next press follows at once, while this count
    // is still unsettled.
    quantity.change({ text: '3', value: 3 }, { seen: 4 });
    await expect(move({})).rejects.toThrow(told);
    if (fate === 'late') await world.arriveLate();
    else world.reconnect();
    // By then it isn't what was seen any more.
    await expect(move({})).rejects.toThrow('«');
    // The typed 3 has been stored in both fates, and the second line has kept its 4.
    expect(await quantities()).toEqual([3, 4]);
  });
});

type Counted = { id: string; row: RequisitionHeader; lines: readonly RequisitionDetail[] };

/** A screen with the quantity of one line, and a button that moves the requisition on. */
const countingScreen = (
  { id, row, lines: [line] }: Counted,
  quantity: typeof receivedQuantity,
  readLines: () => Promise<readonly RequisitionDetail[]>,
) => ({
  record: ['requisition', id],
  // The lines and the history are read together: the sheets take the round from the length of the
  // one and the quantities from the other.
  read: async () => ({ lines: await readLines(), way: await fetchRequisitionStateHistory(id) }),
  // The keys are the names that `fields`, `does`, `agreesTo` and `isOpen` refer to, so they have
  // to be renamed together. While the history is empty, the state is undefined.
  cellsOf: (now: { lines: readonly RequisitionDetail[]; way: readonly { toState?: string | null }[] }) => ({
    تعداد: now.lines[0]?.qty,
    وضعیت: now.way.at(-1)?.toState,
  }),
  fields: [
    {
      cell: 'تعداد',
      texts: ['1', '3', '4', ''],
      // Built from the line of the opening, not from the latest reading, so the field keeps to the
      // same line whatever is read later.
      field: () => fieldOf(quantity, { row, line: line as RequisitionDetail }),
    },
  ],
});
/** What its user agrees to, and what is written before. */
const movesOn = (id: string, state: string) => ({
  does: { وضعیت: state },
  agreesTo: ['تعداد'],
  onceWritten: ['requisition', id],
});

simulateAtRandom([
  {
    name: 'a receipt',
    async open(world) {
      const receipt = await openReceipt(world);
      const { id, row, lines, count, forward } = receipt;
      const line = lines[0] as RequisitionDetail;
      return groundOf({
        ...countingScreen(receipt, receivedQuantity, async () => (await fetchReceiptItems(id)).items),
        sheets: [
          {
            ...movesOn(id, RECEIVED),
            name: 'register',
            // Lines and round come from the screen as it is when pressed, so what is sent is what
            // its user could see. After one step in the history the round is 1.
            press: ({ screen }, form) =>
              receiptWrites.register(
                { row, round: screen.way.length, lines: screen.lines, values: transportValuesFromRow(row) },
                form,
              ),
          },
        ],
        colleague: {
          // The user never types 2, so this value can be told from theirs. Counting back to 4
          // restores the first quantity, which is also among the texts that the user may type.
          counts: () => count(line, 2),
          'counts back': () => count(line, 4),
          registers: () => forward(),
        },
      });
    },
  },
  {
    name: 'a collection',
    async open(world) {
      const collection = await openCollection(world);
      const { id, row, lines, count, back, forward } = collection;
      const line = lines[0] as RequisitionDetail;
      return groundOf({
        ...countingScreen(collection, collectedQuantity, () => fetchRequisitionItems(id)),
        // An empty history and one that ends in waiting or collecting count as open too. Taken
        // back and moved on once, it is at collecting and still open.
        isOpen: ({ وضعیت }) => وضعیت !== COLLECTED,
        sheets: [
          {
            ...movesOn(id, COLLECTED),
            name: 'accept',
            // The picked quantities are made from the lines on the screen at each press, so a
            // count that was read again since is included.
            press: ({ screen }, form) =>
              collectionWrites.accept(
                {
                  row,
                  round: screen.way.length,
                  picked: pickedOf(screen.lines),
                },
                form,
              ),
          },
        ],
        colleague: {
          counts: () => count(line, 2),
          'counts back': () => count(line, 4),
          'takes it back': back,
          'moves it on': () => forward(),
        },
      });
    },
  },
]);
