import { useEffect, useState, useSyncExternalStore } from 'react';
import { subscribeAll } from '@/core/observable';
import { shownText } from '@/core/writes/failures';
import { fieldsIn, settleFields } from '@/core/writes/fields';
import { useIsSlow } from '../../useIsSlow';

const fieldsOf = (orderHeaderId: string) => fieldsIn([['basket', orderHeaderId]]);
const countUnstored = (orderHeaderId: string) =>
  fieldsOf(orderHeaderId).filter((field) => field.get().wanted).length;

/** What was typed last in a basket is written at once, so that the buyer sees what will go, and what was refused. */
export function useTypedQuantities(orderHeaderId: string, failed: string) {
  const [isSettling, setIsSettling] = useState(true);
  /** `unstored`: how many quantities were still to be stored when it was said. */
  const [problem, setProblem] = useState<{ text: string; unstored: number } | null>(null);
  const unstored = useSyncExternalStore(
    (changed) => subscribeAll(fieldsOf(orderHeaderId), changed),
    () => countUnstored(orderHeaderId),
  );
  const isSlow = useIsSlow(isSettling && unstored > 0);

  const settleAgain = () => {
    setProblem(null);
    setIsSettling(true);
  };
  // One of them has been stored since, or refused.
  if (problem && unstored < problem.unstored) settleAgain();

  useEffect(() => {
    if (!isSettling) return;
    settleFields(['basket', orderHeaderId])
      .catch((error) =>
        setProblem({ text: shownText(error, failed), unstored: countUnstored(orderHeaderId) }),
      )
      .finally(() => setIsSettling(false));
  }, [isSettling, orderHeaderId, failed]);

  return {
    isSettling,
    isSlow,
    problem: problem?.text ?? '',
    /** For the press that sends: whether it may. What is still to be stored is tried again, and then shown first. */
    confirm(): boolean {
      if (unstored) settleAgain();
      else setProblem(null);
      return !unstored;
    },
  };
}
