import { useRouter } from 'expo-router';
import { Pressable, StyleSheet, View } from 'react-native';
import { appConfig } from '@/core/config';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { backToMore } from '../navigation/menuRoutes';
import { fa } from '../start/texts';
import { RELEASE_NOTES_TITLE } from './ReleaseNotesScreen';

const ENVIRONMENTS = new Map([
  ['dev', 'توسعه'],
  ['test', 'آزمایشی'],
  ['demo', 'نمایشی'],
  ['production', 'عملیاتی'],
]);

const CHANNELS = new Map([
  ['bazaar', 'کافه‌بازار'],
  ['myket', 'مایکت'],
  ['direct', 'مستقیم'],
]);

const { version, buildId, appEnv, installChannel } = appConfig;

const DETAILS = [
  { key: 'version', label: fa.more.version, value: toPersianDigits(version) },
  { key: 'build', label: 'شماره بیلد', value: toPersianDigits(buildId) || '—' },
  { key: 'environment', label: fa.more.environment, value: ENVIRONMENTS.get(appEnv) ?? appEnv },
  { key: 'channel', label: 'کانال نصب', value: CHANNELS.get(installChannel) ?? installChannel },
];

export function AboutScreen() {
  const router = useRouter();
  const { color, radius, space } = useTheme();
  return (
    <>
      <ScreenHeader testID="header-about" title={fa.about.title} belowAppHeader onBack={backToMore} />
      <Screen testID="screen-about" insetTop={false}>
        <Card testID="card-about-intro">
          {[fa.about.intro, fa.about.intro2, fa.about.intro3].map((paragraph) => (
            <AppText key={paragraph} variant="label" tone="secondary">
              {paragraph}
            </AppText>
          ))}
        </Card>
        <Card testID="card-about-details" title={fa.about.details}>
          <View style={{ marginBottom: -space[3] }}>
            {DETAILS.map(({ key, label, value }, index) => (
              <View
                key={key}
                testID={`about-${key}`}
                style={[
                  styles.row,
                  { gap: space[3], paddingVertical: space[3], borderColor: color.borderDefault },
                  index > 0 && styles.divided,
                ]}
              >
                <AppText variant="label" tone="muted">
                  {label}
                </AppText>
                <AppText variant="label" style={styles.value}>
                  {value}
                </AppText>
              </View>
            ))}
          </View>
        </Card>
        <Pressable
          testID="btn-about-release-notes"
          accessibilityRole="button"
          accessibilityLabel={RELEASE_NOTES_TITLE}
          onPress={() => router.push('/release-notes')}
          style={({ pressed }) => [
            styles.row,
            styles.link,
            {
              gap: space[3],
              padding: space[4],
              borderRadius: radius.lg,
              borderColor: color.borderSubtle,
              backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
            },
          ]}
        >
          <MdiIcon name="history" size={22} color={color.accentDefault} />
          <AppText variant="label" style={styles.linkTitle}>
            {RELEASE_NOTES_TITLE}
          </AppText>
          <MdiIcon name="chevron-left" size={22} color={color.textMuted} />
        </Pressable>
      </Screen>
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  divided: { borderTopWidth: StyleSheet.hairlineWidth },
  value: { flexShrink: 1, marginStart: 'auto', fontVariant: ['tabular-nums'] },
  link: { borderWidth: 1 },
  linkTitle: { flex: 1 },
});
