/*
 * Draws the head of a ticket: a row of badges for its status, approval and priority, then its
 * title, then a few labelled facts. Everything comes from the ticket that is passed in; nothing is
 * fetched here and no state is kept. Ids choose the tone of a badge while titles supply its words,
 * so a title that is missing does not change the tone.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import type { SupportTicket } from '../records';
import { APPROVAL_TONE, PRIORITY_TONE, STATUS_TONE, toneOf } from '../states';
import { TicketNumber } from '../TicketNumber';
import { dateAndTime } from './dates';

const TEXTS = {
  priority: (title: string) => `اولویت: ${title}`,
  number: 'شماره',
  system: 'سیستم',
  category: 'دسته',
  date: 'تاریخ ثبت',
} as const;

export function SummaryCard({ ticket }: { ticket: SupportTicket }) {
  const { space } = useTheme();
  // The status badge is drawn in every case, with MISSING for an absent title, while the approval
  // and priority badges are left out without theirs. An empty string counts as absent too, because
  // the tests are `||` and `!!` and not `??`.
  const { statusId, statusTitle, approvalStateId, approvalStateTitle, priorityId, priorityTitle } = ticket;
  return (
    <Card testID="support-ticket-summary">
      <View style={[styles.badges, { gap: space[2] }]}>
        <Badge
          testID="badge-support-status"
          label={statusTitle || MISSING}
          tone={toneOf(STATUS_TONE, statusId)}
        />
        {!!approvalStateTitle && (
          <Badge
            testID="badge-support-approval"
            label={approvalStateTitle}
            tone={toneOf(APPROVAL_TONE, approvalStateId)}
          />
        )}
        {!!priorityTitle && (
          <Badge
            testID="badge-support-priority"
            label={TEXTS.priority(priorityTitle)}
            tone={toneOf(PRIORITY_TONE, priorityId)}
          />
        )}
      </View>
      <AppText variant="heading5">{ticket.title}</AppText>
      <View>
        <FactRow label={TEXTS.number}>
          <TicketNumber ticketNo={ticket.ticketNo} selectable />
        </FactRow>
        <FactRow label={TEXTS.system} value={ticket.systemName || MISSING} />
        <FactRow label={TEXTS.category} value={ticket.categoryTitle || MISSING} />
        <FactRow label={TEXTS.date} value={dateAndTime(ticket.insertDate)} />
      </View>
    </Card>
  );
}

/**
 * Badges that don't fit on one line move to the next. The gap between them comes from the theme,
 * so it is set where they are drawn.
 */
const styles = StyleSheet.create({ badges: { flexDirection: 'row', flexWrap: 'wrap' } });
