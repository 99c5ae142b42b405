import { toPersianDigits } from '@/core/text/digits';
import { change, creation, type Edit, removal, step } from '@/core/writes/kinds';
import { isAlike } from '@/core/writes/same';
import type { WriteResult } from '@/core/writes/writeTo';
import { formatJalaliDate, toServerDate } from '@/design/format/dates';
import { formatMoneyInput } from '@/design/format/money';
import { addCredit, deleteCredit, endCredit, fetchCredits, updateCredit } from './api';
import type { AddCreditBody, CreditForm, CreditLine } from './records';
import { buildUpdateCreditBody, creditFormOf, dayOf, lineAmountDigits } from './rules';

type OneCredit = Pick<CreditLine, 'creditId' | 'ownerNetworkId'>;

const record = ({ creditId }: OneCredit) => ['credit', creditId];
const read = async ({ creditId, ownerNetworkId }: OneCredit) =>
  (await fetchCredits(ownerNetworkId)).find((line) => line.creditId === creditId);

const changeCredit = change<
  OneCredit & Edit<CreditForm>,
  CreditForm,
  CreditLine,
  WriteResult<Partial<CreditLine>>
>({
  record,
  read,
  valuesOf: creditFormOf,
  names: {
    creditType: 'نوع اعتبار',
    amount: 'مقدار اعتبار',
    fromDate: 'از تاریخ',
    toDate: 'تا تاریخ',
    creditDesc: 'شرح',
    isActive: 'وضعیت',
  },
  textOf(name, form, line) {
    if (name === 'creditType') return line.creditTypeDesc;
    if (name === 'amount') return formatMoneyInput(form.amount);
    if (name === 'isActive') return form.isActive ? 'فعال' : 'غیرفعال';
    return name === 'creditDesc' ? form.creditDesc : formatJalaliDate(form[name]);
  },
  send: (form, _, line) => updateCredit(buildUpdateCreditBody(form, line)),
});

/** What a credit grants, as the user saw it when they were asked. */
function termsOf(line: CreditLine): string {
  const { creditTypeDesc, fromDate, toDate, isActive, receiptId, receiptNo } = line;
  return [
    creditTypeDesc?.trim(),
    `${formatMoneyInput(lineAmountDigits(line))} ریال`,
    `از ${formatJalaliDate(dayOf(fromDate))} تا ${formatJalaliDate(dayOf(toDate))}`,
    isActive ? 'فعال' : 'غیرفعال',
    receiptId && `با رسید تضمین ${toPersianDigits(receiptNo ?? '')}`,
  ]
    .filter(Boolean)
    .join('، ');
}

const differs = (line: CreditLine | undefined, seen: CreditLine) =>
  !!line &&
  termsOf(line) !== termsOf(seen) &&
  `این اعتبار در این فاصله تغییر کرده است: ${termsOf(line)}. اگر هنوز همان را می‌خواهید، دوباره بزنید.`;

/** Whether a credit is what a body asked for. */
const isCreditOf = (line: CreditLine, body: AddCreditBody): boolean =>
  line.creditType === body.creditType &&
  lineAmountDigits(line) === body.amount &&
  dayOf(line.fromDate) === body.fromDate &&
  dayOf(line.toDate) === body.toDate &&
  isAlike(line.creditDesc, body.creditDesc) &&
  (line.isActive === true) === body.isActive;

export const creditWrites = {
  add: creation<AddCreditBody, CreditLine>({
    record: ({ ownerNetworkId }) => ['credits', ownerNetworkId],
    read: ({ ownerNetworkId }) => fetchCredits(ownerNetworkId),
    idOf: ({ creditId }) => creditId,
    isOf: isCreditOf,
    send: addCredit,
    correct: (line, typed, seen, form) => changeCredit({ ...line, seen, typed }, form),
  }),

  change: changeCredit,

  delete: removal<CreditLine, CreditLine>({ record, read, differs, send: (_, line) => deleteCredit(line) }),

  end: step<CreditLine, CreditLine | undefined>({
    record,
    read,
    // Only an end closes it today, and gives the cheque back; a change may have deactivated it.
    isDone: (line) => line?.isActive === false && dayOf(line.toDate) === toServerDate(new Date()),
    isSeen: (line) => line?.isActive === true,
    differs,
    send: endCredit,
  }),
};
