import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { FigureText } from '@/design/format/FigureText';
import { Badge } from '@/design/layout/Badge';
import { type Tone, toneColors, useTheme } from '@/design/theme';
import { balanceTone, isBlank, textOf } from './rules';

type InfoRowProps = {
  label: string;
  value?: string;
  /** The value is being loaded. */
  pending?: boolean;
  /** The colour of the value. */
  tone?: Tone;
  /** Stands after the value, or in its place. */
  children?: ReactNode;
  testID?: string;
};

/** A fact of the card. A long amount goes to a line of its own rather than squeeze its label. */
export function InfoRow({ label, value, pending = false, tone, children, testID }: InfoRowProps) {
  const theme = useTheme();
  return (
    <View testID={testID} style={[styles.row, { columnGap: theme.space[2] }]}>
      <AppText variant="caption" tone="secondary" style={styles.label}>
        {label}
      </AppText>
      {pending ? (
        <Skeleton height={14} width={72} />
      ) : (
        <View style={[styles.value, { gap: theme.space[2] }]}>
          {value !== undefined && (
            <FigureText style={[styles.figure, tone && { color: toneColors(theme, tone).fg }]}>
              {value}
            </FigureText>
          )}
          {children}
        </View>
      )}
    </View>
  );
}

type SideBadgeProps = { type: number | null | undefined; text: string | null | undefined };

/** The side of a balance in the server's words; nothing where it gives none. */
export const SideBadge = ({ type, text }: SideBadgeProps) =>
  isBlank(text) ? null : <Badge label={textOf(text)} tone={balanceTone(type)} />;

type BalanceRowProps = {
  label: string;
  value: string;
  type: number | null | undefined;
  side: string | null | undefined;
  testID?: string;
};

export const BalanceRow = ({ label, value, type, side, testID }: BalanceRowProps) => (
  <InfoRow testID={testID} label={label} value={value}>
    <SideBadge type={type} text={side} />
  </InfoRow>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    minHeight: 28,
  },
  label: { flexGrow: 1, flexShrink: 1 },
  figure: { textAlign: 'end' },
  value: { flexShrink: 1, maxWidth: '100%', flexDirection: 'row', alignItems: 'center' },
});
