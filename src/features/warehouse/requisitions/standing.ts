import { ApiError, FALLBACK_MESSAGES } from '@/core/http/envelope';
import { toPersianDigits } from '@/core/text/digits';
import type { FactRow, Facts } from '@/core/writes/facts';
import { step } from '@/core/writes/kinds';
import { ifTold, type Write, WriteStopped } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { fetchRequisitionStateHistory } from '../transfers/api';
import type { RequisitionStateChangeRow } from '../transfers/records';
import type { RequisitionDetail, RequisitionHeader } from './records';

/** A requisition as it stood when the user was asked about it. */
export type Seen = {
  row: RequisitionHeader;
  /**
   * After how many of its changes it was seen; those of its round are enough. It may come back to the same list, and is
   * another matter then.
   */
  round?: number | Promise<number | undefined>;
};

type Changes = readonly RequisitionStateChangeRow[];
type Standing = {
  isListed: boolean;
  /** In the list that the user saw it in, and not away from it since. */
  isThere: boolean;
  /** As the list shows it in which it stands, or which the step leads to. */
  row?: RequisitionHeader;
  /** What has happened to it, where the service tells. */
  changes: Changes | undefined;
  lines: readonly RequisitionDetail[];
};

type Rows = Promise<readonly RequisitionHeader[]>;
type StageStep<Input> = {
  /** Tells it from the other steps of a requisition. */
  kind: string;
  /** The list that the user saw it in. */
  from: (input: Input) => Rows;
  /** The lists that the step leads to. */
  to?: (input: Input) => Rows;
  lines?: (input: Input) => Promise<readonly RequisitionDetail[]> | undefined;
  /** Whether one that has left its list did so by this very step, as `step` asks. */
  isDone: (now: Standing, input: Input, lost: { before: Standing | undefined } | undefined) => boolean;
  /** What keeps it from going on, in words. */
  problem?: (now: Standing, input: Input) => string | null;
  /** What the user was shown, and what is so by now while it is there, as `step` asks. */
  seen?: (input: Input) => Facts;
  facts?: (now: Standing, input: Input) => Facts;
  send: (input: Input) => Promise<WriteResult>;
};

const noRows = async (): Rows => [];
const isTextSame = (one?: string | null, other?: string | null) =>
  (one ?? '').trim() === (other ?? '').trim();

/** Names a requisition, or a part of it, for its writes: what is done to the whole waits for late ones to a part. */
export const requisitionRecord = (requisitionHeaderId: string, ...part: readonly string[]) => [
  'requisition',
  requisitionHeaderId,
  ...part,
];

/**
 * After how many of its changes the present round of a requisition began: it came back to a state that it had left, and is
 * collected or counted anew. Other warehouses that do their share add changes too, but none that leads back.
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

/** The reason that a change was given tells whose it is. */
export const isLastReason = ({ changes }: Standing, reason: string | undefined): boolean =>
  !!changes?.length && isTextSame(changes.at(-1)?.reason, reason);

export const hasDescription = ({ row }: Standing, description: string | undefined): boolean =>
  // Not every list tells it.
  !!row && (row.description === undefined || isTextSame(row.description, description));

/** How many goods it is about, as far as a list tells. */
export const sizeOf = (row: RequisitionHeader | undefined): Facts => ({
  قلم: row?.rdCountRows ?? undefined,
  'مجموع تعداد': row?.rdSumQty ?? undefined,
});

/** What is counted of each line. */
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

/** Ends a write to a part of a requisition that has left its list, and says where that stands. */
export async function stopAsMoved(requisitionHeaderId: string): Promise<never> {
  throw new WriteStopped(movedText(await ifTold(fetchRequisitionStateHistory(requisitionHeaderId))));
}

/**
 * Moves a requisition to another stage. The service would move it on from wherever it stands by then, and that it has
 * left its list doesn't tell which way it went.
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
    const [rows, changes] = await Promise.all([from(input), ifTold(fetchRequisitionStateHistory(id))]);
    const row = rows.find(isIt);
    if (!row) return { isListed: false, isThere: false, row: (await to(input)).find(isIt), changes };
    // The write has waited for it.
    const { round = Number.POSITIVE_INFINITY } = input as { round?: number };
    return { isListed: true, isThere: roundOf(changes ?? []) <= round, row, changes };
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
      // What became of a lost try must be known before anything else is done or said.
      if (lost && !now.changes) throw new ApiError('server', FALLBACK_MESSAGES.server);
      return false;
    },
    isSeen: (now, input) => now.isThere && !problem?.(now, input),
    moved: (now, input) => (now.isThere && problem?.(now, input)) || movedText(now.changes),
    seen,
    // Another list may count otherwise.
    facts: (now, input) => (now.isThere ? facts(now, input) : {}),
    send,
  });
  return async (input, form) => write({ ...input, round: await input.round }, form);
};
