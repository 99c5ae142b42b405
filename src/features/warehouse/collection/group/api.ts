import { failureText } from '@/core/envelope';
import { writeOnce } from '@/core/lostAnswers';
import { changeRequisitionState, fetchCollectionList } from '../../requisitions/api';
import type { RequisitionHeader } from '../../requisitions/records';
import { type ConfirmResult, confirmEach } from './rules';

const FAILED = 'تائید جمع‌آوری با خطا مواجه شد.';

const waitingIds = async () =>
  new Set((await fetchCollectionList()).map(({ requisitionHeaderId }) => requisitionHeaderId));

/**
 * Confirms requisitions by themselves. The step names no stage, so the list is read first: one that has left it is done,
 * and would go a stage too far.
 */
export async function confirmRequisitions(members: readonly RequisitionHeader[]): Promise<ConfirmResult> {
  const waiting = await waitingIds();
  const isWaiting = ({ requisitionHeaderId }: RequisitionHeader) => waiting.has(requisitionHeaderId);
  const gone = members.filter((row) => !isWaiting(row)).map((row) => row.requisitionHeaderId);
  const { confirmed, failed } = await confirmEach(
    members.filter(isWaiting),
    (requisitionHeaderId) =>
      writeOnce(
        changeRequisitionState({ requisitionHeaderId, stateForward: true }),
        async () => !(await waitingIds()).has(requisitionHeaderId),
      ),
    (error) => failureText(error, FAILED),
  );
  return { confirmed: [...gone, ...confirmed], failed };
}
