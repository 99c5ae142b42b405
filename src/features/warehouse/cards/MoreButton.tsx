import { Pressable, StyleSheet } from 'react-native';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';

/** The room that the button takes from the top row of a card that it lies upon. */
export const MORE_SIZE = 32;

type MoreButtonProps = {
  label: string;
  onPress: () => void;
  /** Lies upon the end of a card's top row: a button can't stand inside of another one. */
  onCard?: boolean;
  testID: string;
};

/** Opens what can be done with a row. */
export function MoreButton({ label, onPress, onCard = false, testID }: MoreButtonProps) {
  const { color, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        onCard && [styles.onCard, { top: space[2], end: space[1] }],
        { opacity: pressed ? 0.5 : 1 },
      ]}
    >
      <MdiIcon name="dots-vertical" size={22} color={color.textSecondary} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { width: MORE_SIZE, height: MORE_SIZE, alignItems: 'center', justifyContent: 'center' },
  onCard: { position: 'absolute' },
});
