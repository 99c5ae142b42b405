import { useState } from 'react';
import { createObservable, useObservable } from '@/core/observable';
import { useLatest } from '@/core/useLatest';
import type { ConversationMessage } from '../../conversation/records';
import { deleteFeedback, postFeedback } from '../../protocol/api';
import type { FeedbackBody } from '../../protocol/records';

export type Rating = FeedbackBody['rating'];
export type AnswerFeedback = {
  rating: Rating;
  reasons: readonly string[];
  comment: string | null;
};
export type RateAnswer = (
  messageId: string,
  rating: Rating | null,
  reasons?: readonly string[],
  comment?: string | null,
) => void;

/** The place of an answer in the conversation; only of those that were read with it is it known at first. */
export function messageIndexOf(messageId: string): number | null {
  const [, index] = /^history-(\d+)$/.exec(messageId) ?? [];
  return index === undefined ? null : Number(index);
}

/** `feedback` is null for a rating that was withdrawn. */
type Change = { feedback: AnswerFeedback | null };

/**
 * The ratings given in one conversation. Each shows at once; one that the service refuses is undone, and no other.
 * A rating without a place goes to the latest answer, so no other one may be rated without it.
 */
export function createAnswerFeedback(
  getSessionId: () => string | null,
  isLatest: (messageId: string) => boolean,
) {
  const shown = createObservable<ReadonlyMap<string, AnswerFeedback>>(new Map());
  /** By message: what the service has, and after it what is still on its way there. */
  const changes = new Map<string, Change[]>();
  const running = new Map<string, Promise<void>>();
  const indexes = new Map<string, number>();

  const indexOf = (messageId: string) => indexes.get(messageId) ?? messageIndexOf(messageId);
  const changesOf = (messageId: string) => changes.get(messageId) ?? [];
  const setChanges = (messageId: string, list: Change[]) => {
    changes.set(messageId, list);
    const all = new Map(shown.get());
    const feedback = list.at(-1)?.feedback;
    if (feedback) all.set(messageId, feedback);
    else all.delete(messageId);
    shown.set(all);
  };

  async function send(messageId: string, sessionId: string, change: Change) {
    const index = indexOf(messageId);
    try {
      if (index === null && !isLatest(messageId)) throw new Error('Its place is not known.');
      if (change.feedback) {
        const { rating, reasons, comment } = change.feedback;
        const known = await postFeedback(sessionId, {
          rating,
          ...(index === null ? {} : { message_index: index }),
          ...(reasons.length ? { reasons: [...reasons] } : {}),
          ...(comment ? { comment } : {}),
        });
        if (known !== null) indexes.set(messageId, known);
      } else {
        await deleteFeedback(sessionId, index);
      }
    } catch {
      setChanges(
        messageId,
        changesOf(messageId).filter((other) => other !== change),
      );
    }
  }

  const rate: RateAnswer = (messageId, rating, reasons = [], comment = null) => {
    const change: Change = { feedback: rating && { rating, reasons, comment } };
    setChanges(messageId, [...changesOf(messageId), change]);
    const sessionId = getSessionId();
    if (!sessionId) return;
    // One after another: the first tells the place of the answer, and the last one counts.
    const before = running.get(messageId) ?? Promise.resolve();
    running.set(
      messageId,
      before.then(() => send(messageId, sessionId, change)),
    );
  };

  const canRate = (messageId: string, isNewest: boolean) => isNewest || indexOf(messageId) !== null;

  return { shown, rate, canRate };
}

/** `getSessionId` is that of the conversation, and stays the same. */
export function useAnswerFeedback(
  getSessionId: () => string | null,
  messages: readonly ConversationMessage[],
) {
  const latest = useLatest(messages);
  const [{ shown, rate, canRate }] = useState(() =>
    createAnswerFeedback(getSessionId, (messageId) => latest.current.at(-1)?.id === messageId),
  );
  return { feedback: useObservable(shown), rateAnswer: rate, canRate };
}
