/*
 * Draws the app's text button in three variants, with an optional icon on either side of the
 * title. `buttonColors` turns the theme, the variant and the disabled flag into one set of
 * colours, which the border, background, title, icon and spinner share. Disabled and loading are
 * kept apart: the first changes the colours and blocks the press in `Pressable`, the second keeps
 * the colours and drops the tap in the handler.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, Pressable, StyleSheet } from 'react-native';
import { AppText } from '../AppText';
import { type Theme, useTheme } from '../theme';

export type AppButtonVariant = 'primary' | 'secondary' | 'danger';

export type AppButtonProps = {
  title: string;
  onPress: () => void;
  testID?: string;
  variant?: AppButtonVariant;
  /** Shows a spinner in place of the content and ignores taps. */
  loading?: boolean;
  disabled?: boolean;
  accessibilityLabel?: string;
  /** Draws the icon in the colour that it is given. */
  icon?: (color: string) => ReactNode;
  iconAfter?: boolean;
  /** Makes it as high as the button beside it, whose title may take more lines. */
  fillsRow?: boolean;
};

/**
 * `content` colours whatever is inside the button: title, icon or spinner.
 */
type ButtonColors = { rest: string; pressed: string; border: string; content: string };

function buttonColors(
  { color, component }: Theme,
  variant: AppButtonVariant,
  disabled: boolean,
): ButtonColors {
  // Comes before the variant, so a disabled danger button looks like any other disabled one. Rest
  // and pressed are equal, which leaves no press effect.
  if (disabled) {
    return {
      rest: component.buttonDisabledBg,
      pressed: component.buttonDisabledBg,
      border: component.buttonDisabledBorder,
      content: component.buttonDisabledFg,
    };
  }
  switch (variant) {
    case 'primary':
      return {
        rest: component.buttonPrimaryBg,
        pressed: component.buttonPrimaryActiveBg,
        border: component.buttonPrimaryBg,
        content: component.buttonPrimaryFg,
      };
    // Rests on the same background as the secondary button; the border, the content and the
    // pressed state carry the danger colours.
    case 'danger':
      return {
        rest: component.buttonSecondaryBg,
        pressed: color.statusDangerBg,
        border: color.statusDangerBorder,
        content: color.statusDangerText,
      };
    // `secondary` has no case of its own and lands here.
    default:
      return {
        rest: component.buttonSecondaryBg,
        pressed: component.buttonSecondaryHoverBg,
        border: component.buttonSecondaryBorder,
        content: component.buttonSecondaryFg,
      };
  }
}

export function AppButton({
  title,
  onPress,
  testID,
  variant = 'primary',
  loading = false,
  disabled = false,
  accessibilityLabel = title,
  icon,
  iconAfter = false,
  fillsRow = false,
}: AppButtonProps) {
  const theme = useTheme();
  // `loading` is not passed on, so a busy button keeps the colours of its variant.
  const colors = buttonColors(theme, variant, disabled);
  return (
    <Pressable
      testID={testID}
      onPress={() => {
        // `Pressable` is not disabled while loading and still reports taps, so this check is what
        // stops a second submit. The pressed background is held back for the same reason: a tap
        // without effect should not look accepted.
        if (!loading) onPress();
      }}
      disabled={disabled}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled, busy: loading }}
      style={({ pressed }) => [
        styles.button,
        fillsRow && styles.filling,
        {
          minHeight: theme.controlHeight.lg,
          paddingHorizontal: theme.controlPaddingInline.lg,
          paddingVertical: theme.space[2],
          borderRadius: theme.component.buttonRadius,
          gap: theme.space[2],
          borderColor: colors.border,
          backgroundColor: pressed && !loading ? colors.pressed : colors.rest,
        },
      ]}
    >
      {loading ? (
        <ActivityIndicator color={colors.content} />
      ) : (
        <>
          {!iconAfter && icon?.(colors.content)}
          <AppText variant="label" style={[styles.title, { color: colors.content }]}>
            {title}
          </AppText>
          {iconAfter && icon?.(colors.content)}
        </>
      )}
    </Pressable>
  );
}

/**
 * `flexGrow` works along the parent's main axis, so `filling` adds height only inside a column.
 * `flexShrink` lets a long title wrap and leaves room for the icon.
 */
const styles = StyleSheet.create({
  button: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  filling: { flexGrow: 1 },
  title: { flexShrink: 1, textAlign: 'center' },
});
