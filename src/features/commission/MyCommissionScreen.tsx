import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { failureText } from '@/core/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ErrorState } from '@/design/feedback/ErrorState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { withoutDiacritics } from '@/design/format/texts';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { backToMore } from '@/frame/navigation/menuRoutes';
import { CommissionList } from './CommissionList';
import { CommissionStatementSheet } from './CommissionStatementSheet';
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
  const [statementShown, setStatementShown] = useState(false);
  const overview = useMyCommission();
  const metrics = useMetricLookup();
  const { failure, retry } = useLastingFailure(overview);
  // A failure takes the place of what was read before.
  const shown = failure ? undefined : overview.data;
  return (
    <>
      <ScreenHeader
        testID="header-my-commission"
        title={TEXTS.title}
        belowAppHeader
        onBack={backToMore}
        action={!failure && <StatementButton onPress={() => setStatementShown(true)} />}
      />
      <Screen
        testID="screen-my-commission"
        insetTop={false}
        scroll={!shown}
        onRefresh={() => void overview.refetch()}
        refreshing={overview.isRefetching}
      >
        {shown ? (
          <CommissionList query={overview} overview={shown} metrics={metrics} />
        ) : failure ? (
          <OverviewFailure error={failure} isRetrying={overview.isFetching} onRetry={retry} />
        ) : (
          [180, 120, 120].map((height, index) => <Skeleton key={index} height={height} />)
        )}
      </Screen>
      <CommissionStatementSheet
        visible={statementShown}
        onClose={() => setStatementShown(false)}
        metrics={metrics}
      />
    </>
  );
}

function StatementButton({ onPress }: { onPress: () => void }) {
  const { color, controlHeight, controlPaddingInline, radius, space } = useTheme();
  return (
    <Pressable
      testID="btn-commission-statement"
      accessibilityRole="button"
      accessibilityLabel={TEXTS.statementLabel}
      onPress={onPress}
      style={({ pressed }) => [
        styles.pill,
        {
          gap: space[1],
          minHeight: controlHeight.md,
          paddingHorizontal: controlPaddingInline.md,
          borderRadius: radius.full,
          borderColor: color.borderDefault,
          backgroundColor: pressed ? color.accentSubtle : color.bgSurface,
        },
      ]}
    >
      <MdiIcon name="file-document-outline" size={18} color={color.textLink} />
      <AppText variant="label" tone="accent" numberOfLines={1}>
        {TEXTS.statement}
      </AppText>
    </Pressable>
  );
}

type OverviewFailureProps = { error: unknown; isRetrying: boolean; onRetry: () => void };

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

const styles = StyleSheet.create({
  pill: { flexDirection: 'row', alignItems: 'center', flexShrink: 0, borderWidth: 1 },
});
