import { change, creation, type Edit, removal, step } from '@/core/writes/kinds';
import { formatJalaliDate, toServerDate } from '@/design/format/dates';
import { formatMoneyInput } from '@/design/format/money';
import { addCredit, deleteCredit, endCredit, fetchCredits, updateCredit } from './api';
import type { AddCreditBody, CreditForm, CreditLine } from './records';
import { buildUpdateCreditBody, creditFormOf, dayOf, isCreditOf } from './rules';

type OneCredit = Pick<CreditLine, 'creditId' | 'ownerNetworkId'>;

const record = ({ creditId }: OneCredit) => ['credit', creditId];
const read = async ({ creditId, ownerNetworkId }: OneCredit) =>
  (await fetchCredits(ownerNetworkId)).find((line) => line.creditId === creditId);

export const creditWrites = {
  add: creation<AddCreditBody, CreditLine>({
    record: ({ ownerNetworkId }) => ['credits', ownerNetworkId],
    read: ({ ownerNetworkId }) => fetchCredits(ownerNetworkId),
    idOf: ({ creditId }) => creditId,
    isOf: isCreditOf,
    send: addCredit,
    correct: ({ creditId }, body) => updateCredit({ ...body, creditId }),
  }),

  change: change<OneCredit & Edit<CreditForm>, CreditForm, CreditLine>({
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
  }),

  delete: removal<OneCredit, CreditLine>({ record, read, send: (_, line) => deleteCredit(line) }),

  end: step<OneCredit, CreditLine | undefined>({
    record,
    read,
    // Only an end closes it today, and gives the cheque back; a change may have deactivated it.
    isDone: (line) => line?.isActive === false && dayOf(line.toDate) === toServerDate(new Date()),
    isSeen: (line) => line?.isActive === true,
    send: endCredit,
  }),
};
