/*
 * Puts requisitions straight into the documents of a business, at a chosen stage, without walking
 * the steps that lead there. The account is found by its mobile number, the lines are filled from
 * the goods its business offers, and each requisition is registered through the same add and
 * nextNumber that the documents use elsewhere. The stage decides the shape: arriving stages make
 * purchase receipts with no source warehouse, all others make transfers from the central warehouse
 * to the shop.
 */
import { at } from '../../src/fixtures/values';
import { firstBusinessOf } from '../accounts';
import { createBooks } from '../books';
import { WAREHOUSES } from '../books/warehouses';
import type { Area } from '../context';
import { ok, refusal } from '../replies';
import { readBody } from '../requests';
import { createDocuments } from './documents';
import { newLine, newRequisition, newTransport, STAGES, type Stage } from './requisition';

const [CENTRAL, SHOP] = WAREHOUSES;
const ARRIVING: readonly Stage[] = ['temporary', 'permanent'];

/**
 * POST /control/requisitions { mobileNumber, stage?, count?, lines?, qty? }: so many requisitions of so many lines, waiting
 * for collection or in the given stage; gives the id and the bill number of the last.
 */
export const warehouseControl: Area = ({ state, use, control }) => {
  const { goods } = use(createBooks);
  const documentsOf = use(createDocuments);
  type Wish = { mobileNumber: string; stage: Stage; count: number; lines: number; qty: number };

  control.post('requisitions', async (c) => {
    const { mobileNumber, stage = 'collection', count = 1, lines = 2, qty = 1 } = await readBody<Wish>(c);
    const business = firstBusinessOf(state.accounts, mobileNumber);
    if (!business || !(stage in STAGES)) throw refusal(404, 'No such account or stage.');
    const items = goods.offeredBy(business).filter(({ kind }) => kind === 'goods');
    const { add, nextNumber } = documentsOf(business);
    // Stays an empty object, and is the reply, when count is 0.
    let last = {};
    // Each round dates its requisition one minute earlier. With a count of 3 the last one, which
    // the reply names, is the oldest by two minutes.
    for (let place = 0; place < count; place++) {
      const number = nextNumber();
      const isArriving = ARRIVING.includes(stage);
      // Goods that are sent or arriving have departed already, so they carry their own number as
      // the bill number.
      const bill = isArriving || stage === 'sent' ? String(number) : '';
      const { requisitionHeaderId } = add(
        newRequisition({
          kind: isArriving ? 'purchaseReceipt' : 'warehouseTransfer',
          stage,
          number,
          referenceId: number,
          from: isArriving ? null : CENTRAL.warehouseId,
          to: SHOP.warehouseId,
          insertDate: new Date(Date.now() - place * 60_000),
          transport: newTransport({ bill }),
          lines: Array.from({ length: lines }, (_, index) => newLine(at(items, place + index), qty)),
        }),
      );
      last = { requisitionHeaderId, bill };
    }
    return ok(last);
  });
};
