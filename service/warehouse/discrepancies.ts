/** What was counted otherwise than expected, and what was decided about it. */
import { randomUUID } from 'node:crypto';
import { addDays } from '../../src/design/format/jalali';
import { at, sum } from '../../src/fixtures/values';
import { type Business, idOf } from '../accounts';
import { createBooks } from '../books';
import type { CatalogItem } from '../books/catalog';
import { WAREHOUSES } from '../books/warehouses';
import type { ServiceContext } from '../context';
import { perBusiness } from '../perBusiness';
import { no } from '../replies';
import type { Requisition, RequisitionKind } from './requisition';

export const DISCREPANCY_KINDS = {
  receipt: { id: 'a1b2c3d4-e5f6-7890-abcd-112233445566', title: 'رسید خرید' },
  returnedPurchase: { id: 'c7d8e9f0-a1b2-3456-789a-bcdef0123456', title: 'برگشت از خرید' },
  returnedSale: { id: 'd8e9f0a1-b2c3-4567-89ab-cdef01234567', title: 'برگشت از فروش' },
  sendShortage: { id: 'b1c2d3e4-f5a6-7890-bcde-a1b2c3d4e5f6', title: 'کسری ارسال' },
  warehouseTransfer: { id: 'b2c3d4e5-f6a7-8901-bcde-223344556677', title: 'انتقال بین انبار' },
} as const;
type KindKey = keyof typeof DISCREPANCY_KINDS;

export const DISCREPANCY_STATES = {
  pending: { id: 'a6b7c8d9-e0f1-2345-abcd-f6a7b8c9d0e1', title: 'در انتظار بررسی' },
  approved: { id: 'b7c8d9e0-f1a2-3456-bcde-a7b8c9d0e1f2', title: 'تایید شده' },
  rejected: { id: 'c8d9e0f1-a2b3-4567-cdef-b8c9d0e1f2a3', title: 'رد شده' },
} as const;
export type Decision = 'approved' | 'rejected';

/**
 * The order matters: COUNT_REASON is the first key and OTHER_REASON the last, so a new reason
 * belongs between them.
 */
export const REASONS = new Map([
  ['a1b2c3d4-e5f6-7890-ab12-c3d4e5f6a7b8', 'مغایرت تعدادی'],
  ['b2c3d4e5-f6a7-8901-bc23-d4e5f6a7b8c9', 'مغایرت کیفی'],
  ['c3d4e5f6-a7b8-9012-cd34-e5f6a7b8c9d0', 'آسیب در حمل‌ونقل'],
  ['d4e5f6a7-b8c9-0123-de45-f6a7b8c9d0e1', 'اشتباه در کالا'],
  ['e5f6a7b8-c9d0-1234-ef56-a7b8c9d0e1f2', 'سایر'],
]);
export const [COUNT_REASON = ''] = REASONS.keys();
export const OTHER_REASON = [...REASONS.keys()].at(-1);

export type DiscrepancyLine = {
  discrepancyDetailId: string;
  item: CatalogItem;
  expectedQty: number;
  actualQty: number;
  reason: string | null;
  reasonDescription: string | null;
  /**
   * Null until somebody decides on the line; decide refuses the whole discrepancy while one line
   * is still null.
   */
  decision: Decision | null;
};

export type Discrepancy = {
  discrepancyId: string;
  number: number;
  kind: KindKey;
  state: keyof typeof DISCREPANCY_STATES;
  warehouseId: string;
  requisitionNo: number;
  /**
   * Null for seeded discrepancies, which belong to no requisition; those made by note carry the id
   * of theirs.
   */
  requisitionHeaderId: string | null;
  referenceNo: number;
  insertDate: Date;
  updateDate: Date | null;
  /**
   * Set only on approval, and not for transfers between warehouses. It stays null while pending or
   * when rejected.
   */
  documentNo: number | null;
  reviewNotes: string | null;
  lines: DiscrepancyLine[];
};

const KINDS_OF_RECEIPTS: Partial<Record<RequisitionKind, KindKey>> = {
  purchaseReceipt: 'receipt',
  returnedSale: 'returnedSale',
  warehouseTransfer: 'warehouseTransfer',
};
/** Two warehouses of one business owe each other nothing. */
const WITHOUT_DOCUMENT: KindKey = 'warehouseTransfer';

/**
 * Seeds take 1000 to 1123, so the first one noted after them is 1124. With no seeds, the first is
 * 1001.
 */
const FIRST_NUMBER = 1000;
const PAST = 118;
const PENDING = 6;
const FIRST_DOCUMENT = 4000;

/** Past ones of every kind, the last few still open; one of those waits for its whole decision alone. */
function seedOf({ shopId }: Business, items: readonly CatalogItem[]): Discrepancy[] {
  const kinds = Object.keys(DISCREPANCY_KINDS) as KindKey[];
  // A business without goods gets no seeds, because every seeded line needs an item.
  return Array.from({ length: items.length ? PAST + PENDING : 0 }, (_, place) => {
    const isOpen = place >= PAST;
    // Picks by position in DISCREPANCY_KINDS, so its order counts: open ones alternate between
    // warehouseTransfer (index 4, even places) and receipt (index 0, odd places).
    const kind = at(kinds, isOpen ? (place % 2 ? 0 : 4) : place);
    // Places 5, 11, 17 and so on are rejected, the others approved.
    const decision: Decision = place % 6 === 5 ? 'rejected' : 'approved';
    // Place 118 is the first open one. Its lines are decided already, while the lines of the five
    // after it are not.
    const isDecided = !isOpen || place === PAST;
    // Place 0 is dated 124 days back and place 123 yesterday, so the list runs from oldest to
    // newest, as note expects.
    const insertDate = addDays(new Date(), place - PAST - PENDING);
    // The place takes the last three digits and the shop's number stands before them, so shops
    // with different numbers get different ids, and the same ones at every start.
    const id = Number(shopId.slice(-12)) * 1000 + place;
    return {
      discrepancyId: idOf(5, 8_000_000 + id),
      number: FIRST_NUMBER + place,
      kind,
      state: isOpen ? 'pending' : decision,
      warehouseId: at(WAREHOUSES, place).warehouseId,
      requisitionNo: 5000 + place,
      requisitionHeaderId: null,
      referenceNo: 900 + place,
      insertDate,
      updateDate: isOpen ? null : addDays(insertDate, 1),
      documentNo:
        isOpen || decision === 'rejected' || kind === WITHOUT_DOCUMENT ? null : FIRST_DOCUMENT + place,
      reviewNotes: isOpen || place % 10 ? null : 'با انبار مبدأ تسویه شد.',
      lines: Array.from({ length: 1 + (place % 3) }, (_line, index) => {
        // Expected runs from 4 to 12. The actual count is two more when place plus index divides
        // by 4, else one less, so the two always differ: place 0 has 4 expected and 6 counted.
        const expectedQty = 4 + ((place + index) % 9);
        return {
          discrepancyDetailId: idOf(6, (8_000_000 + id) * 10 + index),
          item: at(items, place + index * 7),
          expectedQty,
          actualQty: expectedQty + ((place + index) % 4 ? -1 : 2),
          reason: isDecided ? COUNT_REASON : null,
          reasonDescription: null,
          decision: isDecided ? decision : null,
        };
      }),
    };
  });
}

export function createDiscrepancies({ use }: Pick<ServiceContext, 'use'>) {
  const { goods } = use(createBooks);
  // note pushes into the list that this returns, so it relies on getting the same list for a
  // business each time.
  const of = perBusiness((business: Business) =>
    seedOf(
      business,
      goods.offeredBy(business).filter(({ kind }) => kind === 'goods'),
    ),
  );
  return {
    /** The newest last. */
    of,
    /** Notes where a receipt differs from what was sent. */
    note(
      business: Business,
      { requisitionHeaderId, kind, to, number, referenceId, lines }: Requisition,
    ): void {
      const own = KINDS_OF_RECEIPTS[kind];
      // Only lines that differ are kept; a receipt that matches in full leaves no discrepancy.
      const differing = lines.filter(({ asked, qty }) => asked !== qty);
      // Kinds absent from KINDS_OF_RECEIPTS, such as a sale, are passed over, and so is a
      // requisition with no receiving warehouse.
      if (!own || !to || !differing.length) return;
      const all = of(business);
      // Goes to the end, where the next call reads the highest number.
      all.push({
        discrepancyId: randomUUID(),
        number: (all.at(-1)?.number ?? FIRST_NUMBER) + 1,
        kind: own,
        state: 'pending',
        warehouseId: to,
        requisitionNo: number,
        requisitionHeaderId,
        referenceNo: referenceId,
        insertDate: new Date(),
        updateDate: null,
        documentNo: null,
        reviewNotes: null,
        lines: differing.map(({ item, asked, qty }) => ({
          discrepancyDetailId: randomUUID(),
          item,
          expectedQty: asked,
          actualQty: qty,
          reason: null,
          reasonDescription: null,
          decision: null,
        })),
      });
    },
    // Closes the discrepancy as a whole, changing the given object in place. The decision passed
    // in is independent of those on the lines, which only have to exist.
    decide(business: Business, discrepancy: Discrepancy, decision: Decision): void {
      if (discrepancy.lines.some((line) => !line.decision)) {
        throw no('ابتدا همه ردیف‌های این مغایرت را تایید یا رد کنید.');
      }
      const hasDocument = decision === 'approved' && discrepancy.kind !== WITHOUT_DOCUMENT;
      // The highest document number of this business so far. Missing ones count as 0 and
      // FIRST_DOCUMENT is the floor, so without any the first becomes 4001.
      const last = Math.max(FIRST_DOCUMENT, ...of(business).map(({ documentNo }) => documentNo ?? 0));
      Object.assign(discrepancy, {
        state: decision,
        updateDate: new Date(),
        documentNo: hasDocument ? last + 1 : null,
      });
    },
  };
}
export type Discrepancies = ReturnType<typeof createDiscrepancies>;

/**
 * Pass null to count the lines that are still undecided.
 */
export const countOf = ({ lines }: Discrepancy, decision: Decision | null) =>
  sum(lines, (line) => (line.decision === decision ? 1 : 0));
