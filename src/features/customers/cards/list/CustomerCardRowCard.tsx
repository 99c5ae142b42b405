/*
 * Draws one counterparty as a card: a head with the name, the code and a button, then a grid with
 * one cell for each column. The caller decides the columns, so the card itself knows no fixed set
 * of fields beyond the name and the code. Each cell shows either a formatted amount or plain text,
 * depending on its field.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { FaIcon } from '@/design/figures/FaIcon';
import { AmountValue } from '@/design/format/AmountValue';
import { useMoneyFormat } from '@/design/format/amountDisplay';
import { FigureText } from '@/design/format/FigureText';
import { amountViewOf, formatCode, MISSING } from '@/design/format/money';
import { RevealPlace } from '@/design/format/RevealPlace';
import { Card } from '@/design/layout/Card';
import { useTheme } from '@/design/theme';
import type { FlatColumn } from '@/frame/tables/columns';
import { DIRECTION } from '@/platform/direction';
import { ToneIcon } from '../ToneIcon';
import type { CustomerCardListRow } from './records';
import { displayValueOf, isMoneyField, nameWithCity, valueLookOf } from './rules';

const TEXTS = { open: 'مشاهده', openLabel: (name: string) => `مشاهدهٔ کارت ${name}` } as const;

/** What matters most of a counterparty. */
const BALANCE_FIELDS: readonly string[] = ['remCreditStr', 'remDebitStr'];

type CustomerCardRowCardProps = {
  row: CustomerCardListRow;
  /**
   * May be empty; the card then consists of its head alone.
   */
  columns: readonly FlatColumn[];
  /**
   * Gets the whole row, since the caller needs both its id and its name to open the card.
   */
  onOpen: (row: CustomerCardListRow) => void;
  testID: string;
};

export function CustomerCardRowCard({ row, columns, onOpen, testID }: CustomerCardRowCardProps) {
  const { color, space } = useTheme();
  // `nameWithCity` gives an empty string, not null, when there is neither name nor city, so `||`
  // is needed here; `??` would leave the heading blank and the button's label without a name.
  const name = nameWithCity(row) || MISSING;
  // Compared with MISSING below, so that a row without a code shows no code line at all.
  const code = formatCode(row.detailCode);
  return (
    <Card testID={testID}>
      <View style={[styles.head, { gap: space[2] }]}>
        <FaIcon name="store" size={20} color={color.accentDefault} />
        <View style={styles.name}>
          <AppText variant="heading5" numberOfLines={2}>
            {name}
          </AppText>
          {code !== MISSING && (
            <AppText variant="caption" tone="muted" {...DIRECTION.ltr} side="start">
              {code}
            </AppText>
          )}
        </View>
        <AppButton
          testID={`${testID}-view`}
          variant="secondary"
          title={TEXTS.open}
          accessibilityLabel={TEXTS.openLabel(name)}
          icon={(content) => <FaIcon name="eye" size={16} color={content} />}
          onPress={() => onOpen(row)}
        />
      </View>
      {columns.length > 0 && (
        <RevealPlace>
          <View style={[styles.values, { columnGap: space[3], rowGap: space[3] }]}>
            {columns.map((column) => (
              <ColumnValue key={column.field} row={row} column={column} testID={testID} />
            ))}
          </View>
        </RevealPlace>
      )}
    </Card>
  );
}

type ColumnValueProps = { row: CustomerCardListRow; column: FlatColumn; testID: string };

/**
 * Shows one field of the row under its header. A money field for which `amountViewOf` gives
 * nothing takes the text path too, so the cell still has a value to show.
 */
function ColumnValue({ row, column: { field, header }, testID }: ColumnValueProps) {
  const { space } = useTheme();
  const { display } = useMoneyFormat();
  // The look depends on the header's words, group name included, not on the field; renamed headers
  // can therefore change icon and colour.
  const { icon, tone } = valueLookOf(header);
  // Column names arrive as plain strings, so the cast is only a promise to the compiler: a field
  // that the row lacks reads as undefined.
  const amount = isMoneyField(field) ? amountViewOf(row[field as keyof CustomerCardListRow]) : null;
  return (
    <View style={[styles.value, { gap: space[2] }]}>
      <ToneIcon name={icon} tone={tone} size={32} />
      <View style={styles.name}>
        <AppText variant="caption" tone="muted" numberOfLines={2}>
          {header}
        </AppText>
        {amount ? (
          <AmountValue
            {...amount}
            testID={`${testID}-amount-${field}`}
            variant={BALANCE_FIELDS.includes(field) ? 'heading4' : undefined}
          />
        ) : (
          <FigureText>{displayValueOf(row, field, display)}</FigureText>
        )}
      </View>
    </View>
  );
}

/**
 * Two cells of 45% fit on a line with 10% left for the gap, while a third would make 135% and
 * wraps. Cells grow to fill the line, but at most to 50%, so a lone last cell keeps to its half.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center' },
  name: { flex: 1, minWidth: 0 },
  values: { flexDirection: 'row', flexWrap: 'wrap' },
  value: { flexDirection: 'row', alignItems: 'center', flexGrow: 1, flexBasis: '45%', maxWidth: '50%' },
});
