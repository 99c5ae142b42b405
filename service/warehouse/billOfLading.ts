/** The bill of lading of a requisition, with which its goods leave. */
import { REQUISITION_KIND } from '../../src/features/warehouse/requisitions/records';
import { hasBillNumber } from '../../src/features/warehouse/requisitions/rules';
import { booksOf } from '../books';
import { invoiceNoOf } from '../orders/rows';
import { no, ok } from '../replies';
import { type Asked, readBody, textOf } from '../requests';
import { personOf } from './access';
import { CARRIERS } from './carriers';
import { documentsOf, requisitionOf } from './ownRequisitions';
import type { Requisition } from './requisition';
import { transportFieldsOf } from './rows';
import { depart } from './steps';

const DESCRIPTION_MAX = 255;
/**
 * The one settlement with which freightReasonOf lets a carrier account stand; a carrier sent with
 * any other settlement, or with none, is refused.
 */
const OWED_TO_CARRIER = 3;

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
  // A cost that is 0 or left out asks for no payer, so a bill without freight passes with these
  // fields missing.
  if (transportationCost && !payer) return 'مشخص کنید هزینه حمل با کیست';
  if (payer && ![1, 2, 3].includes(payer)) return 'پرداخت‌کنندهٔ کرایه درست نیست.';
  // Payer 3 needs no settlement. With a cost of 500000 and payer 1, a missing settlement gives
  // this reason; with payer 3 it does not.
  if (transportationCost && payer !== 3 && !settlement) return 'مشخص کنید کرایه از کجا پرداخت شد';
  if (carrier && !CARRIERS.some(({ detailId }) => detailId === carrier)) return 'تفصیلی باربری پیدا نشد.';
  return carrier && settlement !== OWED_TO_CARRIER ? 'تفصیلی باربری فقط برای بدهی به باربری است.' : null;
}

/**
 * Throws at the first rule that fails. It runs before writeBill changes anything, so a refused
 * bill leaves the requisition as it was.
 */
function check({ stage, order }: Requisition, body: Partial<Transport>): void {
  const { transportationCost: cost } = body;
  if (stage !== 'shipping') throw no('این درخواست در انتظار بارنامه نیست.');
  if (order && !invoiceNoOf(order)) throw no('فاکتور این درخواست هنوز صادر نشده است.');
  if (!hasBillNumber(body.billOfLanding)) throw no('شماره بارنامه را وارد کنید');
  if (cost && !(Number.isInteger(cost) && cost > 0)) throw no('مبلغ کرایه درست نیست.');
  if (textOf(body.description).length > DESCRIPTION_MAX) throw no('توضیحات بلند است.');
  // The freight rules apply just to a requisition with an order; without one, reason stays
  // undefined and nothing is thrown.
  const reason = order && freightReasonOf(body);
  if (reason) throw no(reason);
}

/** What is left out stays. */
function fillIn({ transport }: Requisition, body: Partial<Transport>): void {
  const { transporterCompanyName } = body;
  transport.bill = textOf(body.billOfLanding);
  if (transporterCompanyName !== undefined) transport.carrier = textOf(transporterCompanyName);
  // A sent 0 replaces the old cost; null or a missing cost keeps it.
  transport.cost = body.transportationCost ?? transport.cost;
  // The three freight fields change as a set. A payer sent alone clears settlement and carrier
  // account, so neither lingers from an earlier payer; without a payer, all three stay.
  if (body.freightPayer) {
    transport.payer = body.freightPayer;
    transport.settlement = body.freightSettlement ?? null;
    transport.carrierDetailId = body.freightCarrierDetailId ?? null;
  }
}

export function showBill(c: Asked) {
  const { kind, transport } = requisitionOf(c, c.req.param('id'));
  return ok({
    requisitionKind: REQUISITION_KIND[kind],
    ...transportFieldsOf(transport),
    freightPayer: transport.payer,
    freightSettlement: transport.settlement,
    freightCarrierDetailId: transport.carrierDetailId,
  });
}

export async function writeBill(c: Asked) {
  const body = await readBody<Transport>(c);
  const requisition = requisitionOf(c, body.requisitionHeaderId);
  check(requisition, body);
  // Must be read before fillIn, which overwrites the bill number; afterwards nothing would tell a
  // first bill from a corrected one.
  const isFirst = !requisition.transport.bill;
  requisition.description = textOf(body.description);
  fillIn(requisition, body);
  // Goods depart with the first bill number only. If a number was already there, the fields are
  // updated and depart is not called again.
  if (isFirst) depart(documentsOf(c), booksOf(c).goods, requisition, personOf(c));
  return ok();
}
