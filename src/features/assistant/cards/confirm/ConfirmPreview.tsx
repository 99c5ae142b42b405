/*
 * Draws what a request would do, from top to bottom: receipt fields, the lines of each store, the
 * total, warnings and the outcome. A part whose data is missing is left out, so one component
 * serves every kind of request. It keeps no state and decides nothing. Amounts in rial pass
 * through `isKnown` before `rial` formats them, so that a missing amount never reaches the
 * formatter.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney } from '@/design/format/money';
import { isolated, withRial } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { qtyText } from '../../chat/cartLines';
import type { ConfirmLine, ConfirmPreview as Preview } from '../../protocol/records';

const TEXTS = {
  total: 'جمع کل',
  suggested: 'پیشنهادی',
  laterPrice: 'در پنل تعیین می‌شود',
} as const;

const rial = (amount: number) => withRial(formatMoney(amount));
/**
 * Only null and undefined count as missing. A total of 0 is known and is drawn as an amount, where
 * a plain truth test would drop it.
 */
const isKnown = <Value,>(value: Value | null | undefined): value is Value =>
  value !== null && value !== undefined;

/** What would be done. */
export function ConfirmPreview({ preview, isDimmed }: { preview: Preview; isDimmed: boolean }) {
  const { color, radius, space } = useTheme();
  return (
    <>
      {preview.kind === 'receipt' && <ReceiptFields {...preview} />}
      {preview.stores?.map(({ title, lines }, index) => (
        <View key={index} style={[{ gap: space[2] }, isDimmed && styles.dimmed]}>
          {!!title && (
            <AppText variant="label" tone="secondary">
              {title}
            </AppText>
          )}
          {lines?.map((line, at) => (
            <LineRow key={at} {...line} />
          ))}
        </View>
      ))}
      {isKnown(preview.total_rial) && (
        <View style={[styles.total, { gap: space[2] }]}>
          <AppText variant="label">{TEXTS.total}</AppText>
          <FigureText>{rial(preview.total_rial)}</FigureText>
        </View>
      )}
      {preview.warnings?.map((warning, index) => (
        <View
          key={index}
          style={{ padding: space[2], borderRadius: radius.md, backgroundColor: color.statusWarningBg }}
        >
          <AppText variant="caption" style={{ color: color.statusWarningText }}>
            {warning}
          </AppText>
        </View>
      ))}
      {!!preview.outcome && (
        <AppText variant="caption" tone="secondary">
          {preview.outcome}
        </AppText>
      )}
    </>
  );
}

/**
 * Empty values are dropped after the list is built, so a missing account leaves no row. An amount
 * of 0 still gets one, as it has become text by then. Labels double as keys, so they must differ
 * from one another.
 */
function ReceiptFields(preview: Preview) {
  const fields = [
    ['مشتری', preview.counterparty],
    ['حساب', preview.account],
    [preview.number_label || 'شماره', preview.number && isolated(toPersianDigits(preview.number))],
    ['تاریخ', preview.date && toPersianDigits(preview.date)],
    ['مبلغ', isKnown(preview.amount_rial) ? rial(preview.amount_rial) : null],
    ['شرح', preview.description],
  ] as const;
  return (
    <View>
      {fields.map(([label, value]) => !!value && <FactRow key={label} label={label} value={String(value)} />)}
    </View>
  );
}

function LineRow(line: ConfirmLine) {
  const { space } = useTheme();
  const { unit_price_rial: price, line_total_rial: total } = line;
  const figures = [
    `${qtyText(line.qty)} عدد`,
    isKnown(price) ? rial(price) : TEXTS.laterPrice,
    ...(isKnown(total) ? [`جمع ${rial(total)}`] : []),
  ];
  return (
    <View>
      <View style={[styles.name, { gap: space[2] }]}>
        <AppText numberOfLines={2} style={styles.text}>
          {line.name}
        </AppText>
        {line.price_source === 'suggested' && <Badge tone="info" label={TEXTS.suggested} />}
      </View>
      {!!line.part_number && (
        <AppText variant="caption" tone="muted" side="start">
          {isolated(line.part_number)}
        </AppText>
      )}
      <AppText variant="caption" tone="secondary">
        {figures.join(' · ')}
      </AppText>
    </View>
  );
}

/**
 * `dimmed` goes on the store groups alone, so total, warnings and outcome stay at full strength.
 * `text` may shrink, which lets a long name wrap beside the badge instead of pushing it out of the
 * row.
 */
const styles = StyleSheet.create({
  dimmed: { opacity: 0.6 },
  total: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between' },
  name: { flexDirection: 'row', alignItems: 'center' },
  text: { flexShrink: 1 },
});
