/**
 * The buyers' baskets and what becomes of them. A basket is an order in the draft state; each business has its
 * own. An order moves on when the buyer does something to it, and where the seller would act, when the control
 * area says so (`moveOrder`).
 */
import { randomUUID } from 'node:crypto';
import { formatJalaliDateTime, toServerDate } from '../../src/design/format/dates';
import { CONDITION_TYPE } from '../../src/features/buying/campaigns/records';
import {
  CAMPAIGN_ITEM_NO_DELETE,
  campaignItemIdsOf,
  ITEMS_RESTRICTED_NOTE,
  isItemInCampaign,
} from '../../src/features/buying/campaigns/rules';
import { minOrderQtyOf, orderQtyError } from '../../src/features/buying/quantity/orderUnits';
import type { BuyingKind, Warehouse } from '../../src/features/buying/records';
import {
  REVISION_PAYMENT_LOCK_REASON,
  REVISION_REASON_MAX,
} from '../../src/features/buying/tracking/actions';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { PaymentPlan } from '../../src/features/sales/payments';
import { CAMPAIGN, CATALOG_ITEMS, STORE } from '../../src/fixtures/buying';
import { refusal } from '../context';
import type { Business } from './accounts';
import { type CatalogItem, itemById, type Store, storeOf, storeOfSeller } from './buyingCatalog';
import {
  type Campaign,
  figuresOf,
  isAssigned,
  isDraft,
  type Line,
  type Order,
  placeOf,
  ROAD,
  stateLabel,
  stepOf,
  type Voucher,
} from './buyingFigures';

const MAX_TITLE = 150;
const DAY_MS = 24 * 60 * 60 * 1000;
/**
 * A negative count gives a past moment: -30 is 30 times 24 hours ago.
 */
const daysFromNow = (days: number) => new Date(Date.now() + days * DAY_MS);
/**
 * Builds the refusal but does not throw it; callers write `throw refuse(...)`, which also lets
 * TypeScript narrow types after the check.
 */
const refuse = (text: string) => refusal(400, text);

const createCampaigns = (): Campaign[] => {
  // Counted from the moment of the call, so the campaigns are running whenever a service starts.
  const period = { fromDate: toServerDate(daysFromNow(-30)), toDate: toServerDate(daysFromNow(60)) };
  return [
    {
      ...CAMPAIGN,
      ...period,
      sellerOwnerId: STORE.masterOwnerId,
      percent: 8,
      minAmount: 50_000_000,
      minQty: 10,
      groups: [],
    },
    {
      salesCampaignId: 'dev-campaign-2',
      title: 'جشنوارهٔ بزرگ خرید ترمز و جلوبندی با تخفیف پلکانی و اعتبار اضافه برای فروشگاه‌های وفادار',
      ...period,
      logoPath: 'campaigns/2/logo.png',
      benefitSummary: '۵٪ تخفیف همهٔ کالاهای طرح و ۳٪ بیشتر برای قطعات ترمز',
      paymentSummary: '۳۰٪ نقد و باقی با اعتبار طرح',
      itemsRestricted: true,
      remainingExtraCredit: 200_000_000,
      itemConditions: [
        { conditionType: CONDITION_TYPE.group, refId: 'dev-g-brake', refTitle: 'ترمز' },
        { conditionType: CONDITION_TYPE.group, refId: 'dev-g-suspension', refTitle: 'جلوبندی و تعلیق' },
      ],
      sellerOwnerId: 'dev-owner-2',
      percent: 5,
      minAmount: 100_000_000,
      minQty: 0,
      groups: [{ groupId: 'dev-g-brake', title: 'قطعات ترمز', minAmount: 150_000_000, percent: 3 }],
    },
  ];
};

/**
 * The second voucher ended 90 days before the start, so redeem refuses it and vouchersOf shows it
 * only when unusable ones are asked for too. Orders hold these very objects, and use is found by
 * comparing references.
 */
const createVouchers = (): Voucher[] => [
  {
    code: 'AUTUMN-10',
    amount: 2_000_000,
    sellerOwnerId: STORE.masterOwnerId,
    campaignTitle: CAMPAIGN.title,
    until: daysFromNow(60),
  },
  {
    code: 'SPRING-05',
    amount: 1_000_000,
    sellerOwnerId: STORE.masterOwnerId,
    campaignTitle: 'طرح بهاره',
    until: daysFromNow(-90),
  },
];

export type NewOrder = {
  ownerNetworkId: string;
  kind: BuyingKind;
  title?: string | null;
  defaultListHeaderId?: string | null;
  requestedOwnerSourceId?: string | null;
};

// One buyer

function createBuyer(business: Business, campaigns: readonly Campaign[], vouchers: readonly Voucher[]) {
  // Keeps the order of opening, which baskets relies on to show the latest first.
  const orders = new Map<string, Order>();
  const favorites = new Set<string>();
  const warehouses: Warehouse[] = [
    { warehouseId: 'dev-wh-1', warehouseName: 'انبار مرکزی', warehouseTypeDesc: 'اصلی' },
  ];
  // The first buyer has to choose; for the others the only warehouse is taken.
  if (business.shopId.endsWith('01')) {
    warehouses.push({ warehouseId: 'dev-wh-2', warehouseName: 'انبار فروشگاه', warehouseTypeDesc: 'فرعی' });
  }
  // open raises this even when the caller gives a number of its own. Seeding opens nine orders, so
  // the counter stands at 1050 afterwards and the buyer's first own basket is 1051.
  let lastNumber = 1041;

  // The line points to the shared catalog item and does not copy it. Its price and assigned
  // quantity stay unset until enterState fills them.
  const newLine = (item: CatalogItem, qty: number): Line => ({ orderDetailId: randomUUID(), item, qty });

  // The given fields are spread last and win over the defaults, so a field passed as undefined
  // would wipe its default. No history row is written for the opening itself.
  function open(store: Store, order: Partial<Order>): Order {
    const made: Order = {
      orderHeaderId: randomUUID(),
      number: ++lastNumber,
      kind: 'goods',
      storeId: store.ownerNetworkId,
      title: null,
      state: ORDER_STATE.draft,
      insertDate: new Date(),
      sentDate: null,
      lines: [],
      warehouseId: null,
      requestedOwnerSourceId: null,
      campaign: null,
      voucher: null,
      isRejected: false,
      editStateBackDesc: null,
      payments: null,
      noticeReceiptId: null,
      isNoticeConfirmed: false,
      history: [],
      ...order,
    };
    orders.set(made.orderHeaderId, made);
    return made;
  }

  // Moves an order and brings everything that depends on the state into line. It does not check
  // whether the move is allowed; forward, revise and confirmNotice do that before they call it,
  // while moveOrder may go anywhere.
  function enterState(order: Order, state: string, reason?: string, at = new Date()): void {
    const { date, time } = formatJalaliDateTime(at);
    // The row is written before order.state changes, because fromState reads the state that is
    // being left.
    order.history.push({
      rowNumber: order.history.length + 1,
      stage: stepOf(state).stage,
      fromState: stateLabel(order.state),
      toState: stateLabel(state),
      changeDateStr: date,
      changeTimeStr: time,
      changeUserName: business.title.split(' - ')[0],
      reason: reason ?? null,
    });
    order.state = state;
    // Cleared on every move. A rejection has to be marked after this call, as moveOrder does.
    order.isRejected = false;
    order.editStateBackDesc = reason ?? null;
    const place = placeOf(state);
    // The first sending date is kept through later states. Going back to draft clears it, so a
    // basket that is sent again gets a new date.
    if (state === ORDER_STATE.draft) order.sentDate = null;
    else order.sentDate ??= at;
    for (const line of order.lines) {
      if (isAssigned(order)) {
        // `??=` fixes the price at the first assigned state, and later moves leave it alone. An
        // item with a null price takes the seller's proforma price.
        line.unitPrice ??= line.item.price ?? line.item.proformaPrice;
        // With 12 ordered and 500 in stock, 12 are assigned; with no stock, 0. That 0 is kept on
        // later moves, since `??=` replaces only null and undefined.
        line.assignedQty ??= Math.min(line.qty, line.item.stock);
      } else {
        // Open again, the order follows the seller's prices and stock.
        line.unitPrice = undefined;
        line.assignedQty = undefined;
      }
    }
    // Entering a state before financial review drops the payments and the notice, so payments for
    // a proforma have to be recorded after the order has entered that state.
    if (place < placeOf(ORDER_STATE.financialReview)) {
      order.payments = null;
      order.noticeReceiptId = null;
    } else {
      order.noticeReceiptId ??= randomUUID();
      // Payments already recorded are kept; without them one transfer covers the whole payable
      // sum. This follows the loop over the lines, so figuresOf gets an order whose lines already
      // match the new state.
      order.payments ??= transferOf(figuresOf(order, 'assigned').payable);
    }
    // Strictly later than financial review: in that state itself the notice still waits for
    // confirmation.
    order.isNoticeConfirmed = place > placeOf(ORDER_STATE.financialReview);
  }

  // The guard in front of changes to a basket: it throws once the order has left the draft state.
  const basket = (order: Order): Order => {
    if (isDraft(order)) return order;
    throw refuse('این سبد برای فروشنده فرستاده شده است و دیگر تغییر نمی‌کند.');
  };

  const checkQty = (item: CatalogItem, qty: unknown): number => {
    // The value comes in as unknown. NaN, fractions, negative numbers and numeric strings stop
    // here, so orderQtyError gets a whole number from 0 up.
    if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 0) throw refuse('تعداد درست نیست.');
    const error = orderQtyError(qty, item);
    if (error) throw refuse(`${item.title}: ${error}`);
    return qty;
  };

  // Looks up by catalog item, not by orderDetailId; add and tie use it to keep an item from
  // getting a second line.
  const lineOf = (order: Order, id: string) =>
    order.lines.find(({ item }) => item.marketSourceBaseItemId === id);

  // All checks come before the first change, so a refused basket stays as it was, with its lines
  // of quantity 0.
  function send(order: Order): void {
    const store = storeOf.get(order.storeId);
    if (store?.cannotOrderReason) throw refuse(store.cannotOrderReason);
    const lines = order.lines.filter(({ qty }) => qty > 0);
    if (!lines.length) throw refuse('سبد خالی است؛ تعداد حداقل یک کالا را مشخص کنید.');
    // A service order goes without a warehouse.
    if (order.kind === 'goods' && !order.warehouseId) throw refuse('انتخاب انبار الزامی است.');
    // redeem checked this too, but the voucher may have run out while the basket lay open.
    if (order.voucher && order.voucher.until < new Date()) throw refuse('مهلت بن خرید این سبد گذشته است.');
    // Lines left at 0, such as those that tie adds, are dropped here and do not reach the seller.
    order.lines = lines;
    enterState(order, ORDER_STATE.purchaseRequest);
  }

  return {
    business,
    orders,
    favorites,
    warehouses,
    campaigns,
    open,
    enterState,
    newLine,

    baskets: (kind: BuyingKind) =>
      [...orders.values()].filter((order) => isDraft(order) && order.kind === kind).reverse(),
    requests: () =>
      [...orders.values()]
        .filter((order) => !isDraft(order))
        .sort((a, b) => Number(b.sentDate) - Number(a.sentDate)),

    create({ ownerNetworkId, kind, title, defaultListHeaderId, requestedOwnerSourceId }: NewOrder): void {
      const store = storeOf.get(ownerNetworkId);
      if (!store) throw refuse('این فروشنده در فهرست فروشگاه‌های شما نیست.');
      if (store.cannotOrderReason) throw refuse(store.cannotOrderReason);
      // Without a list id the basket starts empty; an id that this store lacks is refused on the
      // next line.
      const list = store.lists.find(({ id }) => id === defaultListHeaderId);
      if (defaultListHeaderId && !list) throw refuse('این لیست از آن این فروشنده نیست.');
      if ((title ?? '').length > MAX_TITLE) throw refuse('عنوان سبد بلند است.');
      // Ids that the catalog does not know are left out without a refusal.
      const items = (list?.itemIds ?? []).flatMap((id) => itemById.get(id) ?? []);
      // Items from a list start at their minimum order quantity, so the buyer need not fill in
      // each one.
      open(store, {
        kind,
        title: title || null,
        requestedOwnerSourceId: requestedOwnerSourceId ?? null,
        lines: items.map((item) => newLine(item, minOrderQtyOf(item))),
      });
    },

    change(order: Order, { title, warehouseId }: { title?: unknown; warehouseId?: unknown }): void {
      basket(order);
      if (typeof title === 'string') {
        if (order.campaign) throw refuse('عنوان سبد طرح فروش تغییر نمی‌کند.');
        if (title.length > MAX_TITLE) throw refuse('عنوان سبد بلند است.');
        // An empty title is stored as null, as in create.
        order.title = title || null;
      }
      // Goes through `this`, so change has to be called on the buyer object; pulled out on its own
      // it would fail here.
      if (typeof warehouseId === 'string') this.setWarehouse(order, warehouseId);
    },

    setWarehouse(order: Order, warehouseId: unknown): void {
      const warehouse = warehouses.find((own) => own.warehouseId === warehouseId);
      if (!warehouse) throw refuse('این انبار در فهرست انبارهای شما نیست.');
      order.warehouseId = warehouse.warehouseId;
    },

    remove(ids: readonly string[]): void {
      // Two passes: every id is checked before the first is deleted, so one missing or sent order
      // leaves all the baskets in place.
      for (const id of ids) {
        const order = orders.get(id);
        if (!order) throw refuse('این سبد دیگر وجود ندارد.');
        basket(order);
      }
      for (const id of ids) orders.delete(id);
    },

    /** Checks every item before it adds any. */
    add(order: Order, items: readonly { marketSourceBaseItemId: string; orderQty: unknown }[]): void {
      basket(order);
      const additions = items.map(({ marketSourceBaseItemId: id, orderQty }) => {
        const item = itemById.get(id);
        // An unknown id leaves item undefined, which fails the store comparison, so the same
        // refusal covers it.
        if (item?.storeId !== order.storeId || item.kind !== order.kind) {
          throw refuse('این کالا در فهرست این فروشنده نیست.');
        }
        if (order.campaign?.itemsRestricted && !isItemInCampaign(order.campaign, item)) {
          throw refuse(ITEMS_RESTRICTED_NOTE);
        }
        return { item, qty: checkQty(item, orderQty) };
      });
      // The line is looked up anew for each addition, so an item named twice ends in one line: 10
      // and then 20 give 30.
      for (const { item, qty } of additions) {
        const line = lineOf(order, item.marketSourceBaseItemId);
        if (line) line.qty += qty;
        else order.lines.push(newLine(item, qty));
      }
    },

    // Searches sent orders as well as baskets. The methods that change a line therefore call
    // basket first.
    findLine(orderDetailId: unknown): { order: Order; line: Line } | undefined {
      for (const order of orders.values()) {
        const line = order.lines.find((one) => one.orderDetailId === orderDetailId);
        if (line) return { order, line };
      }
      return undefined;
    },

    setQty({ order, line }: { order: Order; line: Line }, qty: unknown): void {
      basket(order);
      // Replaces the quantity, where add increases it.
      line.qty = checkQty(line.item, qty);
    },

    removeLine({ order, line }: { order: Order; line: Line }): void {
      basket(order);
      // Items that the tied campaign names stay in the basket. Their quantity may still be
      // changed, and taking the campaign off lifts the lock.
      if (campaignItemIdsOf(order.campaign).has(line.item.marketSourceBaseItemId)) {
        throw refuse(CAMPAIGN_ITEM_NO_DELETE);
      }
      // Compares references, so the line has to be the object that findLine returned.
      order.lines = order.lines.filter((other) => other !== line);
    },

    /** Ties a campaign to a basket, with the items that it names; none takes it off. */
    tie(order: Order, salesCampaignId: unknown): void {
      basket(order);
      // An empty string counts as none too. Lines that the campaign brought in stay in the basket.
      if (!salesCampaignId) {
        order.campaign = null;
        return;
      }
      const campaign = campaigns.find((one) => one.salesCampaignId === salesCampaignId);
      // A campaign names its seller and an order its store, so storeOfSeller translates:
      // 'dev-owner-2' leads to the large store.
      if (!campaign || storeOfSeller.get(campaign.sellerOwnerId)?.ownerNetworkId !== order.storeId) {
        throw refuse('این طرح فروش برای این فروشنده فعال نیست.');
      }
      // Checked before the campaign is set, so a refused one leaves the earlier campaign tied.
      if (campaign.itemsRestricted && order.lines.some(({ item }) => !isItemInCampaign(campaign, item))) {
        throw refuse(ITEMS_RESTRICTED_NOTE);
      }
      order.campaign = campaign;
      for (const id of campaignItemIdsOf(campaign)) {
        const item = itemById.get(id);
        // Missing items come in with quantity 0 for the buyer to fill in; lines already there keep
        // theirs.
        if (item && !lineOf(order, id)) order.lines.push(newLine(item, 0));
      }
    },

    // A voucher counts as used as soon as one of this buyer's orders holds it, draft or sent.
    // Orders of other buyers are not looked at.
    vouchersOf: (sellerOwnerId: unknown, onlyUsable: boolean) =>
      vouchers.filter(
        (voucher) =>
          voucher.sellerOwnerId === sellerOwnerId &&
          !(
            onlyUsable &&
            (voucher.until < new Date() || [...orders.values()].some((order) => order.voucher === voucher))
          ),
      ),

    redeem(order: Order, code: unknown): void {
      basket(order);
      if (code === null || code === undefined) {
        order.voucher = null;
        return;
      }
      const voucher = vouchers.find((one) => one.code === code);
      if (!voucher || storeOf.get(order.storeId)?.masterOwnerId !== voucher.sellerOwnerId) {
        throw refuse('بن خریدی با این کد برای این فروشنده پیدا نشد.');
      }
      if (voucher.until < new Date()) throw refuse('مهلت این بن خرید گذشته است.');
      // The order itself is left out, so entering the same code again on it passes.
      if ([...orders.values()].some((other) => other !== order && other.voucher === voucher)) {
        throw refuse('این بن خرید در سفارش دیگری ثبت شده است.');
      }
      order.voucher = voucher;
    },

    /** The buyer's own step: sends a basket, or hands the payments of a proforma over. */
    forward(order: Order, currentState: unknown): void {
      // currentState is what the caller last saw. If the order has moved since, the step is
      // refused and not applied to a state the buyer never saw; a caller that gives none skips the
      // check.
      if (currentState && currentState !== order.state) {
        throw refuse('وضعیت این درخواست تغییر کرده است؛ فهرست را تازه کنید.');
      }
      if (isDraft(order)) {
        send(order);
        return;
      }
      if (order.state !== ORDER_STATE.proformaReceived) throw refuse('این درخواست در انتظار شما نیست.');
      if (!order.payments) throw refuse('پرداخت پیش فاکتور هنوز ثبت نشده است.');
      enterState(order, ORDER_STATE.financialReview);
    },

    /** Opens a sent request again as a basket. */
    revise(order: Order, reason: string): void {
      // enterState gives an order its notice at financial review, and from then on the buyer can't
      // reopen it.
      if (order.noticeReceiptId) throw refuse(REVISION_PAYMENT_LOCK_REASON);
      if (order.state !== ORDER_STATE.purchaseRequest && order.state !== ORDER_STATE.proformaReceived) {
        throw refuse('این درخواست دیگر اصلاح نمی‌شود.');
      }
      if (!reason) throw refuse('دلیل اصلاح را وارد کنید.');
      if (reason.length > REVISION_REASON_MAX) throw refuse('دلیل اصلاح بلند است.');
      // Going back to draft also clears the sending date, prices, assigned quantities and
      // payments. isRejected stays false, which tells this apart from a rejection through
      // moveOrder.
      enterState(order, ORDER_STATE.draft, reason);
    },

    confirmNotice(order: Order): void {
      if (order.isNoticeConfirmed) throw refuse('این اعلامیه پیش از این تایید شده است.');
      // The flag is not set here: enterState derives it from the place of the new state.
      enterState(order, ORDER_STATE.awaitingSellerFinancialApproval);
    },
  };
}
export type Buyer = ReturnType<typeof createBuyer>;

/** Everything paid by one bank transfer. */
const transferOf = (amount: number): PaymentPlan => ({
  cash: {
    amount,
    dueDate: null,
    list: [
      {
        orderPaymentId: randomUUID(),
        paymentDetailList: [
          {
            paymentId: randomUUID(),
            amount,
            paymentType: 'voucher',
            voucherDesc: '774411',
            imageName: 'payments/transfer.jpg',
          },
        ],
      },
    ],
  },
  credit: null,
});

/** What a business finds when it first comes: baskets, and requests in every state that its screens tell apart. */
function seed(buyer: Buyer): void {
  // Picks the first, third and fourth fixture items by position, in the form that the catalog gave
  // them.
  const [pump, , filter, pad] = CATALOG_ITEMS.map((item) => itemById.get(item.marketSourceBaseItemId));
  const store = storeOf.get(STORE.ownerNetworkId);
  const large = storeOf.get('00000000-0000-0000-0000-00000000a002');
  const services = storeOf.get('00000000-0000-0000-0000-00000000a003');
  if (!store || !large || !services || !pump || !filter || !pad)
    throw new Error('The catalog lacks an item.');
  const campaign = buyer.campaigns.find((one) => one.salesCampaignId === CAMPAIGN.salesCampaignId) ?? null;
  const lines = (...entries: [CatalogItem | undefined, number][]) =>
    entries.flatMap(([item, qty]) => (item ? buyer.newLine(item, qty) : []));

  // Opened straight as a rejected draft, so it shows a reason but has no history.
  buyer.open(store, {
    orderHeaderId: 'dev-basket-plain',
    title: 'خرید ماهانه',
    number: 1038,
    insertDate: daysFromNow(-3),
    lines: lines([pad, 1]),
    isRejected: true,
    editStateBackDesc: 'موجودی کالا کافی نیست.',
  });
  buyer.open(store, {
    orderHeaderId: 'dev-basket-campaign',
    title: CAMPAIGN.title,
    number: 1041,
    insertDate: daysFromNow(-2),
    campaign,
    lines: lines([pump, 12], [filter, 0], [pad, 1]),
  });
  buyer.open(services, {
    orderHeaderId: 'dev-basket-service',
    kind: 'service',
    insertDate: daysFromNow(-1),
    lines: lines([services.items[0], 1]),
  });

  // Opens the order a day before it was sent, then walks it along the road, so its history has a
  // row for each step. For 2 days it is opened 3 days ago and all its steps are dated 2 days ago.
  // The checks in send are not run, so 'dev-po-5' can do without a warehouse.
  const sent = (days: number, state: string, from: Store, order: Partial<Order>) => {
    const made = buyer.open(from, { insertDate: daysFromNow(-days - 1), warehouseId: 'dev-wh-1', ...order });
    for (let place = 1; place <= placeOf(state); place++) {
      buyer.enterState(made, ROAD[place]?.state ?? state, undefined, daysFromNow(-days));
    }
  };
  sent(2, ORDER_STATE.financialReview, store, {
    orderHeaderId: 'dev-po-3',
    title: 'خرید فوری',
    lines: lines([pad, 3]),
  });
  sent(4, ORDER_STATE.proformaReceived, store, {
    orderHeaderId: 'dev-po-1',
    title: CAMPAIGN.title,
    campaign,
    lines: lines([pump, 12], [filter, 10], [store.items[6], 2]),
  });
  sent(6, ORDER_STATE.purchaseRequest, large, {
    orderHeaderId: 'dev-po-4',
    lines: lines([large.items[3], 1], [large.items[4], 2]),
  });
  sent(10, ORDER_STATE.invoice, store, {
    orderHeaderId: 'dev-po-2',
    title: 'خرید هفتگی',
    lines: lines([pad, 2]),
  });
  sent(40, ORDER_STATE.goodsReceived, large, {
    orderHeaderId: 'dev-po-5',
    warehouseId: null,
    lines: lines([large.items[8], 4]),
  });
  sent(15, ORDER_STATE.invoice, store, {
    orderHeaderId: 'dev-po-6',
    externalSeller: 'ابزارفروشی محله',
    lines: lines([pad, 5]),
  });
}

/**
 * Campaigns and vouchers are made once and shared by all buyers here; orders, favorites and
 * warehouses belong to one buyer.
 */
export function createBuying() {
  const campaigns = createCampaigns();
  const vouchers = createVouchers();
  const buyers = new Map<string, Buyer>();

  // Makes and seeds a buyer when its shop first asks. Later calls with the same shopId get that
  // buyer, with the business it was made from.
  function buyerOf(business: Business): Buyer {
    const known = buyers.get(business.shopId);
    if (known) return known;
    const buyer = createBuyer(business, campaigns, vouchers);
    // Seeded before it is stored, so if seeding throws, no half-filled buyer stays in the map.
    seed(buyer);
    buyers.set(business.shopId, buyer);
    return buyer;
  }

  return {
    buyerOf,
    campaigns,
    /**
     * The seller's part: moves an order to a state, or without one to the next. Back to the draft state it is
     * rejected, with the reason.
     */
    moveOrder(orderHeaderId: string, state?: string, reason?: string): boolean {
      // Seeded orders have the same ids for every buyer, so one id can match several orders, and
      // all of them move.
      const found = [...buyers.values()].flatMap((buyer) => {
        const order = buyer.orders.get(orderHeaderId);
        return order ? [{ buyer, order }] : [];
      });
      for (const { buyer, order } of found) {
        const next = state ?? ROAD[placeOf(order.state) + 1]?.state;
        // At the end of the road there is no next state. The order stays put, and the result is
        // still true because it was found.
        if (!next) continue;
        buyer.enterState(order, next, reason);
        // Has to follow enterState, which resets the flag.
        order.isRejected = next === ORDER_STATE.draft;
      }
      return found.length > 0;
    },
  };
}
