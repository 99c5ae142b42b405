/*
 * Describes the writes on a credit (add, change, delete, end) for the shared write helpers: which
 * record each touches, how to read it back, how to tell that it happened, and how to send it.
 * Adding works on the whole list of a network, the other three on one credit found in that list.
 * The comparisons reuse the form and rounding rules, so a stored credit and a request are matched
 * in the same shape.
 */
import { type Facts, factsOfFields } from '@/core/writes/facts';
import { change, creation, type Edit, editSince, removal, step } from '@/core/writes/kinds';
import { isAlike } from '@/core/writes/same';
import type { WriteResult } from '@/core/writes/writeTo';
import { formatJalaliDate, toServerDate } from '@/design/format/dates';
import { formatMoneyInput } from '@/design/format/money';
import { addCredit, deleteCredit, endCredit, fetchCredits, updateCredit } from './api';
import type { AddCreditBody, CreditForm, CreditLine } from './records';
import { buildUpdateCreditBody, creditFormOf, dayOf, lineAmountDigits } from './rules';

type OneCredit = Pick<CreditLine, 'creditId' | 'ownerNetworkId'>;

const record = ({ creditId }: OneCredit) => ['credit', creditId];
/**
 * One credit is read by fetching all credits of its network, so both ids are needed. The result is
 * undefined when the credit is no longer in the list.
 */
const read = async ({ creditId, ownerNetworkId }: OneCredit) =>
  (await fetchCredits(ownerNetworkId)).find((line) => line.creditId === creditId);

const fields = {
  valuesOf: creditFormOf,
  names: {
    creditType: 'نوع اعتبار',
    amount: 'مقدار اعتبار',
    fromDate: 'از تاریخ',
    toDate: 'تا تاریخ',
    creditDesc: 'شرح',
    isActive: 'وضعیت',
  },
  textOf(name: keyof CreditForm, form: CreditForm, line: CreditLine) {
    // The form holds only the id of the type, so the readable name has to come from the line. What
    // is left for the last return is the description and the two dates.
    if (name === 'creditType') return line.creditTypeDesc;
    if (name === 'amount') return formatMoneyInput(form.amount);
    if (name === 'isActive') return form.isActive ? 'فعال' : 'غیرفعال';
    return name === 'creditDesc' ? form.creditDesc : formatJalaliDate(form[name]);
  },
};

/**
 * The body is built from the line as well as the form: the line supplies the credit and network
 * ids and, with a receipt, the type and amount that the form may not alter.
 */
const changeCredit = change<
  OneCredit & Edit<CreditForm>,
  CreditForm,
  CreditLine,
  WriteResult<Partial<CreditLine>>
>({ record, read, ...fields, send: (form, _, line) => updateCredit(buildUpdateCreditBody(form, line)) });

const fieldsOf = factsOfFields(fields);
/**
 * The receipt number is no form field, so it is added here to what is shown for delete and end.
 */
const shownOf = (line: CreditLine): Facts => ({ ...fieldsOf(line), 'رسید تضمین': line.receiptNo ?? '' });

/** Whether a credit is what a body asked for. */
const isCreditOf = (line: CreditLine, body: AddCreditBody): boolean =>
  line.creditType === body.creditType &&
  lineAmountDigits(line) === body.amount &&
  dayOf(line.fromDate) === body.fromDate &&
  dayOf(line.toDate) === body.toDate &&
  isAlike(line.creditDesc, body.creditDesc) &&
  (line.isActive === true) === body.isActive;

type Addition = {
  body: AddCreditBody;
  /** The credits that the user sees: a colleague may have given the same one. */
  seen: readonly CreditLine[] | undefined;
};

export const creditWrites = {
  add: creation<Addition, CreditLine>({
    record: ({ body }) => ['credits', body.ownerNetworkId],
    read: ({ body }) => fetchCredits(body.ownerNetworkId),
    idOf: ({ creditId }) => creditId,
    // Matches by content, as a new credit has no id beforehand. A stored amount of 1500.00 equals
    // a requested 1500 because both are reduced to whole digits.
    isOf: (line, { body }) => isCreditOf(line, body),
    // Without a list of seen credits each match counts as known, so none is taken for the new one
    // on content alone.
    isKnown: ({ creditId }, { seen }) => !seen || seen.some((line) => line.creditId === creditId),
    send: ({ body }) => addCredit(body),
    // When the body differs from the one that was sent, the added row is brought up to date
    // through the ordinary change, with the edit taken between the two bodies.
    updateRow: (line, { body }, sent, form) =>
      changeCredit({ ...line, ...editSince<CreditForm>(sent.body, body) }, form),
  }),

  change: changeCredit,

  delete: removal<CreditLine, CreditLine>({
    record,
    read,
    seen: shownOf,
    facts: shownOf,
    send: (_, line) => deleteCredit(line),
  }),

  end: step<CreditLine, CreditLine | undefined>({
    record,
    read,
    isDone(line, { receiptId }, lost) {
      // An ended credit is inactive and has today as its last day. A credit missing from the list
      // is not ended, since undefined is not false.
      const isEnded = line?.isActive === false && dayOf(line.toDate) === toServerDate(new Date());
      // Somebody else may have deactivated it from today: only an end gives the cheque back.
      return isEnded && (!receiptId || !!lost?.before?.isActive);
    },
    // Strictly true, so a missing credit or an unknown state cannot be ended.
    canStart: (line) => line?.isActive === true,
    seen: shownOf,
    // The end changes the rest.
    facts: (line) => (line?.isActive ? shownOf(line) : {}),
    send: endCredit,
  }),
};
