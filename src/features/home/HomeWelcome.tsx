/*
 * Greets a user for whom there is no dashboard and offers buttons to screens from the user's own
 * menus. The shortcuts are worked out from the menu catalogue and the user's menus on each render,
 * and a press hands the entry to the shared menu navigation. Without shortcuts only the text is
 * left, worded to point to the tabs instead.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useAccess } from '@/core/session/access';
import { AppText } from '@/design/AppText';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { MENU_CATALOGUE } from '@/frame/navigation/menuCatalogue';
import { openMenuRoute } from '@/frame/navigation/menuRoutes';
import { homeShortcutsOf } from './shortcuts';

/**
 * The two long texts differ in what they promise: one speaks of the pages below, so it may be used
 * only when there are buttons to go with it.
 */
const TEXTS = {
  title: 'خوش آمدید',
  withShortcuts:
    'برای نقش شما داشبوردی در صفحهٔ خانه تعریف نشده است. برای شروع یکی از صفحه‌های زیر را باز کنید یا از بخش «بیشتر» استفاده کنید.',
  withoutShortcuts:
    'برای نقش شما داشبوردی در صفحهٔ خانه تعریف نشده است. از تب‌های پایین یا بخش «بیشتر» به امکانات دسترسی دارید.',
  shortcuts: 'میان‌برهای منو',
} as const;

/** Greets a user without a dashboard, with ways into the screens of the user's own menus. */
export function HomeWelcome({ header }: { header?: ReactNode }) {
  const theme = useTheme();
  // HomeTab draws this only once the rights are ready, so a short list here isn't one that is
  // still loading.
  const { menus } = useAccess();
  // Both the wording and the block of buttons hang on the length of this one list, so they can't
  // disagree.
  const shortcuts = homeShortcutsOf(MENU_CATALOGUE, menus);
  return (
    <Screen testID="screen-home-welcome" insetTop={false}>
      {header}
      <Card title={TEXTS.title}>
        <AppText tone="secondary">
          {shortcuts.length > 0 ? TEXTS.withShortcuts : TEXTS.withoutShortcuts}
        </AppText>
        {shortcuts.length > 0 && (
          <View
            testID="home-welcome-shortcuts"
            accessibilityLabel={TEXTS.shortcuts}
            style={[styles.shortcuts, { gap: theme.space[2] }]}
          >
            {shortcuts.map((entry) => (
              <Pressable
                key={entry.key}
                testID={`home-shortcut-${entry.key}`}
                accessibilityRole="button"
                accessibilityLabel={entry.title}
                onPress={() => openMenuRoute(entry)}
                style={({ pressed }) => [
                  styles.shortcut,
                  {
                    gap: theme.space[2],
                    padding: theme.space[3],
                    borderRadius: theme.radius.lg,
                    borderColor: theme.color.borderSubtle,
                    backgroundColor: pressed ? theme.color.bgSurfaceSunken : theme.color.bgSurface,
                  },
                ]}
              >
                <MdiIcon name={entry.icon} size={22} color={theme.color.accentDefault} />
                <AppText variant="label" numberOfLines={2} style={styles.title}>
                  {entry.title}
                </AppText>
              </Pressable>
            ))}
          </View>
        )}
      </Card>
    </Screen>
  );
}

/**
 * A basis of 45% fits two buttons in a row and leaves room for the gap, while a third would need
 * 135% and wraps. `flexGrow` then fills the row, so with three shortcuts the last one spans the
 * full width. `flex: 1` on the title keeps long names inside the button, beside the icon.
 */
const styles = StyleSheet.create({
  shortcuts: { flexDirection: 'row', flexWrap: 'wrap' },
  shortcut: { flexBasis: '45%', flexGrow: 1, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  title: { flex: 1 },
});
