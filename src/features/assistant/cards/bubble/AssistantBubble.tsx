/*
 * Lays out one message as a row: the face on one side, and beside it a column of text, cards,
 * quick replies, rating buttons, error and retry. The sender and the status decide which of these
 * appear. Cards, replies and rating belong to the assistant's messages alone, while an error can
 * stand under either sender's. The measured height of the row goes back into the side block, which
 * needs it to slide along. Retry and quick replies are components of their own that look at the
 * cards and withdraw once those make them unfit.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { useTheme } from '@/design/theme';
import { textOf } from '../../chat/history';
import { ASSISTANT_ID, type AssistantCard } from '../../chat/records';
import type { ConversationMessage } from '../../conversation/records';
import { TEXTS as FAILURES } from '../../protocol/errors';
import { hasFieldToCheck } from '../../receipts/receiptView';
import { CardBoundary } from '../CardBoundary';
import type { AnswerFeedback, RateAnswer } from '../feedback/answerFeedback';
import { FeedbackButtons } from '../feedback/FeedbackButtons';
import { useHasOutcome, useHasOwnReceipt } from '../outcomes';
import { plainTextOf } from '../text/markdownLines';
import { AnswerCard, type CardActions } from './AnswerCard';
import { AnswerBubble, UserBubble } from './MessageText';
import { SideBlock, type UserAvatar } from './SideBlock';

const TEXTS = {
  user: 'شما',
  assistant: 'دستیار',
  writing: 'در حال نوشتن',
  retry: 'تلاش دوباره',
} as const;

/** The assistant itself has stopped such an answer: nothing has broken. */
export const isGuardMessage = (text: string | null | undefined): boolean =>
  !!text?.startsWith('پاسخ متوقف شد');

/**
 * The label is what the button shows, and also its key and part of its test id, so it has to be
 * unique within a message. The text is what gets sent.
 */
export type ShortcutReply = { label: string; text: string };

export type AssistantBubbleProps = CardActions & {
  message: ConversationMessage;
  /**
   * Not drawn for a message of the user, even when given.
   */
  cards?: readonly AssistantCard[];
  /** The last message of the conversation: only there questions can be answered. */
  isNewest?: boolean;
  /**
   * Shown only while `canCommand` holds, since a press sends a command at once.
   */
  replies?: readonly ShortcutReply[];
  /**
   * Without it a failed message still shows its error, but no button.
   */
  onRetry?: (messageId: string) => void;
  retryDisabled?: boolean;
  feedback?: AnswerFeedback | null;
  /**
   * Called with the message id first and then whatever the buttons report. Without it there is
   * nothing to rate with.
   */
  onFeedback?: RateAnswer;
  userAvatar?: UserAvatar;
};

/**
 * One shared array, so that a message without cards hands the same reference to the hooks below on
 * each render.
 */
const NO_CARDS: readonly AssistantCard[] = [];

/** A receipt that was read without a doubt. */
const isChecked = (card: AssistantCard) => card.kind === 'receipt' && !hasFieldToCheck(card.receipt);

/** One message with all that came with it. */
export function AssistantBubble({
  message,
  cards = NO_CARDS,
  isNewest = false,
  replies,
  onRetry,
  retryDisabled = false,
  feedback,
  onFeedback,
  userAvatar,
  ...actions
}: AssistantBubbleProps) {
  const { space } = useTheme();
  // Zero until the first layout. The side block then finds no room to slide and stays at the top.
  const [height, setHeight] = useState(0);
  // An empty `errorMessage` of a failed message falls back to `FAILURES.noReply`. A guard message
  // gets the warning tone instead of the danger one.
  const { id, status, errorMessage } = message;
  const text = textOf(message);
  // Any sender other than the assistant counts as the user.
  const isUser = message.participantId !== ASSISTANT_ID;
  const isFailed = status === 'error';
  /** Nothing else says anything: then also receipts are shown that need no check. */
  const isSaidByCards = !text && status !== 'streaming' && cards.every(isChecked);
  // What is read aloud: the user's words as typed, an answer by way of `plainTextOf`.
  const written = isUser ? text : plainTextOf(text);
  // Undefined when there are no words and none are on their way. The row is then not one
  // accessible element, because as one it would hide the buttons inside its cards from screen
  // readers.
  const said = written || (status === 'streaming' ? TEXTS.writing : undefined);
  // Built once and placed before the content for the user, after it for the assistant.
  const side = <SideBlock message={message} isUser={isUser} userAvatar={userAvatar} height={height} />;
  return (
    <View
      testID={`assistant-message-${id}`}
      // Cards alone speak for themselves.
      accessible={!!said}
      accessibilityLabel={said && `${isUser ? TEXTS.user : TEXTS.assistant}: ${said}`}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      style={[styles.row, { gap: space[2] }]}
    >
      {isUser && side}
      <View style={[styles.content, { gap: space[1], alignItems: isUser ? 'flex-start' : 'flex-end' }]}>
        {(!!text || status === 'streaming') && (
          <View style={isUser ? styles.userText : styles.answerText}>
            {isUser ? <UserBubble text={text} /> : <AnswerBubble text={text} messageId={id} />}
          </View>
        )}
        {!isUser && cards.length > 0 && (
          <View style={[styles.cards, { gap: space[2] }]}>
            {cards.map(
              (card, index) =>
                (isSaidByCards || !isChecked(card)) && (
                  <CardBoundary key={card.id} content={card}>
                    <AnswerCard {...actions} card={card} index={index} messageId={id} isNewest={isNewest} />
                  </CardBoundary>
                ),
            )}
          </View>
        )}
        {!isUser && actions.canCommand && !!replies?.length && (
          <QuickReplies replies={replies} cards={cards} onCommand={actions.onCommand} />
        )}
        {!isUser && onFeedback && status === 'complete' && !!text && (
          <FeedbackButtons
            testID={`assistant-feedback-${id}`}
            value={feedback?.rating ?? null}
            onChange={(...rating) => onFeedback(id, ...rating)}
          />
        )}
        {isFailed && (
          <InlineMessage
            testID="assistant-error"
            tone={isGuardMessage(errorMessage) ? 'warning' : 'danger'}
            text={errorMessage || FAILURES.noReply}
          />
        )}
        {isFailed && onRetry && (
          <RetryButton cards={cards} disabled={retryDisabled} onPress={() => onRetry(id)} />
        )}
      </View>
      {!isUser && side}
    </View>
  );
}

/**
 * The cards are those of the failed message, the hidden ones included.
 */
type RetryButtonProps = { cards: readonly AssistantCard[]; disabled: boolean; onPress: () => void };

/** Asked again, what was ordered or registered from a broken answer would be offered once more. */
function RetryButton({ cards, disabled, onPress }: RetryButtonProps) {
  // A hook may not be called conditionally in the bubble. In a component of its own it runs just
  // for failed messages that can be retried.
  if (useHasOutcome(cards)) return null;
  return (
    <AppButton
      testID="btn-assistant-retry"
      variant="secondary"
      title={TEXTS.retry}
      disabled={disabled}
      onPress={onPress}
    />
  );
}

/**
 * The cards are passed along only to decide whether the replies may still be offered.
 */
type QuickRepliesProps = Pick<CardActions, 'onCommand'> & {
  replies: readonly ShortcutReply[];
  cards: readonly AssistantCard[];
};

function QuickReplies({ replies, cards, onCommand }: QuickRepliesProps) {
  const { space } = useTheme();
  // A reply such as «بله» refers to the receipt as it was read. If 1250 was read and the form now
  // says 12500, the reply would confirm the wrong amount, so the replies go until the form matches
  // again.
  if (useHasOwnReceipt(cards)) return null;
  return (
    <View style={[styles.replies, { gap: space[2] }]}>
      {replies.map((reply) => (
        <AppButton
          key={reply.label}
          testID={`assistant-reply-${reply.label}`}
          variant="secondary"
          title={reply.label}
          onPress={() => onCommand?.(reply.text)}
        />
      ))}
    </View>
  );
}

/**
 * `minWidth: 0` lets the content shrink beside the face instead of being pushed wide by a long
 * line or table. Cards stretch over the full column, while an answer is as wide as its text needs.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-start' },
  content: { flex: 1, minWidth: 0 },
  userText: { width: '100%', alignItems: 'flex-start' },
  answerText: { maxWidth: '100%' },
  cards: { alignSelf: 'stretch' },
  replies: { flexDirection: 'row', flexWrap: 'wrap' },
});
