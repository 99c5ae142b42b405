/*
 * Reads the pool forecast of the current month and draws it as a section of cards, marked as
 * provisional. usePooledForecast holds the query and its failure, and its result is spread as the
 * props of PooledForecast, so the reading can start in the screen while the drawing happens
 * further down. PoolCard then draws one line of the reply, using the column metadata that came
 * with it.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { failureText } from '@/core/http/envelope';
import { useLastingFailure } from '@/core/lastingFailure';
import { AppText } from '@/design/AppText';
import { ErrorState } from '@/design/feedback/ErrorState';
import { withoutDiacritics } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import type { ColumnMeta } from '@/frame/tables/columns';
import { FullAmount } from './FullAmount';
import { currentShamsiYearMonth, shamsiMonthRange } from './months';
import { useMyPooledCommission } from './queries';
import type { CommissionLine } from './records';
import { isNotDeployed, lineTitle, memberSalesText, pooledPairs, poolShareText } from './rules';
import { Section } from './Section';

const POOLED_TITLE = 'استخر ناحیه و قطعه‌محور (پیش‌بینی)';
const FORECAST_LABEL = 'پیش‌بینی — تا پایان دوره تغییر می‌کند';
const FAILED = 'پیش‌بینی استخر دریافت نشد.';
const ERROR = 'خطا';
/** They stand in the title of a card. */
const TITLE_FIELDS: readonly string[] = ['customerName', 'planName'];

/** The forecast of this month. The screen asks for it along with all else, before it is shown. */
export function usePooledForecast() {
  // Worked out once and held, so the query gets the same range on every render. A screen left open
  // past the end of the month keeps the month it started with.
  const [range] = useState(() => shamsiMonthRange(currentShamsiYearMonth()));
  const query = useMyPooledCommission(range);
  const { data, isFetching } = query;
  return { data, isFetching, ...useLastingFailure(query, true) };
}
/**
 * Taken from the hook, so a field added to its result reaches the props of PooledForecast without
 * a second declaration.
 */
export type Forecast = ReturnType<typeof usePooledForecast>;

/** The shares of the area pools in a month; nothing where there are none. */
export function PooledForecast({ data, isFetching, failure, retry }: Forecast) {
  // Draws nothing for a not-deployed failure, for an empty list, and while the first reply is
  // awaited, when data is undefined. Any other failure passes this line and is shown even if there
  // is no data.
  if (isNotDeployed(failure) || (!failure && !data?.list.length)) return null;
  return (
    <Section title={POOLED_TITLE} testID="commission-pooled">
      <Badge label={FORECAST_LABEL} tone="warning" />
      {failure ? (
        <ErrorState
          testID="commission-pooled-error"
          message={withoutDiacritics(failureText(failure, FAILED))}
          retrying={isFetching}
          onRetry={retry}
        />
      ) : (
        data?.list.map((line, index) => {
          // The index keeps two lines of one kind apart, and a missing kind counts as 0. The first
          // line with kind 3 gives "3-0" and so the testID "commission-pooled-3-0".
          const identity = `${line.kind ?? 0}-${index}`;
          return (
            <PoolCard key={identity} line={line} meta={data.meta} testID={`commission-pooled-${identity}`} />
          );
        })
      )}
    </Section>
  );
}

type PoolCardProps = { line: CommissionLine; meta: readonly ColumnMeta[]; testID: string };

/**
 * A line with an error gets a badge in place of its amount, so no figure is shown that was not
 * worked out. In a narrow card the amount wraps below the title, which keeps at least 150, and the
 * automatic margin holds it at the end side. The fields in TITLE_FIELDS are filtered out of the
 * rows to avoid showing them twice.
 */
function PoolCard({ line, meta, testID }: PoolCardProps) {
  const { space } = useTheme();
  const share = poolShareText(line, true);
  const sales = memberSalesText(line);
  return (
    <Card testID={testID}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', columnGap: space[3], rowGap: space[2] }}>
        <AppText variant="label" numberOfLines={2} style={{ flex: 1, minWidth: 150 }}>
          {lineTitle(line)}
        </AppText>
        <View style={{ marginStart: 'auto', maxWidth: '100%' }}>
          {line.error ? (
            <Badge label={ERROR} tone="danger" />
          ) : (
            <FullAmount testID={`${testID}-amount`} amount={line.commission} />
          )}
        </View>
      </View>
      {!!share && <AppText variant="caption">{share}</AppText>}
      {!!sales && (
        <AppText variant="caption" tone="secondary">
          {sales}
        </AppText>
      )}
      {pooledPairs(line, meta)
        .filter(({ field }) => !TITLE_FIELDS.includes(field))
        .map(({ field, label, value }) => (
          <FactRow key={field} label={label} value={value} />
        ))}
    </Card>
  );
}
