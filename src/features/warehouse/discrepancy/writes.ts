import { type Facts, factsOfFields } from '@/core/writes/facts';
import { change, type Edit, step } from '@/core/writes/kinds';
import { decide, fetchDiscrepancyDetail, setDetailReason } from './api';
import type { DiscrepancyDecision, DiscrepancyDetail, DiscrepancyLine, ReasonBody } from './records';
import { DECIDED_AS, detailLabel, formatQty, outcomeIn, reasonOf, reasonTextOf } from './rules';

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

const REASON = {
  valuesOf: reasonOf,
  names: { reason: 'دلیل مغایرت', description: 'توضیحات' },
  textOf: (name: keyof ReasonBody, { description }: ReasonBody, line: DiscrepancyLine) =>
    name === 'reason' ? reasonTextOf(line) : description,
};

/** By how much the lines in question differ, and of a single one its reason. */
function factsOf(rows: readonly DiscrepancyLine[], { detailId }: DiscrepancyDecision): Facts {
  const lines = rows.filter((line) => !detailId || line.discrepancyDetailId === detailId);
  return {
    مغایرت: lines.map((line) => ({
      id: line.discrepancyDetailId,
      name: detailLabel(line),
      value: formatQty(line.difference ?? 0, true),
    })),
    ...(detailId && lines[0] && factsOfFields(REASON)(lines[0])),
  };
}

export const discrepancyWrites = {
  setReason: change<OneLine & Edit<ReasonBody>, ReasonBody, DiscrepancyLine>({
    record: ({ masterId, detailId }) => ['discrepancy', masterId, 'line', detailId, 'reason'],
    read: async ({ masterId, detailId }) => lineOf(await fetchDiscrepancyDetail(masterId), detailId),
    ...REASON,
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
    seen: (decision) => (decision.lines ? factsOf(decision.lines, decision) : {}),
    facts: (detail, decision) => factsOf(detail?.rows ?? [], decision),
    send: decide,
  }),
};
