const MARGIN_PX = 80;
const HOLD_MS = 600;
const SETTLE_MS = 1500;
const RETRY_MS = [250, 700];

export type ListPlace = { offset: number; viewport: number; content: number };

type List = { scrollToEnd(options: { animated: boolean }): unknown };

/** Keeps a list at its end while it grows, until the user scrolls away from there. */
export function createFollower(messageCount: number) {
  let list: List | null = null;
  let isFollowing = true;
  let lastCount = messageCount;
  let focusedAt = 0;
  /** Until then the list moves by itself. */
  let heldUntil = 0;
  let touchedAt = 0;
  /** No answer has come since: what changes now is what was touched, however long the service takes. */
  let isTouched = false;
  let last: ListPlace = { offset: 0, viewport: 0, content: 0 };

  const goToEnd = (animated = false) => {
    isFollowing = true;
    // What greets the user is read from its top.
    if (lastCount === 0) return;
    heldUntil = Date.now() + HOLD_MS;
    list?.scrollToEnd({ animated });
  };

  /** What somebody opens in a message, fills in there or is told there must stay under their finger. */
  const follow = (animated = false) => {
    if (isFollowing && Date.now() - touchedAt >= HOLD_MS) goToEnd(animated);
  };

  return {
    attach(shown: List | null) {
      list = shown;
    },
    touched() {
      touchedAt = Date.now();
      isTouched = true;
    },
    scrolled(place: ListPlace) {
      const isMovedBack =
        place.offset < last.offset && place.content >= last.content && place.viewport <= last.viewport;
      last = place;
      if (Date.now() < heldUntil) {
        if (!isMovedBack) return;
        // Only a user moves it back. A quick answer holds it all the time, and would win every inch again.
        heldUntil = 0;
        isFollowing = false;
      }
      const isNearEnd = place.offset + place.viewport >= place.content - MARGIN_PX;
      isFollowing = isNearEnd && (isFollowing || !isMovedBack);
    },
    /** The content has another height, with that many messages. */
    resized(count: number) {
      const isNewMessage = count !== lastCount;
      lastCount = count;
      const animated = Date.now() - focusedAt >= SETTLE_MS;
      if (isNewMessage) goToEnd(animated);
      else if (!isTouched) follow(animated);
    },
    /** The list itself has another height: the keyboard or a card has come. */
    reshaped() {
      follow();
    },
    /** Something has come that may be measured only later. Gives what calls the waiting moves off. */
    grown(): () => void {
      isTouched = false;
      if (!isFollowing) return () => {};
      const goOn = () => {
        if (isFollowing) goToEnd();
      };
      const frame = requestAnimationFrame(goOn);
      const timers = RETRY_MS.map((delay) => setTimeout(goOn, delay));
      return () => {
        cancelAnimationFrame(frame);
        timers.forEach(clearTimeout);
      };
    },
    focused(): () => void {
      focusedAt = Date.now();
      const frame = requestAnimationFrame(() => goToEnd());
      return () => cancelAnimationFrame(frame);
    },
  };
}
