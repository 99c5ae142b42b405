import { useState, useSyncExternalStore } from 'react';
import { useLatest } from '@/core/useLatest';
import { decidingOf, hasExpired, isUndecided, isUnsettled, warnOfAnother } from '../cards/confirm/deciding';
import { confirmsIn } from '../chat/cards';
import type { CardsByMessage } from '../chat/records';
import type { ActionDecision, ConfirmRequest } from '../protocol/records';
import { correctableQuestions, holderIn, othersLike, pinnedConfirm, supersededRequests } from './confirms';

/** The requests of a conversation that wait for a confirmation, and what has become of them. */
export function useConfirms(cards: CardsByMessage) {
  const [decisions, setDecisions] = useState<ReadonlyMap<string, ActionDecision>>(new Map());
  const [putOff, setPutOff] = useState<readonly string[]>([]);
  const requests = confirmsIn(cards);
  const supersededIds = supersededRequests(requests);
  const latest = useLatest({ requests, supersededIds });
  const unsettled = useUnsettled(requests);
  const holderOf = (request: ConfirmRequest) => holderIn(unsettled, request);
  const waiting = pinnedConfirm(
    requests,
    (id) => supersededIds.has(id) || decisions.has(id) || putOff.includes(id),
  );
  return {
    decisions,
    supersededIds,
    holderOf,
    /** One of which nobody knows yet what has come. */
    unknown: unsettled[0],
    correctable: useCorrectableQuestions(requests, cards, decisions),
    /** What stands above the composer: the newest one that waits, or the one that it has to wait for. */
    pinned: waiting && (holderOf(waiting) ?? waiting),
    noteDecision(id: string, decision: ActionDecision) {
      setDecisions((known) => new Map(known).set(id, decision));
      if (decision.status !== 'done') return;
      const now = latest.current;
      for (const other of othersLike(now.requests, id)) {
        if (!now.supersededIds.has(other.action_id)) warnOfAnother(other);
      }
    },
    putOffPinned() {
      if (waiting) setPutOff([...putOff, waiting.action_id]);
    },
    putOffExpired() {
      const expired = requests.filter((request) => {
        const deciding = decidingOf(request).get();
        return isUndecided(deciding) && hasExpired(deciding);
      });
      setPutOff((ids) => [...ids, ...expired.map(({ action_id: id }) => id)]);
    },
  };
}

/** Reads something of what has become of the requests, and follows them. What is read must stay the same meanwhile. */
const useFollowed = <Read>(requests: readonly ConfirmRequest[], read: () => Read) =>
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
const useCorrectableQuestions = (
  requests: readonly ConfirmRequest[],
  cards: CardsByMessage,
  decisions: ReadonlyMap<string, ActionDecision>,
) =>
  useFollowed(requests, () =>
    correctableQuestions(
      cards,
      (request) =>
        isUndecided(decidingOf(request).get()) && decisions.get(request.action_id)?.status !== 'done',
    ),
  );
