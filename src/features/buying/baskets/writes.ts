import { toPersianDigits } from '@/core/text/digits';
import { change, creation, type Edit, step } from '@/core/writes/kinds';
import type { Form, Write } from '@/core/writes/write';
import { formatMoney } from '@/design/format/money';
import type { BuyingKind } from '../../orders/kinds';
import { ORDER_STATE } from '../../orders/orderState';
import { fetchOwnState, orGone } from '../ownState';
import {
  addBasket,
  deleteBaskets,
  fetchBasketHeader,
  fetchBaskets,
  sendBasket,
  setBasketWarehouse,
  updateBasketTitle,
} from './api';
import { newBasketRow } from './newBasket';
import type { BasketRow, NewBasket } from './records';
import { type BasketContents, contentsOf, DRAFT_STATE_ID } from './rules';

type OneBasket = { kind: BuyingKind; orderHeaderId: string };
type BasketHead = { draft?: BasketRow; state: string | null };

type BasketDeletion = OneBasket & {
  /** The basket as the user saw it. */
  seen: Pick<BasketRow, 'itemCount' | 'total'>;
};
type WarehouseEdit = Edit<{ warehouseId: string | null }> & {
  orderHeaderId: string;
  nameOf: (warehouseId: string | null) => string | undefined;
};
type BasketSending = { orderHeaderId: string; seen: BasketContents };

const SENT = 'این سبد در این فاصله فرستاده شده است؛ آن را در «ردیابی درخواست» ببینید.';
const GONE = 'این سبد در این فاصله حذف شده است.';
const CONTENTS_CHANGED =
  'در این فاصله اقلام، ارزش یا انبار این سبد تغییر کرده است؛ فرستاده نشد. وضعیت تازه را ببینید و دوباره تأیید کنید.';

const findDraft = async ({ kind, orderHeaderId }: OneBasket) =>
  (await fetchBaskets(kind)).find((draft) => draft.orderHeaderId === orderHeaderId);

const isDraftState = (state: string | null) => state === DRAFT_STATE_ID;
const movedTo = ({ state }: { state: string | null }) => (state ? SENT : GONE);

/** While its answer is awaited, a new basket without a title is taken for the one that was asked for. */
const beingAdded = new WeakSet<NewBasket>();

const addition = creation<NewBasket, BasketRow, unknown>({
  ...newBasketRow,
  // Later it may as well be a colleague's: nothing tells them apart, and the user is asked.
  isOf: (draft, basket) =>
    newBasketRow.isOf(draft, basket) && (!!basket.title?.trim() || beingAdded.has(basket)),
  record: ({ kind }) => ['baskets', kind],
  read: ({ kind }) => fetchBaskets(kind),
  send(basket) {
    beingAdded.add(basket);
    return addBasket(basket);
  },
  correct: ({ orderHeaderId }, { title }) => updateBasketTitle(orderHeaderId, title ?? ''),
});

const forms = new WeakMap<Form, Map<string, Form>>();

/**
 * The drafts don't tell which list a basket was filled from, and only its title can be corrected: with another store,
 * list or source chosen, the form counts as another one.
 */
function formFor({ ownerNetworkId, defaultListHeaderId, requestedOwnerSourceId }: NewBasket, form: Form) {
  const choice = JSON.stringify([ownerNetworkId, defaultListHeaderId, requestedOwnerSourceId]);
  const choices = forms.get(form) ?? new Map<string, Form>();
  const chosen = choices.get(choice) ?? { ...form };
  forms.set(form, choices.set(choice, chosen));
  return chosen;
}

const add: Write<NewBasket> = async (basket, form = {}) => {
  try {
    return await addition(basket, formFor(basket, form));
  } finally {
    beingAdded.delete(basket);
  }
};

export const basketWrites = {
  add,

  rename: change<OneBasket & Edit<{ title: string }>, { title: string }, BasketRow, void>({
    record: ({ orderHeaderId }) => ['basket', orderHeaderId, 'title'],
    read: findDraft,
    valuesOf: ({ title }) => ({ title: title ?? '' }),
    names: { title: 'عنوان سبد' },
    send: ({ title }, { orderHeaderId }) => updateBasketTitle(orderHeaderId, title),
  }),

  delete: step<BasketDeletion, BasketHead, void>({
    record: ({ orderHeaderId }) => ['basket', orderHeaderId],
    async read(input) {
      const draft = await findDraft(input);
      return { draft, state: draft ? DRAFT_STATE_ID : await fetchOwnState(input.orderHeaderId) };
    },
    isDone: ({ draft, state }) => !draft && (!state || isDraftState(state)),
    isSeen: ({ draft }) => !!draft,
    differs: ({ draft }, { seen }) =>
      draft &&
      (draft.itemCount !== seen.itemCount || draft.total !== seen.total) &&
      `در این فاصله اقلام این سبد تغییر کرده است: اکنون ${toPersianDigits(draft.itemCount ?? 0)} ردیف به ارزش ${formatMoney(draft.total ?? 0)} ریال دارد. اگر باز هم حذف می‌کنید، دوباره بزنید.`,
    moved: movedTo,
    send: ({ orderHeaderId }) => deleteBaskets([orderHeaderId]),
  }),

  setWarehouse: change<
    WarehouseEdit,
    { warehouseId: string | null },
    { warehouseId: string | null; name: string | undefined },
    void
  >({
    record: ({ orderHeaderId }) => ['basket', orderHeaderId, 'warehouse'],
    async read({ orderHeaderId, nameOf }) {
      const { warehouseId = null } = await fetchBasketHeader(orderHeaderId);
      return { warehouseId, name: nameOf(warehouseId) };
    },
    valuesOf: ({ warehouseId }) => ({ warehouseId }),
    names: { warehouseId: 'انبار سبد' },
    textOf: (_, __, { name }) => name,
    send: ({ warehouseId }, { orderHeaderId }) => setBasketWarehouse(orderHeaderId, warehouseId ?? ''),
  }),

  send: step<BasketSending, { state: string | null; contents: BasketContents | null }, void>({
    record: ({ orderHeaderId }) => ['basket', orderHeaderId],
    async read({ orderHeaderId }) {
      const [state, header] = await Promise.all([
        fetchOwnState(orderHeaderId),
        orGone(fetchBasketHeader(orderHeaderId)),
      ]);
      return { state, contents: header && contentsOf(header) };
    },
    // A colleague may have sent it too, with other goods or to another warehouse. The rows without a quantity are gone
    // by then, and only some services say how many there were.
    isDone: ({ state, contents }, { seen }) =>
      state === ORDER_STATE.purchaseRequest && isSame(contents && { ...contents, rows: seen.rows }, seen),
    // Whoever confirms again does so for what the sheet shows by then.
    isSeen: ({ state, contents }, { seen }) => isDraftState(state) && isSame(contents, seen),
    moved: (now) => (isDraftState(now.state) ? CONTENTS_CHANGED : movedTo(now)),
    send: ({ orderHeaderId }) => sendBasket(orderHeaderId),
  }),
};

function isSame(one: BasketContents | null, other: BasketContents): boolean {
  return JSON.stringify(one) === JSON.stringify(other);
}
