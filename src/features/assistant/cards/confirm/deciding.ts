import { LATE_MS } from '@/core/writes/late';
import { decideAction, fetchHistory } from '../../protocol/api';
import { AssistantRequestError, TEXTS as FAILURES } from '../../protocol/errors';
import { payloadOf } from '../../protocol/payloads';
import type { ActionDecision, ActionState, ConfirmRequest } from '../../protocol/records';
import { createCardStates } from '../cardState';
import { forgetSent, noteSent, type SentDecision } from './sent';

type Decision = 'confirm' | 'cancel';

const NOTICES = {
  executing: 'این پیشنهاد در حال ثبت است؛ چند ثانیه بعد دوباره تأیید کنید.',
  expired: 'مهلت این پیشنهاد تمام شده است.',
  gone: FAILURES.actionGone,
  failed: 'ثبت انجام نشد؛ دوباره تلاش کنید.',
  again: 'درخواستی مانند این همین حالا ثبت شد؛ با تأیید، یک بار دیگر ثبت می‌شود.',
  unknown: 'پاسخ سرور نرسید و معلوم نیست ثبت شده است یا نه.',
} as const;

/** For an action that the service is still busy with. */
const LOOK_AGAIN_MS = 3000;
const MOST_LOOKS = 5;
/** How long an answer is waited for; after that, the conversation tells what has come of the decision. */
const PATIENCE_MS = 20_000;
const GATEWAY_TIMEOUT = 504;

export type Deciding = {
  /** What has become of the action, as far as it is known. */
  state: ActionState | null;
  isBusy: boolean;
  notice: string | null;
  /** The answer to a decision was lost: the action may have been carried out. */
  isUnknown: boolean;
  /** Only the answer to the same decision, sent again, tells what has come of it: nothing may take its place. */
  mustBeRepeated: boolean;
  /** Until when a decision that the service was slow to answer may still arrive. */
  lateUntil: number;
  /** The service takes no decision any more. */
  isClosed: boolean;
};

/** Both places that show a request share this, so that nobody decides it twice. */
export const decidingOf = createCardStates(
  ({ state }: ConfirmRequest): Deciding => ({
    state: state ?? null,
    isBusy: false,
    notice: null,
    isUnknown: false,
    mustBeRepeated: false,
    lateUntil: 0,
    isClosed: false,
  }),
);

/** An earlier start of the app has sent a decision on it that may still arrive: the service counts as busy with it. */
export function followSent({ confirm, until }: SentDecision): void {
  const deciding = decidingOf(confirm);
  const { state } = deciding.get();
  if (state && state.status !== 'pending') return;
  deciding.set({ ...deciding.get(), state: { status: 'executing' }, lateUntil: until });
}

/** Whoever has waited for another request must not take this one for it. */
export function warnOfAnother(confirm: ConfirmRequest): void {
  const deciding = decidingOf(confirm);
  const { state } = deciding.get();
  if (isUndecided(deciding.get()) && (!state || state.status === 'pending')) {
    deciding.set({ ...deciding.get(), notice: NOTICES.again });
  }
}

export function decisionOfState(state: ActionState | null | undefined): ActionDecision | null {
  if (state?.status !== 'done' && state?.status !== 'failed' && state?.status !== 'cancelled') return null;
  const { status, result, error } = state;
  return { ...result, status, message: result?.message || error || null };
}

/** The service takes no decision any more. Only it can say so: the clock of the phone may be wrong. */
export const hasExpired = ({ state, isClosed }: Deciding): boolean => isClosed || state?.status === 'expired';

/** Nothing has come of the request, and nothing is on its way: another one may take its place. */
export const isUndecided = ({ state, isBusy, isUnknown, mustBeRepeated }: Deciding): boolean =>
  !isBusy && !isUnknown && !mustBeRepeated && state?.status !== 'executing' && state?.status !== 'done';

/** Something may have come of the request, and nobody knows it yet: another of its kind might do it twice. */
export const isUnsettled = (deciding: Deciding): boolean =>
  !isUndecided(deciding) && deciding.state?.status !== 'done';

/** It was carried out, also where that failed half way, or may have been. */
export function isConfirmed(deciding: Deciding): boolean {
  if (!isUndecided(deciding)) return true;
  const { status, result } = deciding.state ?? {};
  // Only the answer itself tells that nothing was made before it failed.
  return (
    status === 'failed' && (!result || !!result.orders?.length || !!(result.receipt_id || result.receipt_no))
  );
}

/** What the conversation says of the action. */
async function readState(
  { action_id: actionId }: ConfirmRequest,
  sessionId: string | null,
): Promise<ActionState | null> {
  const history = sessionId && (await fetchHistory(sessionId));
  if (!history) return null;
  const requests = history
    .flatMap(({ events }) => events ?? [])
    .flatMap(({ type, data }) => (type === 'confirm' && payloadOf('confirm', data)) || []);
  return requests.findLast((request) => request.action_id === actionId)?.state ?? null;
}

/** `reason` says why an action that still stands open was not carried out. */
async function lookUp(
  confirm: ConfirmRequest,
  sessionId: string | null,
  reason: string = NOTICES.failed,
): Promise<Partial<Deciding>> {
  try {
    for (let looks = 1; ; looks += 1) {
      const state = await readState(confirm, sessionId);
      const isOpen = !state || state.status === 'pending';
      const isLate = state?.status === 'pending' && Date.now() < decidingOf(confirm).get().lateUntil;
      if (!isLate && state?.status !== 'executing') {
        return { state, notice: isOpen ? reason : null, mustBeRepeated: !state };
      }
      if (!isLate && looks >= MOST_LOOKS) return { state, isUnknown: true, notice: NOTICES.unknown };
      await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
    }
  } catch {
    return { isUnknown: true, notice: NOTICES.unknown };
  }
}

/** No answer, or one that says nothing: the service may have done it. */
const isLost = (error: unknown): boolean =>
  error instanceof AssistantRequestError && (error.status < 300 || error.status >= 500);

/** The request goes on when nobody waits for it any more. */
async function answerTo({ action_id: actionId }: ConfirmRequest, decision: Decision) {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const impatience = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new AssistantRequestError('', GATEWAY_TIMEOUT)), PATIENCE_MS);
  });
  try {
    return await Promise.race([decideAction(actionId, decision), impatience]);
  } finally {
    clearTimeout(timer);
  }
}

async function outcomeOf(
  confirm: ConfirmRequest,
  decision: Decision,
  sessionId: string | null,
): Promise<Partial<Deciding>> {
  try {
    const result = await answerTo(confirm, decision);
    return { state: { status: result.status, result } };
  } catch (error) {
    const message = error instanceof Error ? error.message : '';
    if (error instanceof AssistantRequestError && error.status === GATEWAY_TIMEOUT) {
      const deciding = decidingOf(confirm);
      deciding.set({ ...deciding.get(), lateUntil: Date.now() + LATE_MS });
      return lookUp(confirm, sessionId);
    }
    if (isLost(error)) return lookUp(confirm, sessionId, message || undefined);
    switch (error instanceof AssistantRequestError && error.status) {
      case 409:
        return { notice: NOTICES.executing, mustBeRepeated: true };
      case 410:
        return { isClosed: true, notice: message || NOTICES.expired };
      case 404:
        return { isClosed: true, notice: NOTICES.gone };
      default:
        return { notice: message || NOTICES.failed };
    }
  }
}

async function run(
  confirm: ConfirmRequest,
  step: () => Promise<Partial<Deciding>>,
): Promise<ActionDecision | null> {
  const deciding = decidingOf(confirm);
  if (deciding.get().isBusy) return null;
  deciding.set({ ...deciding.get(), isBusy: true, notice: null, isUnknown: false });
  const outcome = await step();
  deciding.set({ ...deciding.get(), mustBeRepeated: false, ...outcome, isBusy: false });
  if (!isUnsettled(deciding.get())) forgetSent(confirm);
  return decisionOfState(deciding.get().state);
}

/** Gives what was decided, here or elsewhere; nothing while the request stands open. */
export const decide = (confirm: ConfirmRequest, decision: Decision, sessionId: string | null) =>
  run(confirm, () => {
    noteSent({ confirm, sessionId, until: Date.now() + PATIENCE_MS + LATE_MS });
    return outcomeOf(confirm, decision, sessionId);
  });

/** Finds out what became of an action that the service was busy with, or whose answer was lost. */
export const settle = (confirm: ConfirmRequest, sessionId: string | null) =>
  run(confirm, () => lookUp(confirm, sessionId));
