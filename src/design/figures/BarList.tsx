/*
 * Draws labelled amounts as rows, each with a horizontal bar under its text. The caller supplies
 * finished texts and a percentage; the list neither sorts, sums nor formats. Each row is one
 * accessible group whose spoken label is built from the same texts, while the bar itself adds
 * nothing to it.
 */
import { View } from 'react-native';
import { AppText } from '../AppText';
import { RevealPlace } from '../format/RevealPlace';
import { type Tone, toneColors, useTheme } from '../theme';
import { Figure } from './Figure';
import { spokenLabel } from './spoken';

export type BarItem = {
  /**
   * Must be unique in the list: it identifies the row to React and is part of the test ids of its
   * figure and bar.
   */
  key: string;
  label: string;
  valueText?: string;
  /** The full amount, which a tap on the figure reveals. */
  valueFull?: string;
  /**
   * Shown and spoken as given. It isn't derived from `percent`, so the caller has to keep the two
   * in step.
   */
  percentText?: string;
  /** The length of the bar; what 100 stands for is the caller's choice. Without it there is no bar. */
  percent?: number | null;
  /**
   * Colours the filled part of the bar; `accent` when left out.
   */
  tone?: Tone;
};

/**
 * A shrink factor set against 1 for the figures. With both sides equally wide and 100 points too
 * many, the label gives up about 99.9 of them, down to its minimum of a quarter of the row; from
 * there the figures have to shrink or wrap.
 */
const LABEL_SHRINKS_FIRST = 1000;

type BarListProps = { items: readonly BarItem[]; emptyBarText?: string; testID?: string };

/**
 * A `percent` of null or undefined puts `emptyBarText` in place of the bar, while 0 draws an empty
 * track. Other values are held between 0 and 100 for the width alone: 130 fills the track and -5
 * leaves it empty, but `percentText` stays as it was given.
 */
export function BarList({ items, emptyBarText = '—', testID }: BarListProps) {
  const theme = useTheme();
  // Shared by the track and its fill, so that their height and rounding can't drift apart.
  const bar = { height: 8, borderRadius: theme.radius.full };
  return (
    <View testID={testID} style={{ rowGap: theme.space[3] }}>
      {items.map(({ key, label, valueText, valueFull, percentText, percent, tone = 'accent' }) => (
        <View
          key={key}
          accessible
          role="group"
          aria-label={spokenLabel(label, valueText, percentText)}
          style={{ rowGap: theme.space[1] }}
        >
          <RevealPlace>
            <View
              style={{
                flexDirection: 'row',
                alignItems: 'center',
                justifyContent: 'space-between',
                columnGap: theme.space[2],
              }}
            >
              <AppText
                variant="label"
                numberOfLines={1}
                style={{ flexShrink: LABEL_SHRINKS_FIRST, minWidth: '25%' }}
              >
                {label}
              </AppText>
              <View
                style={{
                  flexShrink: 1,
                  flexDirection: 'row',
                  flexWrap: 'wrap',
                  alignItems: 'center',
                  justifyContent: 'flex-end',
                  columnGap: theme.space[2],
                }}
              >
                {valueText || valueFull ? (
                  <Figure value={valueText} full={valueFull} variant="label" testID={`bar-value-${key}`} />
                ) : null}
                {percentText ? (
                  <AppText
                    variant="caption"
                    tone="muted"
                    style={{ flexShrink: 1, fontVariant: ['tabular-nums'] }}
                  >
                    {percentText}
                  </AppText>
                ) : null}
              </View>
            </View>
          </RevealPlace>
          {percent == null ? (
            <AppText variant="caption" tone="muted">
              {emptyBarText}
            </AppText>
          ) : (
            <View style={[bar, { overflow: 'hidden', backgroundColor: theme.color.bgSurfaceSunken }]}>
              <View
                testID={`bar-fill-${key}`}
                style={[
                  bar,
                  {
                    width: `${Math.min(100, Math.max(0, percent))}%`,
                    backgroundColor: toneColors(theme, tone).fg,
                  },
                ]}
              />
            </View>
          )}
        </View>
      ))}
    </View>
  );
}
