import { Text, type TextProps } from 'react-native';
import { DIRECTION } from '@/platform/direction';
import { type TextVariant, type Theme, useTheme } from './theme';

export type AppTextTone = 'primary' | 'secondary' | 'muted' | 'accent' | 'danger' | 'onAccent';

const TONE_COLOR = {
  primary: 'textPrimary',
  secondary: 'textSecondary',
  muted: 'textMuted',
  accent: 'textLink',
  danger: 'statusDangerText',
  onAccent: 'textOnAccent',
} as const satisfies Record<AppTextTone, keyof Theme['color']>;

export type AppTextProps = TextProps & { variant?: TextVariant; tone?: AppTextTone };

export function AppText({
  variant = 'body',
  tone = 'primary',
  style,
  textBreakStrategy = 'simple',
  ...rest
}: AppTextProps) {
  const theme = useTheme();
  return (
    <Text
      {...DIRECTION.rtl}
      {...rest}
      textBreakStrategy={textBreakStrategy}
      style={[theme.text[variant], { color: theme.color[TONE_COLOR[tone]] }, style]}
    />
  );
}
