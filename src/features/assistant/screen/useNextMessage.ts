import { useState } from 'react';
import { useLatest } from '@/core/useLatest';
import { closeKeyboard } from '@/design/inputs/typing';
import { photoSetting } from '@/frame/camera/photoSettings';
import type { AssistantChatState } from '../chat/records';
import type { ReadCode, ReceiptAnswers, ReceiptAttachment } from '../protocol/records';
import { useSpeechToText } from './composer/useSpeechToText';
import { useReceiptPhotos } from './receipt/useReceiptPhotos';

type Options = {
  chat: Pick<AssistantChatState, 'send' | 'getSessionId'>;
  onSent: () => void;
  /** Told null when a new attempt begins. */
  onError: (message: string | null) => void;
};

/** What the user is about to say, typed or spoken, with the photos of receipts that go with it. */
export function useNextMessage({ chat, onSent, onError }: Options) {
  const [draft, setDraft] = useState('');
  /** Uploaded photos, by their ids. */
  const [receipts, setReceipts] = useState<readonly string[]>([]);
  const [receiptCodes, setReceiptCodes] = useState<ReadonlyMap<string, readonly ReadCode[]>>(new Map());

  const dictation = useSpeechToText({ onText: setDraft, onFinal: (text) => submit(text) });
  const { discard: stopListening } = dictation;
  const photos = useReceiptPhotos({ getSessionId: chat.getSessionId, onUploaded: takeReceipt, onError });

  function ask(text: string, attachmentIds?: readonly string[], answers?: ReceiptAnswers) {
    if (!chat.send(text, attachmentIds, answers)) return false;
    // Whatever is still being said would come as a second message.
    stopListening();
    onSent();
    closeKeyboard();
    return true;
  }

  /** Sends all that waits; what cannot be sent now stays. */
  function submit(text: string, attachmentIds = receipts) {
    if (!ask(text, attachmentIds)) return false;
    setDraft('');
    setReceipts([]);
    return true;
  }

  const latest = useLatest({ draft, receipts, ask, submit });
  /** These stay the same, or each piece of an answer would redraw every message. */
  const [{ askText, sendAnswers }] = useState(() => ({
    askText: (text: string) => latest.current.ask(text),
    sendAnswers: (text: string, answers: ReceiptAnswers) => latest.current.ask(text, [], answers),
  }));
  async function takeReceipt({ attachment_id: id, barcodes }: ReceiptAttachment) {
    if (barcodes?.length) setReceiptCodes((codes) => new Map(codes).set(id, barcodes));
    const isSentAtOnce = await photoSetting('autoSend');
    const now = latest.current;
    if (!isSentAtOnce || !now.submit(now.draft, [...now.receipts, id])) setReceipts((ids) => [...ids, id]);
  }

  return {
    draft,
    receipts,
    receiptCodes,
    dictation,
    photos,
    askText,
    sendAnswers,
    type(text: string) {
      stopListening();
      setDraft(text);
    },
    send: () => void submit(draft),
    removeReceipt: (removed: string) => setReceipts(receipts.filter((id) => id !== removed)),
  };
}
