import { parseServerDate, toServerDate } from '../../src/design/format/dates';
import { addDays } from '../../src/design/format/jalali';
import type { OwnerBankAccount } from '../../src/features/accounting/banks/records';
import type {
  Cheque,
  ChequeEditBody,
  ChequeListBody,
  ChequeOperationBody,
  ChequeStateHistoryRow,
} from '../../src/features/accounting/cheques/records';
import {
  BLANK_STATE,
  CHEQUE_ACTIONS,
  CHEQUE_STATE_DOMAIN,
  type ChequeAction,
  chequeActionsFor,
  DEPOSITED_TO_BANK_STATE,
  ENDORSED_STATE,
  GUARANTEE_RECEIPT_KIND,
  ISSUED_STATE,
  operationProblem,
  RECALLED_STATE,
  RECEIVED_STATE,
  SEARCH_CHEQUES_MENU_PATH,
} from '../../src/features/accounting/cheques/rules';
import { CHEQUE_STATES } from '../../src/fixtures/cheques';
import { businessOf, menuGuard } from '../access';
import { type Business, personNameOf } from '../accounts';
import { createBooks } from '../books';
import { soldOn } from '../books/accounts';
import { searchFormOf } from '../books/catalog';
import type { Order } from '../books/order';
import { detailsOf, type PaidDetail } from '../books/payments';
import { FISCAL_YEAR } from '../business/routes';
import type { Area, ServiceContext } from '../context';
import { changeTextsOf } from '../orders/rows';
import { perBusiness } from '../perBusiness';
import { no, ok, refusal } from '../replies';
import { type Asked, readBody, requireSession, textOf } from '../requests';
import { createBanks } from './banks';
import { createLedger, type LedgerDocument } from './ledger';

const COLLECTED_STATE = 'c4000000-0000-4000-8000-000000000001';
const PASSED_STATE = 'c4000000-0000-4000-8000-000000000002';
const RETURNED_STATE = 'c4000000-0000-4000-8000-000000000003';
const CANCELLED_STATE = 'c4000000-0000-4000-8000-000000000004';

const STATES = [
  ...CHEQUE_STATES,
  { id: ENDORSED_STATE, meaning: 'خرج شده' },
  { id: COLLECTED_STATE, meaning: 'وصول شده' },
  { id: PASSED_STATE, meaning: 'پاس شده' },
  { id: RETURNED_STATE, meaning: 'برگشت خورده' },
  { id: CANCELLED_STATE, meaning: 'ابطال شده' },
];

const STATE_AFTER: Readonly<Record<Exclude<ChequeAction, 'revert'>, string>> = {
  reject: RECALLED_STATE,
  accept: COLLECTED_STATE,
  handover: DEPOSITED_TO_BANK_STATE,
  receive: RECEIVED_STATE,
  passed: PASSED_STATE,
  returned: RETURNED_STATE,
  recall: RECALLED_STATE,
  removed: CANCELLED_STATE,
};

/** What a step changes of a cheque, and what going back restores. */
type Standing = Pick<
  Cheque,
  | 'chequeState'
  | 'chequeStateDesc'
  | 'bankAccountBankName'
  | 'bankAccountBranchName'
  | 'bankAccountBranchNo'
  | 'bankAccountNo'
>;

type Held = {
  /** The order that it came with, and its payment there. */
  sale?: { order: Order; payment: PaidDetail };
  cheque: Cheque;
  isReceipt: boolean;
  partyId: string | null;
  past: Standing[];
  history: ChequeStateHistoryRow[];
};

const standingOf = ({
  chequeState,
  chequeStateDesc,
  bankAccountBankName,
  bankAccountBranchName,
  bankAccountBranchNo,
  bankAccountNo,
}: Cheque): Standing => ({
  chequeState,
  chequeStateDesc,
  bankAccountBankName,
  bankAccountBranchName,
  bankAccountBranchNo,
  bankAccountNo,
});

const inState = (chequeState: string): Standing => ({
  chequeState,
  chequeStateDesc: STATES.find(({ id }) => id === chequeState)?.meaning,
});

const atBank = (account: OwnerBankAccount): Partial<Standing> => ({
  bankAccountBankName: account.bankName,
  bankAccountBranchName: account.branchName,
  bankAccountBranchNo: account.branchNo,
  bankAccountNo: account.accountNo,
});

type Step = { at: Date; by: string; reference?: string; reason?: string };

function note({ history }: Held, from: Cheque['chequeStateDesc'], to: Cheque['chequeStateDesc'], step: Step) {
  history.push({
    rowNumber: history.length + 1,
    stage: 'چک',
    fromState: from ?? null,
    toState: to ?? null,
    ...changeTextsOf(step.at),
    changeUserName: step.by,
    referenceTitle: step.reference ?? null,
    reason: step.reason ?? null,
  });
}

const OUTCOMES = [
  [DEPOSITED_TO_BANK_STATE, 'atBank'],
  [COLLECTED_STATE, 'collected'],
  [ENDORSED_STATE, 'endorsed'],
  [RECALLED_STATE, 'returned'],
] as const;

function move(held: Held, next: Standing, step: Step): void {
  const { cheque, past } = held;
  past.push(standingOf(cheque));
  note(held, cheque.chequeStateDesc, next.chequeStateDesc, step);
  Object.assign(cheque, next);
}

/** The states that each cheque has passed, its amount, and the days until it is due. */
type Seed = [states: string[], amount: number | null, dueIn: number, more?: Partial<Cheque>];

/** Cheques that were given for sales come from the orders. This one is as large as an amount may be. */
const RECEIVED: readonly Seed[] = [
  [[RECEIVED_STATE], 123_456_789_012_345, 150, { receiptKind: GUARANTEE_RECEIPT_KIND }],
];
const ISSUED: readonly Seed[] = [
  [[ISSUED_STATE], 120_000_000, 15],
  [[ISSUED_STATE], 76_300_000, 45],
  [[ISSUED_STATE, PASSED_STATE], 58_000_000, -30],
  [[BLANK_STATE], null, 60],
];

const SERIALS = { received: 482_915, issued: 730_164 } as const;

const partiesOf = (documents: readonly LedgerDocument[]) => [
  ...new Map(
    documents.flatMap(({ lines }) =>
      lines.flatMap(({ party }) => (party ? [[party.detailId, party] as const] : [])),
    ),
  ).values(),
];

/** A cheque of a party of the ledger, with the states that it has passed. */
function seededCheque(
  { shopId }: Business,
  documents: readonly LedgerDocument[],
  isReceipt: boolean,
  [states, amount, dueIn, more]: Seed,
  index: number,
): Held {
  const own = partiesOf(documents).filter(({ recordType }) =>
    recordType?.startsWith(isReceipt ? 'Customer' : 'Vendor'),
  );
  const party = states[0] === BLANK_STATE ? undefined : own[index % own.length];
  const document = documents.find(({ lines }) => lines.some((line) => party && line.party === party));
  const number = isReceipt ? index : RECEIVED.length + index;
  const held: Held = {
    isReceipt,
    partyId: party?.detailId ?? null,
    past: [],
    history: [],
    cheque: {
      chequeId: `${shopId.slice(0, -4)}8${String(number).padStart(3, '0')}`,
      chequeSerial: String((isReceipt ? SERIALS.received : SERIALS.issued) + index),
      chequeSeries: isReceipt ? '۱۲/الف' : '۰۷',
      chequeSayadi: party && `14025588001234${String(10 + number)}`,
      chequeDate: `${toServerDate(addDays(new Date(), dueIn))}T00:00:00`,
      chequeAmount: amount,
      detailName: party?.detailName,
      detailCode: party?.detailCode,
      documentId: document?.documentId,
      documentNoStr: document && `${FISCAL_YEAR.fiscalYear}-${document.number}`,
      ...more,
    },
  };
  states.forEach((state, place) => {
    const at = addDays(new Date(), (place - states.length) * 4);
    at.setHours(10 + place, 12);
    move(held, inState(state), {
      at,
      by: 'رضا کریمی',
      reference: place ? undefined : `رسید ${881 + index}`,
    });
  });
  return held;
}

/** A cheque that came with a sale, as far as it has got. */
function chequeOfSale(order: Order, payment: PaidDetail): Held {
  const { customer, contact, number } = order;
  const { chequeOutcome, chequeDateTime } = payment;
  const held: Held = {
    sale: { order, payment },
    isReceipt: true,
    partyId: customer?.shopNetworkId ?? null,
    past: [],
    history: [],
    cheque: {
      chequeId: payment.paymentId,
      chequeSerial: payment.chequeSerial,
      chequeSeries: payment.chequeSeries,
      chequeSayadi: String(payment.chequeSayadi ?? ''),
      chequeDate: chequeDateTime,
      chequeAmount: payment.amount,
      detailName: customer?.shopName ?? contact.fullName,
      detailCode: customer?.detailCode,
    },
  };
  move(held, inState(RECEIVED_STATE), {
    at: soldOn(order),
    by: contact.fullName,
    reference: `فروش ${number}`,
  });
  const [state] = OUTCOMES.find(([, outcome]) => outcome === chequeOutcome) ?? [];
  if (state) {
    const day = new Date(chequeDateTime ?? Date.now());
    move(held, inState(state), { at: new Date(Math.min(Number(day), Date.now())), by: contact.fullName });
  }
  return held;
}

export function createCheques({ use }: ServiceContext) {
  const { orders } = use(createBooks);
  const ledger = use(createLedger);

  const chequesOf = perBusiness((business): Held[] => {
    const documents = ledger.documentsOf(business);
    return [
      ...RECEIVED.map((seed, index) => seededCheque(business, documents, true, seed, index)),
      ...ISSUED.map((seed, index) => seededCheque(business, documents, false, seed, index)),
    ];
  });

  return {
    /** The cheques of a sale are in the cash box once its receipt is confirmed. */
    of(business: Business): Held[] {
      const all = chequesOf(business);
      const known = new Set(all.map(({ cheque }) => cheque.chequeId));
      for (const order of orders.ofSeller(business)) {
        if (!order.isNoticeConfirmed) continue;
        for (const payment of detailsOf(order)) {
          const isNew = payment.paymentType === 'cheque' && !known.has(payment.paymentId);
          if (isNew) all.unshift(chequeOfSale(order, payment));
        }
      }
      return all;
    },
    /** Tells the books what has become of a cheque that came with an order. */
    settle({ cheque, sale }: Held): void {
      const [, outcome = null] = OUTCOMES.find(([state]) => state === cheque.chequeState) ?? [];
      if (sale) orders.settleCheque(sale.order, sale.payment, outcome);
    },
  };
}

export type Cheques = ReturnType<typeof createCheques>;

function holdsText({ cheque }: Held, search: string): boolean {
  const { chequeSerial, chequeSayadi, detailName, bankAccountBankName } = cheque;
  return [chequeSerial, chequeSayadi, detailName, bankAccountBankName].some((text) =>
    searchFormOf(text ?? '').includes(searchFormOf(search)),
  );
}

const chequesIn = (c: Asked) => c.get('service').use(createCheques);

function heldOf(c: Asked, id: unknown): Held {
  const held = chequesIn(c)
    .of(businessOf(c))
    .find(({ cheque }) => cheque.chequeId === id);
  if (!held) throw refusal(404);
  return held;
}

async function listCheques(c: Asked) {
  const { isReceipt, chequeState, detailId, searchText } = await readBody<ChequeListBody>(c);
  if (typeof isReceipt !== 'boolean') throw refusal(400);
  const found = chequesIn(c)
    .of(businessOf(c))
    .filter(
      (held) =>
        held.isReceipt === isReceipt &&
        (!chequeState?.length || chequeState.includes(held.cheque.chequeState ?? '')) &&
        (!detailId || held.partyId === detailId) &&
        holdsText(held, textOf(searchText)),
    );
  return ok({ list: found.map(({ cheque }) => cheque), meta: [] });
}

/** The step that was asked for, when the cheque can take it now. */
function actionFor({ cheque, isReceipt }: Held, body: Partial<ChequeOperationBody>): ChequeAction {
  if (body.currentState !== cheque.chequeState) {
    throw no('وضعیت این چک در این فاصله تغییر کرده است؛ فهرست را تازه کنید.');
  }
  const action = chequeActionsFor(cheque, isReceipt ? 'incoming' : 'outgoing').find(
    (name) => CHEQUE_ACTIONS[name].operation === body.operation,
  );
  if (!action) throw no('این عملیات در وضعیت فعلی چک ممکن نیست.');
  const problem = operationProblem(action, body.bankDetailId ?? null, parseServerDate(body.passedDate));
  if (problem) throw no(problem);
  return action;
}

function revert(held: Held, step: Step): void {
  const { cheque, past } = held;
  const last = past.length > 1 ? past.pop() : undefined;
  if (!last) throw no('این چک در نخستین مرحلهٔ خود است.');
  note(held, cheque.chequeStateDesc, last.chequeStateDesc, { ...step, reason: CHEQUE_ACTIONS.revert.label });
  Object.assign(cheque, last);
}

async function operate(c: Asked) {
  const body = await readBody<ChequeOperationBody>(c);
  const held = heldOf(c, body.chequeId);
  const action = actionFor(held, body);
  const step = { at: new Date(), by: personNameOf(requireSession(c).account) };
  if (action === 'revert') revert(held, step);
  else if (action === 'handover') {
    const { accounts } = c.get('service').use(createBanks).of(businessOf(c));
    const account = accounts.find(({ detailId }) => detailId === body.bankDetailId);
    if (!account) throw no('حساب بانکی پیدا نشد.');
    const deposited = { ...inState(STATE_AFTER.handover), ...atBank(account) };
    move(held, deposited, { ...step, reason: `واریز · بانک: ${account.bankName}` });
  } else move(held, inState(STATE_AFTER[action]), step);
  chequesIn(c).settle(held);
  return ok();
}

async function editCheque(c: Asked) {
  const { chequeId, chequeSerial, chequeSeries, chequeDateTime, amount, chequeDescription } =
    await readBody<ChequeEditBody>(c);
  const { cheque, sale } = heldOf(c, chequeId);
  if (!textOf(chequeSerial) || !textOf(chequeSeries)) throw no('شماره و سری چک الزامی است.');
  if (!parseServerDate(chequeDateTime)) throw no('تاریخ چک درست نیست.');
  if (typeof amount !== 'number') throw no('مبلغ چک درست نیست.');
  if (sale && amount !== sale.payment.amount) throw no('مبلغ چکی که بابت فروش گرفته شده تغییر نمی‌کند.');
  if (sale) Object.assign(sale.payment, { chequeSerial, chequeSeries, chequeDateTime });
  Object.assign(cheque, {
    chequeSerial,
    chequeSeries,
    chequeDate: chequeDateTime,
    chequeAmount: amount,
    chequeDescription,
  });
  return ok();
}

export const chequesArea: Area = ({ area }) => {
  const fin = area('fin');
  const guard = menuGuard(SEARCH_CHEQUES_MENU_PATH);

  // Other areas answer this path too.
  area('public').post('listByDomain', async (c, next) =>
    (await readBody(c)).domain === CHEQUE_STATE_DOMAIN ? ok(STATES) : next(),
  );
  fin.post('cheque/list', guard, listCheques);
  fin.get('cheque/stateHistory/:id', guard, (c) =>
    ok({ list: heldOf(c, c.req.param('id')).history, meta: [] }),
  );
  fin.put('cheque/operation', guard, operate);
  fin.put('cheque', guard, editCheque);
};
