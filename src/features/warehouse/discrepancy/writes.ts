import { type Facts, factsOfFields } from '@/core/writes/facts';
import { change, type Edit, step } from '@/core/writes/kinds';
import { stopped, unlessRefused } from '@/core/writes/write';
import { decide, fetchDiscrepancyDetail, fetchPendingDiscrepancies, setDetailReason } from './api';
import type { DiscrepancyDecision, DiscrepancyDetail, DiscrepancyLine, ReasonBody } from './records';
import { DECIDED_AS, detailLabel, formatQty, outcomeIn, RESOLVED, reasonOf, reasonTextOf } from './rules';

type OneLine = { masterId: string; detailId: string };

const lineOf = (detail: DiscrepancyDetail | null | undefined, detailId: string | undefined) =>
  detail?.rows.find(({ discrepancyDetailId }) => discrepancyDetailId === detailId);

/** Undefined is what the service doesn't tell. `isPending`: the whole stands among those that wait for their review. */
type Standing = { detail: DiscrepancyDetail | null | undefined; isPending?: boolean };

async function readStanding({ masterId, detailId, lines }: DiscrepancyDecision): Promise<Standing> {
  const reading = fetchDiscrepancyDetail(masterId);
  if (detailId) return { detail: await reading };
  // Whoever decides in the list has seen no lines, and whoever has seen them may have come another way.
  const [detail, pending] = await Promise.all([
    lines ? reading : unlessRefused(reading),
    lines ? unlessRefused(fetchPendingDiscrepancies()) : fetchPendingDiscrepancies(),
  ]);
  return { detail, isPending: pending?.some(({ discrepancyId }) => discrepancyId === masterId) };
}

/** How the line or the whole was decided; null while it waits. */
function outcomeOf({ detail, isPending }: Standing, { detailId }: DiscrepancyDecision): string | null {
  if (detailId) {
    const line = lineOf(detail, detailId);
    return line?.isDecided ? (outcomeIn(line.detailStatusDesc) ?? RESOLVED) : null;
  }
  // Its status may tell of its lines, or of another's approval. Once it is decided, it may be gone.
  if (isPending) return null;
  return detail ? outcomeIn(detail.discrepancyStatusDesc) : RESOLVED;
}

const DECIDED = 'در این فاصله دربارهٔ آن تصمیم گرفته شده است؛ کاری انجام نشد.';
const standsAs = (status: string) => `وضعیت آن اکنون «${status}» است.`;

/** What is said of a line that was decided meanwhile. */
const decidedText = ({ isDecided, detailStatusDesc }: DiscrepancyLine) =>
  isDecided && detailStatusDesc ? standsAs(detailStatusDesc) : DECIDED;

/** Once a line is decided, its reason can only be read. */
async function readOpenLine({ masterId, detailId }: OneLine): Promise<DiscrepancyLine | undefined> {
  const line = lineOf(await fetchDiscrepancyDetail(masterId), detailId);
  if (line?.isDecided) throw stopped(decidedText(line));
  return line;
}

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
    read: readOpenLine,
    ...REASON,
    send: (body, { detailId }) => setDetailReason(detailId, body),
  }),

  /** Of a line, or of the whole discrepancy. */
  decide: step<DiscrepancyDecision, Standing>({
    record: ({ masterId, detailId }) => ['discrepancy', masterId, ...(detailId ? ['line', detailId] : [])],
    read: readStanding,
    isDone(now, decision, lost) {
      const outcome = outcomeOf(now, decision);
      if (outcome !== RESOLVED) return outcome === DECIDED_AS[decision.kind];
      // Where nobody says how it was decided, it was by the one decision that was sent.
      return !!lost?.sent.every(({ kind }) => kind === decision.kind);
    },
    canStart: (now, decision) =>
      !outcomeOf(now, decision) && (!decision.detailId || !!lineOf(now.detail, decision.detailId)),
    moved: (now, decision) => {
      const line = lineOf(now.detail, decision.detailId);
      if (line) return decidedText(line);
      const status = !decision.detailId && now.detail?.discrepancyStatusDesc;
      return status ? standsAs(status) : 'این مغایرت دیگر پیدا نمی‌شود.';
    },
    seen: (decision) => (decision.lines ? factsOf(decision.lines, decision) : {}),
    facts: ({ detail }, decision) => (detail ? factsOf(detail.rows, decision) : {}),
    send: decide,
  }),
};
