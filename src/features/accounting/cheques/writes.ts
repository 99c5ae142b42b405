import { change, type Edit, step } from '@/core/writes/kinds';
import { formatJalaliDate } from '@/design/format/dates';
import { formatMoney } from '@/design/format/money';
import type { OwnerBankAccount } from '../banks/records';
import { changeChequeState, editCheque, fetchCheque, fetchChequeHistory } from './api';
import type { Cheque, ChequeDirection, ChequeEditForm, ChequeStateHistoryRow } from './records';
import {
  buildChequeEditBody,
  buildOperationBody,
  type ChequeAction,
  chequeAmountOf,
  chequeBankLinesOf,
  chequeEditFormOf,
  confirmTextOf,
  hasGoneBack,
  isAtAccount,
  keptChequeForm,
  leadsThere,
} from './rules';

/** `cheque` is in the state in which the user saw it, with what the question named. */
type ChequeMove = {
  cheque: Cheque;
  direction: ChequeDirection;
  action: ChequeAction;
  /** Takes the cheque for collection. */
  account: OwnerBankAccount | null;
  day: Date | null;
};
type Standing = { cheque: Cheque | undefined; history: readonly ChequeStateHistoryRow[] };

type OneCheque = { cheque: Cheque; direction: ChequeDirection };

const bodyOf = ({ cheque, action, account, day }: ChequeMove) =>
  buildOperationBody(action, cheque, account?.detailId ?? null, day);

/** The account that the cheque is collected or paid through: the question doesn't name it, the card does. */
const placeOf = (cheque: Cheque) => Object.values(chequeBankLinesOf(cheque)).filter(Boolean).join('، ');

/** The day that was last sent with each step of a cheque: the service shows it nowhere. */
const sentDays = new Map<string, string | undefined>();
const stepOf = ({ cheque, action }: ChequeMove) => `${cheque.chequeId} ${action}`;

const isOtherDay = (move: ChequeMove) =>
  sentDays.has(stepOf(move)) && sentDays.get(stepOf(move)) !== bodyOf(move).passedDate;

export const chequeWrites = {
  move: step<ChequeMove, Standing>({
    record: ({ cheque }) => ['cheque', cheque.chequeId],
    async read({ cheque: seen, direction, action }) {
      const cheque = await fetchCheque(direction, seen);
      // Only the history tells where a cheque goes back to.
      const needsHistory = action === 'revert' && cheque && cheque.chequeState !== seen.chequeState;
      return { cheque, history: needsHistory ? await fetchChequeHistory(cheque.chequeId) : [] };
    },
    isDone({ cheque, history }, move) {
      const { cheque: seen, action, account } = move;
      if (!cheque || cheque.chequeState === seen.chequeState || isOtherDay(move)) return false;
      if (action === 'revert') return hasGoneBack(history, seen);
      return leadsThere(action, cheque) && (!account || isAtAccount(cheque, account));
    },
    isSeen: ({ cheque }, { cheque: seen }) => !!cheque && cheque.chequeState === seen.chequeState,
    differs({ cheque }, { cheque: seen, action }) {
      if (!cheque) return null;
      const question = confirmTextOf(action, cheque);
      const place = placeOf(cheque);
      if (place && place !== placeOf(seen)) return `این چک اکنون نزد «${place}» است. ${question}`;
      return question !== confirmTextOf(action, seen) && `این چک در این فاصله تغییر کرده است. ${question}`;
    },
    moved: ({ cheque }) =>
      cheque
        ? `وضعیت این چک در این فاصله به «${cheque.chequeStateDesc ?? ''}» تغییر کرده است؛ تاریخچهٔ آن را ببینید.`
        : 'این چک دیگر در فهرست نیست.',
    send(move) {
      const body = bodyOf(move);
      sentDays.set(stepOf(move), body.passedDate);
      return changeChequeState(body);
    },
  }),

  edit: change<OneCheque & Edit<ChequeEditForm>, ChequeEditForm, Cheque>({
    record: ({ cheque }) => ['cheque', cheque.chequeId, 'fields'],
    read: ({ cheque, direction }) => fetchCheque(direction, cheque),
    valuesOf: (cheque) => keptChequeForm(chequeEditFormOf(cheque)),
    names: {
      chequeSerial: 'شماره',
      chequeSeries: 'سری',
      amount: 'مبلغ',
      chequeDate: 'تاریخ',
      chequeDescription: 'شرح',
    },
    textOf(name, form, cheque) {
      if (name === 'amount') return formatMoney(chequeAmountOf(cheque));
      return name === 'chequeDate' ? formatJalaliDate(form.chequeDate) : form[name];
    },
    send: (form, _, cheque) => editCheque(buildChequeEditBody(form, cheque)),
  }),
};
