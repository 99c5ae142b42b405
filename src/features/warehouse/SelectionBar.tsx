/*
 * Shows how many rows are chosen and offers what can be done with them: print, cancel and, where
 * the caller passes a handler, collect them together. The bar keeps no state of its own: the count
 * and the printing flag come in as props, and a press goes back out through a callback. One
 * disabled flag governs both printing and collecting, while cancelling stays possible even during
 * a print.
 */
import { ActivityIndicator, Pressable, StyleSheet, useWindowDimensions, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { StepsAside } from '@/design/layout/StepsAside';
import { useTheme } from '@/design/theme';

const TEXTS = {
  prompt: 'درخواست‌ها را برای چاپ تجمیعی انتخاب کنید.',
  // The sentence also states the rule that only requisitions with the same origin and destination
  // go together. The bar just says so; it sees a count and cannot check the rows.
  chosen: (count: number) =>
    `${toPersianDigits(count)} مورد انتخاب شد؛ فقط درخواست‌های هم‌مبدا و هم‌مقصد با هم انتخاب می‌شوند.`,
  groupForm: 'جمع‌آوری تجمیعی',
  print: 'چاپ',
  printAll: (count: number) => `چاپ تجمیعی (${toPersianDigits(count)})`,
  cancel: 'لغو انتخاب',
} as const;

/** A button takes no less: with large texts the last one moves to a row of its own. */
const LEAST_WIDTH = 88;

type SelectionBarProps = {
  /** How many rows are chosen. */
  count: number;
  /** With fewer there is nothing to print or to collect together. */
  minToPrint: number;
  printing: boolean;
  onPrint: () => void;
  onCancel: () => void;
  /**
   * Without this handler its button is not drawn, and the remaining ones share the row.
   */
  onGroupForm?: () => void;
};

/** What can be done with the requisitions that are being chosen. */
export function SelectionBar({
  count,
  minToPrint,
  printing,
  onPrint,
  onCancel,
  onGroupForm,
}: SelectionBarProps) {
  const { color, component, space } = useTheme();
  // With minToPrint at 2, a count of 1 disables and a count of 2 enables. A running print disables
  // at any count, so a second one cannot be started from here.
  const disabled = printing || count < minToPrint;
  // The basis follows the text size of the device: 88 at a font scale of 1, 132 at 1.5. Buttons
  // whose bases no longer fit side by side wrap, and flexGrow lets those in a row fill it.
  const share = { flexGrow: 1, flexBasis: LEAST_WIDTH * useWindowDimensions().fontScale };
  return (
    <StepsAside
      testID="selection-bar"
      style={{
        gap: space[2],
        padding: space[3],
        marginBottom: space[3],
        borderWidth: 1,
        borderRadius: component.cardRadius,
        borderColor: color.borderSubtle,
        backgroundColor: color.bgSurface,
        boxShadow: component.cardShadow,
      }}
    >
      <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite">
        {count > 0 ? TEXTS.chosen(count) : TEXTS.prompt}
      </AppText>
      <View style={[styles.row, { gap: space[2] }]}>
        {onGroupForm && (
          <View style={share}>
            <AppButton
              fillsRow
              testID="btn-selection-group-form"
              title={TEXTS.groupForm}
              disabled={disabled}
              onPress={onGroupForm}
            />
          </View>
        )}
        <View style={share}>
          <PrintButton
            title={count > 1 ? TEXTS.printAll(count) : TEXTS.print}
            printing={printing}
            disabled={disabled}
            onPress={onPrint}
          />
        </View>
        <View style={share}>
          <AppButton
            fillsRow
            testID="btn-selection-cancel"
            variant="secondary"
            title={count > 0 ? `${TEXTS.cancel} (${toPersianDigits(count)})` : TEXTS.cancel}
            onPress={onCancel}
          />
        </View>
      </View>
    </StepsAside>
  );
}

type PrintButtonProps = { title: string; printing: boolean; disabled: boolean; onPress: () => void };

/**
 * While printing, the spinner takes the place of the title, so the title is also given as the
 * accessibility label and the button keeps its name for screen readers.
 */
function PrintButton({ title, printing, disabled, onPress }: PrintButtonProps) {
  const { component, controlHeight, space } = useTheme();
  return (
    <Pressable
      testID="btn-selection-print"
      accessibilityRole="button"
      accessibilityLabel={title}
      accessibilityState={{ disabled, busy: printing }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.print,
        {
          minHeight: controlHeight.lg,
          padding: space[2],
          borderRadius: component.buttonRadius,
          borderColor: component.buttonPrimaryBg,
          backgroundColor: pressed ? component.buttonSecondaryHoverBg : 'transparent',
          opacity: disabled ? 0.4 : 1,
        },
      ]}
    >
      {printing ? (
        <ActivityIndicator color={component.buttonPrimaryBg} />
      ) : (
        <AppText variant="label" tone="accent" style={styles.title}>
          {title}
        </AppText>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  print: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  title: { textAlign: 'center' },
});
