import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { useTheme } from '@/design/theme';

type LevelCaptionProps = {
  /** How much the list holds. */
  text: string;
  /** Chooses the order of the list. */
  before?: ReactNode;
  /** Makes a file of it. */
  after?: ReactNode;
};

export function LevelCaption({ text, before, after }: LevelCaptionProps) {
  const { controlHeight, space } = useTheme();
  return (
    <View style={[styles.line, { gap: space[3], minHeight: controlHeight.md }]}>
      {before}
      <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite" style={styles.text}>
        {text}
      </AppText>
      {after}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  text: { flex: 1 },
});
