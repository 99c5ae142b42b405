/*
 * Builds the writes by which requisitions are accepted, sent back, or handled together as a batch.
 * Each write gives its step what to read from the service, tests on that reading, and the request
 * to send. Ticks that come along are compared with freshly fetched lines by `pickingProblem`, both
 * for a single accept and for a whole batch. `acceptEach` runs `accept` for its members, whereas
 * `confirmBatch` settles the members' fields and then confirms them with one request.
 */
import { toPersianDigits } from '@/core/text/digits';
import { stopForLate } from '@/core/writes/defineWrite';
import { shownText } from '@/core/writes/failures';
import { settleFields } from '@/core/writes/fields';
import { step } from '@/core/writes/kinds';
import { type Write, whenKnown } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import {
  changeRequisitionState,
  confirmCollectionBatch,
  createCollectionBatch,
  dissolveCollectionBatch,
  fetchCollectedRows,
  fetchCollectionList,
  fetchRequisitionItems,
} from '../requisitions/api';
import { batchMemberIds, sharedBatchId } from '../requisitions/groups';
import { lineQuantity } from '../requisitions/lines/lineQuantity';
import type { RequisitionDetail, RequisitionHeader } from '../requisitions/records';
import {
  isLastReason,
  quantitiesOf,
  requisitionRecord,
  type Seen,
  sizeOf,
  stageStep,
} from '../requisitions/standing';
import { type ConfirmResult, confirmEach } from './group/rules';
import { isPickedAs, type PickedQuantities } from './picking/rules';

type Gathered = Seen & {
  /** What was ticked, by whoever has gathered the goods and not only seen the requisition in the list. */
  picked?: PickedQuantities;
};

const linesOf = ({ requisitionHeaderId, fromWarehouseId }: RequisitionHeader) =>
  fetchRequisitionItems(requisitionHeaderId, fromWarehouseId);
const idOf = ({ requisitionHeaderId }: RequisitionHeader) => requisitionHeaderId;

/** A tick belongs to the quantity that it was made for. */
function pickingProblem(lines: readonly RequisitionDetail[], picked: PickedQuantities): string | null {
  // Returns null only if no line differs and there are as many ticks as lines. The count catches
  // what the filter can't: with 4 ticks and 3 lines left, none of the 3 may differ, so `changes`
  // is empty and the message falls back to a removed item.
  const changed = lines.filter((line) => !isPickedAs(picked[line.requisitionDetailId], line));
  if (!changed.length && lines.length === Object.keys(picked).length) return null;
  const changes = quantitiesOf(changed).map(({ name, value }) => toPersianDigits(`«${name}»: ${value}`));
  return `در این فاصله اقلام این درخواست تغییر کرده است (${changes.join('، ') || 'حذف کالا'})؛ تائید نشد. پس از جمع‌آوری دوباره تیک بزنید.`;
}

const acceptSeen = stageStep<Gathered>({
  kind: 'accept collection',
  from: () => fetchCollectionList(),
  to: () => fetchCollectedRows(),
  // Without ticks this is undefined, so no lines are fetched and the picking checks below are
  // skipped.
  lines: ({ row, picked }) => picked && linesOf(row),
  isDone: (now, { picked }) => !!now.row && !(picked && pickingProblem(now.lines, picked)),
  problem: ({ lines }, { picked }) => (picked ? pickingProblem(lines, picked) : null),
  seen: ({ row }) => sizeOf(row),
  // Whoever has ticked the lines knows them better.
  facts: ({ row }, { picked }) => (picked ? {} : sizeOf(row)),
  send: ({ row }) => changeRequisitionState({ requisitionHeaderId: idOf(row), stateForward: true }),
});

/** Ticks of an earlier round are gone by now, so all are of one. */
const pickedRoundOf = ({ picked = {}, round: seen }: Gathered) =>
  Object.values(picked).find(({ round }) => round !== undefined)?.round ?? seen;

/**
 * The round of the ticks wins over the one that came with the input: ticks of round 2 with a row
 * seen in round 3 go on as round 2. Without ticks the seen round stays.
 */
const accept: Write<Gathered, WriteResult> = (input, form) =>
  acceptSeen({ ...input, round: pickedRoundOf(input) }, form);

const FAILED = 'تائید جمع‌آوری با خطا مواجه شد.';

/** Each by itself. What is refused is told beside the others, and keeps none of them. */
const acceptEach: Write<readonly Gathered[], ConfirmResult> = (members, form) => {
  // `confirmEach` is given rows and calls back with an id, so the map is what brings a member's
  // ticks and round back to `accept`.
  const byId = new Map(members.map((member) => [idOf(member.row), member]));
  return confirmEach(
    members.map(({ row }) => row),
    async (id) => {
      const member = byId.get(id);
      if (member) await accept(member, form);
    },
    (error) => ({ message: shownText(error, FAILED), known: whenKnown(error) }),
  );
};

// Batches

type Batch = { batchId: string; members: readonly Gathered[] };

const BATCH_CHANGED = 'این دسته در این فاصله تغییر کرده است؛ کاری انجام نشد. درخواست‌های تازهٔ آن را ببینید.';
const NOT_FREE = 'یکی از این درخواست‌ها در این فاصله از فهرست رفته یا در دستهٔ دیگری است؛ دسته‌ای ثبت نشد.';

/**
 * Both tests are needed. Members A and B against A, B, C fail by count; against A, C the count
 * fits, but B is missing.
 */
const isWhole = (rows: readonly RequisitionHeader[], { batchId, members }: Batch) => {
  const ids = batchMemberIds(rows, batchId);
  return ids.length === members.length && members.every(({ row }) => ids.includes(idOf(row)));
};

const confirmWhole = step<
  Batch,
  {
    waiting: readonly RequisitionHeader[];
    collected: readonly RequisitionHeader[];
    problem: string | null;
  },
  unknown
>({
  record: ({ batchId }) => ['collectionBatch', batchId],
  async read({ batchId, members }) {
    const [waiting, ...lines] = await Promise.all([
      fetchCollectionList(),
      ...members.map(({ row }) => linesOf(row)),
    ]);
    // Members without ticks add nothing here, yet their lines are still counted. Two members of 3
    // lines each, with ticks for one, make 6 lines against 3 ticks, which is a problem; a single
    // accept without ticks skips this check.
    const picked = Object.assign({}, ...members.map((member) => member.picked));
    return {
      waiting,
      collected: batchMemberIds(waiting, batchId).length ? [] : await fetchCollectedRows(),
      problem: pickingProblem(lines.flat(), picked),
    };
  },
  isDone: ({ collected, problem }, { members }) =>
    !problem && members.every(({ row }) => collected.some((one) => idOf(one) === idOf(row))),
  canStart: ({ waiting, problem }, batch) => !problem && isWhole(waiting, batch),
  // The picking problem is told only for a batch that is still whole; in other cases the general
  // text is used.
  moved: ({ waiting, problem }, batch) => (isWhole(waiting, batch) && problem) || BATCH_CHANGED,
  send: ({ batchId }) => confirmCollectionBatch(batchId),
});

const confirmBatch: Write<Batch, unknown> = async (batch, form) => {
  // A batch is named by itself, and not by its members.
  const members = batch.members.map(({ row }) => requisitionRecord(idOf(row)));
  // Typed quantities have to be stored before `confirmWhole` reads the lines, as the ticks are
  // compared with those. A failure here or in the loop ends it before anything is confirmed.
  await settleFields(...members);
  for (const member of members) await stopForLate(member);
  return confirmWhole(batch, form);
};

export const collectedQuantity = lineQuantity('تعداد جمع‌آوری‌شده', linesOf);

export const collectionWrites = {
  accept,
  acceptEach,

  return: stageStep<Seen & { description: string }>({
    kind: 'return collection',
    from: () => fetchCollectionList(),
    isDone: (now, { description }) => isLastReason(now, description),
    seen: ({ row }) => sizeOf(row),
    facts: ({ row }) => sizeOf(row),
    send: ({ row, description }) =>
      changeRequisitionState({ requisitionHeaderId: idOf(row), stateForward: false, description }),
  }),

  createBatch: step<readonly string[], RequisitionHeader[], unknown>({
    // Sorted, so that the same choice made in another order has the same record; the copy leaves
    // the caller's array as it was.
    record: (ids) => ['collectionBatch', ...[...ids].sort()],
    read: async (ids) => {
      const rows = await fetchCollectionList();
      const batchId = sharedBatchId(rows.filter((row) => ids.includes(idOf(row))));
      // Rows that share the batch are read too, though nobody chose them. If A and B are chosen
      // and their batch also holds C, 3 rows against 2 ids count neither as done nor as free to
      // start.
      return rows.filter((row) => ids.includes(idOf(row)) || (batchId && row.collectionBatchId === batchId));
    },
    isDone: (rows, ids) => rows.length === ids.length && !!sharedBatchId(rows),
    canStart: (rows, ids) => rows.length === ids.length && !rows.some((row) => row.collectionBatchId),
    moved: () => NOT_FREE,
    send: createCollectionBatch,
  }),

  dissolveBatch: step<Batch, readonly RequisitionHeader[], unknown>({
    record: ({ batchId }) => ['collectionBatch', batchId],
    read: () => fetchCollectionList(),
    // A batch that was confirmed has no waiting rows either, so its members must also still be in
    // the list for it to count as dissolved.
    isDone: (rows, { batchId, members }) =>
      !batchMemberIds(rows, batchId).length &&
      members.every(({ row }) => rows.some((one) => idOf(one) === idOf(row))),
    canStart: isWhole,
    moved: () => BATCH_CHANGED,
    send: ({ batchId }) => dissolveCollectionBatch(batchId),
  }),

  confirmBatch,
} satisfies Record<string, Write<never, unknown>>;
