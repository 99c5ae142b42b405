/*
 * Lists each failure as its formatted factorId, a colon and the message. An empty list yields
 * false, which React draws as nothing, so callers needn't check first.
 */
import { formatCode } from '@/design/format/money';
import { ProblemBox } from './ProblemBox';
import type { ConfirmFailure } from './rules';

const NOT_CONFIRMED = 'درخواست‌های زیر تائید نشدند:';

/** Which requisitions of a group were not confirmed, and why. */
export const ConfirmFailures = ({ failures }: { failures: readonly ConfirmFailure[] }) =>
  failures.length > 0 && (
    <ProblemBox
      testID="group-failures"
      title={NOT_CONFIRMED}
      details={failures.map(({ factorId, message }) => `${formatCode(factorId)}: ${message}`)}
    />
  );
