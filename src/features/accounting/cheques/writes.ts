/*
 * Defines the two writes on a cheque, a move to another state and an edit of its fields, for the
 * shared write machinery. Both read the cheque afresh through `fetchCheque` and send a body built
 * by the rules. A move is judged by comparing the fresh cheque with the one that the user saw, so
 * `seen` must stay as it was on screen.
 */
import type { Facts } from '@/core/writes/facts';
import { change, type Edit, step } from '@/core/writes/kinds';
import { unlessRefused } from '@/core/writes/write';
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
  hasGoneBack,
  isAtAccount,
  keptChequeForm,
  leadsThere,
  partyOf,
} from './rules';

/** `cheque` is as the user saw it. */
type ChequeMove = {
  cheque: Cheque;
  direction: ChequeDirection;
  action: ChequeAction;
  /** Takes the cheque for collection. */
  account: OwnerBankAccount | null;
  day: Date | null;
};
/**
 * `cheque` is undefined when the list no longer has it; `history` is filled only for a revert
 * whose cheque has changed state.
 */
type Standing = { cheque: Cheque | undefined; history: readonly ChequeStateHistoryRow[] };

type OneCheque = { cheque: Cheque; direction: ChequeDirection };

const bodyOf = ({ cheque, action, account, day }: ChequeMove) =>
  buildOperationBody(action, cheque, account?.detailId ?? null, day);

/** What the card of a cheque and the question name. */
const shownOf = (cheque: Cheque): Facts => ({
  'شماره چک': cheque.chequeSerial ?? '',
  // A blank leaf has none, or 0.
  مبلغ: formatMoney(chequeAmountOf(cheque) || null),
  سررسید: formatJalaliDate(cheque.chequeDate),
  'طرف حساب': partyOf(cheque),
  صیادی: cheque.chequeSayadi ?? '',
});
/** Where it lies. The steps themselves move it. */
function placeOf(cheque: Cheque): Facts {
  const { bank, account } = chequeBankLinesOf(cheque);
  return { بانک: bank, حساب: account ?? '' };
}

export const chequeWrites = {
  move: step<ChequeMove, Standing>({
    record: ({ cheque }) => ['cheque', cheque.chequeId],
    async read({ cheque: seen, direction, action }) {
      const cheque = await fetchCheque(direction, seen);
      // Only the history tells where a cheque goes back to.
      const needsHistory = action === 'revert' && cheque && cheque.chequeState !== seen.chequeState;
      // If no history can be had, the empty list makes `hasGoneBack` false, so the revert is not
      // taken for done.
      const history = needsHistory && (await unlessRefused(fetchChequeHistory(cheque.chequeId)));
      return { cheque, history: history || [] };
    },
    isDone({ cheque, history }, move, lost) {
      const { cheque: seen, action, account } = move;
      // A cheque that is gone or still in the state seen shows no sign of the move.
      if (!cheque || cheque.chequeState === seen.chequeState) return false;
      // The service shows the day of a step nowhere.
      const isOtherDay = lost?.sent.every((sent) => bodyOf(sent).passedDate !== bodyOf(move).passedDate);
      // If every move in `lost` carried another day, the new state is not credited to this one.
      // Without `lost` the value is undefined and the check is passed over.
      if (isOtherDay) return false;
      if (action === 'revert') return hasGoneBack(history, seen);
      // An account, where one was chosen, must match too: the right state at another bank is not
      // this move.
      return leadsThere(action, cheque) && (!account || isAtAccount(cheque, account));
    },
    // The step was chosen for the state on screen, so it starts only while the cheque is still in
    // it.
    canStart: ({ cheque }, { cheque: seen }) => !!cheque && cheque.chequeState === seen.chequeState,
    seen: ({ cheque }) => ({ ...shownOf(cheque), ...placeOf(cheque) }),
    facts({ cheque }, { cheque: seen }) {
      if (!cheque) return {};
      return { ...shownOf(cheque), ...(cheque.chequeState === seen.chequeState && placeOf(cheque)) };
    },
    moved: ({ cheque }) =>
      cheque
        ? `وضعیت این چک در این فاصله به «${cheque.chequeStateDesc ?? ''}» تغییر کرده است؛ تاریخچهٔ آن را ببینید.`
        : 'این چک دیگر در فهرست نیست.',
    send: (move) => changeChequeState(bodyOf(move)),
  }),

  edit: change<OneCheque & Edit<ChequeEditForm>, ChequeEditForm, Cheque>({
    // The last part keeps the record of an edit apart from that of a move on the same cheque.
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
      // The amount is taken from the cheque and not from the form, whose text is unformatted.
      if (name === 'amount') return formatMoney(chequeAmountOf(cheque));
      return name === 'chequeDate' ? formatJalaliDate(form.chequeDate) : form[name];
    },
    // The body needs the cheque besides the form, for its id, its `chequeSayadi` and the stored
    // values of untouched fields.
    send: (form, _, cheque) => editCheque(buildChequeEditBody(form, cheque)),
  }),
};
