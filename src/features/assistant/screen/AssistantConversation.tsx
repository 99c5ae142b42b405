import { router } from 'expo-router';
import { lazy, Suspense, useState, useSyncExternalStore } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useServerImage } from '@/core/http/serverImages';
import { useSession } from '@/core/session/SessionProvider';
import { useLatest } from '@/core/useLatest';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { KeyboardAwareView } from '@/design/layout/KeyboardAwareView';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { initials, useProfile } from '@/frame/account/profile';
import { documentCameraSupported } from '@/frame/camera/documentCamera';
import { photoSetting } from '@/frame/camera/photoSettings';
import { speech } from '@/platform/speech';
import { CardBoundary } from '../cards/CardBoundary';
import { ConfirmCard } from '../cards/confirm/ConfirmCard';
import { decidingOf, hasExpired, isUndecided, isUnsettled } from '../cards/confirm/deciding';
import { useAnswerFeedback } from '../cards/feedback/answerFeedback';
import { cartKeyOf } from '../chat/cartLines';
import type { AssistantBoot, CardsByMessage } from '../chat/records';
import { starterPrompts } from '../chat/texts';
import { useAssistantChat } from '../chat/useAssistantChat';
import { withReason } from '../protocol/errors';
import type {
  ActionDecision,
  AssistantCapabilities,
  BarcodeResult,
  ConfirmRequest,
  ReadCode,
  ReceiptAnswers,
  ReceiptAttachment,
} from '../protocol/records';
import { AssistantWelcome } from './AssistantWelcome';
import { BarcodeResultSheet } from './barcode/BarcodeResultSheet';
import { importBarcodeScanner } from './barcode/barcodeScannerModule';
import { ChatHeader } from './ChatHeader';
import { AssistantComposer } from './composer/AssistantComposer';
import { useSpeechToText } from './composer/useSpeechToText';
import { confirmsIn, correctableQuestions, holderIn, pinnedConfirm, supersededRequests } from './confirms';
import { type MessageActions, MessageList } from './MessageList';
import { ReceiptCropper } from './receipt/ReceiptCropper';
import { PendingReceipts, StageLine, UnsentReceipt } from './receipt/ReceiptLines';
import { useReceiptPhotos } from './receipt/useReceiptPhotos';

const BarcodeScanner = lazy(async () => ({ default: (await importBarcodeScanner()).BarcodeScanner }));

const STILL_UNKNOWN = (title: string) =>
  `هنوز معلوم نیست که «${title}» ثبت شده است یا نه و در گفتگوی تازه دیده نمی‌شود. اول آن را بررسی کنید؛ اگر باز هم گفتگوی تازه می‌خواهید، دوباره بزنید.`;

const openCart = () => router.push({ pathname: '/basket', params: { from: 'assistant' } });

type AssistantConversationProps = {
  boot: AssistantBoot;
  capabilities: AssistantCapabilities;
  attachments: boolean;
  onNewConversation: () => void;
};

export function AssistantConversation({
  boot,
  capabilities: { tools },
  attachments,
  onNewConversation,
}: AssistantConversationProps) {
  const { space } = useTheme();
  const chat = useAssistantChat(boot);
  const { messages, earlier, cards, cart, canSend, getSessionId } = chat;
  const { feedback, rateAnswer, canRate } = useAnswerFeedback(getSessionId, messages);

  const [draft, setDraft] = useState('');
  /** Uploaded photos that go with the next message, by their ids. */
  const [receipts, setReceipts] = useState<readonly string[]>([]);
  const [receiptCodes, setReceiptCodes] = useState<ReadonlyMap<string, readonly ReadCode[]>>(new Map());
  const [decisions, setDecisions] = useState<ReadonlyMap<string, ActionDecision>>(new Map());
  const [putOff, setPutOff] = useState<readonly string[]>([]);
  const [error, setError] = useState<string | null>(null);
  /** The unknown request for whose sake the conversation was not left. */
  const [warnedOf, setWarnedOf] = useState<string | null>(null);
  const [isScanning, setIsScanning] = useState(false);
  const [scanned, setScanned] = useState<BarcodeResult | null>(null);

  const dictation = useSpeechToText({ onText: setDraft, onFinal: (text) => submit(text) });
  const { discard: stopListening } = dictation;
  const photos = useReceiptPhotos({ getSessionId, onUploaded: takeReceipt, onError: setError });

  function ask(text: string, attachmentIds?: readonly string[], answers?: ReceiptAnswers) {
    if (!chat.send(text, attachmentIds, answers)) return false;
    // Whatever is still being said would come as a second message.
    stopListening();
    // Once the talk goes on, nobody needs to see any more what has expired.
    const expired = confirmsIn(cards).filter((request) => {
      const deciding = decidingOf(request).get();
      return isUndecided(deciding) && hasExpired(deciding);
    });
    setPutOff((ids) => [...ids, ...expired.map(({ action_id: id }) => id)]);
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

  const requests = confirmsIn(cards);
  const supersededIds = supersededRequests(requests);
  const unsettled = useUnsettled(requests);
  const holderOf = (request: ConfirmRequest) => holderIn(unsettled, request);
  const waiting = pinnedConfirm(
    requests,
    (id) => supersededIds.has(id) || decisions.has(id) || putOff.includes(id),
  );
  const pinned = waiting && (holderOf(waiting) ?? waiting);
  const noteDecision = (id: string, decision: ActionDecision) =>
    setDecisions((known) => new Map(known).set(id, decision));

  const correctable = useCorrectableQuestions(cards, decisions);
  const quantities = new Map(cart.lines.map((line) => [cartKeyOf(line), line.qty]));
  const cartQtyOf = (key: string) => quantities.get(key) ?? 0;
  const canAddToCart = canSend && tools.includes('prepare_purchase_order');
  const actions: MessageActions = {
    getSessionId,
    canCommand: canSend,
    onCommand: askText,
    canCorrect: (questions) => questions === correctable,
    onReceiptAnswers: sendAnswers,
    onRetry: chat.retry,
    retryDisabled: !canSend,
    pageProducts: chat.pageProducts,
    loadMoreProducts: chat.loadMoreProducts,
    setDashboardPeriod: chat.setDashboardPeriod,
    cartQtyOf,
    onAddToCart: canAddToCart ? cart.add : undefined,
    onAddAllToCart: canAddToCart ? cart.addAll : undefined,
    onOpenCart: openCart,
    supersededIds,
    holderOf,
    confirmDecisions: decisions,
    onConfirmDecided: noteDecision,
    canPrepareReceipt: tools.includes('prepare_receipt'),
    receiptCodes,
    onFeedback: rateAnswer,
    canRate,
    userAvatar: useUserAvatar(),
  };
  const [unknown] = unsettled;
  const isWarned = !!unknown && warnedOf === unknown.action_id;
  const message = error ?? (isWarned ? STILL_UNKNOWN(unknown.preview.title ?? '') : null) ?? dictation.error;

  function beginAnew() {
    if (!unknown || isWarned) onNewConversation();
    else setWarnedOf(unknown.action_id);
  }

  return (
    <KeyboardAwareView style={[styles.fill, { gap: space[3] }]}>
      <ChatHeader
        cartCount={cart.lines.length}
        onCart={openCart}
        onNewConversation={beginAnew}
        newDisabled={chat.isStreaming}
      />
      {!!earlier.failure && (
        <View testID="assistant-earlier" style={{ gap: space[2] }}>
          <InlineMessage tone="warning" text={withReason('پیام‌های قبلی دریافت نشد.', earlier.failure)} />
          <AppButton
            testID="btn-assistant-earlier"
            variant="secondary"
            title="تلاش دوباره"
            loading={earlier.isReading}
            onPress={() => void earlier.read()}
          />
        </View>
      )}
      <MessageList
        messages={messages}
        cards={cards}
        feedback={feedback}
        actions={actions}
        isStreaming={chat.isStreaming}
        activity={chat.activity}
        welcome={<AssistantWelcome prompts={starterPrompts(tools)} onPick={askText} />}
      />
      <PendingReceipts
        ids={receipts}
        codes={receiptCodes}
        onRemove={(removed) => setReceipts(receipts.filter((id) => id !== removed))}
      />
      {photos.stage && !photos.photo && <StageLine stage={photos.stage} />}
      {!!message && (
        <AppText tone="danger" accessibilityLiveRegion="polite">
          {message}
        </AppText>
      )}
      {photos.unsent.map((unsent) => (
        <UnsentReceipt
          key={unsent.photo.uri}
          message={unsent.message}
          busy={photos.busy}
          onSend={() => photos.sendAgain(unsent)}
          onDrop={() => photos.drop(unsent)}
        />
      ))}
      {waiting && pinned && (
        <View testID="assistant-pinned" style={[styles.shrinking, { gap: space[2] }]}>
          <ScrollView style={styles.pinned} keyboardShouldPersistTaps="handled">
            <CardBoundary content={pinned}>
              <ConfirmCard
                key={pinned.action_id}
                testID="assistant-pinned-card"
                confirm={pinned}
                onDecided={noteDecision}
                getSessionId={getSessionId}
              />
            </CardBoundary>
          </ScrollView>
          <AppButton
            testID="btn-pinned-later"
            variant="secondary"
            title="بعداً"
            onPress={() => setPutOff([...putOff, waiting.action_id])}
          />
        </View>
      )}
      <View style={{ paddingBottom: space[3] }}>
        <AssistantComposer
          value={draft}
          onChangeText={(text) => {
            stopListening();
            setDraft(text);
          }}
          onSend={() => void submit(draft)}
          onStop={chat.stop}
          streaming={chat.isStreaming}
          retrySeconds={chat.retrySeconds}
          onScan={() => {
            setError(null);
            setIsScanning(true);
          }}
          onAttach={attachments ? () => void photos.pick('gallery') : undefined}
          onCamera={attachments && documentCameraSupported ? () => void photos.pick('camera') : undefined}
          onMic={
            speech.supported
              ? () => void (dictation.listening ? dictation.stop() : dictation.start(draft))
              : undefined
          }
          listening={dictation.listening}
          attachedCount={receipts.length}
        />
      </View>

      {photos.photo && (
        <ReceiptCropper
          key={photos.photo.uri}
          photo={photos.photo}
          busy={photos.busy}
          problem={error}
          rotatable
          initialBox={photos.photo.suggestion}
          kind={photos.kind}
          onKind={photos.setKind}
          onConfirm={photos.confirm}
          onCancel={() => {
            setError(null);
            photos.cancel();
          }}
        />
      )}
      {isScanning && (
        <Suspense fallback={null}>
          <BarcodeScanner
            onClose={() => setIsScanning(false)}
            onResult={(result) => {
              setIsScanning(false);
              setScanned(result);
            }}
            onFail={(reason) => {
              setIsScanning(false);
              setError(reason);
            }}
          />
        </Suspense>
      )}
      <SheetHolder sheet={scanned}>
        {(result) => (
          <BarcodeResultSheet
            result={result}
            cartQtyOf={cartQtyOf}
            onAddToCart={canAddToCart ? cart.add : undefined}
            onClose={() => setScanned(null)}
          />
        )}
      </SheetHolder>
    </KeyboardAwareView>
  );
}

/** Reads something of what has become of the requests, and follows them. What is read must stay the same meanwhile. */
const useFollowed = <Read,>(requests: readonly ConfirmRequest[], read: () => Read) =>
  useSyncExternalStore((tell) => {
    const leave = requests.map((request) => decidingOf(request).subscribe(tell));
    return () => {
      for (const unsubscribe of leave) unsubscribe();
    };
  }, read);

function useUnsettled(requests: readonly ConfirmRequest[]) {
  const ids = useFollowed(requests, () =>
    JSON.stringify(
      requests.flatMap((request) => (isUnsettled(decidingOf(request).get()) ? request.action_id : [])),
    ),
  );
  const unsettled: string[] = JSON.parse(ids);
  return requests.filter(({ action_id: id }) => unsettled.includes(id));
}

/** One whose answer was lost may turn out to stand open. */
const useCorrectableQuestions = (cards: CardsByMessage, decisions: ReadonlyMap<string, ActionDecision>) =>
  useFollowed(confirmsIn(cards), () =>
    correctableQuestions(
      cards,
      (request) =>
        isUndecided(decidingOf(request).get()) && decisions.get(request.action_id)?.status !== 'done',
    ),
  );

function useUserAvatar() {
  const { user } = useSession();
  const { data: profile } = useProfile();
  const photo = useServerImage(profile?.profileImage || user?.profileImage);
  const firstName = profile?.firstName ?? user?.firstName;
  const lastName = profile?.lastName ?? user?.lastName;
  return { initials: initials({ firstName, lastName }), photo };
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // Above the keyboard there may be less room than the card wants.
  shrinking: { flexShrink: 1 },
  pinned: { maxHeight: 340, flexGrow: 0 },
});
