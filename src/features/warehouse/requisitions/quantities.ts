import { plainNumberText } from '@/core/text/numberText';
import type { RequisitionDetail } from './records';

/** Whole pieces as they were typed: 0 for nothing, null for whatever is no whole number. */
export function parseQtyText(text: string): number | null {
  const clean = plainNumberText(text);
  if (clean === '') return 0;
  return /^-?[0-9]+$/.test(clean) ? Number(clean) : null;
}

/** A typed quantity within its limits; the fallback for what is no whole number. */
export function clampQtyDraft(text: string, fallback: number, max?: number | null): number {
  const qty = parseQtyText(text);
  if (qty === null || !Number.isSafeInteger(qty)) return fallback;
  return Math.min(Math.max(0, qty), max ?? Number.POSITIVE_INFINITY);
}

/** The lines of which less was collected than asked for. */
export const reducedItemRows = (lines: readonly RequisitionDetail[]): RequisitionDetail[] =>
  lines.filter(({ assignmentQty, qty }) => typeof assignmentQty === 'number' && (qty ?? 0) < assignmentQty);
