import { type ErrorBoundaryProps, router, usePathname } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { useTheme } from '@/design/theme';
import { ErrorText } from './ErrorText';

const TEXTS = {
  title: 'مشکلی در نمایش این صفحه پیش آمد',
  advice:
    'کار شما ذخیره شده است. دوباره تلاش کنید یا به خانه برگردید؛ اگر تکرار شد، متن زیر را برای پشتیبانی بفرستید.',
  retry: 'تلاش دوباره',
  home: 'بازگشت به خانه',
} as const;

export function AppErrorScreen({ error, retry }: ErrorBoundaryProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const path = usePathname();
  const [isLeaving, setIsLeaving] = useState(false);
  const drawAgain = useEffectEvent(retry);
  const goHome = () => {
    setIsLeaving(true);
    router.dismissTo('/');
  };

  // Drawn any sooner, the screen that failed would fail once more and take the way home with it.
  useEffect(() => {
    if (isLeaving && path === '/') drawAgain();
  }, [isLeaving, path]);

  return (
    <View
      testID="screen-app-error"
      style={[
        styles.screen,
        {
          gap: theme.space[4],
          padding: theme.space[4],
          paddingTop: insets.top + theme.space[4],
          paddingBottom: insets.bottom + theme.space[4],
          backgroundColor: theme.color.bgCanvas,
        },
      ]}
    >
      <AppText variant="heading3" accessibilityRole="header">
        {TEXTS.title}
      </AppText>
      <AppText tone="secondary">{TEXTS.advice}</AppText>
      <ScrollView
        style={[
          styles.details,
          { borderRadius: theme.radius.md, backgroundColor: theme.color.bgSurfaceSunken },
        ]}
        contentContainerStyle={{ padding: theme.space[3] }}
      >
        <ErrorText testID="app-error-message">{`${error.name}: ${error.message}`}</ErrorText>
      </ScrollView>
      <AppButton testID="btn-app-error-retry" title={TEXTS.retry} onPress={retry} />
      <AppButton testID="btn-app-error-home" variant="secondary" title={TEXTS.home} onPress={goHome} />
    </View>
  );
}

const styles = StyleSheet.create({ screen: { flex: 1 }, details: { flexGrow: 0, maxHeight: 160 } });
