import { toPersianDigits } from '@/core/text/digits';
import type { FactRow, Facts } from '@/core/writes/facts';
import { step } from '@/core/writes/kinds';
import { type Write, WriteStopped } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { fetchRequisitionStateHistory } from '../transfers/api';
import type { RequisitionStateChangeRow } from '../transfers/records';
import type { RequisitionDetail, RequisitionHeader } from './records';

/** A requisition as it stood when the user was asked about it. */
export type Seen = {
  row: RequisitionHeader;
  /** How many changes it had been through. It may come back to the same list, and is another matter then. */
  round?: number | Promise<number | undefined>;
};

type Standing = {
  isThere: boolean;
  /** It may have come back to the list that the user saw it in. */
  isListed: boolean;
  /** As the list shows it in which it stands, or which the step leads to. */
  row?: RequisitionHeader;
  /** What has happened to it, as far as that was read. */
  changes: readonly RequisitionStateChangeRow[];
  /** Whether anything has happened to it since it was seen. */
  hasMoved: boolean;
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
  isDone: (now: Standing, input: Input) => boolean;
  /** What keeps it from going on, in words. */
  problem?: (now: Standing, input: Input) => string | null;
  /** What the user was shown, and what is so by now, as `step` asks. */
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

/** The reason that a change was given tells whose it is. */
export const isLastReason = ({ changes }: Standing, reason: string | undefined): boolean =>
  changes.length > 0 && isTextSame(changes.at(-1)?.reason, reason);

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

function movedText({ changes }: Pick<Standing, 'changes'>): string {
  const state = changes.at(-1)?.toState;
  return state
    ? `این درخواست در این فاصله جابه‌جا شده و اکنون «${state}» است؛ کاری انجام نشد.`
    : 'این درخواست در این فاصله از این فهرست رفته است؛ کاری انجام نشد.';
}

/** Ends a write to a part of a requisition that has left its list, and says where that stands. */
export async function stopAsMoved(requisitionHeaderId: string): Promise<never> {
  throw new WriteStopped(movedText({ changes: await fetchRequisitionStateHistory(requisitionHeaderId) }));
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
  facts,
  send,
}: StageStep<Input>): Write<Input, WriteResult> => {
  async function whereIs(input: Input): Promise<Omit<Standing, 'lines'>> {
    // The write has waited for it.
    const round = input.round as number | undefined;
    const id = input.row.requisitionHeaderId;
    const isIt = (one: RequisitionHeader) => one.requisitionHeaderId === id;
    const [rows, known] = await Promise.all([
      from(input),
      round === undefined ? undefined : fetchRequisitionStateHistory(id),
    ]);
    const row = rows.find(isIt);
    const isListed = !!row;
    if (row && known?.length === round)
      return { isThere: true, isListed, row, changes: known ?? [], hasMoved: false };
    const [changes, reached] = await Promise.all([known ?? fetchRequisitionStateHistory(id), to(input)]);
    return {
      isThere: false,
      isListed,
      row: reached.find(isIt),
      changes,
      hasMoved: changes.length > (round ?? 0),
    };
  }
  const write = step<Input, Standing>({
    kind,
    record: ({ row }) => requisitionRecord(row.requisitionHeaderId),
    async read(input) {
      const [standing, lines = []] = await Promise.all([whereIs(input), readLines?.(input)]);
      return { ...standing, lines };
    },
    isDone: (now, input) => !now.isThere && isDone(now, input),
    isSeen: (now, input) => now.isThere && !problem?.(now, input),
    moved: (now, input) => (now.isThere && problem?.(now, input)) || movedText(now),
    seen,
    facts,
    send,
  });
  return async (input, form) => write({ ...input, round: await input.round }, form);
};
