/*
 * Runs the writes on a group: making a batch, dissolving it and confirming its members. A
 * confirmation goes to the batch if there is one, and falls back to one requisition at a time if
 * there is none or the server knows no batches. Failures go into problems, whose state the caller
 * owns, and the members are held on screen while a confirmation runs.
 */
import { type Dispatch, type SetStateAction, useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { isUnknown } from '@/core/writes/write';
import { showToast } from '@/design/feedback/toast';
import { sharedBatchId } from '../../requisitions/groups';
import type { RequisitionHeader } from '../../requisitions/records';
import type { PickedQuantities } from '../picking/rules';
import {
  useConfirmCollectionBatch,
  useConfirmRequisitions,
  useCreateCollectionBatch,
  useDissolveCollectionBatch,
} from '../queries';
import { type GroupProblems, isBatchUnavailable, NO_PROBLEMS } from './rules';

const TEXTS = {
  failed: 'درخواست با خطا مواجه شد.',
  unavailable: 'ثبت دائمی دسته هنوز روی این محیط فعال نیست؛ فرم فقط در اپ می‌ماند.',
  confirmed: (count: number) => `جمع‌آوری ${toPersianDigits(count)} درخواست تائید شد.`,
  partly: (confirmed: number, failed: number) =>
    `${toPersianDigits(confirmed)} درخواست تائید شد؛ ${toPersianDigits(failed)} درخواست نشد.`,
} as const;

type GroupWrites = {
  members: readonly RequisitionHeader[];
  /** What was ticked for each of them. */
  gathered: () => readonly { row: RequisitionHeader; picked: PickedQuantities }[];
  /** Keeps the members on screen while they leave the list; null lets them go. */
  hold: (members: readonly RequisitionHeader[] | null) => void;
  /**
   * Runs after the success toast, with the members still held.
   */
  onConfirmed: () => void;
  problems: GroupProblems;
  setProblems: Dispatch<SetStateAction<GroupProblems>>;
};

/**
 * Clears the batch text alone, so the failures of an earlier confirmation stay visible through a
 * save or a dissolve.
 */
const withoutBatch = (problems: GroupProblems): GroupProblems => ({ ...problems, batch: null });

/** Makes a batch of the requisitions, takes it apart, and confirms them: as a batch, or one by one. */
export function useGroupWrites({ members, gathered, hold, onConfirmed, problems, setProblems }: GroupWrites) {
  const creation = useCreateCollectionBatch();
  const dissolution = useDissolveCollectionBatch();
  const batchConfirmation = useConfirmCollectionBatch();
  const confirmation = useConfirmRequisitions();
  // Never reset here: once the server has shown that it knows no batches, later confirmations skip
  // the batch attempt.
  const [hasNoBatches, setHasNoBatches] = useState(false);
  const batchId = sharedBatchId(members);

  /** Gives whether the server knows no batches at all. */
  function tellFailure(error: unknown): boolean {
    const isUnavailable = isBatchUnavailable(error);
    // Kept out of the problems, since it is no refusal: save answers it with a toast and confirm
    // with the fallback.
    if (isUnavailable) setHasNoBatches(true);
    else {
      const text = shownText(error, TEXTS.failed);
      // The batch id is the one from when the write began. batchErrorOf compares it with the
      // current one, and drops an unknown outcome once the two differ.
      setProblems((known) => ({ ...known, batch: { text, batchId, isUnknown: isUnknown(error) } }));
    }
    return isUnavailable;
  }

  function finish(count: number) {
    showToast(TEXTS.confirmed(count));
    onConfirmed();
  }

  async function confirmOneByOne() {
    const result = await confirmation.mutateAsync(gathered()).catch(() => null);
    // Returns before the release below, so the members stay on screen while onConfirmed takes
    // over.
    if (result && !result.failed.length) return finish(result.confirmed.length);
    if (result) {
      // Replaces the earlier problems. With 2 of 3 confirmed, the toast tells 2 and 1, and the one
      // that failed is listed with its reason.
      setProblems({ failures: result.failed, batch: null });
      showToast(TEXTS.partly(result.confirmed.length, result.failed.length), 'warning');
    }
    // Lets go of the held members, so that the group shows again what is really in the list.
    hold(null);
  }

  return {
    batchId,
    hasNoBatches,
    problems,
    isSaving: creation.isPending,
    isDissolving: dissolution.isPending,
    isConfirming: batchConfirmation.isPending || confirmation.isPending,
    async save() {
      setProblems(withoutBatch);
      // The toast appears only if the server knows no batches; tellFailure has put any other
      // failure into the problems.
      await creation
        .mutateAsync(members.map((row) => row.requisitionHeaderId))
        .catch((error) => tellFailure(error) && showToast(TEXTS.unavailable, 'warning'));
    },
    async dissolve() {
      setProblems(withoutBatch);
      if (batchId)
        await dissolution
          .mutateAsync({ batchId, members: members.map((row) => ({ row })) })
          .catch(tellFailure);
    },
    async confirm() {
      setProblems(NO_PROBLEMS);
      // Must come before the write: confirmed requisitions leave the list, and would vanish from
      // the screen while the rest is still under way.
      hold(members);
      if (!batchId || hasNoBatches) return confirmOneByOne();
      // Both endings are turned into a word, so a rejected write doesn't throw here. By the time
      // of the branches below, tellFailure has recorded a refusal.
      const outcome = await batchConfirmation.mutateAsync({ batchId, members: gathered() }).then(
        () => 'confirmed' as const,
        (error) => (tellFailure(error) ? 'unavailable' : 'refused'),
      );
      // A batch is confirmed whole, so the count is that of all members.
      if (outcome === 'confirmed') finish(members.length);
      else if (outcome === 'unavailable') await confirmOneByOne();
      else hold(null);
    },
  };
}
