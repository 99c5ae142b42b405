/*
 * Plays the buyer's writes in a simulated world where a colleague changes the same data or a
 * request arrives late, then compares what is held with what is expected. KINDS describes single
 * writes for simulate, the written-out tests follow fixed sequences, and simulateAtRandom gets one
 * basket to work on. They share openStore, which tells new baskets from those already there, and
 * openBasket, which fills one with 5 pads. The user's side goes through the features' own
 * functions, the colleague's through plain requests. A world has to exist before a basket is
 * opened in it, since its colleague does the filling.
 */
import { fieldOf, settleFields, writeField } from '@/core/writes/fields';
import type { Opening } from '@/core/writes/write';
import { addToCart, type CartChange, removeFromCart } from '@/features/assistant/chat/cartLines';
import { updateCart } from '@/features/assistant/chat/sharedCart';
import { fetchAllLines, fetchBasketHeader, fetchBaskets } from '@/features/buying/baskets/api';
import { basketQty, type ItemInBasket, itemWrites } from '@/features/buying/baskets/itemWrites';
import { contentsOf } from '@/features/buying/baskets/rules';
import { basketWrites } from '@/features/buying/baskets/writes';
import { addToCampaignBasket } from '@/features/buying/catalog/addToBasket/campaignAddition';
import { fetchFavoriteIds } from '@/features/buying/items/api';
import { toggleFavorite } from '@/features/buying/items/favorites';
import { fetchOrderState } from '@/features/orders/api';
import { orderCategoryFor } from '@/features/orders/kinds';
import { ORDER_STATE } from '@/features/orders/orderState';
import { CAMPAIGN, STORE } from '@/fixtures/buying';
import { BUYER } from '../accounts';
import { editOf, groundOf } from './random/ground';
import { simulateAtRandom } from './random/user';
import { type Kind, type Opened, simulate } from './simulate';
import { createWorld, type World } from './world';

const kind = 'goods';
const { ownerNetworkId } = STORE;
const [PAD, FILTER] = ['dev-msbi-4', 'dev-msbi-3'];
const [HOME, SHOP] = ['dev-wh-1', 'dev-wh-2'];

const productOf = (msbi_id: string) => ({ product_id: msbi_id, msbi_id, name: msbi_id });

/** The baskets that the buyer gets from now on. */
async function openStore({ colleague }: World) {
  // The snapshot has to be taken before anything is made: read leaves out whatever was there at
  // this moment, so a basket made earlier would stay invisible to held and to the expectations.
  const old = new Set((await fetchBaskets(kind)).map(({ orderHeaderId }) => orderHeaderId));
  const read = async () => (await fetchBaskets(kind)).filter(({ orderHeaderId }) => !old.has(orderHeaderId));
  // Lines at quantity 0 are dropped, so a line that is kept at 0 and one that is deleted look the
  // same here. A test that must tell them apart reads fetchAllLines itself.
  const linesOf = async (id: string) =>
    (await fetchAllLines(id)).lines.filter(({ qty }) => qty).map(({ msbiId, qty }) => `${msbiId} ${qty}`);
  return {
    read,
    linesOf,
    make: (title?: string) =>
      colleague('POST', 'sal/order', { ownerNetworkId, title, category: orderCategoryFor(kind) }),
    add: (orderHeaderId: string, marketSourceBaseItemId: string, orderQty: number) =>
      colleague('POST', 'sal/order/selectedItems/add', {
        stores: [{ ownerNetworkId, orderHeaderId, items: [{ marketSourceBaseItemId, orderQty }] }],
      }),
    // Gives one text per new basket, in the order of read, because Promise.all keeps it. Missing
    // titles are filtered out: a titled basket with 5 pads reads 'سبد, dev-msbi-4 5', an untitled
    // one with the same line 'dev-msbi-4 5', and an untitled, empty one ''.
    held: async () =>
      Promise.all(
        (await read()).map(async ({ orderHeaderId, title }) =>
          [title, ...(await linesOf(orderHeaderId))].filter(Boolean).join(', '),
        ),
      ),
  };
}

/** A basket of 5 pads that goes home. */
async function openBasket(world: World) {
  const store = await openStore(world);
  await store.make('سبد');
  const [made] = await store.read();
  if (!made) throw new Error('No basket was made.');
  const { orderHeaderId } = made;
  await store.add(orderHeaderId, PAD, 5);
  const put = (change: object) => world.colleague('PUT', 'sal/order', { orderHeaderId, ...change });
  // Gives the basket a known warehouse to start from. The cases that move it to another, or back
  // to HOME, count on this value.
  await put({ warehouseId: HOME });
  // The basket is read a second time because `made` was fetched before it had a line or a
  // warehouse. Deleting passes this row as what the user has seen, so it must show the filled
  // basket.
  const [[line], [basket]] = [(await fetchAllLines(orderHeaderId)).lines, await store.read()];
  if (!line || !basket) throw new Error('The basket is empty.');
  const { orderDetailId, partNumber } = line;
  // `line` carries no `kind`, which the quantity tests use to tell a field opened from the line
  // itself from one opened by its item.
  return {
    ...store,
    put,
    basket,
    line: { orderHeaderId, orderDetailId, partNumber, itemId: PAD },
    // Sets the quantity of the line instead of adding to it: order(50) on the 5 pads leaves 50,
    // not 55.
    order: (orderQty: number) => world.colleague('PUT', 'sal/order/orderDetail', { orderDetailId, orderQty }),
    removeLine: () => world.colleague('DELETE', 'sal/order/orderDetail', { orderHeaderId, orderDetailId }),
    remove: () => world.colleague('DELETE', 'sal/order', { orderHeaderIds: [orderHeaderId] }),
    heldLines: () => store.linesOf(orderHeaderId),
    /** As its buyer sees it now. */
    send: async () =>
      basketWrites.send({ orderHeaderId, seen: contentsOf(await fetchBasketHeader(orderHeaderId)) }),
  };
}
type OpenBasket = Awaited<ReturnType<typeof openBasket>>;

/**
 * Opens a fresh basket for the world it is given, so a case that deletes or sends its basket takes
 * nothing from another. The callback itself does no waiting; it just builds the Opened from the
 * finished basket.
 */
const withBasket = (open: (basket: OpenBasket) => Opened) => async (world: World) =>
  open(await openBasket(world));
/**
 * A write is named by its method and path, both in `writes` and where befall picks the request
 * that is to be late.
 */
const ADD = 'POST sal/order/selectedItems/add';

/**
 * In these entries press is the user's write, held reads the result and `after` is what it should
 * be. `opposite` is a colleague's change to the same thing: with `stops: true` the expected state
 * is the colleague's alone, with `stops: false` the user's write still counts. `elsewhere` changes
 * something that must not get in the way, `undone` puts the user's change back, and `corrected`
 * presses again with another value. `cases` has to name whichever of the last three open returns;
 * `opposite` is in every entry and is not listed.
 */
const KINDS: Kind[] = [
  {
    name: 'add a basket',
    by: BUYER,
    writes: ['POST sal/order', 'PUT sal/order'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { make, held } = await openStore(world);
      // The title is fixed first and the form comes with the press, so the corrected press can
      // differ in title alone. Its expected state is the single basket 'نوتر': a correction must
      // not leave 'نو' beside it. A colleague's basket of the same title, however, counts as a
      // second one.
      const write = (title: string) => (form: object) =>
        basketWrites.add({ kind, ownerNetworkId, title }, form);
      return {
        press: write('نو'),
        held,
        after: ['نو'],
        corrected: { press: write('نوتر'), after: ['نوتر'] },
        opposite: { act: () => make('نو'), after: ['نو', 'نو'], stops: false },
        elsewhere: { act: () => make('دیگر'), after: ['نو', 'دیگر'] },
      };
    },
  },
  {
    name: 'add a basket from a list',
    by: BUYER,
    writes: ['POST sal/order'],
    cases: ['corrected'],
    async open(world) {
      const { make, read } = await openStore(world);
      const write = (defaultListHeaderId: string) => (form: object) =>
        basketWrites.add({ kind, ownerNetworkId, defaultListHeaderId, title: 'لیست' }, form);
      return {
        press: write('dev-list-1'),
        // Counts items instead of listing them, as the contents come from the list and not from
        // the test. The list brings 4, and the colleague's empty basket shows up as 0.
        held: async () => (await read()).map(({ itemCount }) => itemCount),
        after: [4],
        // Which list it was filled from can't be seen: the user is told of the first one.
        corrected: { press: write('another'), after: 'nothing that could be called done' },
        opposite: { act: () => make(), after: [4, 0], stops: false },
      };
    },
  },
  {
    name: 'rename a basket',
    by: BUYER,
    writes: ['PUT sal/order'],
    cases: ['corrected', 'undone', 'elsewhere'],
    open: withBasket(({ basket, put, held, order }) => {
      // `seen` stays at the title the basket was opened with, for the corrected press too. A
      // colleague's 'دیگر' differs from it and stops the write, while a new quantity does not
      // touch the title and lets it through.
      const write = (title: string) => (form: object) =>
        basketWrites.rename(
          { kind, orderHeaderId: basket.orderHeaderId, seen: { title: 'سبد' }, typed: { title } },
          form,
        );
      return {
        press: write('نو'),
        held,
        after: ['نو, dev-msbi-4 5'],
        corrected: { press: write('نوتر'), after: ['نوتر, dev-msbi-4 5'] },
        opposite: { act: () => put({ title: 'دیگر' }), after: ['دیگر, dev-msbi-4 5'], stops: true },
        undone: { act: () => put({ title: 'سبد' }), after: ['سبد, dev-msbi-4 5'] },
        elsewhere: { act: () => order(50), after: ['نو, dev-msbi-4 50'] },
      };
    }),
  },
  {
    name: 'delete a basket',
    by: BUYER,
    writes: ['DELETE sal/order'],
    cases: ['elsewhere'],
    open: withBasket(({ basket, held, order, put }) => ({
      // `basket` was read once, when the case was opened, and still says 5 pads. After a
      // colleague's order(50) it no longer fits, so the basket must survive with its 50; a new
      // title alone must not prevent the deletion.
      press: (form) => basketWrites.delete({ kind, orderHeaderId: basket.orderHeaderId, seen: basket }, form),
      held,
      after: [],
      opposite: { act: () => order(50), after: ['سبد, dev-msbi-4 50'], stops: true },
      elsewhere: { act: () => put({ title: 'دیگر' }), after: [] },
    })),
  },
  {
    name: 'choose the warehouse of a basket',
    by: BUYER,
    writes: ['PUT sal/order'],
    cases: ['undone', 'elsewhere'],
    open: withBasket(({ basket: { orderHeaderId }, put, order }) => ({
      press: (form) =>
        basketWrites.setWarehouse(
          {
            orderHeaderId,
            seen: { warehouseId: HOME },
            typed: { warehouseId: SHOP },
            nameOf: () => 'انبار',
          },
          form,
        ),
      held: async () => {
        // totalItems is the sum of quantities, not the number of lines: the one line of 5 pads
        // gives 5, and 50 after order(50). Reading it beside the warehouse shows that a
        // colleague's quantity outlives the user's choice.
        const { warehouseId, totalItems } = await fetchBasketHeader(orderHeaderId);
        return [warehouseId, totalItems];
      },
      after: [SHOP, 5],
      opposite: { act: () => put({ warehouseId: 'dev-wh-3' }), after: ['dev-wh-3', 5], stops: true },
      undone: { act: () => put({ warehouseId: HOME }), after: [HOME, 5] },
      elsewhere: { act: () => order(50), after: [SHOP, 50] },
    })),
  },
  ...(
    [
      ['items', ({ order }) => order(50), [ORDER_STATE.draft, HOME, 'dev-msbi-4 50']],
      ['warehouse', ({ put }) => put({ warehouseId: SHOP }), [ORDER_STATE.draft, SHOP, 'dev-msbi-4 5']],
    ] as [string, (basket: OpenBasket) => Promise<unknown>, string[]][]
  ).map(
    ([changed, act, after]): Kind => ({
      name: `send a basket whose ${changed} a colleague changes`,
      by: BUYER,
      writes: ['PUT sal/order/orderStateChange'],
      cases: ['undone', 'elsewhere'],
      async open(world) {
        const basket = await openBasket(world);
        const { orderHeaderId } = basket.basket;
        // Taken once at opening, before a colleague can act, so that the press sends contents that
        // may have gone stale. The basket's own send reads the header at the moment of the call
        // and would agree to the colleague's change unnoticed.
        const seen = contentsOf(await fetchBasketHeader(orderHeaderId));
        return {
          press: (form) => basketWrites.send({ orderHeaderId, seen, nameOf: String }, form),
          // The title is left out on purpose of the comparison: the `elsewhere` case renames the
          // basket and still expects the same three values as an undisturbed send.
          held: async () => [
            await fetchOrderState(orderHeaderId),
            (await fetchBasketHeader(orderHeaderId)).warehouseId,
            ...(await basket.heldLines()),
          ],
          after: [ORDER_STATE.purchaseRequest, HOME, 'dev-msbi-4 5'],
          opposite: { act: () => act(basket), after, stops: true },
          undone: {
            // Moves the order one state back, from purchase request to draft, with a reason.
            // Warehouse and lines are expected to stay as they were.
            act: () =>
              world.colleague('PUT', 'sal/order/orderStateChange', {
                orderHeaderId,
                stateForward: false,
                editStateBackDesc: 'قیمت',
              }),
            after: [ORDER_STATE.draft, HOME, 'dev-msbi-4 5'],
          },
          elsewhere: {
            act: () => basket.put({ title: 'دیگر' }),
            after: [ORDER_STATE.purchaseRequest, HOME, 'dev-msbi-4 5'],
          },
        };
      },
    }),
  ),
  {
    name: 'remove a line',
    by: BUYER,
    writes: ['DELETE sal/order/orderDetail'],
    cases: ['elsewhere'],
    open: withBasket(({ line, order, add, heldLines }) => ({
      // `seenQty` is the 5 that openBasket ordered. Once a colleague has made it 50, the removal
      // must be refused and the line keep its 50.
      press: (form) => itemWrites.removeLine({ ...line, seenQty: 5 }, form),
      held: heldLines,
      after: [],
      opposite: { act: () => order(50), after: ['dev-msbi-4 50'], stops: true },
      elsewhere: { act: () => add(line.orderHeaderId, FILTER, 10), after: ['dev-msbi-3 10'] },
    })),
  },
  {
    name: 'add an item to a new basket',
    by: BUYER,
    writes: ['POST sal/order', ADD, 'PUT sal/order/orderDetail'],
    cases: ['corrected', 'elsewhere'],
    async open(world) {
      const { make, held } = await openStore(world);
      // The quantity is the whole amount wanted, so correcting 50 to 60 must end in one basket
      // with 60, neither in 110 nor in two baskets.
      const write = (qty: number) => (form: object) =>
        itemWrites.addToNewBasket({ kind, ownerNetworkId, marketSourceBaseItemId: PAD, qty }, form);
      return {
        press: write(50),
        held,
        after: ['dev-msbi-4 50'],
        corrected: { press: write(60), after: ['dev-msbi-4 60'] },
        opposite: { act: () => make(), after: ['dev-msbi-4 50', ''], stops: false },
        elsewhere: { act: () => make('دیگر'), after: ['dev-msbi-4 50', 'دیگر'] },
      };
    },
  },
  {
    name: 'add an item to a new basket of a campaign',
    by: BUYER,
    writes: ['POST sal/order', 'POST sal/salesCampaign/buyer/order', ADD, 'PUT sal/order/orderDetail'],
    async open(world) {
      const { make, held } = await openStore(world);
      const { salesCampaignId, title: campaignTitle } = CAMPAIGN;
      const campaign = { sellerOwnerId: STORE.masterOwnerId ?? '', salesCampaignId, campaignTitle };
      // The new basket is expected to bear the campaign's title, so the colleague's untitled one
      // can be told from it in held.
      const after = `${campaignTitle}, dev-msbi-4 50`;
      return {
        press: (form) =>
          addToCampaignBasket(
            { ...campaign, kind, ownerNetworkId, marketSourceBaseItemId: PAD, qty: 50 },
            form,
          ),
        held,
        after: [after],
        opposite: { act: () => make(), after: [after, ''], stops: false },
      };
    },
  },
  {
    name: 'mark a favourite',
    by: BUYER,
    writes: ['POST sal/favoriteList/*'],
    cases: ['elsewhere'],
    open: async ({ colleague }) => ({
      // `on` states the wanted result instead of flipping the present one. A colleague who marks
      // the same pad therefore does no harm: it ends up marked once, not unmarked.
      press: () => toggleFavorite({ marketSourceBaseItemId: PAD, ownerNetworkId, on: true }),
      held: fetchFavoriteIds,
      after: [PAD],
      opposite: { act: () => colleague('POST', `sal/favoriteList/${PAD}`), after: [PAD], stops: false },
      elsewhere: { act: () => colleague('POST', `sal/favoriteList/${FILTER}`), after: [FILTER, PAD] },
    }),
  },
  {
    name: 'unmark a favourite',
    by: BUYER,
    writes: ['DELETE sal/favoriteList/*'],
    cases: ['elsewhere'],
    async open({ colleague }) {
      // The pad must be marked beforehand; otherwise the expected empty list would be there even
      // if the press did nothing.
      await colleague('POST', `sal/favoriteList/${PAD}`);
      return {
        press: () => toggleFavorite({ marketSourceBaseItemId: PAD, ownerNetworkId, on: false }),
        held: fetchFavoriteIds,
        after: [],
        opposite: { act: () => colleague('DELETE', `sal/favoriteList/${PAD}`), after: [], stops: false },
        elsewhere: { act: () => colleague('POST', `sal/favoriteList/${FILTER}`), after: [FILTER] },
      };
    },
  },
  // The assistant's cart lies in the newest basket of its seller.
  ...(
    [
      [
        'add to the shared cart',
        (lines) => addToCart(addToCart(lines, productOf(PAD), 50), productOf(FILTER), 10),
        ['dev-msbi-4 55', 'dev-msbi-3 10'],
        ['dev-msbi-4 57', 'dev-msbi-3 10'],
      ],
      ['take from the shared cart', (lines) => removeFromCart(lines, PAD), [], []],
    ] as [string, CartChange, string[], string[]][]
  ).map(
    ([name, change, after, both]): Kind => ({
      name,
      by: BUYER,
      writes: ['PUT sal/order/orderDetail', 'DELETE sal/order/orderDetail', ADD],
      cases: ['elsewhere'],
      open: withBasket(({ order, put, heldLines }) => ({
        // `change` is a function of the cart's lines, not a finished cart, so it can be applied to
        // what the basket holds at the time. Adding 50 pads to the opening 5 gives 55, and to a
        // colleague's 7 gives 57. Removal gives an empty cart from either.
        press: (form) => updateCart({ ownerNetworkId, change, isOwnSession: () => true }, form),
        held: heldLines,
        after,
        // A change of the cart is one of whatever it holds by then.
        opposite: { act: () => order(7), after: both, stops: false },
        elsewhere: { act: () => put({ title: 'دیگر' }), after },
      })),
    }),
  ),
  {
    name: 'begin the shared cart',
    by: BUYER,
    writes: ['POST sal/order', ADD],
    async open({ colleague }) {
      const orderHeaderIds = (await fetchBaskets(kind)).map(({ orderHeaderId }) => orderHeaderId);
      // Clears the baskets of this kind so that the cart has none to go into. A leftover would
      // take the lines, and held would not show it, because openStore counts it as old.
      await colleague('DELETE', 'sal/order', { orderHeaderIds });
      // The cast is enough because openStore takes nothing but `colleague` from its world.
      const { make, held } = await openStore({ colleague } as World);
      const change: CartChange = (lines) =>
        addToCart(addToCart(lines, productOf(PAD), 50), productOf(FILTER), 10);
      // One entry serves both outcomes: if a colleague has made an empty basket, the cart is
      // expected to fill that one and not to begin a second.
      const after = ['dev-msbi-4 50, dev-msbi-3 10'];
      return {
        press: (form) => updateCart({ ownerNetworkId, change, isOwnSession: () => true }, form),
        held,
        after,
        opposite: { act: () => make(), after, stops: false },
      };
    },
  },
];

simulate(KINDS);

describe('the quantity of an item', () => {
  const PADS = { itemId: PAD, kind, ownerNetworkId } as const;
  const FILTERS = { ...PADS, itemId: FILTER };
  test.each<[string, Partial<ItemInBasket>, number, number, string[]]>([
    ['is changed in its line', {}, 5, 50, ['dev-msbi-4 50']],
    ['is added from the gallery', FILTERS, 0, 50, ['dev-msbi-4 5', 'dev-msbi-3 50']],
    ['is taken out of the basket there', PADS, 5, 0, []],
    ['stays a line at 0 where the campaign wants it', { ...PADS, keepZero: true }, 5, 0, ['dev-msbi-4 0']],
    ['stays a line at 0 on the screen of the basket', {}, 5, 0, ['dev-msbi-4 0']],
  ])('%s', async (_, item, seen, qty, after) => {
    const { line } = await openBasket(await createWorld(BUYER));
    // A row without `kind` opens the field of the line itself, as the basket's screen does; one
    // with it opens the field by item, as the gallery does. The spread comes after PAD, so FILTERS
    // replaces it. The difference shows at 0: by item the line is deleted unless keepZero is set,
    // by line it stays.
    const field = fieldOf(
      basketQty,
      item.kind ? { itemId: PAD, ...item, orderHeaderId: line.orderHeaderId } : line,
    );
    await writeField(field, qty, { seen });
    // Reads the raw lines because linesOf would hide those at 0, which two of the rows expect to
    // find.
    const { lines } = await fetchAllLines(line.orderHeaderId);
    expect(lines.map((one) => `${one.msbiId} ${one.qty}`)).toEqual(after);
  });

  test('is not added again to a line that is gone, nor given to one that a colleague has changed', async () => {
    const { line, order, removeLine, heldLines } = await openBasket(await createWorld(BUYER));
    // Both attempts claim to have seen 5. The first meets a colleague's 50 and must name it, the
    // second meets no line at all and must say that it was deleted; the empty basket at the end
    // shows that the 6 was not put in anew.
    const write = (qty: number) => writeField(fieldOf(basketQty, line), qty, { seen: 5 });
    await order(50);
    await expect(write(6)).rejects.toThrow('«۵۰»');
    await removeLine();
    await expect(write(6)).rejects.toThrow('حذف شده است');
    expect(await heldLines()).toEqual([]);
  });

  test('that may still arrive holds back its basket, and what is typed after it, wherever that is', async () => {
    const world = await createWorld(BUYER);
    const { line, heldLines, send } = await openBasket(world);
    const { orderHeaderId } = line;

    world.befall('late', ['PUT sal/order/orderDetail']);
    await expect(writeField(fieldOf(basketQty, line), 60, { seen: 5 })).rejects.toThrow('در راه');
    await expect(send()).rejects.toThrow('در راه');
    // The same pads as the field above, but addressed by item instead of by line. The wait must
    // cover this field as well, or a later quantity could overtake the one still on its way.
    const inGallery = fieldOf(basketQty, { ...PADS, orderHeaderId });
    await expect(writeField(inGallery, 5, { seen: 60 })).rejects.toThrow('در راه');
    await world.arriveLate();
    // Sending has to come after this, since a basket with unsettled quantities is held back. The
    // late 60 lands first, then the 5 typed in the gallery, which is why the basket is sent with
    // 5.
    await settleFields(['basket', orderHeaderId]);
    await send();
    expect(await heldLines()).toEqual(['dev-msbi-4 5']);
    expect(await fetchOrderState(orderHeaderId)).toBe(ORDER_STATE.purchaseRequest);
  });
});

describe('what is late', () => {
  test('lets nobody delete from a basket that is being sent', async () => {
    const world = await createWorld(BUYER);
    const { basket, line, heldLines, send } = await openBasket(world);
    const { orderHeaderId } = basket;
    world.befall('late', ['PUT sal/order/orderStateChange']);
    await expect(send()).rejects.toThrow('در راه');
    // The quantity seen is the true one, so the refusal can come just from the sending that is
    // still under way and not from a changed line.
    await expect(itemWrites.removeLine({ ...line, seenQty: 5 })).rejects.toThrow('در راه');
    await expect(basketWrites.delete({ kind, orderHeaderId, seen: basket })).rejects.toThrow('در راه');
    expect(await heldLines()).toEqual(['dev-msbi-4 5']);
  });

  test('an item finds the basket that was made for it, which no other item takes meanwhile', async () => {
    const world = await createWorld(BUYER);
    const { held } = await openStore(world);
    const add = (marketSourceBaseItemId: string) =>
      itemWrites.addToNewBasket({ kind, ownerNetworkId, marketSourceBaseItemId, qty: 50 });
    world.befall('late', [ADD]);
    await expect(add(PAD)).rejects.toThrow('در راه');
    // The pads' basket exists by now but is still empty. The filters must not settle in it, or the
    // late pads would join them in one basket.
    await add(FILTER);
    await world.arriveLate();
    // Asking again finds the earlier attempt completed and says so instead of adding another 50.
    // The result is sorted before comparison, since the order of the two baskets is of no interest
    // here.
    await expect(add(PAD)).rejects.toThrow('تلاش پیشین شما انجام شده است');
    expect((await held()).sort()).toEqual(['dev-msbi-3 50', 'dev-msbi-4 50']);
  });

  test('a basket without a title is taken for the one that was asked for, and the next form makes another', async () => {
    const world = await createWorld(BUYER);
    const { held } = await openStore(world);
    // The object itself stands for one opened form. Pressing again with it must recognise the late
    // basket as its own, though there is no title to know it by; a new {} is another form and
    // makes a second basket.
    const form = {};
    const add = (one: Opening) => basketWrites.add({ kind, ownerNetworkId }, one);
    world.befall('late', ['POST sal/order']);
    await expect(add(form)).rejects.toThrow('در راه');
    await world.arriveLate();
    await add(form);
    expect(await held()).toEqual(['']);
    await add({});
    expect(await held()).toEqual(['', '']);
  });
});

simulateAtRandom([
  {
    name: 'a basket',
    by: BUYER,
    async open(world) {
      const { line, basket, put, order } = await openBasket(world);
      const { orderHeaderId } = basket;
      const record = ['basket', orderHeaderId];
      const nameOf = String;
      return groundOf({
        record,
        // The title comes from the list of baskets and the rest from three further reads, so one
        // snapshot joins four sources that are fetched one after another.
        read: async () => ({
          title: (await fetchBaskets(kind)).find((one) => one.orderHeaderId === orderHeaderId)?.title,
          header: await fetchBasketHeader(orderHeaderId),
          lines: (await fetchAllLines(orderHeaderId)).lines,
          state: await fetchOrderState(orderHeaderId),
        }),
        // These keys are the names by which the sheets and fields below refer to a cell, so
        // renaming one means changing it there too. The quantity is that of the first line and is
        // undefined when there is none.
        cellsOf: ({ title, header, lines, state }) => ({
          عنوان: title,
          انبار: header.warehouseId,
          تعداد: lines[0]?.qty,
          وضعیت: state,
        }),
        sheets: [
          {
            name: 'title',
            types: { عنوان: ['نو', 'نوتر'] },
            // editOf maps the form's `title` to its cell and supplies what the fixed rename case
            // writes out by hand as `seen` and `typed`.
            press: (opened, form) =>
              basketWrites.rename({ kind, orderHeaderId, ...editOf(opened, { title: 'عنوان' }) }, form),
          },
          {
            name: 'send',
            does: { وضعیت: ORDER_STATE.purchaseRequest },
            agreesTo: ['تعداد', 'انبار'],
            onceWritten: record,
            // Uses the header from the opened screen, not a fresh one, so that a change made since
            // then can still be noticed.
            press: ({ screen }, form) =>
              basketWrites.send({ orderHeaderId, seen: contentsOf(screen.header), nameOf }, form),
          },
        ],
        fields: [
          { cell: 'تعداد', texts: ['6', '60', '5', ''], field: () => fieldOf(basketQty, line), pause: 700 },
        ],
        colleague: {
          title: () => put({ title: 'دیگر' }),
          warehouse: () => put({ warehouseId: SHOP }),
          // Goes to 50 here and back to the opening 5 below, so the quantity can return to what
          // the user first saw.
          quantity: () => order(50),
          'quantity back': () => order(5),
        },
      });
    },
  },
]);
