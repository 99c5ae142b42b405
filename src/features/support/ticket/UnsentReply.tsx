/*
 * Reads the kept draft of a ticket without changing it, and shows its text for copying, a line
 * about photos and the reason of a failure.
 */
import { useObservable } from '@/core/observable';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Card } from '@/design/layout/Card';
import { useReplyDraft } from './replyDraft';

const TEXTS = {
  title: 'پاسخ فرستاده‌نشده',
  kept: 'این درخواست دیگر پاسخ نمی‌پذیرد. نوشتهٔ شما اینجا مانده است تا بتوانید آن را بردارید.',
  photos: 'عکس‌های پاسخ شما فرستاده نشده‌اند.',
} as const;

/** What was typed to a ticket that takes no reply any more: nobody could copy it from a box that is gone. */
export function UnsentReply({ ticketId }: { ticketId: string }) {
  const draft = useReplyDraft(ticketId);
  const { text, isSending, failure } = useObservable(draft.reply);
  const hasPhotos = useObservable(draft.photos).length > 0;
  const hasText = !!text.trim();
  // While a reply is being sent it isn't known to be unsent, so nothing is shown. Text of spaces
  // alone counts as none: with no photos the card stays away, and with one photo only the photo
  // line appears, besides any failure.
  if (isSending || !(hasText || hasPhotos)) return null;
  return (
    <Card title={TEXTS.title} testID="support-reply-unsent">
      {failure && <InlineMessage testID="support-reply-unsent-why" tone="danger" text={failure.text} />}
      {hasPhotos && <AppText>{TEXTS.photos}</AppText>}
      {hasText && (
        <>
          <AppText variant="caption" tone="muted">
            {TEXTS.kept}
          </AppText>
          <AppText selectable>{text}</AppText>
        </>
      )}
    </Card>
  );
}
