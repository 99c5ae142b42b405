/*
 * Simulates paying for an order and registering the sale, from the seller's side and from the
 * buyer's, while a colleague changes the same payments. An order is opened with a plan of payment
 * in parts, and the rows of that plan give the ids under which payments and deferrals are sent.
 * Small factories turn a name, a path and a write into a kind for simulate, whose held reads the
 * plan again and prints it as short texts. Separate tests then cover requests that arrive late or
 * are cut off, and the cash box and the final registration are also tried at random.
 */
import type { Write } from '@/core/writes/write';
import { toServerDate } from '@/design/format/dates';
import { addDays } from '@/design/format/jalali';
import { ORDER_STATE } from '@/features/orders/orderState';
import type { PaymentDetail } from '@/features/orders/payments';
import { fetchInvoiceHeader } from '@/features/sales/invoice/api';
import {
  createPaymentHeader,
  fetchBankAccounts,
  fetchCustomerCreditOffset,
} from '@/features/sales/payment/api';
import { chequeBody, EMPTY_CHEQUE } from '@/features/sales/payment/cheque';
import { registerSale } from '@/features/sales/payment/finalRegistration';
import { deferredOf, detailsOf, rowsOf } from '@/features/sales/payment/rules';
import { cashBoxOf, type PaidOrder, paymentWrites } from '@/features/sales/payment/writes';
import { proformaWrites } from '@/features/sales/proforma/writes';
import { STORE } from '@/fixtures/buying';
import { BUYER, SELLER, shopIdOf } from '../accounts';
import { PAYMENT_TERMS } from '../books/payments';
import { seededOrderId } from '../books/seed';
import { formGround, groundOf } from './random/ground';
import { simulateAtRandom } from './random/user';
import { type Kind, type Opened, simulate } from './simulate';
import { createWorld, type World } from './world';

// The phone names a file by its place; here it has to be one.
jest.mock('@/platform/upload', () => ({
  upload: {
    // Uses the name and the type of the picture and leaves its uri aside, which is why the
    // scenarios can pass an empty uri. The content is a single "x".
    appendFile: async (
      form: FormData,
      field: string,
      { name, mimeType }: { name: string; mimeType: string },
    ) => form.append(field, new File(['x'], name, { type: mimeType })),
  },
}));

/**
 * Taken by position, so these three names depend on the order of PAYMENT_TERMS.
 */
const [AT_ONCE, IN_PARTS, IN_CHEQUES] = PAYMENT_TERMS.map(({ paymentTermId }) => paymentTermId);
/**
 * Counts from the moment of the call and sets the time to midnight, so the dates that are sent and
 * the dates that are expected compare as equal text.
 */
const inDays = (days: number) => `${toServerDate(addDays(new Date(), days))}T00:00:00`;
/**
 * The path carries its own slash. Put into a request it gives "orderPayment/faceToFace/nesieh" for
 * the seller and "orderPayment/nesieh" for the buyer.
 */
const SIDES = { faceToFace: { by: SELLER, path: 'faceToFace/' }, buyer: { by: BUYER, path: '' } } as const;
type Channel = keyof typeof SIDES;

/** A seller's own sale, or a proforma that a buyer has received. */
async function orderOf({ colleague }: World, channel: Channel): Promise<string> {
  // The buyer's order isn't made here: the first proforma in their list is taken, so the world has
  // to start with at least one.
  if (channel === 'buyer') {
    const list = `sal/order/orderConfirmdList/${ORDER_STATE.proforma}?isRejected=false`;
    return (await colleague<{ list: [{ orderHeaderId: string }] }>('GET', list)).data.list[0].orderHeaderId;
  }
  const sale = { mobileNumber: SELLER, lines: 4 };
  const { orderHeaderId } = (await colleague<{ orderHeaderId: string }>('POST', '/control/sales', sale)).data;
  // A new sale is moved on to this state directly, without going through the steps of the app.
  await colleague('POST', '/control/orders', { orderHeaderId, stateId: ORDER_STATE.proformaReceived });
  return orderHeaderId;
}

/**
 * The code is the first that is present of tracking number, description and cheque serial. A card
 * payment of 500 with tracking number 11 reads "pos 500 11"; a picture adds the last four
 * characters of its name, such as ".png".
 */
const paymentText = ({ paymentType, amount, imageName, ...codes }: PaymentDetail) =>
  [paymentType, amount, codes.trackingNumber ?? codes.voucherDesc ?? codes.chequeSerial, imageName?.slice(-4)]
    .filter(Boolean)
    .join(' ');

/** An order that is about to be paid, partly at once and partly in two months. */
async function openOrder(world: World, channel: Channel) {
  const { colleague } = world;
  const order: PaidOrder = { orderHeaderId: await orderOf(world, channel), channel };
  const { orderHeaderId } = order;
  // One request does two things: with a term it chooses that term, and with null it is used to
  // read the plan as it stands.
  const plan = (termId: string | null = null) => createPaymentHeader(orderHeaderId, termId, null, channel);
  // The term has to be chosen before the ids are taken, since the rows come from the plan that
  // this call returns.
  const seen = await plan(IN_PARTS);
  // The first row is the cash share and the second the first period on credit. A missing row gives
  // an empty id instead of an error here.
  const [row = '', period = ''] = rowsOf(seen).map(({ orderPaymentId }) => orderPaymentId);
  const [account] = await fetchBankAccounts();
  // The account that receives the money is looked up under the store's ownerNetworkId, the paying
  // one without an owner.
  const [payee] = await fetchBankAccounts(undefined, STORE.ownerNetworkId);
  // The amount is fixed at 500, so that transfers differ in the held text by their description
  // alone.
  const transfer = (voucherDesc: string) => ({
    orderPaymentTermId: row,
    amount: '500',
    voucherDesc,
    ownerBankDetailId: account?.value ?? '',
    payeeOwnerBankDetailId: payee?.value,
  });
  return {
    order,
    plan,
    seen,
    row,
    period,
    transfer,
    accounts: [account, payee].filter((one) => !!one),
    /** A colleague's payment. */
    pay: () => colleague('POST', 'fin/voucher', transfer('9')),
    paid: async () => detailsOf(await plan()),
    // Lists the payments, then the cash box if it has an amount, then the due dates of the rows
    // that have one. An order with nothing but a row deferred for two days gives just that date.
    async held() {
      // Read once for all three parts, so that they describe the same moment.
      const now = await plan();
      const { amount, cashBoxId } = cashBoxOf(now);
      return [
        ...detailsOf(now).map(paymentText),
        ...(amount ? [`${cashBoxId} ${amount}`] : []),
        ...rowsOf(now).flatMap(({ dueDate }) => dueDate ?? []),
      ];
    },
  };
}
type OpenOrder = Awaited<ReturnType<typeof openOrder>>;

const kind = (
  name: string,
  channel: Channel,
  writes: string | readonly string[],
  cases: Kind['cases'],
  open: (order: OpenOrder, world: World) => Opened | Promise<Opened>,
): Kind => ({
  name: channel === 'buyer' ? `${name}, as the buyer` : name,
  by: SIDES[channel].by,
  writes: [writes].flat(),
  cases,
  // The order is opened anew for each scenario, before the scenario's own steps run.
  open: async (world) => open(await openOrder(world, channel), world),
});

/** A further payment, whose code is typed; the colleague registers one of their own. */
const addition = <Body>(
  name: string,
  channel: Channel,
  path: string,
  text: string,
  write: Write<never>,
  bodyOf: (order: OpenOrder, code: string) => Body,
) =>
  kind(name, channel, `POST ${path}`, ['corrected', 'undone', 'elsewhere'], (opened, { colleague }) => {
    // The order, accounts and readings come from the opening; bodyOf also gets the whole of it,
    // since a card payment needs a row and a transfer needs the accounts.
    const { order, accounts, held } = opened;
    // The cast lets one factory take writes with different bodies, so the compiler doesn't check
    // here that bodyOf fits the write. The empty seen means that the user knew of no payment when
    // typing.
    const press = (code: string) => (form: object) =>
      write({ ...order, accounts, seen: [], body: bodyOf(opened, code) } as never, form);
    // Sends the same id under three names, so that one body serves the deletion of a card payment,
    // a transfer and a cheque.
    const undo = async () => {
      const [payment] = await opened.paid();
      const id = payment?.paymentId;
      await colleague('POST', `${path}/del`, { posPaymentId: id, voucherId: id, chequeId: id });
    };
    // The colleague's payment has the code 12 and the user's 11, so the two aren't taken for one
    // and the same. Both are expected to stay, with 12 listed first.
    const both = {
      act: () => colleague('POST', path, bodyOf(opened, '12') as object),
      after: [`${text} 12`, `${text} 11`],
    };
    return {
      press: press('11'),
      held,
      after: [`${text} 11`],
      corrected: { press: press('13'), after: [`${text} 13`] },
      opposite: { ...both, stops: false },
      undone: { act: undo, after: [] },
      elsewhere: both,
    };
  });

/**
 * The serial is what varies, and it is what the held text shows. withDate is true for the cash row
 * and false for a period.
 */
const chequeOf = (orderPaymentTermId: string, chequeSerial: string, withDate: boolean) =>
  chequeBody(
    {
      ...EMPTY_CHEQUE,
      amount: '500',
      chequeSerial,
      chequeSayadi: '1234567890123456',
      paymentDate: '2120-01-01',
    },
    orderPaymentTermId,
    withDate,
  );
/**
 * The amount of 500 is a default; whoever pays a whole sale lays another amount over it.
 */
const posOf = (orderPaymentTermId: string, trackingNumber: string) => ({
  orderPaymentTermId,
  trackingNumber,
  amount: '500',
  detailId: 'terminal',
});

/** The colleague registers another payment, which stays. */
const deletion = (
  name: string,
  path: string,
  write: Write<PaidOrder & { payment: PaymentDetail }, void>,
  bodyOf: (order: OpenOrder) => object,
) =>
  kind(name, 'faceToFace', `POST ${path}/del`, [], async (opened, { colleague }) => {
    // The payment to be deleted has to exist before the user presses, so the colleague registers
    // it here.
    await colleague('POST', path, bodyOf(opened));
    // Read back from the plan, because the write needs the payment with the id that it got there.
    const [payment] = await opened.paid();
    if (!payment) throw new Error('Nothing was paid.');
    return {
      press: (form) => write({ ...opened.order, payment }, form),
      held: opened.held,
      after: [],
      opposite: { act: opened.pay, after: ['voucher 500 9'], stops: false },
    };
  });

/** The colleague pays a part of the cash share, or takes another day for a period. */
const deferral = (name: string, channel: Channel, share: 'row' | 'period') =>
  kind(
    name,
    channel,
    `POST orderPayment/${SIDES[channel].path}nesieh`,
    ['corrected', 'undone'],
    async (opened, { colleague }) => {
      const { order, seen, held, pay } = opened;
      const offset = await fetchCustomerCreditOffset(order.orderHeaderId);
      // For the cash share the amount follows from the cash part of the plan and the customer's
      // credit offset; for a period it is what remains of the first one, or 0 if there is none.
      const dueAmount =
        share === 'row' ? deferredOf(seen?.cash, offset) : (seen?.credit?.list?.[0]?.remain ?? 0);
      // share is the name of a field of the opened order, so it picks the id of the row or of the
      // period directly.
      const body = { ...order, orderPaymentTermId: opened[share], dueAmount };
      const write = (days: number) => (form: object) =>
        paymentWrites.defer({ ...body, dueDate: inDays(days) }, form);
      // The same request with null as its date takes the deferral back.
      const takeBack = () =>
        colleague('POST', `orderPayment/${SIDES[channel].path}nesieh`, { ...body, dueDate: null });
      // Another day than the user's 2 or 3. When the colleague settles the period so, the user's
      // press stops and day 1 stays.
      const settle = () =>
        colleague('POST', `orderPayment/${SIDES[channel].path}nesieh`, { ...body, dueDate: inDays(1) });
      return {
        press: write(2),
        held,
        after: [inDays(2)],
        corrected: { press: write(3), after: [inDays(3)] },
        undone: { act: () => takeBack(), after: [] },
        opposite:
          share === 'row'
            ? { act: pay, after: ['voucher 500 9'], stops: true }
            : { act: settle, after: [inDays(1)], stops: true },
      };
    },
  );

/**
 * Pays the order in full with one card payment, as the registration of a sale without credit
 * needs. The amount is the net payable, or what remains of the row if there is no offset.
 */
async function payWhole({ order: { orderHeaderId }, plan }: OpenOrder, { colleague }: World) {
  await plan(AT_ONCE);
  // The opened row was read under payment in parts. After the term has changed, the cash row is
  // looked up again.
  const row = (await plan())?.cash?.list?.[0];
  const offset = await fetchCustomerCreditOffset(orderHeaderId);
  const pos = posOf(row?.orderPaymentId ?? '', '11');
  await colleague('POST', 'fin/posPayment', { ...pos, amount: offset?.netPayable ?? row?.remain });
}

/** The customer has no number of their own. */
const TYPED = { instead: '', text: '09121234567' };
/**
 * Nothing typed means that the description isn't to be written, so such a registration just
 * changes the state.
 */
const AS_IT_WAS = { seen: { factorDescription: '' }, typed: {} };
/** A sale as its seller sees it before the final registration. */
const saleSeen = async ({ order, plan }: Pick<OpenOrder, 'order' | 'plan'>) => ({
  header: await fetchInvoiceHeader(order.orderHeaderId),
  plan: await plan(),
});

/** The sale that is registered so, as it is and without a print. */
const saleAsSeen = (orderHeaderId: string, seen: Awaited<ReturnType<typeof saleSeen>>) => ({
  orderHeaderId,
  currentState: ORDER_STATE.proforma,
  seen,
  description: AS_IT_WAS,
  print: null,
});

/** Where a request that changes nothing has lost its answer, the user is told so and tries again. */
const untilAnswered = (press: Opened['press']) => (form: object) =>
  press(form).catch((error) => {
    // Other errors, such as the questions to the user, go on to the caller. The second try isn't
    // caught, so a request that fails twice still fails.
    if (error.kind !== 'network') throw error;
    return press(form);
  });

/**
 * Makes the same scenario twice, once per channel; kind adds ", as the buyer" to the second name,
 * which keeps the two apart.
 */
const onEachSide = (kindOf: (channel: Channel) => Kind) => [kindOf('faceToFace'), kindOf('buyer')];

const KINDS: Kind[] = [
  addition(
    'add a card payment',
    'faceToFace',
    'fin/posPayment',
    'pos 500',
    paymentWrites.addPos,
    ({ row }, code) => posOf(row, code),
  ),
  ...onEachSide((channel) =>
    addition(
      'add a transfer',
      channel,
      'fin/voucher',
      'voucher 500',
      paymentWrites.addVoucher,
      ({ transfer }, code) => transfer(code),
    ),
  ),
  addition(
    'add a cheque',
    'faceToFace',
    'fin/cheque',
    'cheque 500',
    paymentWrites.addCheque,
    ({ row }, code) => chequeOf(row, code, true),
  ),
  addition(
    'add a cheque of a period',
    'buyer',
    'fin/cheque',
    'cheque 500',
    paymentWrites.addCheque,
    ({ period }, code) => chequeOf(period, code, false),
  ),

  deletion('delete a card payment', 'fin/posPayment', paymentWrites.deletePos, ({ row }) => posOf(row, '11')),
  deletion('delete a transfer', 'fin/voucher', paymentWrites.deleteVoucher, ({ transfer }) => transfer('11')),
  deletion('delete a cheque', 'fin/cheque', paymentWrites.deleteCheque, ({ row }) =>
    chequeOf(row, '11', true),
  ),

  ...onEachSide((channel) =>
    kind(
      'attach a picture',
      channel,
      `POST orderPayment/${SIDES[channel].path}upload`,
      ['corrected'],
      async ({ order, pay, paid, held }, { colleague }) => {
        // A picture belongs to a payment, so one is registered first, and its id is read from the
        // plan.
        await pay();
        const [payment] = await paid();
        const { paymentId = '' } = payment ?? {};
        // The type of the picture decides the ending that held shows: image/png is expected as
        // ".png" and image/gif as ".gif".
        const write = (mimeType: string) => {
          const image = { uri: '', mimeType };
          return (form: object) =>
            paymentWrites.attachPicture({ ...order, paymentId, image, seen: null }, form);
        };
        // The colleague's picture is sent as a finished form, past the app's own write. Its ".jpg"
        // sets it apart from the user's two pictures.
        const theirs = new FormData();
        theirs.append('file', new File(['x'], 'receipt.jpg'));
        theirs.append('orderHeaderId', order.orderHeaderId);
        theirs.append('id', paymentId);
        return {
          press: write('image/png'),
          held,
          after: ['voucher 500 9 .png'],
          corrected: { press: write('image/gif'), after: ['voucher 500 9 .gif'] },
          opposite: {
            act: () => colleague('POST', `orderPayment/${SIDES[channel].path}upload`, theirs),
            after: ['voucher 500 9 .jpg'],
            stops: true,
          },
        };
      },
    ),
  ),

  kind(
    'change what was paid in cash',
    'faceToFace',
    'PUT fin/receipt',
    ['corrected', 'undone', 'elsewhere'],
    async ({ order, plan, held }, { colleague }) => {
      const put = (cash: string, receiptCashDetailId: string) =>
        colleague('PUT', 'fin/receipt', { orderHeaderId: order.orderHeaderId, cash, receiptCashDetailId });
      // Has to come before the reading below, so that the user has seen 500 in "box" and a change
      // to that can be told.
      await put('500', 'box');
      const seen = cashBoxOf(await plan());
      // The amount is typed and the cash box isn't. If the colleague moves the 500 to "shop", the
      // typed 600 is expected there, as "shop 600"; a colleague's 800 in the same field stops the
      // user.
      const write = (amount: string) => (form: object) =>
        paymentWrites.saveCashBox({ ...order, seen, typed: { amount } }, form);
      return {
        press: write('600'),
        held,
        after: ['box 600'],
        corrected: { press: write('700'), after: ['box 700'] },
        opposite: { act: () => put('800', 'box'), after: ['box 800'], stops: true },
        undone: { act: () => put('500', 'box'), after: ['box 500'] },
        elsewhere: { act: () => put('500', 'shop'), after: ['shop 600'] },
      };
    },
  ),
  kind(
    'take back what was paid in cash',
    'faceToFace',
    'PUT fin/receipt',
    [],
    async ({ order, plan, held }, { colleague }) => {
      const put = (cash: string) =>
        colleague('PUT', 'fin/receipt', {
          orderHeaderId: order.orderHeaderId,
          cash,
          receiptCashDetailId: 'box',
        });
      await put('500');
      // Read after the 500 was put. Once the amount is taken back, held leaves the cash box out,
      // so the expected list is empty.
      const seen = cashBoxOf(await plan());
      return {
        press: (form) => paymentWrites.deleteCashBox({ ...order, seen }, form),
        held,
        after: [],
        opposite: { act: () => put('800'), after: ['box 800'], stops: true },
      };
    },
  ),

  ...onEachSide((channel) => deferral('defer what is open', channel, 'row')),
  deferral('settle a period without a cheque', 'faceToFace', 'period'),
  ...onEachSide((channel) => {
    const path = `orderPayment/${SIDES[channel].path}nesieh`;
    return kind('take back what was deferred', channel, `POST ${path}`, [], async (opened, { colleague }) => {
      const { order, period, seen, held } = opened;
      const row = { ...order, orderPaymentTermId: period };
      // Comes from the plan as it was before the deferral, and is used both for the request and
      // for what the user has seen.
      const remain = seen?.credit?.list?.[0]?.remain ?? 0;
      const defer = (dueDate: string) => colleague('POST', path, { ...row, dueDate, dueAmount: remain });
      // The deferral that the user takes back must be there first.
      await defer(inDays(2));
      return {
        // What was seen is written by hand here, so its date and amount must match those of the
        // deferral above. The colleague's day 3 differs from it, which stops the press.
        press: (form) =>
          paymentWrites.takeBackDeferral({ ...row, seen: { dueDate: inDays(2), remain } }, form),
        held,
        after: [],
        opposite: { act: () => defer(inDays(3)), after: [inDays(3)], stops: true },
      };
    });
  }),

  ...onEachSide((channel) =>
    kind(
      'choose how to pay',
      channel,
      `POST orderPayment/${SIDES[channel].path}createHeader`,
      [],
      ({ order, seen, plan }, { colleague }) => {
        // The seen term is the one that opening the order has chosen. The fallbacks satisfy the
        // types, since a list read by position may be too short.
        const write = (form: object) =>
          paymentWrites.chooseTerm(
            { ...order, termId: AT_ONCE ?? '', seenTermId: IN_PARTS ?? null, seen },
            form,
          );
        return {
          // The same request reads the plan.
          press: untilAnswered(write),
          // Reads the chosen term and not the payments, because no payment is registered here.
          held: async () => (await plan())?.paymentTermId,
          after: AT_ONCE,
          opposite: {
            // The third term differs both from the one seen and from the one the user wants, so
            // the colleague's choice can't be mistaken for either.
            act: () =>
              colleague('POST', `orderPayment/${SIDES[channel].path}createHeader`, {
                ...order,
                paymentTermId: IN_CHEQUES,
              }),
            after: IN_CHEQUES,
            stops: true,
          },
        };
      },
    ),
  ),
  ...onEachSide((channel) =>
    kind(
      'remove all payments',
      channel,
      `DELETE orderPayment/delete/${SIDES[channel].path}withDetails/*`,
      [],
      async ({ order, plan, held, pay, transfer }, { colleague }) => {
        await colleague('POST', 'fin/voucher', transfer('11'));
        // Read after transfer 11 was registered, so the user knows of that one. The colleague's 9
        // comes later and isn't in it, so the removal stops and both stay.
        const seen = await plan();
        return {
          press: (form) => paymentWrites.removeAll({ ...order, seen }, form),
          held,
          after: [],
          opposite: { act: pay, after: ['voucher 500 11', 'voucher 500 9'], stops: true },
        };
      },
    ),
  ),

  kind('pay online', 'buyer', 'POST gateway', [], ({ order, row, held }, { colleague }) => {
    // Shared by both sides. The amount tells them apart: the user pays 500 and the colleague 300.
    const start = (amount: number) => ({ ...order, orderPaymentId: row, gatewayId: 'gateway', amount });
    // What comes back is a page.
    const payAt = (address: string) => colleague('POST', new URL(address).pathname).catch(() => {});
    return {
      press: untilAnswered(async (form) =>
        payAt(await paymentWrites.payOnline({ ...order, start: start(500), known: [] }, form)),
      ),
      held,
      after: ['online 500'],
      opposite: {
        // Goes through the same two steps as the user: the first request returns an address, and
        // the second posts to the path of that address.
        act: async () => payAt((await colleague<string>('POST', 'gateway', start(300))).data),
        after: ['online 300'],
        stops: true,
      },
    };
  }),
  kind(
    'register a sale',
    'faceToFace',
    ['PUT sal/order', 'PUT sal/order/orderStateChange'],
    ['corrected'],
    async (opened, world) => {
      const { orderHeaderId } = opened.order;
      const { colleague, countOf } = world;
      // The payment must be in place before the sale is read, so that what the seller has seen
      // includes it.
      await payWhole(opened, world);
      const seen = await saleSeen(opened);
      // A typed description takes a request of its own beside the change of state, which is why
      // this kind names two writes.
      const write = (factorDescription: string) => (form: object) =>
        registerSale(
          {
            orderHeaderId,
            currentState: ORDER_STATE.proforma,
            seen,
            description: { seen: { factorDescription: '' }, typed: { factorDescription } },
            print: { withVat: true, pageSize: 'a4l', mode: 'sms', recipient: TYPED },
          },
          form,
        );
      return {
        press: write('نو'),
        // The count of reports shows whether the sale was printed: 1 after a registration, and 0
        // where it was stopped.
        async held() {
          const { orderState, factorDescription } = await fetchInvoiceHeader(orderHeaderId);
          return [orderState, factorDescription, countOf(['POST user/report'])];
        },
        after: [ORDER_STATE.invoice, 'نو', 1],
        corrected: { press: write('نوتر'), after: [ORDER_STATE.invoice, 'نوتر', 1] },
        // Back at the draft, its payments are gone.
        opposite: {
          // The description is expected as typed even though the registration stops, since it was
          // written before the state would have changed.
          act: () => colleague('PUT', 'sal/order/orderStateChange', { orderHeaderId, stateForward: false }),
          after: [ORDER_STATE.draft, 'نو', 0],
          stops: true,
        },
      };
    },
  ),
  kind(
    'register a sale that is partly on credit',
    'faceToFace',
    'PUT sal/order/orderStateChange',
    ['agreed'],
    async ({ order, plan }, { colleague }) => {
      const { orderHeaderId } = order;
      await plan(AT_ONCE);
      const orderPaymentTermId = (await plan())?.cash?.list?.[0]?.orderPaymentId ?? '';
      // Pays 500 by card, which leaves the rest of the sale to be deferred.
      await colleague('POST', 'fin/posPayment', posOf(orderPaymentTermId, '11'));
      const offset = await fetchCustomerCreditOffset(orderHeaderId);
      // The plan is read again after the card payment, so that the deferred amount covers just
      // what is still open.
      const dueAmount = deferredOf((await plan())?.cash, offset);
      const body = { orderHeaderId, orderPaymentTermId, dueDate: inDays(2), dueAmount };
      await colleague('POST', 'orderPayment/faceToFace/nesieh', body);
      // Comes after both the payment and the deferral, so the seller has seen the sale with the
      // two of them.
      const seen = await saleSeen({ order, plan });
      const [paid] = detailsOf(seen.plan);
      const press = (form: object) => registerSale(saleAsSeen(orderHeaderId, seen), form);
      return {
        press,
        held: async () => (await fetchInvoiceHeader(orderHeaderId)).orderState,
        after: ORDER_STATE.invoice,
        // What was paid by card would be on credit too.
        opposite: {
          // With the card payment gone, the seller is asked first and the sale stays a proforma.
          // After agreement it is registered all the same.
          act: () => colleague('POST', 'fin/posPayment/del', { posPaymentId: paid?.paymentId }),
          after: ORDER_STATE.proforma,
          stops: true,
          agreed: ORDER_STATE.invoice,
        },
      };
    },
  ),
];

simulate(KINDS);

test('a receipt that a colleague has registered unseen is asked about, and added only on the next press', async () => {
  const world = await createWorld();
  const { order, row, held } = await openOrder(world, 'faceToFace');
  const body = posOf(row, '11');
  // The same body as the user's, so the two payments can't be told apart by their codes.
  await world.colleague('POST', 'fin/posPayment', body);
  const form = {};
  // Both presses share one form object. The second is expected to go through with the same input,
  // so a new object per press would test something else.
  const press = () => paymentWrites.addPos({ ...order, body, seen: [] }, form);
  await expect(press()).rejects.toThrow('همین در این فاصله ثبت شده است');
  expect(await held()).toEqual(['pos 500 11']);
  await press();
  // Two equal lines show that the second press added a payment and didn't merely accept the
  // colleague's.
  expect(await held()).toEqual(['pos 500 11', 'pos 500 11']);
});

test('whoever is asked while their first try may still arrive reads of both', async () => {
  const world = await createWorld();
  const opened = await openOrder(world, 'faceToFace');
  await payWhole(opened, world);
  const { orderHeaderId } = opened.order;
  const seen = await saleSeen(opened);
  const form = {};
  const press = () => registerSale(saleAsSeen(orderHeaderId, seen), form);
  // Set after the reading and just before the press, so that it is the user's own change of state
  // that comes late.
  world.befall('late', ['PUT sal/order/orderStateChange']);
  await expect(press()).rejects.toThrow('شاید ثبت هنوز در راه باشد');
  const [paid] = detailsOf(seen.plan);
  await world.colleague('POST', 'fin/posPayment/del', { posPaymentId: paid?.paymentId });
  // The replacement has the same amount and another tracking number, so the total is unchanged and
  // the payment isn't.
  await world.colleague('POST', 'fin/posPayment', {
    ...posOf(rowsOf(seen.plan)[0]?.orderPaymentId ?? '', '12'),
    amount: paid?.amount,
  });
  // The pattern asks for both parts in one message: the card payment that has changed, and the
  // earlier try that may still arrive.
  await expect(press()).rejects.toThrow(/«پرداخت کارتخوان» به .*تلاش پیشین شما هم شاید هنوز در راه باشد/);
});

test('a sale whose goods were received after the cut counts as registered, and is printed', async () => {
  const world = await createWorld();
  const opened = await openOrder(world, 'faceToFace');
  await payWhole(opened, world);
  const { orderHeaderId } = opened.order;
  const form = {};
  const print = { withVat: true, pageSize: 'a4l', mode: 'sms', recipient: TYPED } as const;
  // Read once, before the cut. The second press therefore still carries the sale as it was before
  // the colleague moved it.
  const sale = saleAsSeen(orderHeaderId, await saleSeen(opened));
  const press = () => registerSale({ ...sale, print }, form);
  world.befall('cut', ['PUT sal/order/orderStateChange']);
  await expect(press()).rejects.toThrow();
  world.reconnect();
  // This state is neither the one the user saw nor the invoice that the press asks for, and the
  // second press still has to succeed.
  await world.colleague('POST', '/control/orders', { orderHeaderId, stateId: ORDER_STATE.goodsReceived });
  await press();
  // The first press failed before a report was counted on its behalf, so the two presses together
  // must give exactly one.
  expect(world.countOf(['POST user/report'])).toBe(1);
});

test('a proforma that the seller has invoiced after the cut counts as paid', async () => {
  const world = await createWorld(BUYER);
  const orderHeaderId = seededOrderId({ shopId: shopIdOf(1) }, 5);
  const move = (stateId: string) => world.colleague('POST', '/control/orders', { orderHeaderId, stateId });
  // Sent back once it was paid, it still has its payments.
  await move(ORDER_STATE.financialReview);
  await move(ORDER_STATE.proformaReceived);
  const seen = await createPaymentHeader(orderHeaderId, null, null, 'buyer');
  const form = {};
  const state = ORDER_STATE.proformaReceived;
  const press = () => proformaWrites.confirm({ orderHeaderId, shopGradeId: null, state, seen }, form);
  world.befall('cut', ['PUT sal/order/orderStateChange']);
  await expect(press()).rejects.toThrow();
  world.reconnect();
  // The colleague uses the control path, so this move isn't among the requests counted below.
  await move(ORDER_STATE.invoice);
  await press();
  // The two presses together count one change of state.
  expect(world.countOf(['PUT sal/order/orderStateChange'])).toBe(1);
});

simulateAtRandom([
  {
    name: 'a cash box',
    async open(world) {
      const { order, plan } = await openOrder(world, 'faceToFace');
      // Reads the cash box anew and lays the part over it, so changing the amount keeps the
      // current box, and the other way round.
      const put = async (part: { amount?: string; cashBoxId?: string | null }) => {
        const { amount, cashBoxId } = { ...cashBoxOf(await plan()), ...part };
        const { orderHeaderId } = order;
        return world.colleague('PUT', 'fin/receipt', {
          orderHeaderId,
          cash: amount,
          receiptCashDetailId: cashBoxId,
        });
      };
      // Gives the user a filled cash box to start from; it holds 500, which isn't among the
      // amounts that can be typed.
      await put({ amount: '500', cashBoxId: 'box' });
      return formGround({
        read: async () => cashBoxOf(await plan()),
        types: { amount: ['600', '700', '800'], cashBoxId: ['shop', 'box'] },
        press: (edit, form) => paymentWrites.saveCashBox({ ...order, ...edit }, form),
        put,
      });
    },
  },
  {
    name: 'the final registration',
    async open(world) {
      const opened = await openOrder(world, 'faceToFace');
      await payWhole(opened, world);
      const { orderHeaderId } = opened.order;
      // Fixed at the opening. The colleague's acts below use its id to take the payment back and
      // its amount to pay the same sum with the code 12.
      const [paid] = await opened.paid();
      const row = rowsOf(await opened.plan())[0]?.orderPaymentId ?? '';
      return groundOf({
        read: () => saleSeen(opened),
        // Reduces a reading to three cells: description, state and the amount of the first
        // payment. Without a payment the last one is undefined.
        cellsOf: ({ header, plan }) => ({
          شرح: header.factorDescription,
          وضعیت: header.orderState,
          پرداخت: detailsOf(plan)[0]?.amount,
        }),
        sheets: [
          {
            name: 'register',
            does: { وضعیت: ORDER_STATE.invoice },
            agreesTo: ['پرداخت'],
            // The screen has the shape that read returns, so the sale is registered as the user
            // last saw it and not as it is now.
            press: ({ screen }, form) => registerSale(saleAsSeen(orderHeaderId, screen), form),
          },
        ],
        colleague: {
          'takes the payment back': () =>
            world.colleague('POST', 'fin/posPayment/del', { posPaymentId: paid?.paymentId }),
          'pays otherwise': () =>
            world.colleague('POST', 'fin/posPayment', { ...posOf(row, '12'), amount: paid?.amount }),
          // Changes a cell that isn't listed under agreesTo, unlike the two acts on the payment.
          description: () =>
            world.colleague('PUT', 'sal/order', { orderHeaderId, factorDescription: 'دیگر' }),
        },
      });
    },
  },
]);
