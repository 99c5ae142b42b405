import { useState } from 'react';
import { failureText } from '@/core/envelope';
import { markShown } from '@/core/lostAnswers';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { TextField } from '@/design/inputs/TextField';
import { Card } from '@/design/layout/Card';
import { PhotoAttachments } from '../photos/PhotoAttachments';
import { useAttachmentPhotos } from '../photos/useAttachmentPhotos';
import { useReplySupportTicket } from '../queries';
import { BODY_MAX } from '../rules';

const TEXTS = {
  title: 'پاسخ',
  text: 'متن پاسخ',
  nothing: 'متن پاسخ را بنویسید یا عکسی پیوست کنید.',
  send: 'ارسال پاسخ',
  failed: 'ارسال پاسخ انجام نشد؛ دوباره تلاش کنید.',
} as const;

export function ReplyBox({ ticketId }: { ticketId: string }) {
  const [text, setText] = useState('');
  const [problem, setProblem] = useState<string | undefined>();
  const [failure, setFailure] = useState<string | null>(null);
  const attachments = useAttachmentPhotos();
  const reply = useReplySupportTicket(ticketId);

  async function send() {
    const { photos } = attachments;
    const isEmpty = !text.trim() && !photos.length;
    setProblem(isEmpty ? TEXTS.nothing : undefined);
    if (isEmpty) return;
    setFailure(null);
    try {
      await reply.mutateAsync({ text, photos });
      // What was typed meanwhile is the next reply.
      setText((current) => (current === text ? '' : current));
      attachments.drop(photos);
    } catch (error) {
      markShown(error);
      setFailure(failureText(error, TEXTS.failed));
    }
  }

  return (
    <Card title={TEXTS.title} testID="support-reply">
      <TextField
        testID="input-support-reply"
        label={TEXTS.text}
        value={text}
        onChangeText={setText}
        maxLength={BODY_MAX}
        multiline
        numberOfLines={4}
        error={problem}
      />
      <PhotoAttachments testID="support-reply-photos" attachments={attachments} disabled={reply.isPending} />
      {failure && <InlineMessage testID="support-reply-error" tone="danger" text={failure} />}
      <AppButton
        testID="btn-support-reply-send"
        title={TEXTS.send}
        loading={reply.isPending || attachments.isPreparing}
        onPress={send}
      />
    </Card>
  );
}
