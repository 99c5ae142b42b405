/*
 * Plays the writes of a sale against a simulated service: starting it, editing its lines, customer
 * and description, moving it between states, registering a purchase and deleting it. openSale
 * prepares a draft through the colleague's requests and returns the actions and reads that the
 * cases share. The first table goes to simulate; a second one covers fields that are written one
 * by one, where a failed write has to give way to the next value. Single tests follow for
 * sequences that need their own order of events, and a random simulation of one sale ends the
 * file.
 */
import type { AxiosAdapter } from 'axios';
import { api } from '@/core/http/services';
import type { FieldKind } from '@/core/writes/field';
import { fieldOf, settleFields, writeField } from '@/core/writes/fields';
import type { Opening } from '@/core/writes/write';
import { ORDER_STATE, type OrderStateKey } from '@/features/orders/orderState';
import { allocation } from '@/features/sales/invoice/allocationWrites';
import {
  fetchAllBuyers,
  fetchInvoiceHeader,
  fetchInvoiceLines,
  fetchInvoiceSummary,
  searchItems,
  updateTotals,
} from '@/features/sales/invoice/api';
import { lineCells, valuesOf } from '@/features/sales/invoice/lines/writes';
import type { Discount, InvoiceLine, LineValues } from '@/features/sales/invoice/records';
import {
  bulkAllocationBody,
  changeBuyerBody,
  deleteInvoiceBody,
  finalizeBody,
  issueProformaBody,
  payableOf,
  percentText,
  returnToDraftBody,
} from '@/features/sales/invoice/rules';
import { buyerOf, discountOnWhole, invoiceWrites } from '@/features/sales/invoice/writes';
import { SALE_KINDS, type SaleKind } from '@/features/sales/kinds';
import { createBuyer, searchBuyers } from '@/features/sales/newSale/api';
import { correctCustomer } from '@/features/sales/newSale/customerCorrection';
import { EMPTY_NEW_CUSTOMER, invoiceForWalkIn, newBuyerBody } from '@/features/sales/newSale/rules';
import { newSaleWrites } from '@/features/sales/newSale/writes';
import { createPaymentHeader } from '@/features/sales/payment/api';
import { fetchPendingInvoices } from '@/features/sales/saleList/queries';
import { SUPPLIERS } from '../books/customers';
import { PAYMENT_TERMS } from '../books/payments';
import { WAREHOUSES } from '../books/warehouses';
import { PROVINCES } from '../public/routes';
import { editOf, groundOf } from './random/ground';
import { simulateAtRandom } from './random/user';
import { type Kind, type Opened, simulate } from './simulate';
import { createWorld, type World } from './world';

/**
 * The order of the list matters: the expected texts take the first warehouse for 'انبار مرکزی' and
 * the second for 'انبار فروشگاه'.
 */
const [CENTRAL, SHOP] = WAREHOUSES;
/** Of 10,000,000 Rial each, less five per cent where nobody gives another discount. */
const PAD = 'dev-msbi-4';
const NAMES = new Map<string, string>(WAREHOUSES.map((one) => [one.warehouseId, one.warehouseName]));
const WALK_IN = { ...EMPTY_NEW_CUSTOMER, walkInName: 'ناصر', mobileNumber: '09350000099', address: 'یزد' };

/**
 * The discount is the amount for the whole line, not for one piece. An untouched line of four
 * reads '4 × 10000000 − 2000000 انبار مرکزی: 4', as five per cent of 40,000,000 is 2,000,000.
 * Without an allocation the trim removes the space left at the end.
 */
const textOf = ({ qty, price, discount, warehouseQty }: InvoiceLine) =>
  `${qty} × ${price} − ${discount} ${warehouseQty ?? ''}`.trim();

/** A draft of four pads, of which the central warehouse gives `allocated`. */
async function openSale({ colleague }: World, allocated = 4, kind: SaleKind = 'goods') {
  const { data } = await colleague<{ list: [{ orderHeaderId: string }] }>(
    'POST',
    'sal/order',
    invoiceForWalkIn(WALK_IN, kind),
  );
  const [{ orderHeaderId }] = data.list;
  // Goods use the fixed pad, on whose price the expected sums rest. For another kind the first
  // item that the search returns is taken, so those cases compare states and not amounts.
  const item =
    kind === 'goods' ? PAD : (await searchItems('', 1, undefined, kind)).list[0]?.marketSourceBaseItemId;
  const add = (orderQty: number) =>
    colleague('POST', `sal/order/${orderHeaderId}`, { marketSourceBaseItemId: item, orderQty });
  await add(4);
  const lines = async () => (await fetchInvoiceLines(orderHeaderId)).rows;
  // The id is read once, after the first add. allocate and patch keep aiming at this first line,
  // however many lines a case adds later.
  const orderDetailId = (await lines())[0]?.orderDetailId;
  const allocate = (qty: number, { warehouseId }: { warehouseId: string } = CENTRAL) =>
    colleague('POST', 'sal/assignment', { orderDetailId, warehouseId, qty });
  if (allocated) await allocate(allocated);
  // The line is read again after the allocation, because it stands for what the seller has on the
  // screen. Read earlier, it would lack the warehouse quantity, and the seller's own starting
  // point would look like a colleague's change.
  const [line] = await lines();
  if (!line) throw new Error('No line was added.');
  // The moves share one request and differ in their flags: forward with IsPreOrder issues a
  // proforma, stateForward of false takes it back, and doCancel cancels.
  const move = (body: object) => colleague('PUT', 'sal/order/orderStateChange', { orderHeaderId, ...body });
  return {
    orderHeaderId,
    line,
    lines,
    add,
    allocate,
    // Only the given fields are sent, so a colleague can change the price and leave the quantity
    // as it is.
    patch: (part: object) => colleague('PUT', 'sal/order/orderDetail', { orderDetailId, ...part }),
    // The leakage is a percentage off the whole invoice, on top of the lines' own discounts:
    // discount(5) later shows as '5٪' behind the line.
    discount: (leakage: number) =>
      colleague('PUT', 'sal/order/orderUpdateBySeller', { orderHeaderId, leakage, vat: null }),
    describe: (factorDescription: string) =>
      colleague('PUT', 'sal/order', { orderHeaderId, factorDescription }),
    issue: () => move({ stateForward: true, IsPreOrder: true, validTime: 24 }),
    revise: () => move({ stateForward: false }),
    cancel: () => move({ doCancel: true }),
    /** What its seller sees of it before it moves on. */
    seen: async () => ({
      header: await fetchInvoiceHeader(orderHeaderId),
      payable: payableOf(null, await fetchInvoiceSummary(orderHeaderId)),
    }),
    heldLines: async () => (await lines()).map(textOf),
    // The header holds the state as the service writes it. This looks up its key, such as 'draft'
    // or 'proforma', so that cases can name states; a state missing from ORDER_STATE gives
    // undefined.
    async heldState() {
      const { orderState } = await fetchInvoiceHeader(orderHeaderId);
      return (Object.keys(ORDER_STATE) as OrderStateKey[]).find((key) => ORDER_STATE[key] === orderState);
    },
  };
}

type Sale = Awaited<ReturnType<typeof openSale>>;

const purchaseOf = (orderHeaderId: string) => ({
  orderHeaderId,
  ownerSourceId: SUPPLIERS[0]?.ownerSourceId ?? '',
  warehouseId: CENTRAL.warehouseId,
  refNo: 'F-1',
  factorDescription: '',
  category: SALE_KINDS.goods.category,
});

/**
 * The typed values go through the seller's write, the patches straight to the service as request
 * fields. That is why the same quantity is qty in one and orderQty in the other. The after texts
 * describe the whole line, including what the service recalculates.
 */
type FieldChange = {
  typed: Partial<LineValues>;
  after: string;
  corrected: { typed: Partial<LineValues>; after: string };
  /** What a colleague gives the same field, and another one. */
  opposite: { patch: object; after: string };
  /**
   * Left out for the percentage off, and lineKind then leaves the case 'elsewhere' out as well.
   */
  elsewhere?: { patch: object; after: string };
};

/**
 * A worked example for the quantity: typing 3 gives 30,000,000 less five per cent, so 1,500,000
 * off, and the allocation follows down to 3. If a colleague sets the price to 1000 meanwhile, both
 * changes hold and the line reads '3 × 1000 − 150'. A fixed discount of 900, in contrast, stays
 * 900 when the quantity falls to 3.
 */
const lineKind = (name: string, { typed, after, corrected, opposite, elsewhere }: FieldChange): Kind => ({
  name: `change the ${name} of a line`,
  writes: ['PUT sal/order/orderDetail'],
  cases: elsewhere ? ['corrected', 'elsewhere'] : ['corrected'],
  async open(world) {
    const { orderHeaderId, line, patch, heldLines } = await openSale(world);
    // The seen values come from the line at opening for the correction too. A correction is thus
    // typed over the original screen, not over the result of the first press.
    const write = (values: Partial<LineValues>) => (form: Opening) =>
      invoiceWrites.changeLine({ orderHeaderId, line, seen: valuesOf(line), typed: values }, form);
    return {
      press: write(typed),
      held: heldLines,
      after: [after],
      corrected: { press: write(corrected.typed), after: [corrected.after] },
      opposite: { act: () => patch(opposite.patch), after: [opposite.after], stops: true },
      elsewhere: elsewhere && { act: () => patch(elsewhere.patch), after: [elsewhere.after] },
    };
  },
});

type StateChange = Pick<Opened, 'press' | 'after' | 'opposite' | 'undone' | 'elsewhere'>;

/**
 * A state change supplies its own press and outcomes, while held is the state's key for all of
 * them. The change may be async, since some cases must first issue the proforma or read what the
 * seller sees.
 */
const stateKind = (
  name: string,
  cases: Kind['cases'],
  change: (sale: Sale) => StateChange | Promise<StateChange>,
  kind?: SaleKind,
): Kind => ({
  name,
  writes: ['PUT sal/order/orderStateChange'],
  cases,
  async open(world) {
    // A sale of services starts without an allocation; one of goods has its four pads allocated in
    // full.
    const sale = await openSale(world, kind === 'service' ? 0 : 4, kind);
    return { held: sale.heldState, ...(await change(sale)) };
  },
});

const KINDS: Kind[] = [
  {
    name: 'start a sale',
    writes: ['POST sal/order'],
    cases: ['corrected', 'elsewhere'],
    async open({ colleague }) {
      // Pending invoices from the fixtures are remembered before anything starts, so held lists
      // only the sales made by this case.
      const old = new Set((await fetchPendingInvoices(undefined, 'goods')).map((row) => row.orderHeaderId));
      const body = invoiceForWalkIn(WALK_IN);
      const start = () => colleague('POST', 'sal/order', body);
      // The name tells the first press from its correction. A colleague's sale has the same body
      // as the first press, yet it isn't taken for it: two sales of one name are expected to stand
      // side by side.
      const write = (fullName: string) => (form: Opening) =>
        newSaleWrites.addSale({ body: { ...body, fullName }, kind: 'goods' }, form);
      return {
        press: write('ناصر'),
        held: async () =>
          (await fetchPendingInvoices(undefined, 'goods'))
            .filter((row) => !old.has(row.orderHeaderId))
            .map((row) => row.ownerBusinessName),
        after: ['ناصر'],
        corrected: { press: write('ناصری'), after: ['ناصری'] },
        opposite: { act: start, after: ['ناصر', 'ناصر'], stops: false },
        elsewhere: { act: start, after: ['ناصر', 'ناصر'] },
      };
    },
  },
  {
    name: 'define a customer',
    writes: ['POST shop/buyer'],
    cases: ['corrected'],
    async open({ colleague }) {
      const values = {
        ...EMPTY_NEW_CUSTOMER,
        firstName: 'نوید',
        lastName: 'یزدانی',
        nationalCode: '0012345678',
        mobileNumber: '09350000077',
        cityId: PROVINCES[0]?.cities[0]?.id ?? null,
      };
      // mobiles gathers the numbers tried on this form, without doubles. The first press gives
      // one; the correction gives both, so a customer made under the first number can be found
      // while the second is being written.
      const write = (mobileNumber: string) => (form: Opening) =>
        newSaleWrites.addBuyer(
          {
            kind: 'private',
            values: { ...values, mobileNumber },
            mobiles: [...new Set([values.mobileNumber, mobileNumber])],
          },
          form,
        );
      return {
        press: write(values.mobileNumber),
        // The search text is one digit short and so matches both 09350000077 and 09350000078. Had
        // the correction left a second customer behind, the list would show two numbers instead of
        // one.
        held: async () => (await searchBuyers(1, '0935000007', 1)).list.map((row) => row.mobileNumber),
        after: ['09350000077'],
        corrected: { press: write('09350000078'), after: ['09350000078'] },
        // The service knows a customer by the number.
        opposite: {
          act: () => colleague('POST', 'shop/buyer', newBuyerBody('private', values)),
          after: ['09350000077'],
          stops: true,
        },
      };
    },
  },
  {
    name: 'add a line',
    writes: ['POST sal/order/*', 'PUT sal/order/orderDetail'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { orderHeaderId, add, lines } = await openSale(world);
      const write = (orderQty: number) => (form: Opening) =>
        invoiceWrites.addLine({ orderHeaderId, marketSourceBaseItemId: PAD, orderQty }, form);
      return {
        press: write(2),
        // The draft already has a line of 4, so a press for 2 gives [4, 2]. A colleague's equal
        // line isn't taken for the seller's, hence [4, 2, 2]; their line of 1 comes before the
        // seller's, hence [4, 1, 2].
        held: async () => (await lines()).map(({ qty }) => qty),
        after: [4, 2],
        corrected: { press: write(3), after: [4, 3] },
        opposite: { act: () => add(2), after: [4, 2, 2], stops: false },
        elsewhere: { act: () => add(1), after: [4, 1, 2] },
      };
    },
  },
  lineKind('quantity', {
    typed: { qty: 3 },
    after: '3 × 10000000 − 1500000 انبار مرکزی: 3',
    corrected: { typed: { qty: 2 }, after: '2 × 10000000 − 1000000 انبار مرکزی: 2' },
    opposite: { patch: { orderQty: 1 }, after: '1 × 10000000 − 500000 انبار مرکزی: 1' },
    elsewhere: { patch: { price: 1000 }, after: '3 × 1000 − 150 انبار مرکزی: 3' },
  }),
  lineKind('price', {
    typed: { price: 900 },
    after: '4 × 900 − 180 انبار مرکزی: 4',
    corrected: { typed: { price: 800 }, after: '4 × 800 − 160 انبار مرکزی: 4' },
    opposite: { patch: { price: 1000 }, after: '4 × 1000 − 200 انبار مرکزی: 4' },
    elsewhere: { patch: { orderQty: 3 }, after: '3 × 900 − 135 انبار مرکزی: 3' },
  }),
  lineKind('discount', {
    typed: { discount: { amount: 900 } },
    after: '4 × 10000000 − 900 انبار مرکزی: 4',
    corrected: { typed: { discount: { amount: 800 } }, after: '4 × 10000000 − 800 انبار مرکزی: 4' },
    opposite: { patch: { discount: 700 }, after: '4 × 10000000 − 700 انبار مرکزی: 4' },
    elsewhere: { patch: { orderQty: 3 }, after: '3 × 10000000 − 900 انبار مرکزی: 3' },
  }),
  lineKind('percentage off', {
    typed: { discount: { percent: 10 } },
    after: '4 × 10000000 − 4000000 انبار مرکزی: 4',
    corrected: {
      typed: { discount: { percent: 20 } },
      after: '4 × 10000000 − 8000000 انبار مرکزی: 4',
    },
    opposite: { patch: { discount: 700 }, after: '4 × 10000000 − 700 انبار مرکزی: 4' },
  }),
  {
    name: 'delete a line',
    writes: ['DELETE sal/order/orderDetail'],
    cases: ['elsewhere'],
    async open(world) {
      const { orderHeaderId, line, add, issue, lines } = await openSale(world);
      // A second line remains after the deletion, so [2] shows that the right one has gone and not
      // merely that something has.
      await add(2);
      return {
        press: (form) => invoiceWrites.deleteLine({ orderHeaderId, line }, form),
        held: async () => (await lines()).map(({ qty }) => qty),
        after: [2],
        // The lines of a proforma are fixed.
        opposite: { act: issue, after: [4, 2], stops: true },
        elsewhere: { act: () => add(1), after: [2, 1] },
      };
    },
  },
  {
    name: 'allocate many lines',
    writes: ['POST sal/assignment/multilist'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      // The sale starts unallocated and gets lines of 4, 2 and 1. The range covers rows 1 to 2, so
      // the third must stay null.
      const { orderHeaderId, add, allocate, patch, lines } = await openSale(world, 0);
      await add(2);
      await add(1);
      // Read after the last add, because the range counts rows and the write needs the lines that
      // those rows stand for.
      const seen = await lines();
      const write = (warehouseId: string) => (form: Opening) =>
        invoiceWrites.bulkAllocate(
          {
            allocation: bulkAllocationBody(orderHeaderId, [
              { fromRowNumber: '1', toRowNumber: '2', warehouseId },
            ]),
            lines: seen,
            warehouseNames: NAMES,
          },
          form,
        );
      return {
        press: write(CENTRAL.warehouseId),
        held: async () => (await lines()).map(({ warehouseQty }) => warehouseQty),
        after: ['انبار مرکزی: 4', 'انبار مرکزی: 2', null],
        corrected: {
          press: write(SHOP.warehouseId),
          after: ['انبار فروشگاه: 4', 'انبار فروشگاه: 2', null],
        },
        opposite: { act: () => allocate(1, SHOP), after: ['انبار فروشگاه: 1', null, null], stops: true },
        elsewhere: { act: () => patch({ price: 5 }), after: ['انبار مرکزی: 4', 'انبار مرکزی: 2', null] },
      };
    },
  },
  {
    name: 'change the customer',
    writes: ['PUT sal/order/changeBuyer'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { orderHeaderId, describe: note } = await openSale(world);
      const buyers = await fetchAllBuyers();
      // Customers are addressed by their place in the fetched list, which has to hold at least
      // two: place 0 for the press, place 1 for the correction and the colleague.
      const bodyFor = (place: number) => {
        const buyer = buyers[place];
        if (!buyer) throw new Error('Too few customers.');
        return changeBuyerBody(orderHeaderId, buyer, null);
      };
      const write = (place: number) => (form: Opening) => {
        const body = bodyFor(place);
        // What was typed is derived from the body itself, so the two can't disagree. The seen
        // buyer is empty, since the sale was started for a walk-in.
        const typed = buyerOf(body.ownerNetworkId, body.warehouseId);
        return invoiceWrites.changeBuyer({ body, seen: buyerOf(null, null), typed }, form);
      };
      return {
        press: write(0),
        // The holder is given as a place in the same list, and would be -1 for someone not in it.
        // The description is held alongside, to show that a colleague's note survives the change
        // of customer.
        held: async () => {
          const { ownerNetworkId, factorDescription } = await fetchInvoiceHeader(orderHeaderId);
          return [buyers.findIndex((one) => one.shopNetworkId === ownerNetworkId), factorDescription];
        },
        after: [0, null],
        corrected: { press: write(1), after: [1, null] },
        opposite: {
          act: () => world.colleague('PUT', 'sal/order/changeBuyer', bodyFor(1)),
          after: [1, null],
          stops: true,
        },
        elsewhere: { act: () => note('یادداشت'), after: [0, 'یادداشت'] },
      };
    },
  },
  {
    name: 'describe an invoice',
    writes: ['PUT sal/order'],
    cases: ['corrected', 'undone', 'elsewhere'],
    async open(world) {
      const { orderHeaderId, describe: note, patch } = await openSale(world);
      const write = (factorDescription: string) => (form: Opening) =>
        invoiceWrites.saveDescription(
          { orderHeaderId, seen: { factorDescription: '' }, typed: { factorDescription } },
          form,
        );
      // The first value ends in a space, yet 'نو' is expected back. An empty description likewise
      // comes back as null, so the write has to recognise its own value in either form.
      return {
        press: write('نو '),
        held: async () => (await fetchInvoiceHeader(orderHeaderId)).factorDescription,
        after: 'نو',
        corrected: { press: write('نوتر'), after: 'نوتر' },
        opposite: { act: () => note('دیگر'), after: 'دیگر', stops: true },
        undone: { act: () => note(''), after: null },
        elsewhere: { act: () => patch({ price: 5 }), after: 'نو' },
      };
    },
  },
  stateKind(
    'issue a proforma',
    ['undone', 'elsewhere'],
    async ({ orderHeaderId, seen, discount, revise, describe: note }) => {
      // The header and the sum are read before a colleague can act. A discount of five per cent
      // then changes the sum, and the press must stop with the invoice still a draft; a mere note
      // must not stop it.
      const shown = await seen();
      const body = issueProformaBody(orderHeaderId, 24, await fetchInvoiceSummary(orderHeaderId));
      return {
        press: (form) => invoiceWrites.issueProforma({ body, seen: shown }, form),
        after: 'proforma',
        // The customer would pay another sum than the seller was shown.
        opposite: { act: () => discount(5), after: 'draft', stops: true },
        undone: { act: revise, after: 'draft' },
        elsewhere: { act: () => note('یادداشت'), after: 'proforma' },
      };
    },
  ),
  stateKind(
    'take a proforma back',
    ['undone', 'elsewhere'],
    async ({ orderHeaderId, issue, cancel, describe: note }) => {
      // The proforma has to exist before the header is read, so that the seller has seen the state
      // which they are taking back. Otherwise the move would start from a draft.
      await issue();
      const seen = { header: await fetchInvoiceHeader(orderHeaderId), plan: null };
      const body = returnToDraftBody(orderHeaderId, ORDER_STATE.proforma);
      return {
        press: (form) => invoiceWrites.returnToDraft({ body, seen }, form),
        after: 'draft',
        opposite: { act: cancel, after: 'canceled', stops: true },
        undone: { act: issue, after: 'proforma' },
        elsewhere: { act: () => note('یادداشت'), after: 'draft' },
      };
    },
  ),
  stateKind(
    'confirm a service',
    ['agreed'],
    async ({ orderHeaderId, seen, patch }) => {
      const shown = await seen();
      // A service uses the same write as a proforma but with the finalizing body, and it too ends
      // in 'proforma'. When a colleague changes the price, the press stops at 'draft' until the
      // seller agrees to the new sum.
      const body = finalizeBody(orderHeaderId, ORDER_STATE.draft);
      return {
        press: (form) => invoiceWrites.issueProforma({ body, seen: shown }, form),
        after: 'proforma',
        // The customer would pay another sum than the seller has seen.
        opposite: { act: () => patch({ price: 5 }), after: 'draft', stops: true, agreed: 'proforma' },
      };
    },
    'service',
  ),
  stateKind('delete an invoice', ['agreed'], async ({ orderHeaderId, lines, add }) => {
    const body = deleteInvoiceBody(orderHeaderId, ORDER_STATE.draft);
    // The lines belong to what was seen, so a line added by a colleague stops the deletion. After
    // agreement the invoice is held as 'canceled': it keeps a header and a state.
    const seen = { header: await fetchInvoiceHeader(orderHeaderId), lines: await lines() };
    return {
      press: (form) => invoiceWrites.deleteInvoice({ body, seen }, form),
      after: 'canceled',
      opposite: { act: () => add(1), after: 'draft', stops: true, agreed: 'canceled' },
    };
  }),
  {
    name: 'register a purchase',
    writes: ['POST sal/order/purchaseOrder'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { orderHeaderId, lines, patch } = await openSale(world);
      const seen = await lines();
      const purchase = purchaseOf(orderHeaderId);
      const write = (refNo: string) => (form: Opening) =>
        invoiceWrites.registerPurchase({ purchase: { ...purchase, refNo }, lines: seen }, form);
      return {
        press: write('F-1'),
        // The summary tells just whether there is a purchase, not which reference it carries. The
        // first press and a colleague's purchase therefore look alike here, and it is for stops to
        // tell them apart.
        held: async () => (await fetchInvoiceSummary(orderHeaderId))?.hasPurchaseOrder,
        after: true,
        // The first one stands, and the service tells no more of it: the correction has to be refused.
        corrected: { press: write('F-2'), after: 'never' },
        opposite: {
          act: () => world.colleague('POST', 'sal/order/purchaseOrder', purchase),
          after: true,
          stops: true,
        },
        elsewhere: { act: () => patch({ price: 5 }), after: true },
      };
    },
  },
];

simulate(KINDS);

test("a colleague's proforma is not taken for the seller's own, which may be valid for another time", async () => {
  const { orderHeaderId, seen, issue } = await openSale(await createWorld());
  const shown = await seen();
  // The seller asks for 48 while the colleague's issue uses 24. The state alone would suggest that
  // the wish is fulfilled, so the write must reject and say that sum or validity may differ.
  const body = issueProformaBody(orderHeaderId, 48, await fetchInvoiceSummary(orderHeaderId));
  await issue();
  const issued = invoiceWrites.issueProforma({ body, seen: shown });
  await expect(issued).rejects.toThrow('شاید با مبلغ یا مدت اعتبار دیگری');
});

test('a sale whose customer a colleague has changed moves on only when its seller has read whose it is', async () => {
  const world = await createWorld();
  const { orderHeaderId, seen, heldState } = await openSale(world);
  const shown = await seen();
  const body = issueProformaBody(orderHeaderId, 24, await fetchInvoiceSummary(orderHeaderId));
  const [buyer] = await fetchAllBuyers();
  if (!buyer) throw new Error('Nobody buys.');
  await world.colleague('PUT', 'sal/order/changeBuyer', changeBuyerBody(orderHeaderId, buyer, null));
  // Both presses share this object. The first is refused and names the new customer, the second
  // goes through with the same input, so the form is what links the refusal to the consent.
  const form = {};
  const press = () => invoiceWrites.issueProforma({ body, seen: shown }, form);
  await expect(press()).rejects.toThrow(/«مشتری» به «.+ - .+»/);
  // Checked between the presses to prove that the refusal came before the move and not after it.
  expect(await heldState()).toBe('draft');
  await press();
  expect(await heldState()).toBe('proforma');
});

test('whoever would delete a paid invoice is told at once where its payments are', async () => {
  const { colleague } = await createWorld();
  const { orderHeaderId, issue, revise, heldState } = await openSale({ colleague } as World);
  await issue();
  const plan = (paymentTermId: string | null) => createPaymentHeader(orderHeaderId, paymentTermId, null);
  // The plan is created once the proforma is issued, and the payment refers to the id of its first
  // cash row.
  const row = (await plan(PAYMENT_TERMS[0].paymentTermId))?.cash?.list?.[0];
  const payment = { orderPaymentTermId: row?.orderPaymentId, amount: '500', trackingNumber: '1' };
  await colleague('POST', 'fin/posPayment', payment);
  // The header is read anew for each press, so the second one starts from the draft. The advice
  // must change with the state: a proforma sends the seller to the payment method, a draft back to
  // the proforma first. Neither press deletes anything.
  const press = async () => {
    const header = await fetchInvoiceHeader(orderHeaderId);
    return invoiceWrites.deleteInvoice({
      body: deleteInvoiceBody(orderHeaderId, header.orderState),
      seen: { header },
    });
  };
  await expect(press()).rejects.toThrow(/ابتدا در «روش پرداخت»/);
  await revise();
  await expect(press()).rejects.toThrow(/دوباره به پیش‌فاکتور/);
  expect(await heldState()).toBe('draft');
});

/** A field that is written by itself: first one value, then another. */
type Typing = {
  writes: string;
  /** The same request reads it first. */
  isRead?: boolean;
  /**
   * Called twice for one sale: first with false for the value that fails, then with true for the
   * one that has to win.
   */
  type: (sale: Sale, isNext: boolean) => Promise<unknown>;
  after: string;
  /** What a colleague gives it, and something else of the sale. */
  opposite: { act: (sale: Sale) => Promise<unknown>; after: string };
  /**
   * Runs before the seller types, so after must show this change and the second value together.
   */
  elsewhere: (sale: Sale) => Promise<unknown>;
};

type OneLine = { orderHeaderId: string; line: InvoiceLine };

/**
 * Joins a line's cell with its two values. The name ties the types together, so a price can't be
 * given a discount's values.
 */
const typedCell = <Name extends keyof LineValues>(
  name: Name,
  first: LineValues[Name],
  next: LineValues[Name],
): Pick<Typing, 'writes' | 'type'> => ({
  writes: 'PUT sal/order/orderDetail',
  type({ orderHeaderId, line }, isNext) {
    // Indexing with a generic name loses the link between a cell and its value type, and the cast
    // restores it for fieldOf and writeField.
    const kind = lineCells[name] as FieldKind<OneLine, LineValues[Name], InvoiceLine>;
    const field = fieldOf(kind, { orderHeaderId, line });
    // Both calls give the value from the opening as seen, even though the first one may have
    // reached the service by the time of the second. The field must know its own earlier value and
    // not report it as a colleague's.
    return writeField(field, isNext ? next : first, { seen: valuesOf(line)[name] });
  },
});

/**
 * Percentage and amount meet in one result. After a colleague cuts the quantity to 3, the lines
 * come to 30,000,000 less 1,500,000, so 28,500,000. Ten per cent of that is 2,850,000 and twenty
 * per cent 5,700,000, which is why both entries expect '20٪'.
 */
const typedOnWhole = (first: Discount, next: Discount): Pick<Typing, 'writes' | 'isRead' | 'type'> => ({
  writes: 'PUT sal/order/orderUpdateBySeller',
  isRead: true,
  type: ({ orderHeaderId }, isNext) =>
    writeField(fieldOf(discountOnWhole, { orderHeaderId }), isNext ? next : first, { seen: { percent: 0 } }),
});

const fewer = ({ patch }: Sale) => patch({ orderQty: 3 });

/**
 * Each after combines the second typed value with the colleague's elsewhere. For the quantity that
 * is 2 pieces at a price of 1000: 2,000 less five per cent gives '2 × 1000 − 100'. The opposite
 * text stands without any typed value, because there the seller's write is refused. A later test
 * uses the entry 'a quantity' by its name, so renaming it breaks that test.
 */
const TYPINGS: Record<string, Typing> = {
  'a quantity': {
    ...typedCell('qty', 3, 2),
    after: '2 × 1000 − 100 انبار مرکزی: 2',
    opposite: {
      act: ({ patch }) => patch({ orderQty: 1 }),
      after: '1 × 10000000 − 500000 انبار مرکزی: 1',
    },
    elsewhere: ({ patch }) => patch({ price: 1000 }),
  },
  'a price': {
    ...typedCell('price', 900, 800),
    after: '3 × 800 − 120 انبار مرکزی: 3',
    opposite: { act: ({ patch }) => patch({ price: 1000 }), after: '4 × 1000 − 200 انبار مرکزی: 4' },
    elsewhere: fewer,
  },
  'a discount': {
    ...typedCell('discount', { amount: 900 }, { amount: 800 }),
    after: '3 × 10000000 − 800 انبار مرکزی: 3',
    opposite: { act: ({ patch }) => patch({ discount: 700 }), after: '4 × 10000000 − 700 انبار مرکزی: 4' },
    elsewhere: fewer,
  },
  'a percentage off a line': {
    ...typedCell('discount', { percent: 10 }, { percent: 20 }),
    after: '3 × 10000000 − 6000000 انبار مرکزی: 3',
    opposite: { act: ({ patch }) => patch({ discount: 700 }), after: '4 × 10000000 − 700 انبار مرکزی: 4' },
    elsewhere: fewer,
  },
  'an allocation': {
    writes: 'POST sal/assignment',
    // An allocation goes from 4 down to 3, then to 2, and the line keeps its quantity of 4. The
    // discount follows the allocated pieces: 2 × 1000 at five per cent is 100, and a colleague's
    // single piece at 10,000,000 gives 500,000.
    type: ({ orderHeaderId, line }, isNext) =>
      writeField(fieldOf(allocation, { orderHeaderId, line, warehouse: CENTRAL }), isNext ? 2 : 3, {
        seen: 4,
      }),
    after: '4 × 1000 − 100 انبار مرکزی: 2',
    opposite: { act: ({ allocate }) => allocate(1), after: '4 × 10000000 − 500000 انبار مرکزی: 1' },
    elsewhere: ({ patch }) => patch({ price: 1000 }),
  },
  'a percentage off the whole': {
    ...typedOnWhole({ percent: 10 }, { percent: 20 }),
    after: '3 × 10000000 − 1500000 انبار مرکزی: 3 − 20٪',
    opposite: { act: ({ discount }) => discount(5), after: '4 × 10000000 − 2000000 انبار مرکزی: 4 − 5٪' },
    elsewhere: fewer,
  },
  'an amount off the whole': {
    ...typedOnWhole({ amount: 2_850_000 }, { amount: 5_700_000 }),
    after: '3 × 10000000 − 1500000 انبار مرکزی: 3 − 20٪',
    opposite: { act: ({ discount }) => discount(5), after: '4 × 10000000 − 2000000 انبار مرکزی: 4 − 5٪' },
    elsewhere: fewer,
  },
};

describe.each(Object.entries(TYPINGS))('%s', (_, { writes, isRead, type, after, opposite, elsewhere }) => {
  // The lines are joined with the percentage off the whole, which is added only when it isn't
  // zero. A field of a line thus ends with its allocation, while an invoice discount ends in, for
  // example, '− 20٪'.
  async function heldBy({ orderHeaderId, heldLines }: Sale) {
    const { discountPercent } = await updateTotals(orderHeaderId, null);
    return [...(await heldLines()), ...(discountPercent ? [`${percentText(discountPercent)}٪`] : [])].join(
      ' − ',
    );
  }

  test.each(['cut', 'late'] as const)('that was %s gives way to what is typed next', async (fate) => {
    const world = await createWorld();
    const sale = await openSale(world);
    await elsewhere(sale);
    // Where the same request reads the value before writing it, one call is let pass, so that the
    // trouble hits the write and not the read.
    world.befall(fate, [writes], isRead ? 1 : 0);
    await expect(type(sale, false)).rejects.toThrow();
    // Started but not awaited, so the second value is already under way when the connection
    // returns and the late request arrives. The catch only keeps a rejection from ending the test
    // here; the check of the held text decides.
    const next = type(sale, true).catch(() => {});
    world.reconnect();
    await world.arriveLate();
    await next;
    // Fields may still be writing after their promise has ended. The held text is compared once
    // the fields of this invoice have settled, or the check could come before the last write.
    await settleFields(['invoice', sale.orderHeaderId]);
    expect(await heldBy(sale)).toBe(after);
  });

  test("leaves a colleague's, and says so", async () => {
    const sale = await openSale(await createWorld());
    await opposite.act(sale);
    // The first typing meets a value other than the one seen and has to reject, and the
    // colleague's value must still be there afterwards.
    await expect(type(sale, false)).rejects.toThrow('در این فاصله');
    expect(await heldBy(sale)).toBe(opposite.after);
  });
});

test("a line is deleted with its seller's own quantity, but not with a colleague's that they haven't read", async () => {
  const world = await createWorld();
  const own = await openSale(world);
  world.befall('late', ['PUT sal/order/orderDetail']);
  // The quantity of 3 is still on its way when the line is deleted. The seller typed it, so no
  // question is due, and when it arrives late it must not bring the line back.
  await expect(TYPINGS['a quantity']?.type(own, false)).rejects.toThrow('در راه');
  await invoiceWrites.deleteLine(own);
  await world.arriveLate();
  expect(await own.heldLines()).toEqual([]);

  // The rest still carries orderHeaderId and the line with its quantity of 4, which is what the
  // deletion takes as seen. The colleague's 60 therefore has to be named in the refusal before a
  // second press with the same form deletes the line.
  const { patch, heldLines, ...sale } = await openSale(world);
  await patch({ orderQty: 60 });
  const form = {};
  await expect(invoiceWrites.deleteLine(sale, form)).rejects.toThrow('«تعداد» به «۶۰»');
  await invoiceWrites.deleteLine(sale, form);
  expect(await heldLines()).toEqual([]);
});

test('a purchase is registered for the quantities that its seller has seen, or is asked about', async () => {
  const world = await createWorld();
  const { orderHeaderId, lines, patch } = await openSale(world);
  const purchase = purchaseOf(orderHeaderId);
  // The lines are kept from before the patch, so the seller's screen shows 4 while the service
  // holds 60. The first press must name the row and the new quantity and register nothing; the
  // second one registers the purchase.
  const seen = await lines();
  await patch({ orderQty: 60 });
  const form = {};
  const press = () => invoiceWrites.registerPurchase({ purchase, lines: seen }, form);
  await expect(press()).rejects.toThrow('«تعداد ردیف ۱» به «۶۰»');
  expect((await fetchInvoiceSummary(orderHeaderId))?.hasPurchaseOrder).toBe(false);
  await press();
  expect((await fetchInvoiceSummary(orderHeaderId))?.hasPurchaseOrder).toBe(true);
});

test('a bulk allocation whose answer was lost is known by its warehouse, whatever else a line comes from', async () => {
  const world = await createWorld();
  const open = async (allocated: number, name: string) => {
    // The line may already be partly allocated from the central warehouse, and the bulk allocation
    // always asks for the shop. The name passed in is what the write can look for in a line's
    // warehouse text.
    const { orderHeaderId, lines, allocate } = await openSale(world, allocated);
    const { warehouseId } = SHOP;
    const range = { fromRowNumber: '1', toRowNumber: '1', warehouseId };
    const seen = await lines();
    const press = () =>
      invoiceWrites.bulkAllocate({
        allocation: bulkAllocationBody(orderHeaderId, [range]),
        lines: seen,
        warehouseNames: new Map([[warehouseId, name]]),
      });
    return { press, allocate };
  };
  // One piece already comes from the central warehouse, so the line's text isn't just the shop's.
  // With the answer lost, the press still has to find its own allocation in it and resolve.
  const shared = await open(1, 'انبار فروشگاه');
  world.befall('lost', ['POST sal/assignment/multilist']);
  await shared.press();

  // A colleague has allocated the line from a warehouse of a longer name.
  const { press, allocate } = await open(0, 'انبار');
  world.befall('late', ['POST sal/assignment/multilist']);
  await expect(press()).rejects.toThrow();
  await allocate(4);
  await expect(press()).rejects.toThrow('انبار مرکزی: ۴');
});

test('a registered sale goes no further, though its seller could not read where it stands', async () => {
  const world = await createWorld();
  const { orderHeaderId } = await openSale(world);
  const stateId = ORDER_STATE.invoice;
  // The state is set through the control route, so no state change of the sale has been counted
  // when the press comes.
  await world.colleague('POST', '/control/orders', { orderHeaderId, stateId });
  // Neither the body nor the seen part knows a state. The write has to find out by itself that the
  // sale is registered, resolve, and send no further move: the count stays at 0.
  await invoiceWrites.registerSale({ body: finalizeBody(orderHeaderId, null), seen: { header: undefined } });
  expect(world.countOf(['PUT sal/order/orderStateChange'])).toBe(0);
});

test('a sale whose summary tells neither its state nor its sum goes on all the same', async () => {
  const { orderHeaderId, seen, heldState } = await openSale(await createWorld());
  const { header } = await seen();
  // The sum is taken from the totals before the adapter is replaced, so the seller has seen a real
  // sum although the summary will no longer tell one.
  const payable = payableOf(await updateTotals(orderHeaderId, null), null);
  const { adapter } = api.sal.defaults;
  // Requests still reach the simulated service; only replies from the summary's address are cut
  // down to the id. The data is a JSON string because axios parses it after the adapter has
  // returned. The missing state and sum must then count as unknown and not as changed.
  api.sal.defaults.adapter = async (config) => {
    const reply = await (adapter as AxiosAdapter)(config);
    const isSummary = /orderConfirmdList/.test(config.url ?? '');
    return isSummary ? { ...reply, data: JSON.stringify({ data: { list: [{ orderHeaderId }] } }) } : reply;
  };
  const body = issueProformaBody(orderHeaderId, 24, null);
  await invoiceWrites.issueProforma({ body, seen: { header, payable } });
  expect(await heldState()).toBe('proforma');
});

test('a payment that the seller has not seen is asked about before its sale goes back to the draft', async () => {
  const world = await createWorld();
  const { orderHeaderId, issue, heldState } = await openSale(world);
  await issue();
  const header = await fetchInvoiceHeader(orderHeaderId);
  const [term] = PAYMENT_TERMS;
  // The plan is read before the colleague's payment and shows none, so the later payment is news
  // to the seller. It also supplies the cash row to which the payment is booked.
  const plan = await createPaymentHeader(orderHeaderId, term.paymentTermId, null);
  const orderPaymentTermId = plan?.cash?.list?.[0]?.orderPaymentId;
  const card = { orderPaymentTermId, amount: '500', trackingNumber: '1', detailId: 'terminal' };
  await world.colleague('POST', 'fin/posPayment', card);
  const body = returnToDraftBody(orderHeaderId, ORDER_STATE.proforma);
  const form = {};
  const press = () => invoiceWrites.returnToDraft({ body, seen: { header, plan } }, form);
  // The refusal has to name the kind of payment and its amount, and the proforma must still stand.
  // Pressing again with the same form takes it back.
  await expect(press()).rejects.toThrow('«پرداخت کارتخوان» به «۵۰۰ ریال»');
  expect(await heldState()).toBe('proforma');
  await press();
  expect(await heldState()).toBe('draft');

  await issue();
  // In the second round the plan is read after the payment and so contains it. Nothing is new to
  // the seller, and the press goes through at once without a form.
  const seen = { header, plan: await createPaymentHeader(orderHeaderId, null, null) };
  await invoiceWrites.returnToDraft({ body, seen });
  expect(await heldState()).toBe('draft');
});

test('a new customer who was corrected before the order went through has the corrections', async () => {
  await createWorld();
  const [{ id: cityId = '' } = {}] = PROVINCES[0]?.cities ?? [];
  const made = {
    ...EMPTY_NEW_CUSTOMER,
    firstName: 'نوید',
    lastName: 'یزدانی',
    nationalCode: '0012345678',
    mobileNumber: '09350000077',
    address: 'یزد',
    provinceId: PROVINCES[0]?.id ?? null,
    cityId,
  };
  const customer = await createBuyer('private', made);
  // made stays the customer as first created, for the second correction as well, and typed is that
  // customer plus the given part. The write can thus tell which fields were corrected by comparing
  // the two.
  const correct = (part: Partial<typeof made>) =>
    correctCustomer({
      kind: 'private',
      shopNetworkId: customer?.shopNetworkId ?? '',
      made,
      typed: { ...made, ...part },
      choices: { provinces: [], cities: [], grades: [] },
    });
  // An empty answer means that there is nothing to tell the seller. The search by the new number
  // then proves that the address was changed along with it and the first name kept.
  expect(await correct({ mobileNumber: '09350000078', address: 'میبد' })).toBe('');
  const [row] = (await searchBuyers(1, '09350000078', 1)).list;
  expect(row).toMatchObject({ address: 'میبد', firstName: 'نوید' });
  // A changed name isn't thrown as an error but comes back as a sentence: the customer list keeps
  // the old name, and the seller has to learn of it.
  expect(await correct({ firstName: 'نویدرضا' })).toContain('نام او در فهرست مشتریان همان قبلی ماند');
});

simulateAtRandom([
  {
    name: 'a sale',
    async open(world) {
      const { orderHeaderId, line, lines, patch, describe: note, revise } = await openSale(world);
      const record = ['invoice', orderHeaderId];
      return groundOf({
        record,
        // The three reads follow one another, so together they form a screen and not a snapshot: a
        // write between them can show up in the later ones only.
        read: async () => ({
          header: await fetchInvoiceHeader(orderHeaderId),
          summary: await fetchInvoiceSummary(orderHeaderId),
          line: (await lines())[0],
        }),
        // Each cell is a plain value under the name that the sheets, fields and derived list refer
        // to, so a renamed key must be changed there too. The net sum is reduced to its ASCII
        // digits, which drops separators and currency from the comparison.
        cellsOf: ({ header, summary, line: now }) => ({
          تعداد: now?.qty,
          قیمت: now?.price,
          شرح: header.factorDescription,
          وضعیت: header.orderState,
          خالص: payableOf(null, summary)?.text.replace(/\D/g, ''),
        }),
        derived: ['خالص'],
        // Edits are open only while the sale is a draft. Once a proforma is issued, they have to
        // wait until the colleague takes it back.
        isOpen: ({ وضعیت }) => وضعیت === ORDER_STATE.draft,
        sheets: [
          {
            name: 'description',
            types: { شرح: ['نو', 'نوتر'] },
            // editOf maps the request's field to the cell of the screen, so seen and typed both
            // come from what was opened.
            press: (opened, form) =>
              invoiceWrites.saveDescription(
                { orderHeaderId, ...editOf(opened, { factorDescription: 'شرح' }) },
                form,
              ),
          },
          {
            name: 'proforma',
            does: { وضعیت: ORDER_STATE.proforma },
            agreesTo: ['خالص'],
            onceWritten: record,
            // The body and the seen sum come from the same opened screen. Reading the summary
            // afresh here would hide a colleague's change to the price or quantity, which the
            // seller has to agree to.
            press: ({ screen: { header, summary } }, form) =>
              invoiceWrites.issueProforma(
                {
                  body: issueProformaBody(orderHeaderId, 24, summary),
                  seen: { header, payable: payableOf(null, summary) },
                },
                form,
              ),
          },
        ],
        fields: [
          {
            cell: 'تعداد',
            texts: ['1', '3', '4', ''],
            // The field is built on the line from the opening, while the texts include an empty
            // one, so leaving the cell blank is among the things the random user may do.
            field: () => fieldOf(lineCells.qty, { orderHeaderId, line }),
          },
          {
            cell: 'قیمت',
            texts: ['900', '10000000', ''],
            field: () => fieldOf(lineCells.price, { orderHeaderId, line }),
          },
        ],
        colleague: {
          // The colleague moves between 2 and the original 4, so a value can also return to what
          // the seller first saw.
          quantity: () => patch({ orderQty: 2 }),
          'quantity back': () => patch({ orderQty: 4 }),
          price: () => patch({ price: 1000 }),
          description: () => note('دیگر'),
          'takes it back': revise,
        },
      });
    },
  },
]);
