/*
 * Turns the service's loosely filled reply into a sorted list of steps and a summary, and derives
 * from these who is held in the setup, which routes stay open and what each step offers. Reading
 * runs from fetchOnboarding through toOnboardingStatus into a query kept per shop; the helpers
 * between are pure functions of that result. Changes go through onboardingWrites, whose checks
 * compare a freshly read step with the one the user saw. The write hooks name the shop's root key
 * as outdated, which is the beginning of the status key.
 */
import { useQuery } from '@tanstack/react-query';
import { appConfig } from '@/core/config';
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { useSession } from '@/core/session/SessionProvider';
import { toPersianDigits } from '@/core/text/digits';
import { step as stepOn } from '@/core/writes/kinds';
import { useWrite } from '@/core/writes/useWrite';
import { ONBOARDING_ROUTE } from '../navigation/menuRoutes';
import { PASSWORD_ROUTE } from '../password/rules';
import { ONBOARDING_STEP_GUIDES, type StepLink } from './guides';

/**
 * stepOf maps every other state text, and a missing one, to Open.
 */
export type StepState = 'Open' | 'Done' | 'Deferred';
export type StepAction = 'confirm' | 'defer' | 'reopen';

export type OnboardingStep = {
  order: number;
  code: string;
  title: string;
  canDefer: boolean;
  /**
   * The service marks the step done by itself once its data exists. Confirming it says that there is nothing to enter.
   */
  isDataChecked: boolean;
  /**
   * Without a value from the service this is the opposite of isDataChecked. It also decides
   * whether a done step can be reopened.
   */
  canConfirm: boolean;
  /**
   * Null when the service sends none or when nothing is left after the vowel marks are removed.
   */
  deferWarning: string | null;
  /** The kind of the default chart of accounts that the service offers to create. */
  defaultAccountBusinessKind: string | null;
  state: StepState;
  /**
   * May be empty; stateLabelOf then falls back to a text of its own.
   */
  stateTitle: string;
};

export type OnboardingSummary = {
  openCount: number;
  isComplete: boolean;
  /** The user is a manager, who carries out the setup. */
  canManage: boolean;
  /** The business is older than the setup and exempt from it. */
  isLegacy: boolean;
};

export type OnboardingStatus = { summary: OnboardingSummary; steps: OnboardingStep[] };

/**
 * Any field may be missing, and the state is plain text until stepOf has narrowed it.
 */
type StepRow = Partial<Omit<OnboardingStep, 'state'>> & { state?: string };
type OnboardingReply = {
  header?: Partial<OnboardingSummary> | null;
  list?: (StepRow | null)[] | null;
};

export const DEFERRED_TITLE = 'بعداً';
export const DEFAULT_TREE_HINT = 'درخت‌واره حساب بازرگانی برای کسب‌وکار شما آماده است؛ با تایید ساخته می‌شود.';

const TEXTS = {
  done: 'انجام شد',
  open: 'باز',
  nothingToEnter: 'موردی ندارم',
  confirm: 'تایید و ادامه',
  doDeferred: 'انجام این مرحله',
  reopen: 'بازگشایی مرحله',
  complete: 'راه‌اندازی اولیه کامل است.',
  remaining: ' مرحله باز مانده است؛ تا همهٔ مراحل انجام یا موکول نشوند، بقیهٔ سیستم در دسترس نیست.',
} as const;

/**
 * Covers the Arabic combining marks and the superscript alef, so a title ending in a kasra is
 * shown and compared without it.
 */
const DIACRITICS = /[\u064B-\u065F\u0670]/g;
const plainText = (text: string | null | undefined) => (text ?? '').replace(DIACRITICS, '');

/**
 * A canConfirm sent as false has to survive, hence the nullish fallback. With isDataChecked true
 * and no canConfirm the result is false; with canConfirm true it stays true.
 */
const stepOf = (row: StepRow): OnboardingStep => ({
  order: row.order ?? 0,
  code: row.code ?? '',
  title: plainText(row.title),
  canDefer: !!row.canDefer,
  isDataChecked: !!row.isDataChecked,
  canConfirm: row.canConfirm ?? !row.isDataChecked,
  deferWarning: plainText(row.deferWarning) || null,
  defaultAccountBusinessKind: row.defaultAccountBusinessKind ?? null,
  state: row.state === 'Done' || row.state === 'Deferred' ? row.state : 'Open',
  stateTitle: plainText(row.stateTitle),
});

/**
 * A missing reply gives no steps, 0 open, complete and exempt, so an empty answer does not lock
 * anybody out. A header value that was sent wins over the derived one.
 */
export function toOnboardingStatus(reply: OnboardingReply | null | undefined): OnboardingStatus {
  const header = reply?.header;
  // map has already made a new array, so sorting in place leaves the reply untouched.
  const steps = arrayOf<StepRow>(reply?.list)
    .map(stepOf)
    .sort((a, b) => a.order - b.order);
  // Deferred steps do not count as open: one done, one deferred and one open step give 1.
  const openCount = header?.openCount ?? steps.filter(({ state }) => state === 'Open').length;
  return {
    summary: {
      openCount,
      isComplete: header?.isComplete ?? openCount === 0,
      canManage: header?.canManage ?? false,
      isLegacy: header?.isLegacy ?? true,
    },
    steps,
  };
}

/**
 * Relies on the order set by toOnboardingStatus to find the earliest open step. The result is
 * undefined once none is open.
 */
export const currentStepOf = (steps: readonly OnboardingStep[]) =>
  steps.find(({ state }) => state === 'Open');

/**
 * A summary that has not loaded yet is not unfinished, so neither of the two checks built on this
 * holds anybody meanwhile.
 */
const isUnfinished = (summary: OnboardingSummary | undefined): summary is OnboardingSummary =>
  !!summary && !summary.isComplete && !summary.isLegacy;

/**
 * For an unfinished setup exactly one of this and isWaitingForManager is true, as canManage splits
 * the cases.
 */
export const isLockedIntoOnboarding = (summary: OnboardingSummary | undefined) =>
  isUnfinished(summary) && summary.canManage;

export const isWaitingForManager = (summary: OnboardingSummary | undefined) =>
  isUnfinished(summary) && !summary.canManage;

/**
 * A deferred step keeps the app's own word even if the service sends a title for that state.
 */
export function stateLabelOf({ state, stateTitle }: OnboardingStep): string {
  if (state === 'Deferred') return DEFERRED_TITLE;
  return stateTitle || (state === 'Done' ? TEXTS.done : TEXTS.open);
}

export const confirmLabelOf = ({ isDataChecked }: OnboardingStep) =>
  isDataChecked ? TEXTS.nothingToEnter : TEXTS.confirm;

export const reopenLabelOf = ({ state }: OnboardingStep) =>
  state === 'Deferred' ? TEXTS.doDeferred : TEXTS.reopen;

/**
 * A deferred step can be taken up again whatever its canConfirm says. A done one needs canConfirm,
 * so a default chart of accounts that came back with it false stays done.
 */
export const canReopen = ({ canManage }: OnboardingSummary, { state, canConfirm }: OnboardingStep) =>
  canManage && (state === 'Deferred' || (state === 'Done' && canConfirm));

/** A step that is open again closes the rest of the app to the whole business. */
export const reopeningLocks = ({ isComplete, isLegacy }: OnboardingSummary) => isComplete && !isLegacy;

/** The open step whose only way on is to have the service create the default chart of accounts. */
export const isTreeStep = ({ state, defaultAccountBusinessKind }: OnboardingStep) =>
  state === 'Open' && !!defaultAccountBusinessKind;

/** The title of an earlier step that has to be done first. */
export const blockedByOf = (steps: readonly OnboardingStep[], step: OnboardingStep): string | undefined =>
  steps.find(({ order, canDefer, state }) => order < step.order && !canDefer && state !== 'Done')?.title;

/**
 * The complete flag decides, not the count. The remaining text begins with a space because the
 * number is joined straight to it.
 */
export const summaryOf = ({ isComplete, openCount }: OnboardingSummary): string =>
  isComplete ? TEXTS.complete : toPersianDigits(openCount) + TEXTS.remaining;

/**
 * A link without an app route contributes an empty array, which flatMap drops. The list is built
 * once, when the module loads.
 */
const stepRoutes = Object.values(ONBOARDING_STEP_GUIDES).flatMap((guide) =>
  (guide?.links ?? []).flatMap(({ appRoute }) => appRoute ?? []),
);

export const PROFILE_ROUTE = '/profile';

/** What a manager can reach while the setup is unfinished. */
export const ONBOARDING_ALLOWED_ROUTES: readonly string[] = [
  ONBOARDING_ROUTE,
  ...new Set(stepRoutes),
  PROFILE_ROUTE,
  PASSWORD_ROUTE,
];

/**
 * The added slash keeps '/profile' from matching '/profiles', while '/profile/edit' still matches.
 */
export const isAtRoute = (path: string, route: string) => path === route || path.startsWith(`${route}/`);

export const isOnboardingAllowedRoute = (path: string) =>
  ONBOARDING_ALLOWED_ROUTES.some((route) => isAtRoute(path, route));

/**
 * The menu path must begin with a slash, since none is added here. A root made up of slashes alone
 * counts as not configured.
 */
export function panelUrlOf(panelRoot: string, { menuPath }: Pick<StepLink, 'menuPath'>): string | undefined {
  const root = panelRoot.replace(/\/+$/, '');
  return root ? root + menuPath : undefined;
}

/** The links of a step that lead somewhere for this user. */
export const openLinksOf = (step: OnboardingStep, canOpen: (menuPath: string) => boolean): StepLink[] =>
  (ONBOARDING_STEP_GUIDES[step.code]?.links ?? []).filter(
    (link) => canOpen(link.menuPath) && (link.appRoute || panelUrlOf(appConfig.panelRoot, link)),
  );

/**
 * The shop is part of the key, so one shop's status is not shown for another. The status key
 * extends the root key, so matching by the root's prefix reaches it.
 */
export const onboardingKeys = {
  root: (shopId: string | undefined) => ['onboarding', shopId ?? null],
  status: (shopId: string | undefined) => [...onboardingKeys.root(shopId), 'status'],
};

/**
 * The signal is optional because the writes read through this function without a query that could
 * cancel them.
 */
export async function fetchOnboarding(signal?: AbortSignal): Promise<OnboardingStatus> {
  const { data } = await api.buz.get<OnboardingReply | null>('onboarding', { signal, silentError: true });
  return toOnboardingStatus(data);
}

/**
 * Encoding keeps a code in one path segment: 'a/b' is sent as 'a%2Fb'.
 */
export async function changeOnboardingStep(stepCode: string, action: StepAction): Promise<OnboardingStatus> {
  const path = `onboarding/${encodeURIComponent(stepCode)}`;
  const { data } = await api.buz.put<OnboardingReply | null>(path, { action });
  return toOnboardingStatus(data);
}

export async function createDefaultAccountTree(accountBusinessKind: string): Promise<void> {
  await api.fin.post('account/default', { accountBusinessKind });
}

export function useOnboarding(enabled: boolean) {
  const shopId = useSession().profile?.shopId;
  return useQuery({
    queryKey: onboardingKeys.status(shopId),
    queryFn: ({ signal }) => fetchOnboarding(signal),
    enabled,
  });
}

/**
 * The satisfies clause makes the compiler demand a resulting state for every action that is added.
 */
const STATE_AFTER = { confirm: 'Done', defer: 'Deferred', reopen: 'Open' } as const satisfies Record<
  StepAction,
  StepState
>;

type OneStep = { /** As the user saw it. */ step: OnboardingStep };

/**
 * Reading asks the service, not the query cache. A step that is no longer in the list gives
 * undefined, which passes none of the checks below.
 */
const ofStep = {
  record: ({ step }: OneStep) => ['onboarding', step.code],
  read: async ({ step }: OneStep) => (await fetchOnboarding()).steps.find(({ code }) => code === step.code),
};

export const onboardingWrites = {
  change: stepOn<OneStep & { action: StepAction }, OnboardingStep | undefined, unknown>({
    ...ofStep,
    // Deferring is done once the step reads Deferred, no matter who deferred it.
    isDone: (now, { action }) => now?.state === STATE_AFTER[action],
    // If the user saw the step open and it has since become done, the two states differ and the
    // change may not start.
    canStart: (now, { step }) => now?.state === step.state,
    send: ({ step, action }) => changeOnboardingStep(step.code, action),
  }),

  /** The service would make the chart any number of times; the step is done once there is one. */
  createTree: stepOn<OneStep, OnboardingStep | undefined, unknown>({
    ...ofStep,
    // The extra part keeps this record apart from that of a confirm, defer or reopen on the same
    // step.
    record: ({ step }) => ['onboarding', step.code, 'accounts'],
    isDone: (now) => now?.state === 'Done',
    // The kind must still be the one the user was shown; otherwise another chart than the agreed
    // one would be created.
    canStart: (now, { step }) =>
      !!now && isTreeStep(now) && now.defaultAccountBusinessKind === step.defaultAccountBusinessKind,
    send: ({ step }) => createDefaultAccountTree(step.defaultAccountBusinessKind ?? ''),
  }),
};

const useOutdated = () => ({ outdates: [onboardingKeys.root(useSession().profile?.shopId)] });

export const useChangeOnboardingStep = () => useWrite(onboardingWrites.change, useOutdated());
export const useCreateDefaultAccountTree = () => useWrite(onboardingWrites.createTree, useOutdated());
