import { toPersianDigits } from '@/core/text/digits';
import { reportFailure } from '@/core/writes/failures';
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
  /** The list that the user saw it in. */
  from: (input: Input) => Rows;
  /** The lists that the step leads to. */
  to?: (input: Input) => Rows;
  lines?: (input: Input) => Promise<readonly RequisitionDetail[]> | undefined;
  /** Whether one that has left its list did so by this very step, as `step` asks. */
  isDone: (now: Standing, input: Input, agreed: Standing | undefined) => boolean;
  /** What keeps it from going on, in words. */
  problem?: (now: Standing, input: Input) => string | null;
  /** What the user must agree to first, in words. */
  differs?: (now: Standing, input: Input) => string | null;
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

/** Whether another number of goods is asked about than the list has shown, as far as it tells. */
export const isSizeChanged = (now: RequisitionHeader | undefined, seen: RequisitionHeader): boolean =>
  (['rdSumQty', 'rdCountRows'] as const).some(
    (name) => (now?.[name] ?? seen[name]) !== (seen[name] ?? now?.[name]),
  );

export const sizeDifference = (now: RequisitionHeader | undefined, seen: RequisitionHeader): string | null =>
  isSizeChanged(now, seen)
    ? `تعدادهای این درخواست در این فاصله تغییر کرده است: ${toPersianDigits(now?.rdCountRows ?? 0)} قلم، ${toPersianDigits(now?.rdSumQty ?? 0)} عدد. اگر همین درست است، دوباره بزنید.`
    : null;

function movedText({ changes }: Pick<Standing, 'changes'>): string {
  const state = changes.at(-1)?.toState;
  return state
    ? `این درخواست در این فاصله جابه‌جا شده و اکنون «${state}» است؛ کاری انجام نشد.`
    : 'این درخواست در این فاصله از این فهرست رفته است؛ کاری انجام نشد.';
}

/** Ends a write to a part of a requisition that has left its list, and says where that stands. */
export async function stopAsMoved(requisitionHeaderId: string): Promise<never> {
  const stopped = new WriteStopped(
    movedText({ changes: await fetchRequisitionStateHistory(requisitionHeaderId) }),
  );
  reportFailure(stopped, true);
  throw stopped;
}

/**
 * Moves a requisition to another stage. The service would move it on from wherever it stands by then, and that it has
 * left its list doesn't tell which way it went.
 */
export const stageStep = <Input extends Seen>({
  from,
  to = noRows,
  lines: readLines,
  isDone,
  problem,
  differs,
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
  /** A lost try may have been another step of the same requisition, and tells nothing of this one. */
  const own = new WeakSet<Input>();
  const write = step<Input, Standing>({
    record: ({ row }) => requisitionRecord(row.requisitionHeaderId),
    async read(input) {
      const [standing, lines = []] = await Promise.all([whereIs(input), readLines?.(input)]);
      return { ...standing, lines };
    },
    isDone: (now, input, agreed) => own.has(input) && !now.isThere && isDone(now, input, agreed),
    isSeen: (now, input) => now.isThere && !problem?.(now, input),
    moved: (now, input) => (now.isThere && problem?.(now, input)) || movedText(now),
    differs,
    send,
  });
  return async (input, form) => {
    const known = { ...input, round: await input.round };
    own.add(known);
    return write(known, form);
  };
};

type Line = Pick<RequisitionDetail, 'partNumber' | 'itemName' | 'qty'>;

/** Names lines with what they hold now. */
export const quantitiesText = (lines: readonly Line[]): string =>
  lines
    .map(({ partNumber, itemName, qty }) => toPersianDigits(`«${partNumber || itemName || ''}»: ${qty ?? 0}`))
    .join('، ');
