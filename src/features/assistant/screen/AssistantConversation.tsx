import { router } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useServerImage } from '@/core/http/serverImages';
import { useSession } from '@/core/session/SessionProvider';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { KeyboardAwareView } from '@/design/layout/KeyboardAwareView';
import { StepsAside } from '@/design/layout/StepsAside';
import { useTypedField } from '@/design/layout/typedField';
import { useTheme } from '@/design/theme';
import { initials, useProfile } from '@/frame/account/profile';
import { documentCameraSupported } from '@/frame/camera/documentCamera';
import { speech } from '@/platform/speech';
import { CardBoundary } from '../cards/CardBoundary';
import { ConfirmCard } from '../cards/confirm/ConfirmCard';
import { useAnswerFeedback } from '../cards/feedback/answerFeedback';
import { cartKeyOf, orderedLines } from '../chat/cartLines';
import type { AssistantBoot, EarlierMessages } from '../chat/records';
import { starterPrompts } from '../chat/texts';
import { useAssistantChat } from '../chat/useAssistantChat';
import { withReason } from '../protocol/errors';
import type { AssistantCapabilities } from '../protocol/records';
import { AssistantWelcome } from './AssistantWelcome';
import { BarcodeReading } from './barcode/BarcodeReading';
import { ChatHeader } from './ChatHeader';
import { AssistantComposer } from './composer/AssistantComposer';
import { type MessageActions, MessageList } from './MessageList';
import { ReceiptCropper } from './receipt/ReceiptCropper';
import { PendingReceipts, StageLine, UnsentReceipt } from './receipt/ReceiptLines';
import { useConfirms } from './useConfirms';
import { useNextMessage } from './useNextMessage';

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
  const { messages, cards, cart, canSend, getSessionId } = chat;
  const { feedback, rateAnswer, canRate } = useAnswerFeedback(getSessionId, messages);
  const confirms = useConfirms(cards);
  const [error, setError] = useState<string | null>(null);
  /** The unknown request for whose sake the conversation was not left. */
  const [warnedOf, setWarnedOf] = useState<string | null>(null);
  const [isScanning, setIsScanning] = useState(false);
  // Once the talk goes on, nobody needs to see any more what has expired.
  const next = useNextMessage({ chat, onSent: confirms.putOffExpired, onError: setError });
  const { dictation, photos } = next;

  const quantities = new Map(cart.lines.map((line) => [cartKeyOf(line), line.qty]));
  const cartQtyOf = (key: string) => quantities.get(key) ?? 0;
  const canAddToCart = canSend && tools.includes('prepare_purchase_order');
  const { correctable } = confirms;
  const actions: MessageActions = {
    getSessionId,
    canCommand: canSend,
    onCommand: next.askText,
    canCorrect: (questions) => questions === correctable,
    onReceiptAnswers: next.sendAnswers,
    onRetry: chat.retry,
    retryDisabled: !canSend,
    pageProducts: chat.pageProducts,
    loadMoreProducts: chat.loadMoreProducts,
    setDashboardPeriod: chat.setDashboardPeriod,
    cartQtyOf,
    onAddToCart: canAddToCart ? cart.add : undefined,
    onAddAllToCart: canAddToCart ? cart.addAll : undefined,
    onOpenCart: openCart,
    supersededIds: confirms.supersededIds,
    holderOf: confirms.holderOf,
    confirmDecisions: confirms.decisions,
    onConfirmDecided: confirms.noteDecision,
    canPrepareReceipt: tools.includes('prepare_receipt'),
    receiptCodes: next.receiptCodes,
    onFeedback: rateAnswer,
    canRate,
    userAvatar: useUserAvatar(),
  };
  const { unknown } = confirms;
  const isWarned = !!unknown && warnedOf === unknown.action_id;
  const message = error ?? (isWarned ? STILL_UNKNOWN(unknown.preview.title ?? '') : null) ?? dictation.error;

  function beginAnew() {
    if (!unknown || isWarned) onNewConversation();
    else setWarnedOf(unknown.action_id);
  }

  return (
    <KeyboardAwareView style={[styles.fill, { gap: space[3] }]}>
      <ChatHeader
        cartCount={orderedLines(cart.lines).length}
        onCart={openCart}
        onNewConversation={beginAnew}
        newDisabled={chat.isStreaming}
      />
      <MissingMessages earlier={chat.earlier} />
      <MessageList
        messages={messages}
        cards={cards}
        feedback={feedback}
        actions={actions}
        isStreaming={chat.isStreaming}
        activity={chat.activity}
        pinned={confirms.pinned}
        welcome={<AssistantWelcome prompts={starterPrompts(tools)} onPick={next.askText} />}
      />
      {/* Makes room for a form among the messages while that is filled in. */}
      <StepsAside style={[styles.shrinking, { gap: space[3] }]}>
        <PendingReceipts ids={next.receipts} codes={next.receiptCodes} onRemove={next.removeReceipt} />
        {photos.stage && !photos.photo && <StageLine stage={photos.stage} />}
        {!!message && (
          <AppText tone="danger" accessibilityLiveRegion="polite">
            {message}
          </AppText>
        )}
        {photos.unsent.map((unsent) => (
          <StepsAside key={unsent.photo.uri}>
            <UnsentReceipt
              message={unsent.message}
              busy={photos.busy}
              onSend={() => photos.sendAgain(unsent)}
              onDrop={() => photos.drop(unsent)}
            />
          </StepsAside>
        ))}
        <PinnedConfirm confirms={confirms} getSessionId={getSessionId} />
        <View style={{ paddingBottom: space[3] }}>
          <AssistantComposer
            value={next.draft}
            onChangeText={next.type}
            onSend={next.send}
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
                ? () => void (dictation.listening ? dictation.stop() : dictation.start(next.draft))
                : undefined
            }
            listening={dictation.listening}
            attachedCount={next.receipts.length}
          />
        </View>
      </StepsAside>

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
      <BarcodeReading
        isScanning={isScanning}
        onClose={() => setIsScanning(false)}
        onFail={setError}
        cartQtyOf={cartQtyOf}
        onAddToCart={canAddToCart ? cart.add : undefined}
      />
    </KeyboardAwareView>
  );
}

/** Says that what was said before could not be read. */
function MissingMessages({ earlier: { failure, isReading, read } }: { earlier: EarlierMessages }) {
  const { space } = useTheme();
  if (!failure) return null;
  return (
    <StepsAside testID="assistant-earlier" style={{ gap: space[2] }}>
      <InlineMessage tone="warning" text={withReason('پیام‌های قبلی دریافت نشد.', failure)} />
      <AppButton
        testID="btn-assistant-earlier"
        variant="secondary"
        title="تلاش دوباره"
        loading={isReading}
        onPress={() => void read()}
      />
    </StepsAside>
  );
}

type PinnedConfirmProps = { confirms: ReturnType<typeof useConfirms>; getSessionId: () => string | null };

function PinnedConfirm({ confirms, getSessionId }: PinnedConfirmProps) {
  const { space } = useTheme();
  const { pinned, noteDecision, putOffPinned } = confirms;
  const field = useTypedField();
  /** Only the messages scroll with their fields. Such a form is left half way if this card takes its room. */
  const isFormTyped = !!field?.scroller && !field.window;
  if (!pinned) return null;
  const later = (
    <AppButton testID="btn-pinned-later" variant="secondary" title="بعداً" onPress={putOffPinned} />
  );
  return (
    <View
      testID="assistant-pinned"
      style={[styles.shrinking, styles.pinned, { gap: space[2] }, isFormTyped && styles.hidden]}
    >
      <CardBoundary content={pinned} rest={later}>
        <ConfirmCard
          key={pinned.action_id}
          testID="assistant-pinned-card"
          confirm={pinned}
          onDecided={noteDecision}
          getSessionId={getSessionId}
          later={later}
        />
      </CardBoundary>
    </View>
  );
}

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
  // A long question may leave it less than its buttons need: they must not lie over the text.
  pinned: { overflow: 'hidden' },
  hidden: { display: 'none' },
});
