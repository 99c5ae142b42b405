/*
 * Draws what the user is told about receipt photos: those that wait for the next message, the
 * stage of one on its way and the offer to retry one that did not arrive. The components keep no
 * state of their own. They render what they are given and report presses through callbacks, so a
 * row goes only when the caller passes other props.
 */
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { SheetActions } from '@/design/sheets/SheetActions';
import { toneColors, useTheme } from '@/design/theme';
import type { ReadCode } from '../../protocol/records';
import { codesText } from '../../receipts/receiptView';
import { type ReceiptStage, receiptStageText } from './receiptStage';

type PendingReceiptsProps = {
  /**
   * Their order gives the numbers that are shown. They follow the place and not the photo: once
   * the first of three is removed, the second becomes number 1.
   */
  ids: readonly string[];
  /**
   * By the id of the photo. One without an entry simply adds no codes.
   */
  codes: ReadonlyMap<string, readonly ReadCode[]>;
  onRemove: (id: string) => void;
};

/** The photos that go with the next message, and the codes that were read on them. */
export function PendingReceipts({ ids, codes, onRemove }: PendingReceiptsProps) {
  const { color, controlHeight, radius, space } = useTheme();
  if (!ids.length) return null;
  // Goes by `ids` and not by the map, so the codes of a removed photo vanish even if the map still
  // holds them. With `ids` of `a` and `b` and two codes for `b` alone, those two are shown.
  const read = ids.flatMap((id) => codes.get(id) ?? []);
  return (
    <>
      <View testID="assistant-receipts" style={[styles.strip, { gap: space[2] }]}>
        {ids.map((id, index) => (
          <Pressable
            key={id}
            testID={`assistant-receipt-${index}`}
            accessibilityRole="button"
            accessibilityLabel={`حذف عکس رسید ${toPersianDigits(index + 1)}`}
            hitSlop={4}
            onPress={() => onRemove(id)}
            style={[
              styles.chip,
              {
                minHeight: controlHeight.sm,
                paddingHorizontal: space[3],
                borderRadius: radius.full,
                borderColor: color.borderDefault,
                backgroundColor: color.bgSurface,
              },
            ]}
          >
            <AppText variant="caption">{`🧾 عکس رسید ${toPersianDigits(index + 1)} ✕`}</AppText>
          </Pressable>
        ))}
      </View>
      {read.length > 0 && (
        <AppText
          testID="assistant-receipt-codes"
          variant="caption"
          tone="secondary"
          accessibilityLiveRegion="polite"
        >
          {codesText(read)}
        </AppText>
      )}
    </>
  );
}

/**
 * The polite live region lets a screen reader announce each new stage without cutting off what it
 * is saying.
 */
export function StageLine({ stage }: { stage: ReceiptStage }) {
  const { color, space } = useTheme();
  return (
    <View
      testID="assistant-receipt-stage"
      accessibilityLiveRegion="polite"
      style={[styles.line, { gap: space[2] }]}
    >
      <ActivityIndicator size="small" color={color.accentDefault} />
      <AppText variant="caption" tone="secondary" style={styles.text}>
        {receiptStageText(stage)}
      </AppText>
    </View>
  );
}

/**
 * `busy` blocks only another attempt; the photo can still be dropped meanwhile.
 */
type UnsentReceiptProps = { message: string; busy: boolean; onSend: () => void; onDrop: () => void };

/** A photo that has not arrived. */
export function UnsentReceipt({ message, busy, onSend, onDrop }: UnsentReceiptProps) {
  // Kept whole, because `toneColors` takes the theme itself and not single values of it.
  const theme = useTheme();
  const { fg, bg, border } = toneColors(theme, 'warning');
  const { radius, space } = theme;
  return (
    <View
      testID="assistant-low-quality"
      style={[
        styles.offer,
        {
          gap: space[2],
          padding: space[3],
          borderRadius: radius.lg,
          borderColor: border,
          backgroundColor: bg,
        },
      ]}
    >
      <AppText accessibilityLiveRegion="polite" style={{ color: fg }}>
        {message}
      </AppText>
      <SheetActions
        equal
        primary={{
          testID: 'btn-receipt-force',
          variant: 'secondary',
          title: 'باز هم امتحان کن',
          disabled: busy,
          onPress: onSend,
        }}
        secondary={{ testID: 'btn-receipt-force-cancel', title: 'انصراف', onPress: onDrop }}
      />
    </View>
  );
}

/**
 * `flexShrink` lets a long stage text wrap beside the spinner instead of running out of the row,
 * and `flexWrap` moves chips that do not fit to the next line.
 */
const styles = StyleSheet.create({
  strip: { flexDirection: 'row', flexWrap: 'wrap' },
  chip: { borderWidth: 1, justifyContent: 'center' },
  line: { flexDirection: 'row', alignItems: 'center' },
  text: { flexShrink: 1 },
  offer: { borderWidth: 1 },
});
