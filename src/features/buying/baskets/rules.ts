import { digitsOnly, formatMoney } from '@/design/format/money';
import type { BuyingKind } from '../../orders/kinds';
import { ORDER_STATE } from '../../orders/orderState';
import type { BasketHeader, BasketLine, BasketRow } from './records';

export const DRAFT_STATE_ID = ORDER_STATE.draft;

/** What a buyer agrees to who sends a basket, as its header tells it; undefined is what it doesn't. */
export type BasketContents = {
  rows: number | undefined;
  items: number | undefined;
  value: string | undefined;
  warehouseId: string | null;
};

export function contentsOf(header: BasketHeader): BasketContents {
  const { itemCount, zeroQtyCount, totalItems, totalAmount, totalAmountStr, warehouseId } = header;
  return {
    // The rows without a quantity are among those that the server counts; they don't go out.
    rows: itemCount == null ? undefined : Math.max(0, itemCount - (zeroQtyCount ?? 0)),
    items: totalItems ?? undefined,
    value: totalAmountStr || (totalAmount == null ? undefined : formatMoney(totalAmount)),
    warehouseId: warehouseId || null,
  };
}

export type LinePricing = {
  unit: number | null;
  percent: number | null;
  unitNet: number | null;
  total: number;
};

/** Names a basket within a sentence. */
export const quotedBasket = (title: string) => (title.trim() ? `سبد «${title.trim()}»` : 'سبد');

export function basketRoute({ orderHeaderId, storeId, storeName, title }: BasketRow, kind: BuyingKind) {
  return {
    pathname: '/basket/[id]',
    params: { id: orderHeaderId, storeId, storeName: storeName ?? '', title: title ?? '', kind },
  } as const;
}

export function canEditBasketTitle({
  isDraft,
  header,
}: {
  isDraft: boolean;
  header?: BasketHeader | null;
}): boolean {
  return isDraft && header?.isPullProcurementFinalized !== true;
}

/** Whether the seller's sale policy sets the price, so that there is no figure to show. */
export function isSalePolicyLine(
  line: Pick<BasketLine, 'redFlag' | 'hasDisplayColor' | 'priceStr'>,
): boolean {
  return line.redFlag === true || line.hasDisplayColor === true || !digitsOnly(line.priceStr ?? '');
}

export function qtyOfItem(lines: readonly BasketLine[], itemId: string | null | undefined): number {
  if (!itemId) return 0;
  return lines.reduce((sum, line) => (line.msbiId === itemId ? sum + (line.qty ?? 0) : sum), 0);
}

/** Where two lines carry the same item, the later one counts. */
export const linesByItem = (lines: readonly BasketLine[] | undefined): ReadonlyMap<string, BasketLine> =>
  new Map((lines ?? []).flatMap((line) => (line.msbiId ? [[line.msbiId, line] as const] : [])));

export function linePricing(
  line: Pick<BasketLine, 'price' | 'qty' | 'campaignUnitDiscount'>,
  { policy, percent, total }: { policy: boolean; percent: number | null; total: number },
): LinePricing {
  const unit = policy ? null : (line.price ?? null);
  const shownPercent = unit !== null && percent !== null && percent > 0 ? percent : null;
  if (unit === null || shownPercent === null) return { unit, percent: shownPercent, unitNet: unit, total };
  const qty = line.qty ?? 0;
  const unitNet = qty > 0 ? Math.round(total / qty) : Math.max(0, unit - (line.campaignUnitDiscount ?? 0));
  return { unit, percent: shownPercent, unitNet, total };
}
