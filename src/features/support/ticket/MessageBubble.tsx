/*
 * Draws one message of a conversation: its author, time, text and attachments. The isFromSupport
 * flag decides the side, the colours and the fallback name, so the two parties stay
 * distinguishable even when no author is given.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';
import { bodyText } from '../editorDocument';
import type { TicketMessage } from '../records';
import { AttachmentChip } from './AttachmentChip';
import { dateAndTime } from './dates';

/**
 * Stand in for a missing or empty authorName.
 */
const TEXTS = { support: 'پشتیبانی تجوریکس', business: 'کسب‌وکار' } as const;

export function MessageBubble({ message }: { message: TicketMessage }) {
  const { color, radius, space } = useTheme();
  const { ticketMessageId, isFromSupport, authorName, insertDate, attachments } = message;
  // The text is derived from the whole message, not read from one field. When it comes out empty,
  // no text line is drawn, so a message with only attachments leaves no gap.
  const text = bodyText(message);
  return (
    <View
      testID={`support-message-${ticketMessageId}`}
      style={[
        styles.bubble,
        isFromSupport ? styles.theirs : styles.ours,
        {
          gap: space[2],
          padding: space[3],
          borderRadius: radius.lg,
          borderColor: isFromSupport ? color.primary300 : color.borderSubtle,
          backgroundColor: isFromSupport ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      <View style={[styles.head, { columnGap: space[3] }]}>
        <AppText variant="label" numberOfLines={1} style={styles.author}>
          {authorName || (isFromSupport ? TEXTS.support : TEXTS.business)}
        </AppText>
        <AppText variant="caption" tone="muted">
          {dateAndTime(insertDate)}
        </AppText>
      </View>
      {!!text && <AppText selectable>{text}</AppText>}
      {attachments?.map((attachment) => (
        <AttachmentChip key={attachment.ticketAttachmentId} attachment={attachment} />
      ))}
    </View>
  );
}

/**
 * The widths are shares of the parent: in one 300 wide, a bubble is between 180 and 264, so short
 * messages still have room for the head and long ones leave a margin that shows the side.
 */
const styles = StyleSheet.create({
  bubble: { maxWidth: '88%', minWidth: '60%', borderWidth: 1 },
  theirs: { alignSelf: 'flex-end' },
  ours: { alignSelf: 'flex-start' },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between' },
  author: { flexShrink: 1 },
});
