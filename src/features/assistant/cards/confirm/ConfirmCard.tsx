/*
 * Shows an action that needs a yes or no, carries out the choice and follows it to its end. The
 * shared state of the request, the decision from outside and the deadline are reduced on each
 * render to a few flags, and these pick the buttons, badge and texts. Confirming, cancelling and
 * looking again all run through `follow`, which refreshes the queries and reports a decision. If
 * the outcome is unknown, the card offers no new choice but asks again, by button or once the
 * server can be reached.
 */
import { useQueryClient } from '@tanstack/react-query';
import { type ReactNode, useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useObservable } from '@/core/observable';
import { invalidate } from '@/core/queries';
import { toPersianDigits } from '@/core/text/digits';
import { useLatest } from '@/core/useLatest';
import { OUTDATED_BY } from '@/core/writes/outdated';
import { whenReachable } from '@/core/writes/reachable';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { parseServerDate } from '@/design/format/dates';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetActions } from '@/design/sheets/SheetActions';
import { toneColors, useTheme } from '@/design/theme';
import type { ActionDecision, ConfirmRequest, ConfirmPreview as Preview } from '../../protocol/records';
import { ConfirmOutcome } from './ConfirmOutcome';
import { ConfirmPreview } from './ConfirmPreview';
import { decide, decidingOf, decisionOfState, hasExpired, isUndecided, settle } from './deciding';

const TEXTS = {
  cancel: 'انصراف',
  confirm: 'تأیید',
  settle: 'بررسی دوباره',
  busy: 'در حال ثبت…',
  superseded: 'جایگزین شد',
  cancelled: 'لغو شد',
  expired: 'منقضی شد',
  failed: 'ثبت انجام نشد.',
  // Names the request that has to be cleared up first.
  held: (title: string) => `اول باید معلوم شود که «${title}» ثبت شده است یا نه.`,
} as const;
/**
 * A channel that is not listed here is shown under its own key.
 */
const CHANNELS: Readonly<Record<string, string>> = {
  network: 'خرید از شبکه',
  external: 'خرید از منبع بیرونی',
};

type ConfirmCardProps = {
  confirm: ConfirmRequest;
  /** A later request has taken its place. */
  superseded?: boolean;
  /** Another one of which nobody knows yet what has come: this one has to wait for that. */
  heldBy?: ConfirmRequest;
  /** What was decided elsewhere. */
  resolved?: ActionDecision | null;
  /**
   * Called only with an actual decision, not when an attempt ends with null.
   */
  onDecided?: (actionId: string, decision: ActionDecision) => void;
  /** The conversation tells what became of an action whose answer was lost. */
  getSessionId: () => string | null;
  /**
   * For a card that is pinned: stands beside what can be done next. That stays in sight under the card, which scrolls
   * where it is higher than its room.
   */
  later?: ReactNode;
  testID: string;
};

/** An action that waits for its confirmation, and afterwards what came of it. */
export function ConfirmCard({
  confirm,
  superseded = false,
  heldBy,
  resolved,
  onDecided,
  getSessionId,
  later,
  testID,
}: ConfirmCardProps) {
  const theme = useTheme();
  const client = useQueryClient();
  const { action_id: actionId, preview } = confirm;
  // The state belongs to the request and not to this component, so it outlasts the row of a list.
  const deciding = useObservable(decidingOf(confirm));
  const { state, isBusy, notice, isUnknown, isClosed } = deciding;
  // Without a deadline that can be parsed, the line about it is left out.
  const deadline = parseServerDate(confirm.expires_at);

  // What was decided elsewhere goes before the state kept here. Any decision switches off all the
  // flags below.
  const decision = resolved ?? decisionOfState(state);
  const isExecuting = !decision && state?.status === 'executing';
  // Under way either here or, by its state, on the server. An unknown outcome does not count, as
  // it has its own button.
  const isSettling = isBusy || (isExecuting && !isUnknown);
  // The deadline limits the choice, not the execution: an action confirmed in time does not turn
  // into an expired one while it runs or while its outcome is unknown.
  const isExpired = !decision && !isSettling && !isUnknown && hasExpired(deciding);
  // A later request replaces this one only as long as nothing was decided on it.
  const isReplaced = superseded && !decision && isUndecided(deciding);
  const isOpen = !decision && !isSettling && !isUnknown && !isExpired && !isReplaced;
  // A held request stays open, but shows the reason for waiting in place of its buttons.
  const isActionable = isOpen && !heldBy;
  const isDimmed = isReplaced || isExpired || decision?.status === 'cancelled';
  // Colours both the notice and the message. A cancelled action keeps the neutral tone unless it
  // is closed.
  const tone =
    decision?.status === 'done' ? 'success' : decision?.status === 'failed' || isClosed ? 'danger' : 'info';
  // Only a failure gets a standard text when the decision brings none.
  const message = decision?.message || (decision?.status === 'failed' && TEXTS.failed);

  // Takes the promise of an attempt already started. The queries are refreshed before the decision
  // is reported, and also when it is null.
  const follow = async (outcome: Promise<ActionDecision | null>) => {
    const decided = await outcome;
    // Also after a failure: its answer may have been lost.
    void invalidate(client, preview.kind === 'receipt' ? OUTDATED_BY.payment : OUTDATED_BY.order);
    if (decided) onDecided?.(actionId, decided);
  };
  const buttonOf = (choice: 'confirm' | 'cancel') => ({
    testID: `${testID}-${choice}`,
    title: TEXTS[choice],
    // The session is asked for at the press, since it may not have existed when the card was
    // drawn.
    onPress: () => void follow(decide(confirm, choice, getSessionId())),
  });
  const lookAgain = () => void follow(settle(confirm, getSessionId()));

  useEffect(() => {
    // Picks up an action that is executing though nobody here waits for it, such as one found in
    // that state on opening. Without a dependency list this is checked after each render, so the
    // guards matter: they hold back another look while one is busy or has ended without a clear
    // answer.
    if (isExecuting && !isBusy && !isUnknown) lookAgain();
  });
  // `lookAgain` is new on each render. Through the ref the effect below calls the latest one
  // without starting its wait over each time.
  const latestLook = useLatest(lookAgain);
  useEffect(() => {
    if (!isUnknown) return;
    // The wait itself cannot be called off. This keeps it from acting after the card is gone or
    // the outcome has become known.
    let isOver = false;
    void whenReachable().then(() => !isOver && latestLook.current());
    return () => {
      isOver = true;
    };
  }, [isUnknown, latestLook]);

  // Placed inside the card, or below it when the card is pinned, so that a long preview cannot
  // push the buttons out of sight.
  const next = (
    <>
      {isActionable && <SheetActions equal primary={buttonOf('confirm')} secondary={buttonOf('cancel')} />}
      {isOpen && heldBy && (
        <AppText variant="caption" tone="muted">
          {TEXTS.held(heldBy.preview.title ?? '')}
        </AppText>
      )}
      {!decision && isUnknown && (
        <AppButton testID={`${testID}-settle`} variant="secondary" title={TEXTS.settle} onPress={lookAgain} />
      )}
      {!decision && isSettling && (
        <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite">
          {TEXTS.busy}
        </AppText>
      )}
    </>
  );
  const card = (
    <Card testID={testID}>
      <View style={[styles.header, { gap: theme.space[2] }, isDimmed && styles.dimmed]}>
        <MdiIcon name="clipboard-check-outline" size={20} color={theme.color.accentDefault} />
        <AppText variant="label" style={styles.title}>
          {preview.title}
        </AppText>
        <HeaderBadge
          label={
            (isReplaced && TEXTS.superseded) ||
            (decision?.status === 'cancelled' && TEXTS.cancelled) ||
            (isExpired && TEXTS.expired) ||
            channelOf(preview)
          }
        />
      </View>
      <ConfirmPreview preview={preview} isDimmed={isDimmed} />
      {isActionable && deadline && (
        <AppText variant="caption" tone="muted">
          {`مهلت تأیید تا ${timeInTehran(deadline)}`}
        </AppText>
      )}
      {[notice, message].map(
        (text) =>
          !!text && (
            <AppText
              key={text}
              variant="caption"
              accessibilityLiveRegion="polite"
              style={{ color: toneColors(theme, tone).fg }}
            >
              {text}
            </AppText>
          ),
      )}
      {decision && <ConfirmOutcome decision={decision} testID={testID} />}
      {!later && next}
    </Card>
  );
  // Without `later` the card scrolls with the list and needs no scroll view of its own.
  if (!later) return card;
  return (
    <>
      <ScrollView style={styles.scroll} keyboardShouldPersistTaps="handled">
        {card}
      </ScrollView>
      <View style={[styles.row, { gap: theme.space[2] }]}>
        <View style={[styles.next, { gap: theme.space[2] }]}>{next}</View>
        <View style={styles.later}>{later}</View>
      </View>
    </>
  );
}

const HeaderBadge = ({ label }: { label: string | null | undefined }) => !!label && <Badge label={label} />;

/**
 * Null for other kinds and for an order without a channel, which leaves the header without a
 * badge.
 */
const channelOf = ({ kind, channel }: Preview) =>
  kind === 'purchase_order' && channel ? (CHANNELS[channel] ?? channel) : null;

/**
 * The British format gives 24 hours with two digits. The zone is fixed, so a device set elsewhere
 * shows the same deadline: 10:05 UTC becomes ۱۳:۳۵.
 */
const timeInTehran = (time: Date) =>
  toPersianDigits(
    time.toLocaleTimeString('en-GB', { timeZone: 'Asia/Tehran', hour: '2-digit', minute: '2-digit' }),
  );

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
  dimmed: { opacity: 0.6 },
  row: { flexDirection: 'row' },
  next: { flex: 2 },
  later: { flex: 1 },
  scroll: { maxHeight: 340, flexGrow: 0 },
});
