/*
 * Gives `Pressable` the look of a card, with a sunken background while pressed and half the
 * opacity while disabled. The caller's `style` comes last and so overrides these values.
 */
import { Pressable, type PressableProps, type StyleProp, type ViewStyle } from 'react-native';
import { useTheme } from '../theme';

/**
 * `Pressable` also accepts a function as its style; that form is excluded because the value goes
 * into an array here.
 */
type PressableCardProps = Omit<PressableProps, 'style'> & { style?: StyleProp<ViewStyle> };

/** A card that is one large button. */
export function PressableCard({ style, disabled, ...pressable }: PressableCardProps) {
  const { color, component, space } = useTheme();
  return (
    <Pressable
      {...pressable}
      disabled={disabled}
      style={({ pressed }) => [
        {
          padding: space[3],
          borderWidth: 1,
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
          opacity: disabled ? 0.5 : 1,
        },
        style,
      ]}
    />
  );
}
