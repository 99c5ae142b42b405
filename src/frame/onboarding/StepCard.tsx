/*
 * Draws one step of the setup with what can be done about it now. The step's state and its own
 * flags decide which parts appear: hint, links to the forms, a button that creates the account
 * tree, a fresh check, confirming, putting off and reopening. Changes to the step go up through
 * callbacks, apart from the account tree, whose mutation lives in this card. Links lead to a
 * screen of the app or, failing that, to the web panel.
 */
import { useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { appConfig } from '@/core/config';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { links } from '@/platform/links';
import { FROM_ONBOARDING } from '../navigation/menuRoutes';
import { ONBOARDING_STEP_GUIDES, type StepLink } from './guides';
import {
  blockedByOf,
  confirmLabelOf,
  currentStepOf,
  DEFAULT_TREE_HINT,
  isTreeStep,
  type OnboardingStep,
  openLinksOf,
  panelUrlOf,
  reopenLabelOf,
  stateLabelOf,
  useCreateDefaultAccountTree,
} from './onboarding';

const TEXTS = {
  // The order is shown in Persian digits: 3 becomes ۳.
  heading: ({ order, title }: OnboardingStep) => `مرحله ${toPersianDigits(order)}: ${title}`,
  current: 'مرحلهٔ جاری',
  deferred: 'این مرحله برای بعد گذاشته شده و برای تمام کردن راه‌اندازی لازم نیست.',
  noForm: 'فرم این مرحله در دسترس شما نیست؛ از مدیر سیستم بخواهید آن را انجام دهد.',
  noWarehouses:
    'دسترسی به صفحه تعریف انبار ندارید؛ تا آن را پیدا کنید می‌توانید این مرحله را به بعد موکول کنید.',
  // Gives both props at once, to be spread onto the button: the short title with the note in
  // brackets, and a wording that reads well aloud.
  onWeb: (label: string) => ({ title: `${label} (نسخه وب)`, accessibilityLabel: `${label} در نسخه وب` }),
  webNotOpened: 'نسخه وب باز نشد.',
  createTree: 'تایید و ایجاد درخت‌واره',
  treeCreated: 'درخت‌واره حساب‌ها ساخته شد.',
  treeFailed: 'ساخت درخت‌واره انجام نشد؛ دوباره تلاش کنید.',
  checkedByData: 'پس از ثبت اطلاعات در فرم، این مرحله خودکار انجام‌شده می‌شود.',
  refresh: 'بررسی دوباره',
  defer: 'بعداً انجام می‌دهم',
  blockedBy: (title: string) => `ابتدا مرحله «${title}» را کامل کنید.`,
  reopenFailed: 'بازگشایی این مرحله انجام نشد؛ دوباره تلاش کنید.',
} as const;

const BADGE_TONES = { Done: 'success', Deferred: 'neutral', Open: 'info' } as const;
const WAREHOUSES = 'warehouses';

type StepCardProps = {
  step: OnboardingStep;
  /**
   * Must be the list that `step` was taken from: the current step is recognised by identity, so an
   * equal copy wouldn't be marked.
   */
  steps: readonly OnboardingStep[];
  canReopen: boolean;
  isRefreshing: boolean;
  isReopening: boolean;
  /**
   * Set only for the card whose reopening failed last; the other cards get null.
   */
  reopenFailure: Error | null;
  /** Some step is being changed, this one or another. */
  isChanging: boolean;
  onRefresh: () => void;
  onAction: (action: 'confirm' | 'defer') => void;
  onReopen: () => void;
};

/**
 * The four values about running or failed work are gathered in `busy`, as they only feed the
 * buttons and the failure text.
 */
export function StepCard({ step, steps, canReopen, onRefresh, onAction, onReopen, ...busy }: StepCardProps) {
  const { state, code } = step;
  const isOpen = state === 'Open';
  const isTree = isTreeStep(step);
  // Title of the step that has to come first. It is looked up only where a confirm button exists;
  // that button is then disabled and the reason stands below it, while putting off stays possible.
  const blockedBy = isOpen && step.canConfirm ? blockedByOf(steps, step) : undefined;
  return (
    <View style={state === 'Done' && styles.done}>
      <Card testID={`onboarding-step-${code}`}>
        <View style={styles.heading}>
          <AppText variant="heading5" numberOfLines={2} style={styles.fill}>
            {TEXTS.heading(step)}
          </AppText>
          <Badge label={stateLabelOf(step)} tone={BADGE_TONES[state]} />
        </View>
        {currentStepOf(steps) === step && (
          <AppText variant="label" tone="accent">
            {TEXTS.current}
          </AppText>
        )}
        <StepHint step={step} />
        {state !== 'Deferred' && !isTree && <StepLinks step={step} />}
        {isTree && <CreateTreeButton step={step} />}
        {isOpen && step.isDataChecked && !isTree && (
          <View style={styles.heading}>
            <View style={styles.fill}>
              <Muted>{TEXTS.checkedByData}</Muted>
            </View>
            <AppButton
              testID={`btn-onboarding-refresh-${code}`}
              title={TEXTS.refresh}
              variant="secondary"
              loading={busy.isRefreshing}
              onPress={onRefresh}
            />
          </View>
        )}
        {isOpen && (step.canConfirm || step.canDefer) && (
          <View style={styles.buttons}>
            {step.canConfirm && (
              <View style={styles.button}>
                <AppButton
                  testID={`btn-onboarding-confirm-${code}`}
                  title={confirmLabelOf(step)}
                  disabled={blockedBy !== undefined}
                  onPress={() => onAction('confirm')}
                />
              </View>
            )}
            {step.canDefer && (
              <View style={styles.button}>
                <AppButton
                  testID={`btn-onboarding-defer-${code}`}
                  title={TEXTS.defer}
                  variant="secondary"
                  onPress={() => onAction('defer')}
                />
              </View>
            )}
          </View>
        )}
        {blockedBy !== undefined && <Muted>{TEXTS.blockedBy(blockedBy)}</Muted>}
        {canReopen && (
          <AppButton
            testID={`btn-onboarding-reopen-${code}`}
            title={reopenLabelOf(step)}
            variant="secondary"
            loading={busy.isReopening}
            disabled={busy.isChanging}
            onPress={onReopen}
          />
        )}
        {busy.reopenFailure && <Failure>{shownText(busy.reopenFailure, TEXTS.reopenFailed)}</Failure>}
      </Card>
    </View>
  );
}

const Muted = ({ children }: { children: ReactNode }) => (
  <AppText variant="caption" tone="muted">
    {children}
  </AppText>
);

/**
 * The live region makes a screen reader on Android read out a message that appears after the
 * press.
 */
const Failure = ({ children }: { children: string }) => (
  <AppText variant="caption" tone="danger" accessibilityRole="alert" accessibilityLiveRegion="polite">
    {children}
  </AppText>
);

function StepHint({ step }: { step: OnboardingStep }) {
  // Comes before the guide: what to enter no longer matters for a step that was put off.
  if (step.state === 'Deferred') return <Muted>{TEXTS.deferred}</Muted>;
  // A code without a guide yields no hint, and the card simply goes without that line.
  const hint = isTreeStep(step) ? DEFAULT_TREE_HINT : ONBOARDING_STEP_GUIDES[step.code]?.hint;
  return hint ? (
    <AppText variant="label" tone="secondary">
      {hint}
    </AppText>
  ) : null;
}

function StepLinks({ step }: { step: OnboardingStep }) {
  const { can } = useAccess();
  // Each link is checked on its own path, so a step with two forms may show just one of them.
  const stepLinks = openLinksOf(step, (menuPath) => can({ anyMenuPath: [menuPath] }));
  if (stepLinks.length > 0) {
    return stepLinks.map((link) => <LinkButton key={link.menuPath} code={step.code} link={link} />);
  }
  // The apology below is meant for an open step whose forms the user can't reach. A finished step,
  // or a code that has no guide, shows nothing.
  if (step.state !== 'Open' || !ONBOARDING_STEP_GUIDES[step.code]) return null;
  // The guide for `warehouses` lists no links at all, so missing access to a form isn't the reason
  // there and it gets its own text.
  return <Muted>{step.code === WAREHOUSES ? TEXTS.noWarehouses : TEXTS.noForm}</Muted>;
}

function LinkButton({ code, link }: { code: string; link: StepLink }) {
  const router = useRouter();
  const { label, menuPath, appRoute } = link;
  const testID = `btn-onboarding-link-${code}-${menuPath}`;
  // A screen of the app wins over the web panel when the link names both, as the one for bank
  // branches does.
  if (appRoute) {
    // `from` is the value for which `menuBackOf` leads back to the setup instead of the menu
    // screen.
    const openForm = () => router.push({ pathname: appRoute, params: { from: FROM_ONBOARDING } });
    return <AppButton testID={testID} title={label} variant="secondary" onPress={openForm} />;
  }
  const openPanel = () => {
    const url = panelUrlOf(appConfig.panelRoot, link);
    // Opening is not awaited, so its rejection has to be caught here to reach the user as a toast.
    if (url) links.open(url).catch(() => showToast(TEXTS.webNotOpened, 'danger'));
  };
  return <AppButton testID={testID} {...TEXTS.onWeb(label)} variant="secondary" onPress={openPanel} />;
}

function CreateTreeButton({ step }: { step: OnboardingStep }) {
  const { mutateAsync, isPending, error } = useCreateDefaultAccountTree();
  const create = async () => {
    try {
      // Awaited so that the success toast comes only after the tree exists. `mutateAsync` rejects
      // on failure, and without the `catch` that would be an unhandled rejection.
      await mutateAsync({ step });
      showToast(TEXTS.treeCreated);
    } catch {
      // The mutation holds the failure, which stands below the button.
    }
  };
  return (
    <>
      <AppButton
        testID={`btn-onboarding-tree-${step.code}`}
        title={TEXTS.createTree}
        loading={isPending}
        onPress={create}
      />
      {error && <Failure>{shownText(error, TEXTS.treeFailed)}</Failure>}
    </>
  );
}

/**
 * `done` fades the whole card, its reopen button included, without disabling anything.
 */
const styles = StyleSheet.create({
  done: { opacity: 0.75 },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  fill: { flex: 1 },
  buttons: { flexDirection: 'row', gap: 8 },
  button: { flex: 1 },
});
