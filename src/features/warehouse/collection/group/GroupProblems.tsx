/*
 * Shows one box for a failed write on the whole group and another for the requisitions that were
 * not confirmed. Both go through the rules first, so a problem that has been settled since is no
 * longer told.
 */
import { formatCode } from '@/design/format/money';
import { sharedBatchId } from '../../requisitions/groups';
import type { RequisitionHeader } from '../../requisitions/records';
import { ProblemBox } from './ProblemBox';
import { batchErrorOf, failuresOf, type GroupProblems as Problems } from './rules';

const NOT_CONFIRMED = 'درخواست‌های زیر تائید نشدند:';

type GroupProblemsProps = { problems: Problems; members: readonly RequisitionHeader[] };

/** What went wrong with a group as a batch, and which of its requisitions were not confirmed and why. */
export function GroupProblems({ problems, members }: GroupProblemsProps) {
  const failures = failuresOf(problems, members);
  // The first non-blank line of the text becomes the title and the others the details: A, a blank
  // line, then B gives title A and details [B]. Without an error the title is undefined and its
  // box is left out.
  const [title, ...details] =
    batchErrorOf(problems, sharedBatchId(members))
      ?.split('\n')
      .filter((part) => part.trim()) ?? [];
  return (
    <>
      {title !== undefined && <ProblemBox testID="group-batch-error" title={title} details={details} />}
      {failures.length > 0 && (
        <ProblemBox
          testID="group-failures"
          title={NOT_CONFIRMED}
          details={failures.map(({ factorId, message }) => `${formatCode(factorId)}: ${message}`)}
        />
      )}
    </>
  );
}
