/*
 * Lets the user write a reply with photos and send it. Text, sending state and failure live in an
 * observable draft fetched by ticket id, not in component state; the component reads it through
 * useObservable and writes it through change. Sending takes a snapshot of text and photos, marks
 * the draft as sending, then either ends the draft or records the failure in it.
 */
import { useState } from 'react';
import { failureText } from '@/core/http/envelope';
import { useObservable } from '@/core/observable';
import { outcomeTold, skipToast } from '@/core/writes/failures';
import { isUnknown } from '@/core/writes/write';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toastStore';
import { showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { closeKeyboard } from '@/design/inputs/typing';
import { Card } from '@/design/layout/Card';
import { StepsAside } from '@/design/layout/StepsAside';
import { FieldArea } from '@/design/layout/typedField';
import { useTheme } from '@/design/theme';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { PhotoAttachments } from '../photos/PhotoAttachments';
import { useAttachmentPhotos } from '../photos/useAttachmentPhotos';
import { useIsConversationOld, useReplySupportTicket, useSupportConversation } from '../queries';
import { BODY_MAX } from '../rules';
import { endReply, timesSaid, useIsMissingPhotos, useReplyDraft } from './replyDraft';

const TEXTS = {
  title: 'پاسخ',
  text: 'متن پاسخ',
  nothing: 'متن پاسخ را بنویسید یا عکسی پیوست کنید.',
  send: 'ارسال پاسخ',
  sent: 'پاسخ فرستاده شد.',
  failed: 'ارسال پاسخ انجام نشد؛ دوباره تلاش کنید.',
} as const;

export function ReplyBox({ ticketId }: { ticketId: string }) {
  const { space } = useTheme();
  const draft = useReplyDraft(ticketId);
  // The tried list collects the sends whose outcome stayed unknown, each with what was said and
  // how often it had been said before.
  const { form, text, isSending, failure, tried } = useObservable(draft.reply);
  // Set by the last press of send. The error also needs isEmpty, so it goes away as soon as there
  // is text or a photo, without another press.
  const [isRefused, setIsRefused] = useState(false);
  const attachments = useAttachmentPhotos(draft.photos);
  const isInFront = useIsStillInFront();
  const reply = useReplySupportTicket();
  const isConversationOld = useIsConversationOld(ticketId);
  const hasEarlierPhotos = useIsMissingPhotos(ticketId);

  // Merges into the draft's current value, not the one from this render. After the await in send
  // that matters: text typed meanwhile would be overwritten by a stale copy.
  const change = (part: Partial<ReturnType<typeof draft.reply.get>>) =>
    draft.reply.set({ ...draft.reply.get(), ...part });

  const { data: conversation } = useSupportConversation(ticketId);

  const { photos } = attachments;
  // Spaces alone count as empty, but a photo without text is enough to send.
  const isEmpty = !text.trim() && !photos.length;

  async function send() {
    setIsRefused(isEmpty);
    if (isEmpty) return showMistake();
    closeKeyboard();
    change({ isSending: true, failure: null });
    // One snapshot serves the request, the count, the ending of the draft and the tried list, so
    // all four speak of the same content even if the field changes during the send.
    const said = { text, photos };
    // Counted before the request goes out, so the number cannot include this reply. If the same
    // text was there once already, it is recorded as 1.
    const times = timesSaid(conversation?.messages, said);
    try {
      await reply.mutateAsync({ ...said, ticketId, form, hasEarlierPhotos });
      endReply(draft, said);
      if (isConversationOld()) {
        // Nothing else shows that it arrived.
        showToast(TEXTS.sent);
        outcomeTold();
      }
    } catch (error) {
      // Whoever has left the ticket is told by a toast.
      if (isInFront()) skipToast(error);
      // An unknown outcome means the reply may have arrived even though the call failed. Only such
      // a send joins the tried list; a definite failure leaves the list as it was.
      const isOpen = isUnknown(error);
      change({
        isSending: false,
        failure: { text: failureText(error, TEXTS.failed), isOpen },
        tried: isOpen ? [...tried, { ...said, times }] : tried,
      });
    }
  }

  return (
    <Card title={TEXTS.title} testID="support-reply">
      {/* With the next step. */}
      <FieldArea style={{ gap: space[3] }}>
        <TextField
          testID="input-support-reply"
          label={TEXTS.text}
          value={text}
          onChangeText={(typed) => change({ text: typed })}
          maxLength={BODY_MAX}
          multiline
          numberOfLines={4}
          error={isRefused && isEmpty ? TEXTS.nothing : undefined}
        />
        <StepsAside>
          <PhotoAttachments testID="support-reply-photos" attachments={attachments} disabled={isSending} />
        </StepsAside>
        {failure && <InlineMessage testID="support-reply-error" tone="danger" text={failure.text} />}
        <AppButton
          testID="btn-support-reply-send"
          title={TEXTS.send}
          loading={isSending || attachments.isPreparing}
          onPress={send}
        />
      </FieldArea>
    </Card>
  );
}
