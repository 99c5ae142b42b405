import { change, type Edit, step } from '@/core/writes/kinds';
import { decide, fetchDiscrepancyDetail, setDetailReason } from './api';
import type { DiscrepancyDecision, DiscrepancyDetail, DiscrepancyLine, ReasonBody } from './records';
import { DECIDED_AS, outcomeIn, reasonChanged, reasonOf } from './rules';

type OneLine = { masterId: string; detailId: string };

const lineOf = (detail: DiscrepancyDetail | null, detailId: string | undefined) =>
  detail?.rows.find(({ discrepancyDetailId }) => discrepancyDetailId === detailId);

/** How the line or the whole stands, in the service's words; of a line only once it is decided. */
function statusOf(detail: DiscrepancyDetail | null, { detailId }: DiscrepancyDecision) {
  if (!detailId) return detail?.discrepancyStatusDesc;
  const line = lineOf(detail, detailId);
  return line?.isDecided ? line.detailStatusDesc : null;
}

export const discrepancyWrites = {
  setReason: change<OneLine & Edit<ReasonBody>, ReasonBody, DiscrepancyLine>({
    record: ({ detailId }) => ['discrepancy reason', detailId],
    read: async ({ masterId, detailId }) => lineOf(await fetchDiscrepancyDetail(masterId), detailId),
    valuesOf: reasonOf,
    names: { reason: 'دلیل مغایرت', description: 'توضیحات' },
    textOf: (name, values, line) => (name === 'reason' ? line.reasonDesc : values.description),
    send: (body, { detailId }) => setDetailReason(detailId, body),
  }),

  /** Of a line, or of the whole discrepancy. */
  decide: step<DiscrepancyDecision, DiscrepancyDetail | null>({
    record: ({ masterId, detailId }) => ['discrepancy', masterId, detailId],
    read: ({ masterId }) => fetchDiscrepancyDetail(masterId),
    isDone: (detail, decision) => outcomeIn(statusOf(detail, decision)) === DECIDED_AS[decision.kind],
    isSeen(detail, decision) {
      if (!decision.detailId) return !!detail && !outcomeIn(statusOf(detail, decision));
      const line = lineOf(detail, decision.detailId);
      return !!line && !line.isDecided;
    },
    moved: (detail, decision) => {
      const status = statusOf(detail, decision);
      return status ? `وضعیت آن اکنون «${status}» است.` : 'این مغایرت دیگر پیدا نمی‌شود.';
    },
    differs(detail, { detailId, reason }) {
      const line = lineOf(detail, detailId);
      return (
        line &&
        reason &&
        reasonChanged(line, reason.reason, reason.description ?? '') &&
        `در این فاصله دلیل این ردیف به «${[line.reasonDesc, line.reasonDescription].filter(Boolean).join('، ')}» تغییر کرده است. اگر تصمیم شما همان است، دوباره بزنید.`
      );
    },
    send: decide,
  }),
};
