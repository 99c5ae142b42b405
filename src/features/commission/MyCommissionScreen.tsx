/*
 * Shows a salesperson their own commission, with a button that opens the monthly statement. The
 * screen owns the three reads behind it, which are overview, metric titles and pool forecast, and
 * hands their results down. Only the overview decides between list, failure and skeletons; the
 * forecast carries its own failure into the list. The statement's choice is kept here too, and the
 * sheet reads and changes it through props.
 */
import { useState } from 'react';
import { failureText } from '@/core/http/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { withoutDiacritics } from '@/design/format/texts';
import { Screen } from '@/design/layout/Screen';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { CommissionList } from './CommissionList';
import { CommissionStatementSheet, firstStatementChoice } from './CommissionStatementSheet';
import { usePooledForecast } from './PooledForecast';
import { useMetricLookup, useMyCommission } from './queries';
import { isNotDeployed, isNotSalesperson } from './rules';

const TEXTS = {
  title: 'پورسانت من',
  statement: 'صورتحساب',
  statementLabel: 'صورتحساب پورسانت',
  notDeployed: 'این بخش هنوز روی سرور فعال نشده است.',
  notSalesperson: 'این صفحه برای فروشندگان فعال کسب و کار است.',
  failed: 'پورسانت دریافت نشد.',
} as const;

export function MyCommissionScreen() {
  const [isStatementOpen, setIsStatementOpen] = useState(false);
  // The function is passed uncalled, so the first month is worked out once on mount and not on
  // each render.
  const [statement, setStatement] = useState(firstStatementChoice);
  const overview = useMyCommission();
  const metrics = useMetricLookup();
  const forecast = usePooledForecast();
  // Two errors have their own empty state in OverviewFailure. For them the last argument of
  // useLastingFailure turns false.
  const hasOwnWords = isNotDeployed(overview.error) || isNotSalesperson(overview.error);
  const { failure, retry } = useLastingFailure(overview, true, !hasOwnWords);
  // A failure takes the place of what was read before.
  const shown = failure ? undefined : overview.data;
  // The statement button is there during loading and goes only on a failure. Screen scrolls just
  // while no list is shown, leaving the scrolling to the list afterwards. Its refresh asks for the
  // overview alone, not for the forecast or the metrics. The sheet is given as a function, so its
  // element is created only when SheetHolder calls it.
  return (
    <MenuScreen
      title={TEXTS.title}
      headerTestID="header-my-commission"
      screenTestID="screen-my-commission"
      keepsVisit
      action={
        !failure && (
          <AppButton
            testID="btn-commission-statement"
            variant="secondary"
            title={TEXTS.statement}
            accessibilityLabel={TEXTS.statementLabel}
            icon={(color) => <MdiIcon name="file-document-outline" size={18} color={color} />}
            onPress={() => setIsStatementOpen(true)}
          />
        )
      }
    >
      <Screen
        testID="screen-my-commission"
        insetTop={false}
        scroll={!shown}
        onRefresh={() => void overview.refetch()}
        refreshing={overview.isRefetching}
      >
        {shown ? (
          <CommissionList query={overview} overview={shown} metrics={metrics} forecast={forecast} />
        ) : failure ? (
          <OverviewFailure error={failure} isRetrying={overview.isFetching} onRetry={retry} />
        ) : (
          [180, 120, 120].map((height, index) => <Skeleton key={index} height={height} />)
        )}
      </Screen>
      <SheetHolder sheet={isStatementOpen}>
        {() => (
          <CommissionStatementSheet
            choice={statement}
            onChoice={setStatement}
            metrics={metrics}
            onClose={() => setIsStatementOpen(false)}
          />
        )}
      </SheetHolder>
    </MenuScreen>
  );
}

type OverviewFailureProps = { error: unknown; isRetrying: boolean; onRetry: () => void };

/**
 * Picks the state for a failed overview. The two known cases come first and offer no retry;
 * everything else falls through to an error with a retry button, worded by the failure itself or
 * by the general text.
 */
function OverviewFailure({ error, isRetrying, onRetry }: OverviewFailureProps) {
  if (isNotDeployed(error)) return <EmptyState testID="commission-not-deployed" title={TEXTS.notDeployed} />;
  if (isNotSalesperson(error)) {
    return <EmptyState testID="commission-not-salesperson" title={TEXTS.notSalesperson} />;
  }
  return (
    <ErrorState
      testID="commission-error"
      message={withoutDiacritics(failureText(error, TEXTS.failed))}
      retrying={isRetrying}
      onRetry={onRetry}
    />
  );
}
