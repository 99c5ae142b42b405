/*
 * Renders one follow-up row as a pressable card: number and kind with the status, a line of facts,
 * then badges for the line counts and the accounting document. Whether the row needs review, as
 * needsReview tells, sets the warning colours and also decides if the pending count is shown.
 * Parts without a value are mostly left out, so cards differ in length.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { formatCode, MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { type Tone, useTheme } from '@/design/theme';
import type { FollowUpRow } from './records';
import { needsReview } from './rules';

const TEXTS = {
  title: (number: string, kind: string) => `مغایرت ${number} · ${kind}`,
  spoken: (number: string, status: string) => `مغایرت شماره ${number}، ${status}`,
  requisition: (number: string) => `رسید/حواله ${number}`,
  lines: (count: number) => `${toPersianDigits(count)} ردیف`,
  pending: (count: number) => `${toPersianDigits(count)} در انتظار تصمیم`,
  approved: (count: number) => `${toPersianDigits(count)} تأییدشده`,
  rejected: (count: number) => `${toPersianDigits(count)} ردشده`,
  document: (number: string) => `سند ${number}`,
} as const;

type FollowUpCardProps = { row: FollowUpRow; onOpen: () => void };

export function FollowUpCard({ row, onOpen }: FollowUpCardProps) {
  const { color, space } = useTheme();
  const { statusDesc, warehouseName, requisitionNo, documentNo } = row;
  // Drives both the warning border and the tone of the status badge, so the two can't disagree.
  const isWaiting = needsReview(row);
  const number = formatCode(row.discrepancyNo);
  // Empty entries are filtered out before joining, so no separator is left hanging: without a
  // warehouse name the line runs from the date straight to the requisition. The requisition is
  // tested before its label is built, or the label would appear without a number.
  const facts = [
    formatJalaliDate(row.insertDate),
    warehouseName,
    requisitionNo && TEXTS.requisition(formatCode(requisitionNo)),
  ];
  return (
    <PressableCard
      testID={`followup-${row.discrepancyId}`}
      accessibilityRole="button"
      accessibilityLabel={TEXTS.spoken(number, statusDesc ?? '')}
      onPress={onOpen}
      style={[{ gap: space[2] }, isWaiting && { borderColor: color.statusWarningBorder }]}
    >
      <View style={[styles.row, { gap: space[2] }]}>
        <AppText variant="heading5" numberOfLines={1} style={styles.title}>
          {TEXTS.title(number, row.kindDesc || MISSING)}
        </AppText>
        {!!statusDesc && <Badge label={statusDesc} tone={isWaiting ? 'warning' : 'neutral'} />}
      </View>
      <AppText variant="caption" tone="muted" numberOfLines={1}>
        {facts.filter(Boolean).join(' · ')}
      </AppText>
      <View style={[styles.row, styles.wrap, { gap: space[2] }]}>
        {countsOf(row).map(({ text, tone }) => (
          <Badge key={text} label={text} tone={tone} />
        ))}
        {!!documentNo && <Badge label={TEXTS.document(formatCode(documentNo))} tone="info" />}
      </View>
    </PressableCard>
  );
}

/**
 * The line count is shown even when it is 0; the others need a count above 0, and the pending one
 * needs needsReview as well. With 5 lines, 2 pending and 3 approved, a row that needs review gets
 * three badges, and one that doesn't gets two. The texts double as keys, which works because each
 * wording is different even where the counts are equal.
 */
function countsOf(row: FollowUpRow): { text: string; tone: Tone }[] {
  const { pendingDetailCount: pending, approvedDetailCount: approved, rejectedDetailCount: rejected } = row;
  return [
    { text: TEXTS.lines(row.detailCount ?? 0), tone: 'neutral' },
    ...(pending && needsReview(row) ? [{ text: TEXTS.pending(pending), tone: 'warning' as const }] : []),
    ...(approved ? [{ text: TEXTS.approved(approved), tone: 'success' as const }] : []),
    ...(rejected ? [{ text: TEXTS.rejected(rejected), tone: 'danger' as const }] : []),
  ];
}

/**
 * The title takes the free width and may shrink below its text, so a long kind is cut to one line
 * instead of pushing the status badge out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  wrap: { flexWrap: 'wrap' },
  title: { flex: 1, minWidth: 0 },
});
