/*
 * Holds the rules of cheques as plain functions without requests or state of their own. The
 * `ACTIONS` table drives most of it: the state and direction of a cheque choose the actions on
 * offer, and the chosen entry then decides what must be filled in, how the question reads and
 * which body is sent. After a step, `leadsThere`, `hasGoneBack` and `isAtAccount` judge from fresh
 * records whether it took effect. Edits start from `chequeEditFormOf`, whose texts are later
 * compared with the form so that untouched values return as they were stored.
 */
import type { DomainValue } from '@/core/lookups/domain';
import { toLatinDigits, toPersianDigits } from '@/core/text/digits';
import type { StatusHistoryEntry } from '@/design/figures/StatusHistory';
import { parseServerDate, toServerDate, toServerDayStart } from '@/design/format/dates';
import { amountOfText, formatCode, formatMoney, formatRial, wholeRialProblem } from '@/design/format/money';
import { firstMistake } from '@/design/inputs/mistakes';
import type { MdiName } from '@/design/MdiIcon';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import type { OwnerBankAccount } from '../banks/records';
import type {
  Cheque,
  ChequeDirection,
  ChequeEditBody,
  ChequeEditForm,
  ChequeListBody,
  ChequeOperationBody,
  ChequeStateHistoryRow,
} from './records';

export const SEARCH_CHEQUES_MENU_PATH: string = MENU_PATHS.searchCheques;
export const CHEQUE_STATE_DOMAIN = 'Cheques.ChequeState';
export const GUARANTEE_RECEIPT_KIND = '1fc79f6c-48da-40d7-ab83-7752929cb9a0';

/** In the cash box. */
export const RECEIVED_STATE = '00eef2eb-8371-4d25-91ab-82311bda1ffd';
/** At a bank, which collects it. */
export const DEPOSITED_TO_BANK_STATE = '33a14c78-0a1d-4100-a9e4-96e9a98a6e41';
/** Received, and given back. */
export const RECALLED_STATE = '25c613d2-e855-4fed-9164-a8f3fb212629';
export const ISSUED_STATE = 'e5a234c8-6eb7-4afb-957e-a6806f6b5f4d';
/** A leaf of the business's own cheque book. */
export const BLANK_STATE = 'ec891617-5ea2-4560-99f1-30a87c5ed5d6';
/**
 * Offers no action at all, not even revert.
 */
export const ENDORSED_STATE = '39f18969-15cd-4738-a004-642b1e3e6f97';

type ActionRule = {
  label: string;
  /** The service's code. */
  operation: number;
  /** The state that it leads to: its id, or what the service's name for it begins with where the app knows no id. */
  leadsTo?: string;
  /** A required day starts as today. */
  date?: 'required' | 'optional';
  /**
   * With it `operationErrors` asks for a bank account; without it `buildOperationBody` sends null,
   * even if an account was given.
   */
  needsBank?: true;
  icon: MdiName;
};

/**
 * `satisfies` checks the entries but keeps their literal keys, from which `ChequeAction` is made.
 * The operation code does not identify an action: reject and recall both send 0, and differ in the
 * direction that offers them, the state they lead to and the day they take.
 */
const ACTIONS = {
  reject: {
    label: 'استرداد چک',
    operation: 0,
    leadsTo: RECALLED_STATE,
    date: 'required',
    icon: 'arrow-u-right-top',
  },
  accept: { label: 'وصول چک', operation: 2, leadsTo: 'وصول', date: 'required', icon: 'cash-check' },
  handover: {
    label: 'واگذاری چک به بانک',
    operation: 1,
    leadsTo: DEPOSITED_TO_BANK_STATE,
    date: 'optional',
    needsBank: true,
    icon: 'bank-transfer-in',
  },
  receive: {
    label: 'دریافت مجدد چک',
    operation: 6,
    leadsTo: RECEIVED_STATE,
    date: 'optional',
    icon: 'download-outline',
  },
  passed: {
    label: 'پاس شدن چک',
    operation: 3,
    leadsTo: 'پاس',
    date: 'optional',
    icon: 'check-circle-outline',
  },
  returned: {
    label: 'برگشت چک',
    operation: 4,
    leadsTo: 'برگشت',
    date: 'optional',
    icon: 'alert-circle-outline',
  },
  recall: { label: 'استرداد چک', operation: 0, leadsTo: 'مسترد', icon: 'arrow-right' },
  removed: { label: 'ابطال چک', operation: 5, leadsTo: 'ابطال', date: 'optional', icon: 'cancel' },
  revert: { label: 'بازگشت به مرحله قبل', operation: 7, icon: 'undo-variant' },
} as const satisfies Record<string, ActionRule>;

export type ChequeAction = keyof typeof ACTIONS;
/**
 * The same table under the wider type, so that `date`, `needsBank` or `leadsTo` can be read for
 * any action, also where an entry lacks them.
 */
export const CHEQUE_ACTIONS: Readonly<Record<ChequeAction, ActionRule>> = ACTIONS;

/** In which states an action is offered; revert is in all but one. */
type OfferedAction = { name: ChequeAction; visibleState?: readonly string[] };

/**
 * Having no `visibleState`, it passes the state filter whatever the state is, even one that the
 * app does not know.
 */
const REVERT: OfferedAction = { name: 'revert' };

const INCOMING_CHEQUE_ACTIONS: readonly OfferedAction[] = [
  { name: 'reject', visibleState: [DEPOSITED_TO_BANK_STATE, RECEIVED_STATE] },
  { name: 'accept', visibleState: [DEPOSITED_TO_BANK_STATE] },
  { name: 'handover', visibleState: [RECEIVED_STATE] },
  { name: 'receive', visibleState: [RECALLED_STATE] },
  REVERT,
];
const OUTGOING_CHEQUE_ACTIONS: readonly OfferedAction[] = [
  { name: 'passed', visibleState: [ISSUED_STATE] },
  { name: 'returned', visibleState: [ISSUED_STATE] },
  { name: 'recall', visibleState: [ISSUED_STATE] },
  { name: 'removed', visibleState: [BLANK_STATE] },
  REVERT,
];
/**
 * This list only narrows what the state already offers. A received guarantee goes from reject,
 * handover and revert to reject and revert; a recalled one does not gain reject.
 */
const GUARANTEE_ACTIONS: readonly ChequeAction[] = ['reject', 'revert'];

/**
 * The actions come in the order of the lists above. A missing state is treated as an empty id,
 * which matches no list and leaves only revert.
 */
export function chequeActionsFor(
  { chequeState, receiptKind }: Pick<Cheque, 'chequeState' | 'receiptKind'>,
  direction: ChequeDirection,
): ChequeAction[] {
  const state = chequeState ?? '';
  // This has to come before the filters, because revert would pass them.
  if (state === ENDORSED_STATE) return [];
  return (direction === 'incoming' ? INCOMING_CHEQUE_ACTIONS : OUTGOING_CHEQUE_ACTIONS)
    .filter(({ visibleState }) => !visibleState || visibleState.includes(state))
    .map(({ name }) => name)
    .filter((name) => receiptKind !== GUARANTEE_RECEIPT_KIND || GUARANTEE_ACTIONS.includes(name));
}

/** Whether a cheque stands where an action leads. */
export function leadsThere(action: ChequeAction, { chequeState, chequeStateDesc }: Cheque): boolean {
  // One prefix test serves both kinds of `leadsTo`: an id is found in `chequeState`, the beginning
  // of a name in `chequeStateDesc`. Revert has no `leadsTo` and gives false here; `hasGoneBack`
  // answers for it.
  const { leadsTo } = CHEQUE_ACTIONS[action];
  return !!leadsTo && [chequeState, chequeStateDesc].some((state) => state?.startsWith(leadsTo));
}

/** Whether the last step of a cheque undid the one that had brought it to the state in which it was seen. */
export function hasGoneBack(history: readonly ChequeStateHistoryRow[], seen: Cheque): boolean {
  // The rows must run from oldest to newest. For a cheque seen in B, the rows A to B and then B to
  // A give true. With a single row `went` is undefined and the answer is false.
  const [came, went] = history.slice(-2);
  return (
    !!went &&
    came?.toState === seen.chequeStateDesc &&
    went.fromState === came?.toState &&
    went.toState === came?.fromState
  );
}

/** Whether a cheque is tied to an account, by the most exact thing that the service tells of both. */
export function isAtAccount(cheque: Cheque, { bankName, branchNo, accountNo }: OwnerBankAccount): boolean {
  // Ordered from the most exact to the vaguest. The first pair with a value on both sides decides
  // alone: account numbers 7 and 8 mean false, even when the bank names agree.
  const pairs = [
    [cheque.bankAccountNo, accountNo],
    [cheque.bankAccountBranchNo, branchNo],
    [cheque.bankAccountBankName, bankName],
  ];
  // When no pair is filled on both sides, both values are undefined and therefore equal, so the
  // answer is true.
  const [own, other] = pairs.find(([one, another]) => one && another) ?? [];
  return own === other;
}

/** What is missing for the action. */
export function operationErrors(
  action: ChequeAction,
  bankId: string | null,
  day: Date | null,
): { bank?: string; day?: string } {
  // A key is present only when something is missing, so an empty object means that the action can
  // be sent.
  const { label, date, needsBank } = CHEQUE_ACTIONS[action];
  return {
    ...(needsBank && !bankId && { bank: 'حساب بانکی را انتخاب کنید.' }),
    ...(date === 'required' && !day && { day: `تاریخ ${label} را وارد کنید.` }),
  };
}

export const operationProblem = (...what: Parameters<typeof operationErrors>): string | null =>
  firstMistake(operationErrors(...what));

/**
 * Testing the type and not the truth keeps a 0: a `chequeAmount` of 0 wins over an `amount` of
 * 2000, while null gives way to it.
 */
export const chequeAmountOf = ({ chequeAmount, amount }: Cheque): number | null =>
  [chequeAmount, amount].find((value) => typeof value === 'number') ?? null;

export function confirmTextOf(action: ChequeAction, cheque: Cheque): string {
  const amount = chequeAmountOf(cheque);
  const serial = toPersianDigits(cheque.chequeSerial ?? '');
  // A recall has its own wording, which also names the counterparty and the debt that opens again.
  // Its amount is a fixed part of the sentence, so a missing one reads as 0.
  if (action === 'recall') {
    return `چک شماره ${serial} به مبلغ ${formatMoney(amount ?? 0)} ریال از «${cheque.detailName ?? ''}» پس گرفته می‌شود و بدهی شما به او دوباره باز می‌شود. ادامه می‌دهید؟`;
  }
  // Both null and 0 leave the amount out.
  const amountPart = amount ? ` و مبلغ ${formatMoney(amount)} ریال` : '';
  return `از ${CHEQUE_ACTIONS[action].label} با شماره ${serial}${amountPart} اطمینان دارید؟`;
}

export function buildOperationBody(
  action: ChequeAction,
  { chequeId, chequeState }: Cheque,
  bankId: string | null,
  day: Date | null,
): ChequeOperationBody {
  // Only what the action's rule takes is passed on, so a bank or day left over from another choice
  // does no harm. `currentState` is the state of the cheque handed in, which for a move is the one
  // that the user saw.
  const { operation, date, needsBank } = CHEQUE_ACTIONS[action];
  return {
    chequeId,
    operation,
    bankDetailId: needsBank ? bankId : null,
    passedDate: date && day ? toServerDayStart(day) : undefined,
    currentState: chequeState,
  };
}

/**
 * An id that `states` does not list is dropped. Empty lists therefore ask for every state, which
 * is how `fetchCheque` finds a cheque that has moved on.
 */
export function buildChequeListBody(
  direction: ChequeDirection,
  stateIds: readonly string[],
  states: readonly DomainValue[],
  detailId: string | null,
  search = '',
): ChequeListBody {
  return {
    isReceipt: direction === 'incoming',
    // In the order of the domain, so that the same choice asks the same.
    chequeState: states.flatMap(({ id }) => (stateIds.includes(id) ? id : [])),
    detailId,
    searchText: search.trim() || undefined,
  };
}

/**
 * Leaves out null, undefined, false and empty parts, so no separator is left dangling.
 */
const joined = (parts: readonly (string | null | undefined | false)[], separator: string) =>
  parts.filter(Boolean).join(separator);

/**
 * Without a name the result is falsy and `joined` drops it, so a branch number never stands alone.
 */
const branchText = (name: string | null | undefined, number: string | null | undefined) =>
  name && `شعبه ${name}${number ? ` (${number})` : ''}`;

/** The account that the cheque is tied to. */
export function chequeBankLinesOf(cheque: Cheque): { bank: string; account: string | null } {
  const { bankAccountBranchName, bankAccountBranchNo, bankAccountNo } = cheque;
  const account = joined(
    [branchText(bankAccountBranchName, bankAccountBranchNo), bankAccountNo && `حساب ${bankAccountNo}`],
    ' · ',
  );
  // An empty bank name also gives way to the title, and an account line without any part becomes
  // null.
  return { bank: cheque.bankAccountBankName || cheque.bankAccountTitle || '', account: account || null };
}

type AccountTitle = Pick<OwnerBankAccount, 'bankName' | 'branchName' | 'branchNo' | 'bankAccountOwnerName'>;

export const bankAccountTitleOf = ({ bankName, branchName, branchNo, bankAccountOwnerName }: AccountTitle) =>
  joined([bankName, branchText(branchName, branchNo), bankAccountOwnerName], ' - ');

type AccountNumbers = Pick<OwnerBankAccount, 'accountNo' | 'sheba' | 'cardNo'>;

export const bankAccountDetailOf = ({ accountNo, sheba, cardNo }: AccountNumbers) =>
  joined([accountNo && `حساب ${accountNo}`, sheba && `شبا ${sheba}`, cardNo && `کارت ${cardNo}`], ' · ');

export function partyOf({ detailName, detailCode }: Cheque): string {
  if (!detailName) return '';
  // Only a missing or empty code is left out; a code of 0 still shows.
  return detailCode == null || detailCode === '' ? detailName : `${detailName} (${formatCode(detailCode)})`;
}

/**
 * The amount becomes its plain text, 1500.5 giving "1500.5". `chequeEditErrors` and
 * `buildChequeEditBody` recognise an untouched amount by this exact text, so both sides must be
 * made the same way.
 */
export function chequeEditFormOf(cheque: Cheque): ChequeEditForm {
  const amount = chequeAmountOf(cheque);
  return {
    chequeSerial: cheque.chequeSerial ?? '',
    chequeSeries: cheque.chequeSeries ?? '',
    amount: amount === null ? '' : String(amount),
    chequeDate: parseServerDate(cheque.chequeDate),
    chequeDescription: cheque.chequeDescription ?? '',
  };
}

export type ChequeEditErrors = Partial<Record<keyof ChequeEditForm, string>>;

/**
 * Blank text gets its own message before the checks for whole rials and for range.
 */
function amountProblem(text: string): string | undefined {
  const amount = amountOfText(text);
  if (!text.trim()) return 'مبلغ الزامی است.';
  // A longer number would lose its last digits on the way.
  return wholeRialProblem(text) ?? formatRial(amount).error;
}

export function chequeEditErrors(form: ChequeEditForm, initial: ChequeEditForm): ChequeEditErrors {
  // What nobody touched is right as it is, whatever number the service keeps.
  const isUntouched = !!form.amount && form.amount === initial.amount;
  // An empty amount never counts as untouched, so a cheque that came without one must be given
  // one. A stored 1500.5 passes unchanged, while a typed 1250.6 is refused.
  const amount = isUntouched ? undefined : amountProblem(form.amount);
  return {
    ...(!form.chequeSerial.trim() && { chequeSerial: 'شماره الزامی است.' }),
    ...(!form.chequeSeries.trim() && { chequeSeries: 'سری الزامی است.' }),
    ...(amount && { amount }),
    ...(!form.chequeDate && { chequeDate: 'تاریخ الزامی است.' }),
  };
}

const dayText = (day: Date | null) => (day ? toServerDate(day) : '');

/** With amount and day as the service keeps them. */
export const keptChequeForm = (form: ChequeEditForm): ChequeEditForm => ({
  ...form,
  amount: String(amountOfText(form.amount) ?? ''),
  chequeDate: parseServerDate(dayText(form.chequeDate)),
});

/**
 * What the user left alone goes back as stored: the same day keeps its time, such as 14:30, and
 * only another day becomes the start of that day. An emptied description is sent as an empty text
 * if the cheque had one, and as null if it had none.
 */
export function buildChequeEditBody(form: ChequeEditForm, cheque: Cheque): ChequeEditBody {
  const storedDay = parseServerDate(cheque.chequeDate);
  // Without a stored day nothing counts as the same; otherwise two missing days would match as
  // empty texts.
  const isSameDay = !!storedDay && dayText(form.chequeDate) === dayText(storedDay);
  return {
    chequeId: cheque.chequeId,
    chequeSerial: toLatinDigits(form.chequeSerial.trim()),
    chequeSeries: toLatinDigits(form.chequeSeries.trim()),
    chequeSayadi: cheque.chequeSayadi ?? '',
    chequeDateTime:
      (isSameDay && cheque.chequeDate) || (form.chequeDate ? toServerDayStart(form.chequeDate) : ''),
    amount:
      form.amount === chequeEditFormOf(cheque).amount ? chequeAmountOf(cheque) : amountOfText(form.amount),
    chequeDescription: form.chequeDescription || (cheque.chequeDescription ? '' : null),
  };
}

/**
 * Used both to cut the bank out of a reason and to write it back into the reference of a history
 * entry.
 */
const BANK = 'بانک: ';
const BEFORE_BANK = ` · ${BANK}`;

/** The service names the bank of a change at the end of its reason. */
export function splitBankReason(reason: string | null | undefined) {
  if (!reason) return { reason: reason ?? null, bank: null };
  if (reason.startsWith(BANK)) return { reason: null, bank: reason.slice(BANK.length) };
  // The last occurrence counts, since the reason itself may contain the separator: "واریز · نوبت
  // دوم · بانک: آفتاب" gives the reason "واریز · نوبت دوم" and the bank "آفتاب".
  const end = reason.lastIndexOf(BEFORE_BANK);
  if (end < 0) return { reason, bank: null };
  return { reason: reason.slice(0, end) || null, bank: reason.slice(end + BEFORE_BANK.length) };
}

/**
 * The bank moves from the reason to the reference, where it follows the title. The index in the id
 * keeps entries apart even if row numbers repeat.
 */
export const chequeHistoryEntries = (rows: readonly ChequeStateHistoryRow[]): StatusHistoryEntry[] =>
  rows.map((row, index) => {
    const { reason, bank } = splitBankReason(row.reason);
    return {
      id: `${row.rowNumber}-${index}`,
      stage: row.stage,
      fromState: row.fromState,
      toState: row.toState,
      date: row.changeDateStr,
      time: row.changeTimeStr,
      user: row.changeUserName,
      reference: joined([row.referenceTitle, bank && BANK + bank], ' · ') || null,
      reason,
    };
  });
