import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { normalizeMobile } from '../../src/core/text/digits';
import { toServerDate } from '../../src/design/format/dates';
import {
  campaignBlockReason,
  isItemInCampaign,
  mandatoryItemIdsOf,
} from '../../src/features/orders/campaigns/rules';
import { orderCategoryFor } from '../../src/features/orders/kinds';
import { ORDER_STATE } from '../../src/features/orders/orderState';
import type { OrderStateChangeBody } from '../../src/features/orders/orderStateChange';
import type {
  BulkAllocation,
  BuyerChange,
  LineAssignment,
  PurchaseInvoice,
} from '../../src/features/sales/invoice/records';
import { listPageOf } from '../../src/fixtures/gridRequest';
import { saleFixtures } from '../../src/fixtures/salePayment';
import { businessOf, requireRole } from '../access';
import { personNameOf } from '../accounts';
import { createBooks } from '../books';
import { STORES } from '../books/catalog';
import { type Customer, SUPPLIERS } from '../books/customers';
import { priceOf } from '../books/figures';
import {
  applyCampaign,
  CAMPAIGNS,
  givenQtyOf,
  type Line,
  newLine,
  type Order,
  sellerStateOf,
} from '../books/order';
import { hasPayments, openReasonOf } from '../books/payments';
import { isWarehouse } from '../books/warehouses';
import type { Area } from '../context';
import { momentOf } from '../orders/rows';
import { no, ok, refusal } from '../replies';
import { readBody, requireSession, type ServiceEnv, textOf } from '../requests';
import { customerRoutes } from './customers';
import { paymentRoutes } from './payments';
import { proformaRoutes } from './proformas';
import { saleCampaignOf, saleHeaderOf, saleLinesOf, saleRowOf, sellerTotalsOf } from './rows';

/** What is merely read, and chosen from. */
const READ_ONLY = /^(report\/itemCustomerSalesAnalytics|(pos|cash|gateway)\/list|bank\/all)$/;
const NO_CAMPAIGN = '00000000-0000-0000-0000-000000000000';
const DESCRIPTION_MAX = 250;

/** Where the seller's step leads, by the state that the seller is shown. */
const STEPS: Readonly<Record<'forward' | 'back', Readonly<Record<string, string>>>> = {
  forward: {
    [ORDER_STATE.draft]: ORDER_STATE.proformaReceived,
    [ORDER_STATE.proforma]: ORDER_STATE.invoice,
  },
  back: { [ORDER_STATE.proforma]: ORDER_STATE.purchaseRequest },
};

function checkDraft(order: Order): Order {
  if (sellerStateOf(order) === ORDER_STATE.draft) return order;
  throw no('اقلام این سفارش قفل است؛ ابتدا آن را با «اصلاح» به پیش‌نویس برگردانید.');
}

function amountFrom(value: unknown, most = Number.POSITIVE_INFINITY): number {
  if (typeof value !== 'number' || !(value >= 0)) throw no('مبلغ درست نیست.');
  if (value > most) throw no('تخفیف از مبلغ بیشتر است.');
  return Math.round(value);
}

function checkQty({ title, mrq }: Line['item'], qty: unknown): number {
  if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 1) throw no('تعداد درست نیست.');
  if (qty < (mrq ?? 1)) throw no(`حداقل تعداد سفارش «${title}» ${mrq} است.`);
  return qty;
}

const isCampaignLine = ({ campaign }: Order, { item }: Line) =>
  !!campaign && isItemInCampaign(campaign, item);

/** Why the seller cannot issue the proforma yet. */
function issueReasonOf(
  order: Order,
  { IsPreOrder, validTime }: Partial<OrderStateChangeBody>,
): string | null {
  if (!order.lines.length) return 'سفارش هیچ قلمی ندارد.';
  if (order.kind === 'service') return null;
  if (!IsPreOrder || !validTime || validTime < 1) return 'مدت اعتبار پیش‌فاکتور را وارد کنید.';
  if (order.pull && !order.pull.isProcured) return 'تأمین کششی این درخواست هنوز قطعی نشده است.';
  if (!order.lines.some(givenQtyOf)) return 'هنوز هیچ کالایی از انبار تخصیص داده نشده است.';
  return campaignBlockReason(saleCampaignOf(order).progress);
}

/** The seller's sales: what buyers sent, and what the seller writes face to face. */
export const salesArea: Area = (context) => {
  const { state, area, use, control, serveFixtures } = context;
  const { goods, orders, credits } = use(createBooks);
  const sal = area('sal');
  const orderOf = (c: Context<ServiceEnv>, id: unknown) => orders.findSold(id, businessOf(c));
  const draftOf = (c: Context<ServiceEnv>, id: unknown) => {
    const order = orderOf(c, id);
    if (!order) throw refusal(404);
    return checkDraft(order);
  };
  const lineOf = (c: Context<ServiceEnv>, id: unknown) => {
    const order = orders.findWhere(({ lines }) => lines.some((line) => line.orderDetailId === id));
    const line = order?.lines.find(({ orderDetailId }) => orderDetailId === id);
    return order && line && orders.isSellers(order, businessOf(c)) ? { order, line } : undefined;
  };
  const ownStoreOf = (c: Context<ServiceEnv>) => goods.storeOf(businessOf(c));

  proformaRoutes(context);
  customerRoutes(context);
  paymentRoutes(context);
  serveFixtures(() => saleFixtures().filter(({ path }) => READ_ONLY.test(path)));

  // The list and a new sale
  sal.get('order/orderConfirmdList/:state', (c, next) => {
    const { orderHeaderId, category, ...page } = c.req.query();
    if (orderHeaderId) {
      const order = orderOf(c, orderHeaderId);
      return order ? ok({ list: [saleRowOf(order)] }) : next();
    }
    if (!ownStoreOf(c)) return next();
    const campaignIds = c.req.queries('salesCampaignIds');
    const found = orders
      .ofSeller(businessOf(c))
      .filter(
        (order) =>
          sellerStateOf(order) === c.req.param('state') &&
          (!category || orderCategoryFor(order.kind) === category) &&
          (!campaignIds || campaignIds.includes(order.campaign?.salesCampaignId ?? NO_CAMPAIGN)),
      );
    const { list, ...rest } = listPageOf(found, page);
    return ok({ list: list.map(saleRowOf), ...rest });
  });

  function setCustomer(c: Context<ServiceEnv>, order: Order, customer: Customer): void {
    order.customerChanges.unshift({
      changeLogId: randomUUID(),
      oldValue: order.customer?.shopNetworkId ?? null,
      oldValueDisplay: order.customer?.shopName ?? (order.contact.fullName || null),
      newValueDisplay: customer.shopName,
      insertDate: momentOf(new Date()),
      insertUserName: personNameOf(requireSession(c).account),
      reason: null,
    });
    order.customer = customer;
    order.buyer = customer.business;
    order.contact.fullName = customer.shopName;
  }
  const customerOf = (c: Context<ServiceEnv>, id: unknown) => {
    const customer = orders.customersOf(businessOf(c)).find(({ shopNetworkId }) => shopNetworkId === id);
    if (!customer) throw no('این مشتری پیدا نشد.');
    if (!customer.isActive) throw no('این مشتری غیرفعال است.');
    return customer;
  };
  const warehouseFrom = (id: unknown) => {
    if (!id) return null;
    if (!isWarehouse(id)) throw no('این انبار پیدا نشد.');
    return id;
  };

  sal.post('order', async (c, next) => {
    const body = await readBody(c);
    const store = ownStoreOf(c);
    if (!body.isFaceToFace || !store) return next();
    const tel = normalizeMobile(textOf(body.tel)) ?? '';
    const customer = body.ownerNetworkId ? customerOf(c, body.ownerNetworkId) : null;
    const fullName = textOf(body.fullName);
    if (!customer) {
      if (!fullName || !tel) throw no('نام و شماره موبایل مشتری الزامی است.');
      const known = orders.customers.find((one) => one.store === store && one.mobileNumber === tel);
      if (known) throw no(`این شماره از آن مشتری ثابت «${known.shopName}» است.`);
    }
    const source = SUPPLIERS.find(({ ownerSourceId }) => ownerSourceId === body.requestedOwnerSourceId);
    if (body.requestedOwnerSourceId && !source) throw no('این منبع تأمین پیدا نشد.');
    const order = orders.open(null, store, {
      state: ORDER_STATE.purchaseRequest,
      isFaceToFace: true,
      kind: body.category === orderCategoryFor('service') ? 'service' : 'goods',
      warehouseId: warehouseFrom(body.warehouseId),
      contact: { fullName: customer ? '' : fullName, tel, address: textOf(body.address) },
      pull: source ? { source, isProcured: false } : null,
    });
    if (customer) setCustomer(c, order, customer);
    return ok({ list: [{ orderHeaderId: order.orderHeaderId }] });
  });

  // The invoice
  sal.get('order/orderHeaderId/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    return order ? ok(saleHeaderOf(order)) : next();
  });
  sal.get('order/orderHeaderListSummery/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    return order ? ok(listPageOf(saleLinesOf(order), c.req.query())) : next();
  });
  sal.put('order', async (c, next) => {
    const { orderHeaderId, factorDescription } = await readBody(c);
    const order = orderOf(c, orderHeaderId);
    if (!order) return next();
    order.description = textOf(factorDescription) || null;
    return ok();
  });
  sal.put('order/orderUpdateBySeller', async (c) => {
    const { orderHeaderId, leakage } = await readBody(c);
    const order = orderOf(c, orderHeaderId);
    if (!order) throw refusal(404);
    if (leakage !== null && leakage !== undefined) {
      checkDraft(order);
      if (order.campaign && leakage) throw no('سفارش طرح‌دار تخفیف کلی نمی‌گیرد.');
      const { headerDiscountBase } = sellerTotalsOf(order);
      order.leakage =
        typeof leakage === 'number' && leakage > 0 && leakage <= 100
          ? leakage
          : amountFrom(leakage, headerDiscountBase ?? 0);
    }
    return ok(sellerTotalsOf(order));
  });
  sal.put('order/changeBuyer', async (c) => {
    const body = await readBody<BuyerChange>(c);
    const order = draftOf(c, body.orderHeaderId);
    if (!order.isFaceToFace) throw no('مشتری سفارشی که خریدار فرستاده است تغییر نمی‌کند.');
    const customer = customerOf(c, body.ownerNetworkId);
    order.warehouseId = warehouseFrom(body.warehouseId);
    setCustomer(c, order, customer);
    Object.assign(order.contact, { tel: textOf(body.tel), address: textOf(body.address) });
    return ok();
  });
  area('cor').post('auditLog/history', async (c, next) => {
    const order = orderOf(c, (await readBody(c)).referenceId);
    return order ? ok({ list: order.customerChanges }) : next();
  });
  sal.post('order/purchaseOrder', async (c) => {
    const body = await readBody<PurchaseInvoice>(c);
    const order = orderOf(c, body.orderHeaderId);
    if (!order) throw refusal(404);
    const source = SUPPLIERS.find(({ ownerSourceId }) => ownerSourceId === body.ownerSourceId);
    const warehouseId = warehouseFrom(body.warehouseId);
    if (order.purchaseNo) throw no('خرید این سفارش پیش از این ثبت شده است.');
    if (!source || !textOf(body.refNo)) throw no('منبع و شماره فاکتور خرید الزامی است.');
    if (order.kind === 'goods' && !warehouseId) throw no('نام انبار الزامی است.');
    if (order.pull && order.pull.source !== source) throw no('منبع سفارش کششی تغییر نمی‌کند.');
    if ((body.issueDate ?? '').slice(0, 10) > toServerDate(new Date())) {
      throw no('تاریخ صدور نمی‌تواند بعد از امروز باشد.');
    }
    if ((body.factorDescription ?? '').length > DESCRIPTION_MAX) throw no('توضیحات فاکتور بلند است.');
    order.purchaseNo = `PU-${order.number}`;
    if (order.pull && warehouseId) {
      order.pull.isProcured = true;
      for (const line of order.lines) orders.allocate(line, warehouseId, line.qty);
    }
    return ok();
  });

  // Its lines
  area('inv').get('omsbi', (c) =>
    ok({
      list: ownStoreOf(c)?.items.map(({ itemId, price }) => ({ itemNumber: itemId, salePrice: price })) ?? [],
    }),
  );
  sal.put('order/orderDetail', async (c, next) => {
    const { orderDetailId, orderQty, price, discount } = await readBody(c);
    const found = lineOf(c, orderDetailId);
    if (!found) return next();
    const { order, line } = found;
    checkDraft(order);
    const inCampaign = isCampaignLine(order, line);
    if (orderQty !== undefined) {
      line.qty = checkQty(line.item, orderQty);
      const isAllocated = givenQtyOf(line) > 0;
      // What is no longer ordered goes back to its warehouse.
      for (const [id, part] of Object.entries(line.allocation)) orders.allocate(line, id, part);
      line.isStale = inCampaign && isAllocated;
      return ok();
    }
    if (inCampaign) throw no('قیمت و تخفیف کالای طرح از خود طرح می‌آید.');
    if (price !== undefined) line.unitPrice = amountFrom(price);
    else line.discount = amountFrom(discount, givenQtyOf(line) * priceOf(line));
    return ok();
  });
  sal.delete('order/orderDetail', async (c, next) => {
    const found = lineOf(c, (await readBody(c)).orderDetailId);
    if (!found) return next();
    const { order, line } = found;
    checkDraft(order);
    if (mandatoryItemIdsOf(order.campaign).has(line.item.marketSourceBaseItemId)) {
      throw no('کالای اجباری طرح است؛ برای حذفش طرح را از سفارش بردارید.');
    }
    order.lines = order.lines.filter((other) => other !== line);
    return ok();
  });
  sal.get('order/orderWarehouseInv/:id', (c, next) => {
    const found = lineOf(c, c.req.param('id'));
    return found ? ok(orders.warehousesFor(found.line)) : next();
  });
  sal.post('assignment', async (c) => {
    requireRole(c, 'ProductServiceAllocation');
    const { orderDetailId, warehouseId, qty } = await readBody<LineAssignment>(c);
    const found = lineOf(c, orderDetailId);
    const warehouse = warehouseFrom(warehouseId);
    if (!found || !warehouse) throw refusal(404);
    if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 0) throw no('تعداد درست نیست.');
    checkDraft(found.order);
    return ok(orders.allocate(found.line, warehouse, qty));
  });
  sal.post('assignment/multilist', async (c) => {
    requireRole(c, 'ProductServiceAllocation');
    const { orderHeaderId, assignmentRows = [] } = await readBody<BulkAllocation>(c);
    const order = draftOf(c, orderHeaderId);
    for (const { fromRowNumber, toRowNumber, warehouseId } of assignmentRows) {
      const warehouse = warehouseFrom(warehouseId);
      if (!warehouse || !(fromRowNumber >= 1 && toRowNumber >= fromRowNumber)) throw no('ردیف‌ها درست نیست.');
      if (toRowNumber > order.lines.length) throw no(`سفارش ${order.lines.length} ردیف دارد.`);
    }
    for (const { fromRowNumber, toRowNumber, warehouseId = '' } of assignmentRows) {
      for (const line of order.lines.slice(fromRowNumber - 1, toRowNumber)) {
        orders.allocate(line, warehouseId, line.qty);
      }
    }
    return ok();
  });

  // Its campaign
  sal.post('salesCampaign/all', (c) =>
    ok({
      list: (ownStoreOf(c)?.masterOwnerId === STORES[0]?.masterOwnerId ? CAMPAIGNS : []).map(
        ({ salesCampaignId, title, benefitSummary }) => ({ salesCampaignId, title, benefitSummary }),
      ),
    }),
  );
  sal.post('salesCampaign/order', async (c) => {
    const { orderHeaderId, salesCampaignId } = await readBody(c);
    const order = draftOf(c, orderHeaderId);
    const campaign = CAMPAIGNS.find((one) => one.salesCampaignId === salesCampaignId) ?? null;
    if (salesCampaignId && (!campaign || order.store.masterOwnerId !== STORES[0]?.masterOwnerId))
      throw no('این طرح فروش پیدا نشد.');
    if (campaign && (!order.customer || order.kind === 'service')) {
      throw no('طرح فروش فقط روی سفارش کالای مشتری ثابت می‌نشیند.');
    }
    applyCampaign(order, campaign);
    return ok();
  });
  sal.get('salesCampaign/order/:id', (c, next) => {
    const order = orderOf(c, c.req.param('id'));
    return order ? ok(saleCampaignOf(order)) : next();
  });
  sal.get('salesCampaign/:id', (c, next) => {
    const campaign = CAMPAIGNS.find(({ salesCampaignId }) => salesCampaignId === c.req.param('id'));
    if (!campaign) return next();
    return ok({ conditions: campaign.itemConditions, paymentSummary: campaign.paymentSummary });
  });

  // Its states
  sal.put('order/orderStateChange', async (c, next) => {
    const body = await readBody<OrderStateChangeBody>(c);
    const order = orderOf(c, body.orderHeaderId);
    if (!order) return next();
    const shown = sellerStateOf(order);
    if (body.currentState && body.currentState !== shown) {
      throw no('وضعیت این سفارش تغییر کرده است؛ صفحه را تازه کنید.');
    }
    if (body.doCancel) {
      if (hasPayments(order)) throw no('برای این سفارش پرداخت ثبت شده است؛ ابتدا پرداخت‌ها را حذف کنید.');
      orders.enterState(order, ORDER_STATE.canceled, businessOf(c));
      return ok();
    }
    const step = STEPS[body.stateForward ? 'forward' : 'back'][shown];
    if (!step) throw no('این سفارش از این وضعیت جابه‌جا نمی‌شود.');
    if (step === ORDER_STATE.proformaReceived) {
      requireRole(c, 'ProductServiceProformaIssue');
      const reason = issueReasonOf(order, body);
      if (reason) throw no(reason);
    }
    if (step === ORDER_STATE.invoice) {
      const reason = openReasonOf(order) ?? credits.reasonAgainst(order);
      if (reason) throw no(reason);
    }
    orders.enterState(order, step, businessOf(c));
    return ok();
  });

  // Last, as its path suits many others.
  sal.post('order/:id', async (c, next) => {
    if (!orderOf(c, c.req.param('id'))) return next();
    const order = draftOf(c, c.req.param('id'));
    const { marketSourceBaseItemId, orderQty } = await readBody(c);
    const item = goods.find(marketSourceBaseItemId);
    if (!item || item.kind !== order.kind || !order.store.items.includes(item)) {
      throw no('این قلم در فهرست فروش شما نیست.');
    }
    if (order.campaign?.itemsRestricted && !isItemInCampaign(order.campaign, item)) {
      throw no('این طرح فقط کالاهای خود را می‌پذیرد.');
    }
    order.lines.push(newLine(item, checkQty(item, orderQty)));
    return ok({ list: saleLinesOf(order) });
  });

  // POST /control/sales { mobileNumber, count?, lines? }: so many sales of so many lines; gives the id of the last
  control.post('sales', async (c) => {
    const {
      mobileNumber,
      count = 1,
      lines = 2,
    } = await readBody<{
      mobileNumber: string;
      count: number;
      lines: number;
    }>(c);
    const seller = state.accounts.find((account) => account.mobileNumber === mobileNumber)?.businesses[0];
    const store = seller && goods.storeOf(seller);
    if (!store) throw refusal(404, 'No such seller.');
    const customers = orders.customers.filter((one) => one.store === store && one.isActive);
    const items = store.items.filter(({ kind }) => kind === 'goods');
    let orderHeaderId = '';
    for (let sale = 0; sale < count; sale++) {
      ({ orderHeaderId } = orders.open(null, store, {
        state: ORDER_STATE.purchaseRequest,
        isFaceToFace: true,
        customer: customers[sale % customers.length],
        insertDate: new Date(Date.now() - sale * 60_000),
        lines: Array.from({ length: lines }, (_, index) => items[(sale + index) % items.length]).flatMap(
          (item) => (item ? newLine(item, item.mrq ?? 1) : []),
        ),
      }));
    }
    return ok({ orderHeaderId });
  });
};
