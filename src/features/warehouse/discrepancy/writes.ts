import { toPersianDigits } from '@/core/text/digits';
import { change, type Edit, step } from '@/core/writes/kinds';
import { decide, fetchDiscrepancyDetail, setDetailReason } from './api';
import type { DiscrepancyDecision, DiscrepancyDetail, DiscrepancyLine, ReasonBody } from './records';
import { DECIDED_AS, detailLabel, formatQty, outcomeIn, reasonChanged, reasonOf } from './rules';

type OneLine = { masterId: string; detailId: string };

const lineOf = (detail: DiscrepancyDetail | null, detailId: string | undefined) =>
  detail?.rows.find(({ discrepancyDetailId }) => discrepancyDetailId === detailId);

/** How the line or the whole stands, in the service's words; of a line only once it is decided. */
function statusOf(detail: DiscrepancyDetail | null, { detailId }: DiscrepancyDecision) {
  if (!detailId) return detail?.discrepancyStatusDesc;
  const line = lineOf(detail, detailId);
  return line?.isDecided ? line.detailStatusDesc : null;
}

const DECIDED = 'در این فاصله دربارهٔ آن تصمیم گرفته شده است؛ کاری انجام نشد.';

/** The lines that differ by another number than the user has seen, in words. */
function recounted(detail: DiscrepancyDetail | null, seen: readonly DiscrepancyLine[]): string | null {
  const changes = seen.flatMap((line) => {
    const now = lineOf(detail, line.discrepancyDetailId);
    return now && (now.difference ?? 0) !== (line.difference ?? 0)
      ? `«${toPersianDigits(detailLabel(now))}» به «${formatQty(now.difference ?? 0, true)}»`
      : [];
  });
  return changes.length
    ? `در این فاصله اختلاف ${changes.join(' و ')} تغییر کرده است. اگر تصمیم شما همان است، دوباره بزنید.`
    : null;
}

export const discrepancyWrites = {
  setReason: change<OneLine & Edit<ReasonBody>, ReasonBody, DiscrepancyLine>({
    record: ({ masterId, detailId }) => ['discrepancy', masterId, 'line', detailId, 'reason'],
    read: async ({ masterId, detailId }) => lineOf(await fetchDiscrepancyDetail(masterId), detailId),
    valuesOf: reasonOf,
    names: { reason: 'دلیل مغایرت', description: 'توضیحات' },
    textOf: (name, values, line) =>
      name === 'reason' ? line.reasonDesc : toPersianDigits(values.description ?? ''),
    send: (body, { detailId }) => setDetailReason(detailId, body),
  }),

  /** Of a line, or of the whole discrepancy. */
  decide: step<DiscrepancyDecision, DiscrepancyDetail | null>({
    record: ({ masterId, detailId }) => ['discrepancy', masterId, ...(detailId ? ['line', detailId] : [])],
    read: ({ masterId }) => fetchDiscrepancyDetail(masterId),
    isDone: (detail, decision) => outcomeIn(statusOf(detail, decision)) === DECIDED_AS[decision.kind],
    isSeen(detail, decision) {
      if (!decision.detailId) return !!detail && !outcomeIn(statusOf(detail, decision));
      const line = lineOf(detail, decision.detailId);
      return !!line && !line.isDecided;
    },
    moved: (detail, decision) => {
      const status = statusOf(detail, decision);
      if (!status && lineOf(detail, decision.detailId)) return DECIDED;
      return status ? `وضعیت آن اکنون «${status}» است.` : 'این مغایرت دیگر پیدا نمی‌شود.';
    },
    differs(detail, { detailId, reason, lines = [] }) {
      const changed = recounted(detail, lines);
      if (changed) return changed;
      const line = lineOf(detail, detailId);
      return (
        line &&
        reason &&
        reasonChanged(line, reason.reason, reason.description ?? '') &&
        `در این فاصله دلیل این ردیف به «${toPersianDigits([line.reasonDesc, line.reasonDescription].filter(Boolean).join('، '))}» تغییر کرده است. اگر تصمیم شما همان است، دوباره بزنید.`
      );
    },
    send: decide,
  }),
};
