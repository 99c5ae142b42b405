import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { useTheme } from '../theme';

type ListCaptionProps = {
  text: string;
  /** Given while filters narrow the list. */
  onClear?: () => void;
  clearTestID?: string;
  /** Read out in place of the button's text, where the button clears more than filters. */
  clearLabel?: string;
  /** Of the text. */
  testID?: string;
};

/** Says what a list holds, and takes its filters back. */
export function ListCaption({ text, onClear, clearTestID, clearLabel, testID }: ListCaptionProps) {
  const { space } = useTheme();
  return (
    <View style={[styles.line, { gap: space[3] }]}>
      <AppText
        testID={testID}
        variant="caption"
        tone="muted"
        accessibilityLiveRegion="polite"
        style={styles.text}
      >
        {text}
      </AppText>
      {onClear && <ClearFiltersLink testID={clearTestID} label={clearLabel} onPress={onClear} />}
    </View>
  );
}

type ClearFiltersLinkProps = { onPress: () => void; label?: string; testID?: string };

export const ClearFiltersLink = ({ onPress, label, testID }: ClearFiltersLinkProps) => (
  <Pressable
    testID={testID}
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={12}
    onPress={onPress}
  >
    <AppText variant="label" tone="accent">
      پاک کردن فیلترها
    </AppText>
  </Pressable>
);

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  text: { flexShrink: 1 },
});
