import type { ReactNode } from 'react';
import { View } from 'react-native';
import { AppText } from '../AppText';
import { RevealPlace } from '../format/RevealPlace';
import { useTheme } from '../theme';
import { Figure } from './Figure';
import { spokenLabel } from './spoken';

export type RankedRow = {
  key: string;
  /** A short text in a pill, as a rule the rank. */
  lead?: string;
  title: string;
  subtitle?: string;
  /** Gives the subtitle all the lines that it needs, in place of two. */
  wholeSubtitle?: boolean;
  value?: string;
  /** The full amount, which a tap on the value reveals. */
  valueFull?: string;
  valueNote?: string;
  trailing?: ReactNode;
  /** What a screen reader says of `trailing`. */
  trailingText?: string | null;
};

/** Rows of a title and its figure, in the order given. */
export function RankedList({ rows, testID }: { rows: readonly RankedRow[]; testID?: string }) {
  const theme = useTheme();
  return (
    <View testID={testID}>
      {rows.map(({ key, lead, title, subtitle, value, valueFull, valueNote, ...row }, place) => (
        <View
          key={key}
          accessible
          role="group"
          aria-label={spokenLabel(lead, title, subtitle, value, valueNote, row.trailingText)}
          style={{
            rowGap: theme.space[2],
            paddingVertical: theme.space[3],
            borderTopWidth: place ? 1 : 0,
            borderColor: theme.color.borderSubtle,
          }}
        >
          <RevealPlace>
            <View style={{ flexDirection: 'row', alignItems: 'center', columnGap: theme.space[3] }}>
              {lead ? (
                <View
                  style={{
                    minWidth: 28,
                    height: 28,
                    alignItems: 'center',
                    justifyContent: 'center',
                    paddingHorizontal: theme.space[1],
                    borderRadius: theme.radius.full,
                    backgroundColor: theme.color.accentSubtle,
                  }}
                >
                  <AppText variant="caption" style={{ color: theme.color.accentDefault }}>
                    {lead}
                  </AppText>
                </View>
              ) : null}
              <View style={{ flex: 1, minWidth: '30%' }}>
                <AppText variant="label" numberOfLines={1}>
                  {title}
                </AppText>
                {subtitle ? (
                  <AppText variant="caption" tone="muted" numberOfLines={row.wholeSubtitle ? undefined : 2}>
                    {subtitle}
                  </AppText>
                ) : null}
              </View>
              <View style={{ flexShrink: 1, alignItems: 'flex-end' }}>
                {value || valueFull ? (
                  <Figure value={value} full={valueFull} variant="label" testID={`ranked-value-${key}`} />
                ) : null}
                {valueNote ? (
                  <AppText variant="caption" tone="muted">
                    {valueNote}
                  </AppText>
                ) : null}
                {/* A badge aligns itself to the start of its parent: this view keeps it at the end of the row. */}
                {row.trailing ? <View style={{ maxWidth: '100%' }}>{row.trailing}</View> : null}
              </View>
            </View>
          </RevealPlace>
        </View>
      ))}
    </View>
  );
}
