/** Transfers between the warehouses of a business. */
import type { Context } from 'hono';
import { sum } from '../../src/fixtures/values';
import { MENU_PATHS } from '../../src/frame/navigation/menuPaths';
import { businessOf, requireMenu, requireRole } from '../access';
import { createBooks } from '../books';
import { isWarehouse, WAREHOUSES, warehouseNameOf } from '../books/warehouses';
import type { Area } from '../context';
import { changeTextsOf, momentOf } from '../orders/rows';
import { no, ok, refusal } from '../replies';
import { readBody, requireSession, type ServiceEnv } from '../requests';
import { createMembers, personOf, requireWarehouseWork, warehousesOf } from './access';
import { createDocuments, type Documents, type Transfer } from './documents';
import { enterStage, newLine, type Requisition, STAGES } from './requisition';
import { requisitionNoOf } from './rows';

const FINALIZE_ROLE = 'FinalizeWarehouseTransfer';

const numbersOf = (side: 'sender' | 'receiver', requisition: Requisition | null) => ({
  [`${side}RequisitionHeaderId`]: requisition?.requisitionHeaderId ?? null,
  [`${side}RequisitionNo`]: requisition?.number ?? null,
  [`${side}RequisitionNoStr`]: requisition ? requisitionNoOf(requisition) : 'RH-',
});

/** What was collected is sent; before that, what was asked for counts. */
const sentOf = ({ stage, lines }: Requisition) =>
  lines.map(({ item, asked, qty }) => ({
    item,
    qty: stage === 'shipping' || stage === 'sent' ? qty : asked,
  }));

const rowOf = ({ sender, receiver, number, insertDate, ...transfer }: Transfer) => ({
  transferBetweenWarehouseId: transfer.transferBetweenWarehouseId,
  transferBetweenWarehouseNo: number,
  senderWarehouseId: sender.from,
  senderWarehouseName: warehouseNameOf(sender.from ?? ''),
  receiverWarehouseId: sender.to,
  receiverWarehouseName: warehouseNameOf(sender.to ?? ''),
  isApproved: transfer.isApproved,
  insertDate: momentOf(insertDate),
  insertUser: transfer.insertedBy,
  itemCount: sender.lines.length,
  totalItems: sum(sentOf(sender), ({ qty }) => qty),
  ...numbersOf('sender', sender),
  // A draft has its requisition, but no number yet.
  ...(!transfer.isApproved && { senderRequisitionNo: null, senderRequisitionNoStr: 'RH-' }),
  ...numbersOf('receiver', receiver),
});

/** The way of a transfer on both sides. */
const historyOf = ({ transfers }: Documents, requisition: Requisition) => {
  const transfer = transfers.find(
    ({ sender, receiver }) => sender === requisition || receiver === requisition,
  );
  const sides = transfer ? [transfer.sender, transfer.receiver] : [requisition];
  return sides
    .flatMap((side) => (side ? side.history.map((change) => ({ ...change, side })) : []))
    .sort((a, b) => Number(a.at) - Number(b.at))
    .map(({ from, to, at, by, reason, side }, index) => ({
      rowNumber: index + 1,
      stage: side === transfer?.receiver ? 'رسید' : 'حواله',
      referenceTitle: requisitionNoOf(side),
      fromState: from && STAGES[from],
      toState: STAGES[to],
      ...changeTextsOf(at),
      actorText: by,
      reason,
    }));
};

type Item = { transferBetweenWarehouseId: string; ownerMarketSourceBaseItemId: string; qty: number };

export const transferRoutes: Area = ({ area, use }) => {
  const { goods, orders } = use(createBooks);
  const documentsOf = use(createDocuments);
  const membersOf = use(createMembers);
  const inv = area('inv');
  const ownWarehousesOf = (c: Context<ServiceEnv>) =>
    warehousesOf(membersOf, businessOf(c), requireSession(c).account);

  // Only those that the user works in send goods.
  inv.get('warehouse', (c, next) =>
    c.req.query('ForTransferRequest') === 'true'
      ? ok(WAREHOUSES.filter(({ warehouseId }) => ownWarehousesOf(c).has(warehouseId)))
      : next(),
  );

  const own = (c: Context<ServiceEnv>) => {
    requireMenu(c, MENU_PATHS.warehouseTransfer);
    return documentsOf(businessOf(c));
  };
  const draftOf = async (c: Context<ServiceEnv>) => {
    const body = await readBody<Item>(c);
    const transfer = own(c).transfers.find(
      (one) => one.transferBetweenWarehouseId === body.transferBetweenWarehouseId,
    );
    if (!transfer) throw no('این حواله دیگر نیست.');
    if (transfer.isApproved) throw no('حوالهٔ نهایی‌شده تغییر نمی‌کند.');
    if (!ownWarehousesOf(c).has(transfer.sender.from ?? '')) throw refusal(403);
    return { transfer, body, lines: transfer.sender.lines, from: transfer.sender.from ?? '' };
  };
  const qtyFrom = (qty: unknown) => {
    if (typeof qty !== 'number' || !Number.isInteger(qty) || qty < 1)
      throw no('مقدار معتبری جهت انتقال وارد کنید.');
    return qty;
  };

  inv.post('transferbetweenwarehouses/list', async (c) => {
    const { transferBetweenWarehousesDto: asked = {} } = await readBody<{
      transferBetweenWarehousesDto: { isApproved?: boolean | null; transferBetweenWarehouseId?: string };
    }>(c);
    const { transferBetweenWarehouseId: id, isApproved } = asked;
    return ok({
      list: own(c)
        .transfers.filter(
          (transfer) =>
            (isApproved ?? transfer.isApproved) === transfer.isApproved &&
            (!id || transfer.transferBetweenWarehouseId === id),
        )
        .map(rowOf),
    });
  });
  inv.post('transferbetweenwarehousesDetails/list', async (c) => {
    const { transferBetweenWarehouseId: id } = await readBody<Item>(c);
    const sender = own(c).transfers.find((one) => one.transferBetweenWarehouseId === id)?.sender;
    return ok({
      list: (sender ? sentOf(sender) : []).map(({ item, qty }) => ({
        senderRequisitionHeaderId: sender?.requisitionHeaderId,
        ownerMarketSourceBaseItemId: item.itemId,
        partNumber: item.partNumber,
        baseItemName: item.title,
        qty,
      })),
    });
  });
  inv.post('transferbetweenwarehouses', async (c) => {
    const { senderWarehouseId: from, receiverWarehouseId: to } = await readBody(c);
    if (!isWarehouse(from) || !isWarehouse(to) || from === to) throw no('انبار مبدا و مقصد درست نیست.');
    if (!ownWarehousesOf(c).has(from)) throw no('شما مجوز ثبت درخواست انتقال از این انبار را ندارید.');
    const { transferBetweenWarehouseId, number } = own(c).draft(from, to, personOf(c).name);
    return ok({ transferBetweenWarehouseId, transferBetweenWarehouseNo: number });
  });
  inv.post('transferbetweenwarehousesHeader/del', async (c) => {
    const { transfer } = await draftOf(c);
    const { transfers, requisitions } = own(c);
    transfers.splice(transfers.indexOf(transfer), 1);
    requisitions.delete(transfer.sender.requisitionHeaderId);
    return ok(true);
  });
  inv.put('updatetransferbetweenwarehouses', async (c) => {
    requireRole(c, FINALIZE_ROLE);
    const { transfer, lines } = await draftOf(c);
    if (!lines.length) throw no('برای نهایی‌کردن ابتدا کالا اضافه کنید.');
    transfer.isApproved = true;
    enterStage(transfer.sender, 'waiting', personOf(c).name);
    return ok();
  });

  // What is not there is not added; the app reads the items again and tells.
  inv.post('transferbetweenwarehousesdetails', async (c) => {
    const { body, lines, from } = await draftOf(c);
    const wanted = qtyFrom(body.qty);
    const item = goods
      .offeredBy(businessOf(c))
      .find(({ itemId }) => itemId === body.ownerMarketSourceBaseItemId);
    if (item?.kind !== 'goods') throw no('این کالا در انبار مبدا نیست.');
    const qty = Math.min(wanted, orders.freeOf(item, from));
    const known = lines.find((line) => line.item === item);
    if (known) Object.assign(known, { asked: known.asked + qty, qty: known.qty + qty });
    else if (qty) lines.push(newLine(item, qty));
    return ok(true);
  });
  inv.put('transferbetweenwarehousesdetails', async (c) => {
    const { body, lines, from } = await draftOf(c);
    const wanted = qtyFrom(body.qty);
    const line = lines.find(({ item }) => item.itemId === body.ownerMarketSourceBaseItemId);
    if (!line) throw no('این کالا دیگر در حواله نیست.');
    line.asked = Math.min(wanted, orders.freeOf(line.item, from) + line.qty);
    line.qty = line.asked;
    return ok(line.qty);
  });
  inv.post('transferbetweenwarehouses/del', async (c) => {
    const { transfer, body, lines } = await draftOf(c);
    const rest = lines.filter(({ item }) => item.itemId !== body.ownerMarketSourceBaseItemId);
    if (rest.length === lines.length) throw no('این کالا دیگر در حواله نیست.');
    transfer.sender.lines = rest;
    return ok(true);
  });

  inv.get('requisition/stateHistory/:id', (c) => {
    const documents = documentsOf(requireWarehouseWork(c));
    const requisition = documents.requisitions.get(c.req.param('id'));
    return ok({ list: requisition ? historyOf(documents, requisition) : [] });
  });
};
