/*
 * Draws one ticket of the list as a pressable card, from its number and date down to the reason of
 * a rejection. Titles come with the row, except that of the approval state, which is looked up by
 * id in the map passed in. Badge tones are chosen by id, so they do not depend on how a title is
 * worded.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { SupportTicket } from '../records';
import { ticketNoLabel } from '../rules';
import { APPROVAL_TONE, PRIORITY_TONE, STATUS_TONE, toneOf } from '../states';
import { TicketNumber } from '../TicketNumber';

const TEXTS = {
  // Spoken for the card as a whole. The || also catches an empty title, which ?? would let
  // through.
  label: (row: SupportTicket) =>
    `درخواست ${ticketNoLabel(row.ticketNo)}، ${row.title}، وضعیت ${row.statusTitle || MISSING}`,
  priority: (title: string) => `اولویت: ${title}`,
  rejected: (reason: string) => `علت عدم تایید: ${reason}`,
} as const;

type TicketCardProps = {
  row: SupportTicket;
  /** Titles of the approval states, which the list sends without. */
  approvalLabels: ReadonlyMap<string, string>;
  onPress: () => void;
};

export function TicketCard({ row, approvalLabels, onPress }: TicketCardProps) {
  const { color, space } = useTheme();
  // Built from the parts that are there: "A" and "B" give "A / B", one alone gets no slash, and
  // none gives an empty string that hides the line.
  const about = [row.systemName, row.categoryTitle].filter(Boolean).join(' / ');
  // Undefined until the constants have arrived, or for an id they do not hold; the badge then
  // stays away.
  const approval = approvalLabels.get(row.approvalStateId);
  // The !! before the text conditions matters: a bare empty string would be rendered as a child of
  // a View, which React Native does not allow outside a Text.
  return (
    <PressableCard
      testID={`support-ticket-${row.ticketId}`}
      accessibilityRole="button"
      accessibilityLabel={TEXTS.label(row)}
      onPress={onPress}
      style={{ gap: space[2] }}
    >
      <View style={[styles.line, { gap: space[2] }]}>
        <View style={styles.number}>
          <TicketNumber ticketNo={row.ticketNo} />
        </View>
        <AppText variant="caption" tone="muted">
          {formatJalaliDate(row.insertDate)}
        </AppText>
        <MdiIcon name="chevron-left" size={20} color={color.textMuted} />
      </View>
      <AppText variant="label" numberOfLines={2}>
        {row.title}
      </AppText>
      {!!about && (
        <AppText variant="caption" tone="muted" numberOfLines={1}>
          {about}
        </AppText>
      )}
      <View style={[styles.badges, { gap: space[2] }]}>
        {!!row.statusTitle && <Badge label={row.statusTitle} tone={toneOf(STATUS_TONE, row.statusId)} />}
        {!!approval && <Badge label={approval} tone={toneOf(APPROVAL_TONE, row.approvalStateId)} />}
        {!!row.priorityTitle && (
          <Badge label={TEXTS.priority(row.priorityTitle)} tone={toneOf(PRIORITY_TONE, row.priorityId)} />
        )}
      </View>
      {!!row.rejectReason && (
        <AppText variant="caption" tone="danger" numberOfLines={2}>
          {TEXTS.rejected(row.rejectReason)}
        </AppText>
      )}
    </PressableCard>
  );
}

/**
 * The number takes the free width and so pushes the date and the chevron to the far edge.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  number: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
  badges: { flexDirection: 'row', flexWrap: 'wrap' },
});
