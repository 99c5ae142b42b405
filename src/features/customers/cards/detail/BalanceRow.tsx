/*
 * Shows a labelled amount with a badge for the side of the balance. The wording and the tone of
 * the badge come from separate fields of the reply.
 */
import { Badge } from '@/design/layout/Badge';
import { FactRow } from '@/design/text/FactRow';
import { balanceTone, isBlank, textOf } from './rules';

type SideBadgeProps = { type: number | null | undefined; text: string | null | undefined };

/** The side of a balance in the server's words; nothing where it gives none. */
export const SideBadge = ({ type, text }: SideBadgeProps) =>
  isBlank(text) ? null : <Badge label={textOf(text)} tone={balanceTone(type)} />;

type BalanceRowProps = {
  label: string;
  value: string;
  /**
   * Sets only the tone of the badge, through `balanceTone`.
   */
  type: number | null | undefined;
  /**
   * When blank, the badge is dropped and the label and value stay.
   */
  side: string | null | undefined;
  testID?: string;
};

export const BalanceRow = ({ label, value, type, side, testID }: BalanceRowProps) => (
  <FactRow testID={testID} label={label} value={value}>
    <SideBadge type={type} text={side} />
  </FactRow>
);
