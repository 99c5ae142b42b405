/** Requisitions on their way out: collected alone or together, given a bill of lading, sent. */
import { randomUUID } from 'node:crypto';
import type { Context } from 'hono';
import { collectionGroupKey } from '../../src/features/warehouse/requisitions/groups';
import {
  REQUISITION_KIND,
  type RequisitionStateChange,
} from '../../src/features/warehouse/requisitions/records';
import { hasBillNumber } from '../../src/features/warehouse/requisitions/rules';
import { businessOf } from '../access';
import { createBooks } from '../books';
import type { Area } from '../context';
import { invoiceNoOf } from '../orders/rows';
import { no, ok } from '../replies';
import { readBody, requireSession, type ServiceEnv, textOf } from '../requests';
import { createMembers, personOf, requireWarehouseWork, warehousesOf } from './access';
import { CARRIERS } from './carriers';
import { createDiscrepancies } from './discrepancies';
import { createDocuments } from './documents';
import { createLocations } from './locations';
import { hasLeft, type Requisition, type Stage } from './requisition';
import { headerRowsOf, lineRowsOf, STAGE_IDS, transportFieldsOf } from './rows';
import { depart, stepBack, stepForward } from './steps';

const DESCRIPTION_MAX = 255;
const OWED_TO_CARRIER = 3;
const RECEIVING: readonly Stage[] = ['temporary', 'permanent', 'received'];

type Transport = {
  requisitionHeaderId: string;
  description: string;
  transporterCompanyName: string;
  billOfLanding: string;
  transportationCost: number;
  freightPayer: number;
  freightSettlement: number | null;
  freightCarrierDetailId: string | null;
};

/** Why the freight of a sale cannot stand as it was sent. */
function freightReasonOf({ transportationCost, ...freight }: Partial<Transport>): string | null {
  const { freightPayer: payer, freightSettlement: settlement, freightCarrierDetailId: carrier } = freight;
  if (transportationCost && !payer) return 'مشخص کنید هزینه حمل با کیست';
  if (payer && ![1, 2, 3].includes(payer)) return 'پرداخت‌کنندهٔ کرایه درست نیست.';
  if (transportationCost && payer !== 3 && !settlement) return 'مشخص کنید کرایه از کجا پرداخت شد';
  if (carrier && !CARRIERS.some(({ detailId }) => detailId === carrier)) return 'تفصیلی باربری پیدا نشد.';
  return carrier && settlement !== OWED_TO_CARRIER ? 'تفصیلی باربری فقط برای بدهی به باربری است.' : null;
}

export const requisitionRoutes: Area = ({ area, use }) => {
  const books = use(createBooks);
  const documentsOf = use(createDocuments);
  const membersOf = use(createMembers);
  const discrepancies = use(createDiscrepancies);
  const locations = use(createLocations);
  const inv = area('inv');
  type Asked = Context<ServiceEnv>;

  const ownWarehousesOf = (c: Asked) => warehousesOf(membersOf, businessOf(c), requireSession(c).account);
  const own = (c: Asked) => documentsOf(requireWarehouseWork(c));
  /** One that the user may touch: it leaves, or reaches, a warehouse of theirs. */
  const find = (c: Asked, id: unknown): Requisition => {
    const requisition = own(c).requisitions.get(String(id));
    const place = requisition && (RECEIVING.includes(requisition.stage) ? requisition.to : requisition.from);
    if (!requisition || !ownWarehousesOf(c).has(place ?? '')) throw no('این درخواست پیدا نشد.');
    return requisition;
  };
  const stepOf = (c: Asked, body: Partial<RequisitionStateChange>) => ({
    documents: own(c),
    books,
    discrepancies,
    business: businessOf(c),
    by: personOf(c),
    body,
  });

  inv.get('sellerRequisition', (c) => {
    const { requisitions } = own(c);
    const warehouses = ownWarehousesOf(c);
    if (!warehouses.size) return ok({ noWarehouseAccess: true });
    const { rStateId, showHistory } = c.req.query();
    const rows = [...requisitions.values()]
      .filter(
        (one) =>
          warehouses.has(one.from ?? '') &&
          (showHistory === 'true' ? hasLeft(one) : !!rStateId && STAGE_IDS[one.stage] === rStateId),
      )
      .sort((a, b) => Number(b.insertDate) - Number(a.insertDate));
    return ok({ list: headerRowsOf(rows, requisitions.values()) });
  });
  inv.get('requisitionDetail/:id', (c) => {
    const requisition = find(c, c.req.param('id'));
    const warehouseId = c.req.query('warehouseId') ?? requisition.from;
    return ok({ list: lineRowsOf(requisition, warehouseId, locations(businessOf(c))) });
  });

  // What is collected can be raised again as far as there is stock; what arrives is counted, and never more than sent.
  inv.put('requisitionDetail', async (c) => {
    const { requisitionDetailId: id, qty } = await readBody(c);
    if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 0) throw no('تعداد درست نیست.');
    for (const known of own(c).requisitions.values()) {
      const line = known.lines.find(({ requisitionDetailId }) => requisitionDetailId === id);
      if (!line) continue;
      const { stage, kind, from } = find(c, known.requisitionHeaderId);
      if (stage === 'collection' && kind === 'warehouseTransfer') {
        line.qty = Math.min(qty, line.asked, line.qty + books.orders.freeOf(line.item, from ?? ''));
      } else if (stage === 'permanent') {
        line.qty = kind === 'warehouseTransfer' ? Math.min(qty, line.asked) : qty;
      } else {
        throw no('تعداد این قلم در این مرحله تغییر نمی‌کند.');
      }
      return ok({ qty: line.qty });
    }
    throw no('این قلم پیدا نشد.');
  });
  inv.put('requisition/stateChange', async (c) => {
    const body = await readBody<RequisitionStateChange>(c);
    const requisition = find(c, body.requisitionHeaderId);
    (body.stateForward ? stepForward : stepBack)(requisition, stepOf(c, body));
    return ok();
  });
  inv.post('requisition/del', async (c) => {
    const requisition = find(c, (await readBody(c)).requisitionHeaderId);
    if (requisition.kind !== 'initialStock' || requisition.stage !== 'permanent') {
      throw no('فقط رسید موجودی اولیه، پیش از رسید دائم، لغو می‌شود.');
    }
    own(c).requisitions.delete(requisition.requisitionHeaderId);
    return ok();
  });

  // Batches: all of them or none
  const batchOf = async (c: Asked) => {
    const { collectionBatchId: id } = await readBody(c);
    const members = [...own(c).requisitions.values()].filter((one) => id && one.collectionBatchId === id);
    if (!members.length) throw no('این دسته دیگر نیست؛ فهرست را تازه کنید.');
    return members.map(({ requisitionHeaderId }) => find(c, requisitionHeaderId));
  };
  inv.post('collectionBatch', async (c) => {
    const { requisitionHeaderIds: ids = [] } = await readBody<{ requisitionHeaderIds: string[] }>(c);
    const members = [...new Set(ids)].map((id) => find(c, id));
    const keys = new Set(headerRowsOf(members, []).map(collectionGroupKey));
    if (members.length < 2 || keys.size > 1) throw no('این درخواست‌ها هم‌مبدا و هم‌مقصد نیستند.');
    if (members.some(({ stage, collectionBatchId }) => stage !== 'collection' || collectionBatchId)) {
      throw no('یکی از درخواست‌ها دیگر آمادهٔ جمع‌آوری نیست یا در دستهٔ دیگری است.');
    }
    const collectionBatchId = randomUUID();
    for (const member of members) member.collectionBatchId = collectionBatchId;
    return ok({ collectionBatchId });
  });
  inv.put('collectionBatch/stateChange', async (c) => {
    const members = await batchOf(c);
    const empty = members.find(({ lines }) => !lines.some(({ qty }) => qty));
    if (empty) throw no(`دسته تائید نشد.\nدرخواست ${empty.referenceId}: هیچ کالایی جمع‌آوری نشده است.`);
    for (const member of members) stepForward(member, stepOf(c, {}));
    return ok();
  });
  inv.put('collectionBatch/dissolve', async (c) => {
    for (const member of await batchOf(c)) member.collectionBatchId = null;
    return ok();
  });

  // The bill of lading
  inv.get('requisition/:id', (c) => {
    const { kind, transport } = find(c, c.req.param('id'));
    return ok({
      requisitionKind: REQUISITION_KIND[kind],
      ...transportFieldsOf(transport),
      freightPayer: transport.payer,
      freightSettlement: transport.settlement,
      freightCarrierDetailId: transport.carrierDetailId,
    });
  });
  inv.put('requisition', async (c) => {
    const body = await readBody<Transport>(c);
    const { requisitionHeaderId, description, transporterCompanyName, transportationCost: cost } = body;
    const requisition = find(c, requisitionHeaderId);
    const { stage, order, transport } = requisition;
    if (stage !== 'shipping') throw no('این درخواست در انتظار بارنامه نیست.');
    if (order && !invoiceNoOf(order)) throw no('فاکتور این درخواست هنوز صادر نشده است.');
    if (!hasBillNumber(body.billOfLanding)) throw no('شماره بارنامه را وارد کنید');
    if (cost && !(Number.isInteger(cost) && cost > 0)) throw no('مبلغ کرایه درست نیست.');
    if (textOf(description).length > DESCRIPTION_MAX) throw no('توضیحات بلند است.');
    const reason = order && freightReasonOf(body);
    if (reason) throw no(reason);
    const isFirst = !transport.bill;
    requisition.description = textOf(description);
    // What is left out stays.
    transport.bill = textOf(body.billOfLanding);
    transport.carrier =
      transporterCompanyName === undefined ? transport.carrier : textOf(transporterCompanyName);
    transport.cost = cost ?? transport.cost;
    if (body.freightPayer) {
      transport.payer = body.freightPayer;
      transport.settlement = body.freightSettlement ?? null;
      transport.carrierDetailId = body.freightCarrierDetailId ?? null;
    }
    if (isFirst) depart(own(c), books.goods, requisition, personOf(c));
    return ok();
  });
  // Other screens ask for accounts of a level.
  area('fin').post('detail/list', async (c, next) =>
    (await readBody(c)).level ? next() : ok({ list: CARRIERS }),
  );
};
