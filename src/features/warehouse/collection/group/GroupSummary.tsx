/*
 * Draws the summary card of a group: title, kind badge, customer and warehouses, totals, and the
 * list of its members. What counts as common is read from the first member alone, while the totals
 * come from the merged lines.
 */
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatCode } from '@/design/format/money';
import { useTheme } from '@/design/theme';
import type { RequisitionHeader } from '../../requisitions/records';
import { type Fold, SummaryCard } from '../../SummaryCard';
import type { MergedCollectionLine } from './rules';

const TEXTS = {
  batch: 'دستهٔ جمع‌آوری',
  merged: (count: number) => `تجمیعی از ${toPersianDigits(count)} درخواست`,
  about: 'اطلاعات درخواست‌های این گروه',
  members: (count: number) => `درخواست‌های این گروه (${toPersianDigits(count)})`,
} as const;

type GroupSummaryProps = {
  members: readonly RequisitionHeader[];
  /**
   * Already merged, so their count is one of distinct goods: an item that three requisitions ask
   * for at the same place and from the same supplier counts once.
   */
  lines: readonly MergedCollectionLine[];
  isBatch: boolean;
  /**
   * Affects nothing but the tone of the kind badge.
   */
  transferOnly: boolean;
  fold: Fold;
};

/** What the requisitions of a group have in common, and which they are. */
export function GroupSummary({ members, lines, isBatch, transferOnly, fold }: GroupSummaryProps) {
  const { space } = useTheme();
  // Undefined for a group without members; the optional reads below then leave out the badge and
  // the shared values.
  const [first] = members;
  // Sums what was asked for, not what was collected: lines that ask for 5 and 10 give 15 units
  // over 2 items.
  const units = lines.reduce((sum, line) => sum + line.assignmentQty, 0);
  return (
    <SummaryCard
      testID="group-summary"
      title={isBatch ? TEXTS.batch : TEXTS.merged(members.length)}
      badges={
        first?.requisitionKindDesc
          ? [{ label: first.requisitionKindDesc, tone: transferOnly ? 'info' : 'neutral' }]
          : undefined
      }
      collapse={{
        ...fold,
        end: first?.fromWarehouseName ?? undefined,
        accessibilityLabel: `${fold.open ? 'بستن' : 'باز کردن'} ${TEXTS.about}`,
      }}
      rows={[
        { label: 'مشتری', value: first?.detailOwnerBusinessName },
        { label: 'انبار ارسال کننده', value: first?.fromWarehouseName },
        { label: 'انبار مقصد', value: first?.toWarehouseName },
        {
          label: 'اقلام / مجموع',
          value: `${toPersianDigits(lines.length)} قلم، ${toPersianDigits(units)} عدد`,
        },
      ]}
    >
      <View testID="group-members" style={{ gap: space[1] }}>
        <AppText variant="label">{TEXTS.members(members.length)}</AppText>
        {members.map((row) => (
          <AppText key={row.requisitionHeaderId} variant="caption" tone="secondary">
            {memberText(row)}
          </AppText>
        ))}
      </View>
    </SummaryCard>
  );
}

/**
 * The reference and the customer may be missing. They are filtered out before joining, so no
 * separator is left without a part beside it.
 */
const memberText = ({ factorId, referenceId, detailOwnerBusinessName }: RequisitionHeader) =>
  [
    `درخواست ${formatCode(factorId)}`,
    referenceId && `مرجع ${formatCode(referenceId)}`,
    detailOwnerBusinessName,
  ]
    .filter(Boolean)
    .join('  ·  ');
