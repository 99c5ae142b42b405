import { type Facts, factsOfFigures } from '@/core/writes/facts';
import { change, creation, type Edit, removal, step } from '@/core/writes/kinds';
import { isCut, isUnknown, type Opening, stopped, unlessRefused, type Write } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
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
import { figuresOf } from './figures';
import { newBasketRow } from './newBasket';
import type { BasketRow, NewBasket } from './records';
import { type BasketContents, contentsOf, DRAFT_STATE_ID } from './rules';

type OneBasket = { kind: BuyingKind; orderHeaderId: string };

type BasketDeletion = OneBasket & {
  /** The basket as the user saw it. */
  seen: BasketRow;
};
type WarehouseEdit = Edit<{ warehouseId: string | null }> & {
  orderHeaderId: string;
  nameOf: (warehouseId: string | null) => string | undefined;
};
type ShownContents = {
  /** What the header told when the sheet was opened; absent where it told nothing. */
  seen?: BasketContents;
  /** The value that is shown is that of the basket's campaign, not the header's. */
  isEstimated?: boolean;
  /** Where the warehouse is among what is shown. */
  nameOf?: (warehouseId: string | null) => string | undefined;
};
type BasketSending = ShownContents & { orderHeaderId: string };

const SENT = 'این سبد در این فاصله فرستاده شده است؛ آن را در «ردیابی درخواست» ببینید.';
const GONE = 'این سبد در این فاصله حذف شده است.';

const findDraft = async ({ kind, orderHeaderId }: OneBasket) =>
  (await fetchBaskets(kind)).find((draft) => draft.orderHeaderId === orderHeaderId);

const isDraftState = (state: string | null) => state === DRAFT_STATE_ID;

const factsOf = (basket: BasketRow) => factsOfFigures(figuresOf(basket));

function contentFacts({ seen, isEstimated, nameOf }: ShownContents): Facts {
  if (!seen) return {};
  const { rows, items, value, warehouseId } = seen;
  return {
    'ردیف آماده ارسال': rows,
    'تعداد اقلام': items,
    [isEstimated ? 'جمع ردیف‌های سبد' : 'ارزش سبد']: value && withRial(value),
    // One that was chosen can be replaced, but not taken away: without one the header doesn't tell it.
    انبار: nameOf && warehouseId ? (nameOf(warehouseId) ?? MISSING) : undefined,
  };
}

/** What a form says besides the title. `isAwaited`: the basket may be arriving at this moment. */
type Choice = { form: Opening; isAwaited: boolean };

const addition = creation<NewBasket & { choice: Choice }, BasketRow, WriteResult>({
  ...newBasketRow,
  // Without a title nothing tells it from a colleague's: later the user is asked.
  isOf: (draft, basket) =>
    newBasketRow.isOf(draft, basket) && (!!basket.title?.trim() || basket.choice.isAwaited),
  record: ({ kind }) => ['baskets', kind],
  read: ({ kind }) => fetchBaskets(kind),
  send(basket) {
    basket.choice.isAwaited = true;
    return addBasket(basket);
  },
  async updateRow({ orderHeaderId }, { title }) {
    await updateBasketTitle(orderHeaderId, title ?? '');
    return { data: null, hadMessage: false };
  },
});

const choices = new WeakMap<Opening, Map<string, Choice>>();

/**
 * The drafts don't tell which list a basket was filled from, and only its title can be corrected: with another store,
 * list or source chosen, the form counts as another one.
 */
function choiceOf({ ownerNetworkId, defaultListHeaderId, requestedOwnerSourceId }: NewBasket, form: Opening) {
  const name = JSON.stringify([ownerNetworkId, defaultListHeaderId, requestedOwnerSourceId]);
  const all = choices.get(form) ?? new Map<string, Choice>();
  const choice = all.get(name) ?? { form: { ...form }, isAwaited: false };
  choices.set(form, all.set(name, choice));
  return choice;
}

const add: Write<NewBasket, WriteResult> = async (basket, form = {}) => {
  const choice = choiceOf(basket, form);
  try {
    return await addition({ ...basket, choice }, choice.form);
  } catch (error) {
    choice.isAwaited = isUnknown(error) && !isCut(error);
    throw error;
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

  delete: removal<BasketDeletion, BasketRow, void>({
    record: ({ orderHeaderId }) => ['basket', orderHeaderId],
    async read(input) {
      const draft = await findDraft(input);
      const state = draft ? DRAFT_STATE_ID : await fetchOwnState(input.orderHeaderId);
      if (state && !isDraftState(state)) throw stopped(SENT);
      return draft;
    },
    seen: ({ seen }) => factsOf(seen),
    facts: factsOf,
    send: ({ orderHeaderId }) => deleteBaskets([orderHeaderId]),
  }),

  setWarehouse: change<
    WarehouseEdit,
    { warehouseId: string | null },
    { warehouseId: string | null; name: string | undefined },
    void
  >({
    record: ({ orderHeaderId }) => ['basket', orderHeaderId, 'warehouse'],
    async read({ orderHeaderId, seen, nameOf }) {
      const header = await unlessRefused(fetchBasketHeader(orderHeaderId));
      const warehouseId = header ? header.warehouseId || null : seen.warehouseId;
      return { warehouseId, name: nameOf(warehouseId) };
    },
    valuesOf: ({ warehouseId }) => ({ warehouseId }),
    names: { warehouseId: 'انبار سبد' },
    textOf: (_, __, { name }) => name,
    send: ({ warehouseId }, { orderHeaderId }) => setBasketWarehouse(orderHeaderId, warehouseId ?? ''),
  }),

  send: step<BasketSending, { state: string | null; contents: BasketContents | undefined }, void>({
    record: ({ orderHeaderId }) => ['basket', orderHeaderId],
    async read({ orderHeaderId, seen }) {
      const [state, header] = await Promise.all([
        fetchOwnState(orderHeaderId),
        // What the buyer wasn't shown can't have changed.
        seen && orGone(fetchBasketHeader(orderHeaderId)),
      ]);
      return { state, contents: header ? contentsOf(header) : undefined };
    },
    seen: contentFacts,
    facts: ({ state, contents }, shown) =>
      contentFacts({
        ...shown,
        // Once it is sent, only some services say how many rows had no quantity.
        seen: contents && { ...contents, rows: isDraftState(state) ? contents.rows : undefined },
      }),
    isDone: ({ state }) => state === ORDER_STATE.purchaseRequest,
    canStart: ({ state }) => isDraftState(state),
    moved: ({ state }) => (state ? SENT : GONE),
    send: ({ orderHeaderId }) => sendBasket(orderHeaderId),
  }),
};
