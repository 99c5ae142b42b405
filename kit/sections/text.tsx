import { AppText, type AppTextTone } from '@/design/AppText';
import { MdiIcon } from '@/design/MdiIcon';
import { type TextVariant, useTheme } from '@/design/theme';

const TONES: AppTextTone[] = ['primary', 'secondary', 'muted', 'accent', 'danger'];

export function TextSection() {
  const theme = useTheme();
  return (
    <>
      {(Object.keys(theme.text) as TextVariant[]).map((variant) => (
        <AppText key={variant} variant={variant}>
          فروشگاه نمونه ۱۲۳ ({variant})
        </AppText>
      ))}
      {TONES.map((tone) => (
        <AppText key={tone} tone={tone}>
          رنگ متن {tone}
        </AppText>
      ))}
      <MdiIcon name="home" color={theme.color.accentDefault} />
    </>
  );
}
