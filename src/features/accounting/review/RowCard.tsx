/*
 * Draws one row of the review as a card, and the totals of a list as a sunken card. Both pass
 * their amounts through Field, so an amount gets the same weight and colour in either place. The
 * colour depends on the name of the field and on the number read back from its shown text. RowCard
 * is a button only when it is given an onPress.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { Card } from '@/design/layout/Card';
import { FactRow } from '@/design/text/FactRow';
import { type Tone, useTheme } from '@/design/theme';
import type { FlatColumn, TableRow } from '@/frame/tables/columns';
import { DIRECTION } from '@/platform/direction';
import { amountValueOf, cellText, isAmountField, type TotalLine } from './cells';

/**
 * The value comes in as it is shown, in TotalsCard with Persian digits, so amountValueOf has to
 * read those as well.
 */
function amountToneOf(field: string, value: string): Tone | undefined {
  const amount = amountValueOf(value);
  // A zero stays uncoloured on either side, so colour marks only columns that hold an amount.
  if (amount === 0) return undefined;
  switch (field) {
    case 'debitStr':
    case 'remDebitStr':
      return 'danger';
    case 'creditStr':
    case 'remCreditStr':
      return 'success';
    // The one field here whose sign decides: -500 is shown as danger, while 500 keeps the plain
    // colour.
    case 'runningBalance_ScopedStr':
      return amount < 0 ? 'danger' : undefined;
    default:
      return undefined;
  }
}

type FieldProps = {
  label: string;
  value: string;
  /** Gives an amount its colour. */
  field: string;
};

/**
 * The field name is taken out before the rest is spread, as it only selects the style and isn't
 * meant for FactRow.
 */
const Field = ({ field, ...fact }: FieldProps) => (
  <FactRow
    {...fact}
    variant={isAmountField(field) ? 'label' : 'body'}
    tone={amountToneOf(field, fact.value)}
  />
);

type RowCardProps = {
  title: string;
  subtitle?: string;
  columns: readonly FlatColumn[];
  row: TableRow;
  selected?: boolean;
  /**
   * Without it the card is a plain view with the same test ID and label.
   */
  onPress?: () => void;
  accessibilityLabel: string;
  testID: string;
  /** Stands under the title. */
  badges?: ReactNode;
  /** Stands under the content, outside its button. */
  footer?: ReactNode;
};

/** A row of the review, whatever its level. */
export function RowCard({
  title,
  subtitle,
  columns,
  row,
  selected = false,
  onPress,
  accessibilityLabel,
  testID,
  badges,
  footer,
}: RowCardProps) {
  const { color, space } = useTheme();
  // Built once and placed in either the pressable or the plain view, so both kinds of card look
  // the same. An empty title is replaced by MISSING, and an empty subtitle is left out.
  const content = (
    <>
      <View style={[styles.head, { gap: space[3] }]}>
        <AppText variant="label" numberOfLines={2} style={styles.title}>
          {title || MISSING}
        </AppText>
        {!!subtitle && (
          <AppText variant="caption" tone="muted" {...DIRECTION.ltr}>
            {subtitle}
          </AppText>
        )}
      </View>
      {badges}
      <View>
        {columns.map((column) => (
          <Field
            key={column.field}
            label={column.header}
            value={cellText(row, column)}
            field={column.field}
          />
        ))}
      </View>
    </>
  );
  // The footer stands beside the pressable, not in it. A button there keeps its own press and
  // isn't nested in the button of the card.
  return (
    <View style={{ paddingBottom: space[3] }}>
      <Card background={selected ? color.accentSubtle : undefined}>
        {onPress ? (
          <Pressable
            testID={testID}
            accessibilityRole="button"
            accessibilityLabel={accessibilityLabel}
            accessibilityState={{ selected }}
            onPress={onPress}
            style={({ pressed }) => [{ gap: space[2] }, pressed && styles.pressed]}
          >
            {content}
          </Pressable>
        ) : (
          <View testID={testID} accessibilityLabel={accessibilityLabel} style={{ gap: space[2] }}>
            {content}
          </View>
        )}
        {footer}
      </Card>
    </View>
  );
}

/** What the service has summed up over the whole list. */
export function TotalsCard({ totals, testID }: { totals: readonly TotalLine[]; testID: string }) {
  // The hook comes before the early return, so it runs at every render.
  const { color } = useTheme();
  // With no totals, for example before the first reply, no empty card is left behind.
  if (!totals.length) return null;
  return (
    <Card testID={testID} background={color.bgSurfaceSunken}>
      <View>
        {totals.map(({ field, label, value }) => (
          <Field key={field} label={label} value={toPersianDigits(value)} field={field} />
        ))}
      </View>
    </Card>
  );
}

/**
 * A long title shrinks and wraps, up to two lines, instead of pushing the subtitle out of the
 * card.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  title: { flexShrink: 1 },
  pressed: { opacity: 0.7 },
});
