import { useEffect, useEffectEvent, useState } from 'react';
import { failureText } from '@/core/http/envelope';
import { useObservable } from '@/core/observable';
import { markShown, outcomeTold } from '@/core/writes/failures';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toastStore';
import { TextField } from '@/design/inputs/TextField';
import { Card } from '@/design/layout/Card';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { saysText } from '../editorDocument';
import { PhotoAttachments } from '../photos/PhotoAttachments';
import { useAttachmentPhotos } from '../photos/useAttachmentPhotos';
import { useIsConversationOld, useReplySupportTicket, useSupportConversation } from '../queries';
import { BODY_MAX } from '../rules';
import { openingFor, useIsMissingPhotos, useReplyDraft } from './replyDraft';

const TEXTS = {
  title: 'پاسخ',
  text: 'متن پاسخ',
  nothing: 'متن پاسخ را بنویسید یا عکسی پیوست کنید.',
  send: 'ارسال پاسخ',
  sent: 'پاسخ فرستاده شد.',
  failed: 'ارسال پاسخ انجام نشد؛ دوباره تلاش کنید.',
} as const;

export function ReplyBox({ ticketId }: { ticketId: string }) {
  const draft = useReplyDraft(ticketId);
  const { text, isSending, failure } = useObservable(draft.reply);
  const [problem, setProblem] = useState<string | undefined>();
  const attachments = useAttachmentPhotos(draft.photos);
  const isInFront = useIsStillInFront();
  const reply = useReplySupportTicket(ticketId);
  const isConversationOld = useIsConversationOld(ticketId);
  const hasEarlierPhotos = useIsMissingPhotos(ticketId);

  const change = (part: Partial<ReturnType<typeof draft.reply.get>>) =>
    draft.reply.set({ ...draft.reply.get(), ...part });

  const { data: conversation } = useSupportConversation(ticketId);
  const timesSaid = (said: string) =>
    (conversation?.messages ?? []).filter((message) => !message.isFromSupport && saysText(message, said))
      .length;

  // It arrived although nobody knew: what is left in the box would look as if it hadn't.
  const settle = useEffectEvent(() => {
    const opening = draft.opening.get();
    const { tried } = opening;
    const next = openingFor(opening, text, timesSaid);
    if (isSending || !tried || next.tried) return;
    draft.opening.set(next);
    change({ failure: null, text: text === tried.text ? '' : text });
  });
  useEffect(() => {
    if (conversation) settle();
  }, [conversation]);

  function type(typed: string) {
    draft.opening.set(openingFor(draft.opening.get(), typed, timesSaid));
    change({ text: typed });
  }

  async function send() {
    const { photos } = attachments;
    const isEmpty = !text.trim() && !photos.length;
    setProblem(isEmpty ? TEXTS.nothing : undefined);
    if (isEmpty) return;
    change({ isSending: true, failure: null });
    const tried = { text, times: timesSaid(text) };
    try {
      await reply.mutateAsync({ ticketId, text, photos, hasEarlierPhotos });
      draft.opening.set({ form: {}, tried: null });
      // What was typed meanwhile is the next reply.
      if (draft.reply.get().text === text) change({ text: '' });
      attachments.drop(photos);
      if (isConversationOld()) {
        // Nothing else shows that it arrived.
        showToast(TEXTS.sent);
        outcomeTold();
      }
    } catch (error) {
      // Whoever has left the ticket is told by a toast.
      if (isInFront()) markShown(error);
      draft.opening.set({ ...draft.opening.get(), tried });
      change({ failure: failureText(error, TEXTS.failed) });
    }
    change({ isSending: false });
  }

  return (
    <Card title={TEXTS.title} testID="support-reply">
      <TextField
        testID="input-support-reply"
        label={TEXTS.text}
        value={text}
        onChangeText={type}
        maxLength={BODY_MAX}
        multiline
        numberOfLines={4}
        error={problem}
      />
      <PhotoAttachments testID="support-reply-photos" attachments={attachments} disabled={isSending} />
      {failure && <InlineMessage testID="support-reply-error" tone="danger" text={failure} />}
      <AppButton
        testID="btn-support-reply-send"
        title={TEXTS.send}
        loading={isSending || attachments.isPreparing}
        onPress={send}
      />
    </Card>
  );
}
