/*
 * Shows how far the setup of the business has come and lets the user work through its steps. The
 * body reads the status and picks one of four views: failure, placeholder, a notice for those who
 * must wait for the manager, or the list of steps. The list owns the one mutation that changes a
 * step, and the sheet that asks before a change. Cards only report what was pressed; the list
 * decides whether that opens the sheet or is carried out at once.
 */
import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useState } from 'react';
import { AppState, RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { useSession } from '@/core/session/SessionProvider';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { useTheme } from '@/design/theme';
import { backOr } from '../navigation/menuRoutes';
import {
  canReopen,
  isWaitingForManager,
  type OnboardingStatus,
  type OnboardingStep,
  reopeningLocks,
  type StepAction,
  summaryOf,
  useChangeOnboardingStep,
  useOnboarding,
} from './onboarding';
import { StepActionSheet } from './StepActionSheet';
import { StepCard } from './StepCard';

const TEXTS = {
  title: 'راه‌اندازی اولیهٔ سیستم',
  loadFailed: 'دریافت وضعیت راه‌اندازی انجام نشد.',
  waitingTitle: 'در انتظار راه‌اندازی',
  waiting: 'راه‌اندازی کسب‌وکار هنوز کامل نشده است؛ پس از تکمیل آن توسط مدیر، سیستم در دسترس شما قرار می‌گیرد.',
  refresh: 'بررسی دوباره',
  finish: 'ادامه به برنامه',
} as const;

/** The list shows a step that is open again. */
const CHANGED = { confirm: 'مرحله تأیید شد.', defer: 'مرحله برای بعد موکول شد.', reopen: null } as const;

const PLACEHOLDER_HEIGHT = 96;

/**
 * The header stands outside the body, so the way back stays in reach while the status loads or has
 * failed.
 */
export function OnboardingScreen() {
  return (
    <>
      <ScreenHeader
        testID="header-onboarding"
        title={TEXTS.title}
        belowAppHeader
        onBack={() => backOr('/')}
      />
      <Screen testID="screen-onboarding" insetTop={false} scroll={false}>
        <OnboardingBody />
      </Screen>
    </>
  );
}

function OnboardingBody() {
  const { status } = useSession();
  const { data, isError, isFetching, errorUpdateCount, refetch } = useOnboarding(status === 'signedIn');
  // Focus, return to the app, pulling and the buttons may all ask at once; with `cancelRefetch:
  // false` a later call joins the running request instead of restarting it. The function must keep
  // its identity, or the focus effect below would run again and refetch after each render.
  const refresh = useCallback(() => {
    refetch({ cancelRefetch: false });
  }, [refetch]);

  // The steps' data is entered elsewhere: on other screens and in the web panel.
  useFocusEffect(
    useCallback(() => {
      refresh();
      const subscription = AppState.addEventListener('change', (state) => {
        if (state === 'active') refresh();
      });
      // Without focus the listener is gone, so a screen lying under a form doesn't refetch when
      // the app comes to the front.
      return () => subscription.remove();
    }, [refresh]),
  );

  // A retry of the very first read counts as loading again; the user still looks at its failure.
  if (isError || (!data && errorUpdateCount > 0)) {
    // A failed refresh ends up here as well, even while an earlier answer is still held.
    return (
      <ErrorState
        testID="onboarding-error"
        message={TEXTS.loadFailed}
        onRetry={refresh}
        retrying={isFetching}
      />
    );
  }
  if (!data) {
    return (
      <>
        <Skeleton height={PLACEHOLDER_HEIGHT} />
        <Skeleton height={PLACEHOLDER_HEIGHT} />
      </>
    );
  }
  if (isWaitingForManager(data.summary)) {
    return (
      <Card testID="onboarding-waiting">
        <AppText variant="label">{TEXTS.waitingTitle}</AppText>
        <AppText variant="label" tone="secondary">
          {TEXTS.waiting}
        </AppText>
        <AppButton
          testID="btn-onboarding-waiting-refresh"
          title={TEXTS.refresh}
          variant="secondary"
          loading={isFetching}
          onPress={refresh}
        />
      </Card>
    );
  }
  return <StepList status={data} isRefreshing={isFetching} onRefresh={refresh} />;
}

type StepListProps = {
  status: OnboardingStatus;
  /**
   * Follows every fetch, so the list's spinner also turns for a refresh that the focus started.
   */
  isRefreshing: boolean;
  onRefresh: () => void;
};

function StepList({ status: { summary, steps }, isRefreshing, onRefresh }: StepListProps) {
  const { space } = useTheme();
  const router = useRouter();
  const change = useChangeOnboardingStep();
  // Keeps the step as it was when the sheet opened; a refresh of the list underneath doesn't
  // change the sheet's texts.
  const [sheet, setSheet] = useState<{ step: OnboardingStep; action: StepAction } | null>(null);
  // The mutation remembers its last variables after it has settled. A failed reopening therefore
  // stays on the card it belongs to, until the next change, say confirming another step, replaces
  // the variables and clears the message.
  const reopenedCode = change.variables?.action === 'reopen' ? change.variables.step.code : undefined;

  return (
    <>
      <Card testID="onboarding-summary">
        <AppText variant="label">{summaryOf(summary)}</AppText>
      </Card>
      <ScrollView
        testID="onboarding-steps"
        style={styles.list}
        contentContainerStyle={{ gap: space[3] }}
        refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={onRefresh} />}
      >
        {steps.map((step) => (
          <StepCard
            key={step.code}
            step={step}
            steps={steps}
            canReopen={canReopen(summary, step)}
            isRefreshing={isRefreshing}
            isReopening={change.isPending && step.code === reopenedCode}
            reopenFailure={step.code === reopenedCode ? change.error : null}
            isChanging={change.isPending}
            onRefresh={onRefresh}
            onAction={(action) => setSheet({ step, action })}
            onReopen={() => {
              // Reopening that would shut the others out is asked about first. Otherwise `mutate`
              // runs directly: it doesn't throw, and the card shows the failure from
              // `change.error`.
              if (reopeningLocks(summary)) setSheet({ step, action: 'reopen' });
              else change.mutate({ step, action: 'reopen' });
            }}
          />
        ))}
      </ScrollView>
      {summary.isComplete && (
        // The screen itself leaves no room above the bottom bar.
        <View style={{ paddingBottom: space[4] }}>
          <AppButton
            testID="btn-onboarding-done"
            title={TEXTS.finish}
            // The way back would lead into the form of the last step.
            onPress={() => router.dismissTo('/')}
          />
        </View>
      )}
      {sheet && (
        <StepActionSheet
          step={sheet.step}
          action={sheet.action}
          onClose={() => setSheet(null)}
          onSubmit={async () => {
            // Rejects on failure, which skips the toast and the closing: the sheet stays open and
            // shows the reason itself.
            await change.mutateAsync(sheet);
            const done = CHANGED[sheet.action];
            if (done) showToast(done);
            setSheet(null);
          }}
        />
      )}
    </>
  );
}

/**
 * The list takes the height that is left, so the summary above and the finish button below stay in
 * view while it scrolls.
 */
const styles = StyleSheet.create({ list: { flex: 1 } });
