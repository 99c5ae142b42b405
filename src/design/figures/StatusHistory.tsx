import { useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '../AppText';
import { Badge } from '../layout/Badge';
import { MdiIcon } from '../MdiIcon';
import { fonts, type Theme, type Tone, useTheme } from '../theme';

/** One event; the service's rows hold null where they have nothing to say. */
export type StatusHistoryEntry = {
  id: string;
  /** Gives the event its pill, its colour and its place in the filter. */
  stage?: string | null;
  title?: string | null;
  fromState?: string | null;
  toState?: string | null;
  badge?: { label: string; tone?: Tone };
  date?: string | null;
  time?: string | null;
  user?: string | null;
  reference?: string | null;
  reason?: string | null;
  details?: readonly string[];
  /** Colours the dot of an event without a stage. */
  tone?: Tone;
};

type StatusHistoryProps = {
  /** In the order to show. */
  entries: readonly StatusHistoryEntry[];
  testID: string;
  /** Folds a longer list to its first events. */
  limit?: number;
  showCount?: boolean;
};

const TEXTS = {
  all: 'همه',
  showAll: 'مشاهده همه',
  showLess: 'نمایش کمتر',
  filterChip: (label: string) => `نمایش ${label}`,
  stagePill: (stage: string) => `فیلتر تاریخچه بر اساس ${stage}`,
  count: (count: number) => `${toPersianDigits(count)} رویداد`,
  reason: (reason: string) => `علت: ${reason}`,
  from: (state: string) => `از «${state}» `,
  to: (state: string) => `به «${state}»`,
} as const;

type ColorName = keyof Theme['color'];
type StagePalette = { background: string; border: string; text: string; dot: string };

const STAGE_COLORS: Readonly<Record<string, Record<keyof StagePalette, ColorName>>> = {
  سفارش: { background: 'accentSubtle', border: 'primary400', text: 'primary700', dot: 'primary500' },
  رسید: statusColors('statusSuccess'),
  حواله: statusColors('statusInfo'),
  سند: statusColors('statusWarning'),
  برگشت: statusColors('statusDanger'),
  چک: { background: 'primary200', border: 'primary500', text: 'primary900', dot: 'primary600' },
};

const OTHER_STAGE = {
  background: 'bgSurfaceSunken',
  border: 'borderDefault',
  text: 'textSecondary',
  dot: 'borderStrong',
} as const;

function statusColors(status: 'statusSuccess' | 'statusInfo' | 'statusWarning' | 'statusDanger') {
  return {
    background: `${status}Bg`,
    border: `${status}Border`,
    text: `${status}Text`,
    dot: `${status}Border`,
  } as const;
}

/** The colours of a stage of the service's histories. */
export function stagePalette({ color }: Theme, stage?: string | null): StagePalette {
  const names = stage && Object.hasOwn(STAGE_COLORS, stage) ? STAGE_COLORS[stage] : undefined;
  const { background, border, text, dot } = names ?? OTHER_STAGE;
  return { background: color[background], border: color[border], text: color[text], dot: color[dot] };
}

const TONE_DOTS: Record<Tone, ColorName> = {
  success: 'statusSuccessText',
  danger: 'statusDangerText',
  warning: 'statusWarningText',
  accent: 'accentDefault',
  info: 'statusInfoText',
  neutral: 'borderStrong',
};

function dotColor(theme: Theme, { stage, tone = 'neutral' }: StatusHistoryEntry): string {
  return stage ? stagePalette(theme, stage).dot : theme.color[TONE_DOTS[tone] ?? 'statusInfoText'];
}

/** The life of a record as a timeline, with a filter where its events come from several stages. */
export function StatusHistory({ entries, testID, limit, showCount = true }: StatusHistoryProps) {
  const theme = useTheme();
  const [chosenStage, setChosenStage] = useState<string | null>(null);
  const [unfolded, setUnfolded] = useState(false);

  const stages = [...new Set(entries.flatMap(({ stage }) => stage || []))];
  // New entries may no longer hold the chosen stage, and then no chip could clear the choice.
  const selected = chosenStage !== null && stages.includes(chosenStage) ? chosenStage : null;
  const filtered = selected === null ? entries : entries.filter(({ stage }) => stage === selected);
  const isLong = limit !== undefined && filtered.length > limit;
  const shown = isLong && !unfolded ? filtered.slice(0, limit) : filtered;
  const toggleStage = (stage: string) => setChosenStage(stage === selected ? null : stage);

  return (
    <View testID={testID} style={{ rowGap: theme.space[3] }}>
      {stages.length > 1 ? (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          contentContainerStyle={{ columnGap: theme.space[2] }}
        >
          <FilterChip
            label={TEXTS.all}
            selected={selected === null}
            onPress={() => setChosenStage(null)}
            testID={`${testID}-filter-all`}
          />
          {stages.map((stage) => (
            <FilterChip
              key={stage}
              label={stage}
              stage={stage}
              selected={stage === selected}
              onPress={() => toggleStage(stage)}
              testID={`${testID}-filter-${stage}`}
            />
          ))}
        </ScrollView>
      ) : null}
      {showCount ? (
        <AppText variant="caption" tone="muted" testID={`${testID}-count`}>
          {TEXTS.count(filtered.length)}
        </AppText>
      ) : null}
      <View>
        {shown.map((entry, place) => (
          <EventRow
            key={entry.id}
            entry={entry}
            isLast={place === shown.length - 1}
            selected={entry.stage === selected}
            onStagePress={toggleStage}
            testID={testID}
          />
        ))}
      </View>
      {isLong ? (
        <Pressable
          testID={`${testID}-toggle`}
          role="button"
          aria-label={unfolded ? TEXTS.showLess : TEXTS.showAll}
          onPress={() => setUnfolded(!unfolded)}
          style={({ pressed }) => ({
            flexDirection: 'row',
            alignItems: 'center',
            justifyContent: 'center',
            columnGap: theme.space[1],
            minHeight: theme.controlHeight.md,
            borderWidth: 1,
            borderColor: theme.color.borderSubtle,
            borderRadius: theme.component.cardRadius,
            backgroundColor: pressed ? theme.color.bgSurfaceSunken : theme.color.bgSurface,
          })}
        >
          <AppText variant="label" tone="secondary">
            {unfolded ? TEXTS.showLess : `${TEXTS.showAll} (${toPersianDigits(filtered.length)})`}
          </AppText>
          <MdiIcon name={unfolded ? 'chevron-up' : 'chevron-down'} size={20} color={theme.color.textMuted} />
        </Pressable>
      ) : null}
    </View>
  );
}

type EventRowProps = {
  entry: StatusHistoryEntry;
  isLast: boolean;
  selected: boolean;
  onStagePress: (stage: string) => void;
  testID: string;
};

function EventRow({ entry, isLast, selected, onStagePress, testID }: EventRowProps) {
  const theme = useTheme();
  const { stage, title, fromState, toState, badge, reference, reason, details } = entry;
  const change = (fromState ? TEXTS.from(fromState) : '') + (toState ? TEXTS.to(toState) : '');
  const circumstances = [entry.date, entry.time, entry.user]
    .flatMap((text) => (text ? toPersianDigits(text) : []))
    .join(' · ');
  return (
    <View testID={`${testID}-row-${entry.id}`} style={{ flexDirection: 'row', columnGap: theme.space[3] }}>
      <View style={{ width: 10, alignItems: 'center' }}>
        <View
          style={{
            width: 10,
            height: 10,
            marginTop: theme.space[2],
            borderRadius: theme.radius.full,
            backgroundColor: dotColor(theme, entry),
          }}
        />
        {isLast ? null : (
          <View
            style={{
              flex: 1,
              width: 2,
              // Down to the dot of the next row.
              marginBottom: -theme.space[2],
              backgroundColor: theme.color.borderSubtle,
            }}
          />
        )}
      </View>
      <View
        style={{
          flex: 1,
          // A date alone reads from left to right; stretched, it would stand at the far edge.
          alignItems: 'flex-start',
          rowGap: theme.space[1],
          paddingBottom: isLast ? 0 : theme.space[4],
        }}
      >
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: theme.space[2] }}>
          {stage ? (
            <Pressable
              testID={`${testID}-stage-${entry.id}`}
              role="button"
              aria-label={TEXTS.stagePill(stage)}
              aria-selected={selected}
              hitSlop={6}
              onPress={() => onStagePress(stage)}
            >
              <StagePill label={stage} colors={stagePalette(theme, stage)} />
            </Pressable>
          ) : null}
          {title ? (
            <AppText variant="label" style={{ flexShrink: 1, fontVariant: ['tabular-nums'] }}>
              {toPersianDigits(title)}
            </AppText>
          ) : null}
          {change ? (
            <AppText variant="label" style={{ flexShrink: 1 }}>
              {change}
            </AppText>
          ) : null}
          {badge ? <Badge label={badge.label} tone={badge.tone} /> : null}
        </View>
        <AppText variant="caption" tone="muted">
          {circumstances}
        </AppText>
        {reference ? (
          <AppText variant="caption" tone="secondary">
            {reference}
          </AppText>
        ) : null}
        {reason ? <AppText variant="caption">{TEXTS.reason(reason)}</AppText> : null}
        {details?.filter(Boolean).map((line, place) => (
          <AppText key={place} variant="caption" tone="secondary">
            {line}
          </AppText>
        ))}
      </View>
    </View>
  );
}

type FilterChipProps = {
  label: string;
  stage?: string;
  selected: boolean;
  onPress: () => void;
  testID: string;
};

function FilterChip({ label, stage, selected, onPress, testID }: FilterChipProps) {
  const theme = useTheme();
  const { bgSurface, bgSurfaceSunken, borderDefault, borderStrong, textPrimary, textSecondary } = theme.color;
  const colors = !selected
    ? { background: bgSurface, border: borderDefault, text: textSecondary }
    : stage
      ? stagePalette(theme, stage)
      : { background: bgSurfaceSunken, border: borderStrong, text: textPrimary };
  return (
    <Pressable
      testID={testID}
      role="button"
      aria-label={TEXTS.filterChip(label)}
      aria-selected={selected}
      hitSlop={{ top: 8, bottom: 8 }}
      onPress={onPress}
    >
      <StagePill label={label} colors={colors} />
    </Pressable>
  );
}

function StagePill({ label, colors }: { label: string; colors: Omit<StagePalette, 'dot'> }) {
  const theme = useTheme();
  return (
    <View
      style={{
        minWidth: 64,
        alignItems: 'center',
        paddingHorizontal: theme.space[2],
        paddingVertical: 2,
        borderWidth: 1,
        borderColor: colors.border,
        borderRadius: theme.radius.full,
        backgroundColor: colors.background,
      }}
    >
      <AppText variant="caption" style={{ fontFamily: fonts.bold, color: colors.text }}>
        {label}
      </AppText>
    </View>
  );
}
