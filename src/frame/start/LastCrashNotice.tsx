import { usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { formatJalaliDateTime } from '@/design/format/dates';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { useSheetTurn } from '../update/sheetTurn';
import { type CrashRecord, setCrashScreen, takeLastCrash } from './crashLog';
import { ErrorText } from './ErrorText';
import { useAppRevealed } from './reveal';

const TEXTS = {
  title: 'اپ دفعهٔ قبل با خطا بسته شد',
  advice: 'برای پیدا کردن علت، از این متن عکس بگیرید و برای پشتیبانی بفرستید.',
  close: 'بستن',
} as const;

function momentOf({ at }: CrashRecord): string {
  const { date, time } = formatJalaliDateTime(at);
  return [date, time].filter(Boolean).join(' ');
}

/** Notes which screen is open, and shows once what ended the app the last time. */
export function LastCrashNotice() {
  const theme = useTheme();
  const path = usePathname();
  const isRevealed = useAppRevealed();
  const [crash, setCrash] = useState<CrashRecord | null>(null);
  const [isClosed, setIsClosed] = useState(false);
  const isVisible = useSheetTurn(crash !== null && isRevealed && !isClosed);
  const close = () => setIsClosed(true);

  useEffect(() => setCrashScreen(path), [path]);
  useEffect(() => {
    takeLastCrash().then(setCrash);
  }, []);

  if (!crash) return null;
  return (
    <BottomSheet
      testID="sheet-last-crash"
      visible={isVisible}
      title={TEXTS.title}
      onClose={close}
      footer={<AppButton testID="btn-last-crash-close" title={TEXTS.close} onPress={close} />}
    >
      <AppText tone="secondary">{TEXTS.advice}</AppText>
      <AppText variant="caption" tone="muted">
        {momentOf(crash)}
        {crash.screen && (
          <>
            {' · '}
            <Text {...DIRECTION.ltr}>{crash.screen}</Text>
          </>
        )}
      </AppText>
      <View
        style={{
          padding: theme.space[3],
          borderRadius: theme.radius.md,
          backgroundColor: theme.color.bgSurfaceSunken,
        }}
      >
        <ErrorText testID="last-crash-text">{`${crash.name}: ${crash.message}\n\n${crash.stack}`}</ErrorText>
      </View>
    </BottomSheet>
  );
}
