/*
 * Draws one reminder as a card: severity and amount on top, then the due day, the kind, the time
 * of sending, the users told and the state of text messages. The outer view is a single accessible
 * element whose label is built from the same fields, so a change to the visible lines usually
 * needs the same change in the label. Items and Item lay out the small lines of icon and text.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { spokenLabel } from '@/design/figures/spoken';
import { Money } from '@/design/format/Money';
import { formatMoney } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Card } from '@/design/layout/Card';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { DueReminder } from './records';
import { smsTextOf } from './rules';
import { SeverityPill } from './SeverityPill';

const TEXTS = {
  // Passes the day on as it came, while the visible texts below convert their digits.
  spoken: (severity: string, day: string) => `یادآور ${severity}، سررسید ${day}`,
  due: (day: string) => `سررسید ${toPersianDigits(day)}`,
  sent: (time: string) => `ارسال ${toPersianDigits(time)}`,
  users: (count: number) => `${toPersianDigits(count)} کاربر مطلع شد`,
  unit: 'ریال',
} as const;

/**
 * `isSmsEnabled` is false as well while the setting is still unknown, so a card may first say that
 * messages are off and change once the setting has arrived.
 */
type ReminderCardProps = { reminder: DueReminder; isSmsEnabled: boolean };

export function ReminderCard({ reminder, isSmsEnabled }: ReminderCardProps) {
  const { space } = useTheme();
  const { severity, severityDesc, dueDateStr, sentAtStr, kindDesc, amount, notifiedUsers } = reminder;
  // The pill and the amount add their own endings to this id, so tests can reach each part of a
  // given card.
  const testID = `reminder-${reminder.reminderId}`;
  const label = severityDesc ?? '';
  // Spoken after the severity, the day and the amount, in the order in which the items stand on
  // the card.
  const details = [
    kindDesc,
    TEXTS.sent(sentAtStr ?? ''),
    TEXTS.users(notifiedUsers ?? 0),
    smsTextOf(reminder, isSmsEnabled),
  ];
  // `accessible` makes React Native treat the card as one stop for a screen reader; the texts
  // inside are then not read one by one, and what the label lacks goes unheard.
  return (
    <View
      testID={testID}
      accessible
      accessibilityLabel={spokenLabel(
        TEXTS.spoken(label, dueDateStr ?? ''),
        withRial(formatMoney(amount)),
        ...details,
      )}
    >
      <Card>
        <View style={[styles.line, styles.ends, { gap: space[2] }]}>
          <SeverityPill testID={`${testID}-severity`} severity={severity} label={label} />
          <Money
            testID={`${testID}-amount`}
            amount={amount}
            unit={TEXTS.unit}
            kind="review"
            variant="heading4"
          />
        </View>
        <Item icon="calendar-alert" text={TEXTS.due(dueDateStr ?? '')} />
        <Items>
          <Item icon="file-document-outline" text={kindDesc ?? ''} />
          <Item icon="send-clock-outline" text={TEXTS.sent(sentAtStr ?? '')} />
        </Items>
        <Items>
          <Item icon="account-multiple-outline" text={TEXTS.users(notifiedUsers ?? 0)} />
          <Item
            icon={isSmsEnabled ? 'message-text-outline' : 'message-off-outline'}
            text={smsTextOf(reminder, isSmsEnabled)}
          />
        </Items>
      </Card>
    </View>
  );
}

/**
 * A row that wraps on narrow screens: `columnGap` parts neighbours and `rowGap` parts the lines
 * that wrapping makes.
 */
function Items({ children }: { children: ReactNode }) {
  const { space } = useTheme();
  return <View style={[styles.line, { columnGap: space[4], rowGap: space[2] }]}>{children}</View>;
}

function Item({ icon, text }: { icon: MdiName; text: string }) {
  const { color, space } = useTheme();
  return (
    <View style={[styles.item, { gap: space[1] }]}>
      <MdiIcon name={icon} size={16} color={color.textMuted} />
      <AppText variant="caption" tone="secondary" numberOfLines={1} style={styles.text}>
        {text}
      </AppText>
    </View>
  );
}

/**
 * `maxWidth` holds an item to the width of the card and `flexShrink` lets its text give way, so a
 * long text is cut to its one line and the icon stays in view.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  ends: { justifyContent: 'space-between' },
  item: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%' },
  text: { flexShrink: 1 },
});
