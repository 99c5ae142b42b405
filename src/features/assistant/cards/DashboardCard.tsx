/*
 * Shows the welcome figures for a period, with chips to change the period and, where there are
 * several, the section. The two choices work differently: a section is picked locally from data
 * already here, while a period is asked of the owner through onPeriod and shows once new data
 * comes in as a prop. A period that fails puts a message and a retry button above the figures,
 * which stay as they were. The picked section then goes to SectionBody, which draws a placeholder,
 * a notice or the tiles.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { AmountValue } from '@/design/format/AmountValue';
import { FigureText } from '@/design/format/FigureText';
import { amountViewOf } from '@/design/format/money';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { Card } from '@/design/layout/Card';
import { useTheme } from '@/design/theme';
import { NOT_READY } from '../chat/dashboards';
import { withReason } from '../protocol/errors';
import type { DashboardFigure, DashboardSection, WelcomeDashboard } from '../protocol/records';
import { formatCell } from '../tables/cells';
import { withOwnSigns } from './text/ownSigns';

const TEXTS = {
  slow: 'این بخش کمی دیرتر آماده می‌شود…',
  empty: 'برای این دوره عددی نیست.',
  failed: 'دریافت این دوره انجام نشد.',
  retry: 'تلاش دوباره',
} as const;

type DashboardCardProps = {
  data: WelcomeDashboard;
  /** Asks for another period: the owner of the data puts it in. Rejects when it does not come. */
  onPeriod?: (period: string) => Promise<void>;
  testID: string;
};

export function DashboardCard({ data, onPeriod, testID }: DashboardCardProps) {
  // Null until the user picks a section; until then the first one shows.
  const [chosen, setChosen] = useState<string | null>(null);
  /** A period that did not come, and why. */
  const [missing, setMissing] = useState<{ period: string; error: unknown } | null>(null);
  // A ref and not state, because the failure handler must see the latest request, not the one of
  // the render that it was made in.
  const asked = useRef<string | null>(null);
  // Used by the chips and by the retry button. It clears the old failure first, so the message
  // goes away while the new request runs.
  const askFor = (period: string) => {
    asked.current = period;
    setMissing(null);
    onPeriod?.(period).catch((error) => {
      // A late failure of an earlier request is dropped: after asking for A and then B, the
      // rejection of A finds B in the ref and shows nothing.
      if (asked.current === period) setMissing({ period, error });
    });
  };
  const { range } = data;
  const periods = data.periods ?? [];
  const sections = data.sections ?? [];
  // The chosen key outlives a change of period. If the new data has no such section, the first one
  // takes its place, and with no sections at all this is undefined.
  const section = sections.find(({ key }) => key === chosen) ?? sections[0];
  return (
    <Card testID={testID}>
      {periods.length > 0 && (
        <ChipGroup
          testID={`${testID}-periods`}
          accessibilityLabel="دوره"
          options={periods.map(({ key, label }) => ({ value: key, label }))}
          value={data.period || periods[0]?.key}
          onChange={askFor}
        />
      )}
      {missing && (
        <>
          <InlineMessage tone="danger" text={withReason(TEXTS.failed, missing.error)} />
          <AppButton
            testID={`${testID}-retry`}
            variant="secondary"
            title={TEXTS.retry}
            onPress={() => askFor(missing.period)}
          />
        </>
      )}
      <RangeText text={range} />
      {sections.length > 1 && (
        <ChipGroup
          testID={`${testID}-sections`}
          accessibilityLabel="داشبورد"
          options={sections.map(({ key, title }) => ({ value: key, label: title || key }))}
          value={section?.key}
          onChange={setChosen}
        />
      )}
      <RangeText text={section?.compare_range} />
      <SectionBody section={section} testID={testID} />
    </Card>
  );
}

/**
 * An empty text becomes false, since React Native does not take bare strings outside a text
 * component.
 */
const RangeText = ({ text }: { text: string | null | undefined }) =>
  !!text && (
    <AppText variant="caption" tone="muted">
      {text}
    </AppText>
  );

function SectionBody({ section, testID }: { section: DashboardSection | undefined; testID: string }) {
  const { space } = useTheme();
  // The status is checked before the cards, so a slow section shows its placeholders even if some
  // figures came with it. The server's note goes before the built-in text.
  if (section?.status === 'slow') {
    return (
      <View testID={`${testID}-slow`} accessibilityLiveRegion="polite" style={{ gap: space[2] }}>
        <View style={[styles.row, { gap: space[2] }]}>
          <View style={styles.half}>
            <Skeleton height={72} />
          </View>
          <View style={styles.half}>
            <Skeleton height={72} />
          </View>
        </View>
        <AppText variant="caption" tone="muted">
          {section.note || TEXTS.slow}
        </AppText>
      </View>
    );
  }
  if (section?.status === 'timeout') {
    return (
      <AppText testID={`${testID}-timeout`} tone="secondary">
        {section.note || NOT_READY}
      </AppText>
    );
  }
  // Covers a missing section, a missing list and an empty one alike.
  if (!section?.cards?.length) return <AppText tone="secondary">{TEXTS.empty}</AppText>;
  return (
    <View style={[styles.tiles, { rowGap: space[2] }]}>
      {section.cards.map((figure, index) => (
        <FigureTile key={index} figure={figure} testID={`${testID}-card-${index}`} />
      ))}
    </View>
  );
}

/**
 * The whole tile is one element for screen readers, which hear label, value and remark in one go;
 * empty parts are left out so that no stray separator is read.
 */
function FigureTile({ figure, testID }: { figure: DashboardFigure; testID: string }) {
  const { color, radius, space } = useTheme();
  const { label, value, type, tone } = figure;
  const sub = withOwnSigns(figure.sub ?? '');
  const amount = type === 'money' ? amountViewOf(value) : null;
  // Money shows the value of its amount view. Everything else goes through formatCell, as a
  // percentage or, for any other type, as a plain number.
  const text = amount?.value ?? formatCell({ type: type === 'percent' ? type : 'number' }, value);
  // Any tone but up and down finds no colour here, and the remark keeps the usual one.
  const subColor = { up: color.statusSuccessText, down: color.statusWarningText }[tone ?? ''];
  return (
    <View
      testID={testID}
      accessible
      accessibilityLabel={[label, text, sub].filter(Boolean).join('، ')}
      style={[
        styles.tile,
        {
          gap: space[1],
          padding: space[3],
          borderRadius: radius.lg,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <AppText variant="caption" tone="muted" numberOfLines={2}>
        {label}
      </AppText>
      {amount ? (
        <AmountValue {...amount} variant="heading5" testID={`${testID}-amount`} />
      ) : (
        <FigureText variant="heading5">{text}</FigureText>
      )}
      {!!sub && (
        <AppText variant="caption" numberOfLines={2} style={!!subColor && { color: subColor }}>
          {sub}
        </AppText>
      )}
    </View>
  );
}

/**
 * Two tiles of 48% fill a row and leave 4% between them; a third does not fit and wraps.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  half: { flex: 1 },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  tile: { width: '48%', borderWidth: 1 },
});
