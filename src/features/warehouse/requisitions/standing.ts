import { ApiError, FALLBACK_MESSAGES } from '@/core/http/envelope';
import { toPersianDigits } from '@/core/text/digits';
import type { FactRow, Facts } from '@/core/writes/facts';
import { step } from '@/core/writes/kinds';
import { unlessRefused, type Write, WriteStopped } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { fetchRequisitionStateHistory } from './api';
import type { RequisitionDetail, RequisitionHeader, RequisitionStateChangeRow } from './records';

/** A requisition as it stood when the user was asked about it. */
export type Seen = {
  row: RequisitionHeader;
  /**
   * The round that the user saw, as `roundOf` gives it; the number of all its changes at that time does as well. A
   * requisition that has left its list and come back is in a later round: what the user was asked about is over.
   */
  round?: number | Promise<number | undefined>;
};

type Changes = readonly RequisitionStateChangeRow[];
/** Where a requisition stands by now. */
type Standing = {
  /** It stands in the list of `from`, though it may have left it and come back. */
  isListed: boolean;
  /** It has been there ever since the user saw it: its round is the same, or isn't known. */
  hasStayed: boolean;
  /** Its row in the list of `from` or, if it isn't there, in that of `to`. */
  row?: RequisitionHeader;
  /** Its history; undefined if the service refuses to tell it. */
  changes: Changes | undefined;
  lines: readonly RequisitionDetail[];
};

type Rows = Promise<readonly RequisitionHeader[]>;
/**
 * While the requisition stays in the list of `from`, the step can be taken, unless there is a `problem`. Once it has
 * left that list, `isDone` tells whether this very step has moved it: `to` reads the lists to which the step leads.
 */
type StageStep<Input> = {
  /** Tells this step from the others that a requisition can take. */
  kind: string;
  /** The list in which the user saw the requisition. */
  from: (input: Input) => Rows;
  /** All rows of the lists to which the step leads. Read only if the requisition isn't in that of `from`. */
  to?: (input: Input) => Rows;
  /** The lines of the requisition, for a step that depends on them. */
  lines?: (input: Input) => Promise<readonly RequisitionDetail[]> | undefined;
  /** As in `step`. Asked only if the requisition isn't in the list of `from`. */
  isDone: (now: Standing, input: Input, lost: { before: Standing | undefined } | undefined) => boolean;
  /** Tells the user why the step can't be taken, though the requisition has stayed; null if it can. */
  problem?: (now: Standing, input: Input) => string | null;
  /** As in `step`: what the user was shown. */
  seen?: (input: Input) => Facts;
  /** As in `step`: the same facts as they are by now. Compared only while the requisition has stayed. */
  facts?: (now: Standing, input: Input) => Facts;
  send: (input: Input) => Promise<WriteResult>;
};

const noRows = async (): Rows => [];
const isTextSame = (one?: string | null, other?: string | null) =>
  (one ?? '').trim() === (other ?? '').trim();

/**
 * The `record` of writes to a requisition, or to a part of it: a write to the whole waits for those to its parts that
 * may still arrive.
 */
export const requisitionRecord = (requisitionHeaderId: string, ...part: readonly string[]) => [
  'requisition',
  requisitionHeaderId,
  ...part,
];

/**
 * A requisition that comes back to a state which it had left begins a new round: it is collected or counted anew. Gives
 * the number of changes up to the one that began the present round, and 0 in the first round. Other warehouses that do
 * their share add changes too, but none that leads back.
 */
export function roundOf(changes: Changes): number {
  // The two words of a state are written with a blank or a joiner.
  const nameOf = (state: string | null | undefined) => (state ?? '').replace(/[\s\u200c]+/g, '');
  const left = new Set<string>();
  let round = 0;
  for (const [index, { fromState, toState }] of changes.entries()) {
    const [from, to] = [nameOf(fromState), nameOf(toState)];
    if (from === to) continue;
    if (left.delete(to)) round = index + 1;
    if (from) left.add(from);
  }
  return round;
}

/** Whether the last change was given this reason: that tells whose change it is. */
export const isLastReason = ({ changes }: Standing, reason: string | undefined): boolean =>
  !!changes?.length && isTextSame(changes.at(-1)?.reason, reason);

export const hasDescription = ({ row }: Standing, description: string | undefined): boolean =>
  // Not every list has descriptions.
  !!row && (row.description === undefined || isTextSame(row.description, description));

/** How many goods the requisition is about, as far as its list tells. */
export const sizeOf = (row: RequisitionHeader | undefined): Facts => ({
  قلم: row?.rdCountRows ?? undefined,
  'مجموع تعداد': row?.rdSumQty ?? undefined,
});

/** The quantity of each line. */
export const quantitiesOf = (lines: readonly RequisitionDetail[]): FactRow[] =>
  lines.map(({ requisitionDetailId: id, partNumber, itemName, qty }) => ({
    id,
    name: toPersianDigits(partNumber || itemName || ''),
    value: qty ?? 0,
  }));

function movedText(changes: Changes | undefined): string {
  if (!changes) return 'این درخواست دیگر در این فهرست نیست و معلوم نیست که به کدام مرحله رفته است.';
  const state = changes.at(-1)?.toState;
  return state
    ? `این درخواست در این فاصله جابه‌جا شده و اکنون «${state}» است؛ کاری انجام نشد.`
    : 'این درخواست در این فاصله از این فهرست رفته است؛ کاری انجام نشد.';
}

/** Ends a write to a part of a requisition that has left its list, and says where the requisition stands by now. */
export async function stopAsMoved(requisitionHeaderId: string): Promise<never> {
  throw new WriteStopped(movedText(await unlessRefused(fetchRequisitionStateHistory(requisitionHeaderId))));
}

/**
 * Moves a requisition to the next stage, or back. The service moves it from wherever it stands, so its place is read
 * first. That it has left its list doesn't tell which way it went: its history and the lists of `to` do.
 */
export const stageStep = <Input extends Seen>({
  kind,
  from,
  to = noRows,
  lines: readLines,
  isDone,
  problem,
  seen,
  facts = () => ({}),
  send,
}: StageStep<Input>): Write<Input, WriteResult> => {
  async function whereIs(input: Input): Promise<Omit<Standing, 'lines'>> {
    const id = input.row.requisitionHeaderId;
    const isIt = (one: RequisitionHeader) => one.requisitionHeaderId === id;
    const [rows, changes] = await Promise.all([from(input), unlessRefused(fetchRequisitionStateHistory(id))]);
    const row = rows.find(isIt);
    if (!row) return { isListed: false, hasStayed: false, row: (await to(input)).find(isIt), changes };
    // `write` is given the round itself, and no promise.
    const { round = Number.POSITIVE_INFINITY } = input as { round?: number };
    return { isListed: true, hasStayed: roundOf(changes ?? []) <= round, row, changes };
  }
  const write = step<Input, Standing>({
    kind,
    record: ({ row }) => requisitionRecord(row.requisitionHeaderId),
    async read(input) {
      const [standing, lines = []] = await Promise.all([whereIs(input), readLines?.(input)]);
      return { ...standing, lines };
    },
    isDone(now, input, lost) {
      if (now.isListed) return false;
      if (isDone(now, input, lost)) return true;
      // Without the history nobody knows what became of a lost try: nothing may be sent or said.
      if (lost && !now.changes) throw new ApiError('server', FALLBACK_MESSAGES.server);
      return false;
    },
    canStart: (now, input) => now.hasStayed && !problem?.(now, input),
    moved: (now, input) => (now.hasStayed && problem?.(now, input)) || movedText(now.changes),
    seen,
    // Another list may count in another way.
    facts: (now, input) => (now.hasStayed ? facts(now, input) : {}),
    send,
  });
  return async (input, form) => write({ ...input, round: await input.round }, form);
};
