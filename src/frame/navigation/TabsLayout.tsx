import { useRouteNode } from 'expo-router/build/Route';
import { Tabs } from 'expo-router/js-tabs';
import { type ComponentType, useState } from 'react';
import { BottomBarHeight } from '@/design/layout/bottomBarHeight';
import { useTheme } from '@/design/theme';
import { countUnread, useMessages } from '../messages/messages';
import { OnboardingGate } from '../onboarding/OnboardingGate';
import { PasswordSetupGate } from '../password/PasswordSetupGate';
import { useAppRevealed } from '../start/reveal';
import { fa } from '../start/texts';
import { AppUpdateSheet } from '../update/AppUpdateSheet';
import { useAppUpdate } from '../update/appVersion';
import { WhatsNewSheet } from '../update/WhatsNewSheet';
import { AppHeader } from './AppHeader';
import { type BarCounts, BottomBar } from './BottomBar';
import { AssistantOfferedContext } from './bottomBar';
import { MENU_CATALOGUE, pathOf } from './menuCatalogue';

/** Of the tabs that the menu has no entry for, or another title. */
const TITLES: Readonly<Record<string, string>> = {
  index: fa.tabs.home,
  products: fa.tabs.products,
  orders: fa.tabs.orders,
  assistant: fa.tabs.assistant,
  more: fa.tabs.more,
  warehouse: 'انبار',
  'customer-card-detail': 'کارت طرف حساب',
  'credit-management': 'مدیریت اعتبارات',
  onboarding: 'راه‌اندازی اولیه سیستم',
  'settings-password': 'تغییر رمز عبور',
  'release-notes': 'تغییرات نسخه‌ها',
  profile: 'پروفایل کاربری',
  notifications: fa.tabs.notifications,
};

/** The title of a tab screen, by its route; the app's own bar and header don't draw it. */
const titleOf = (route: string): string =>
  TITLES[route] ?? MENU_CATALOGUE.find((entry) => pathOf(entry) === `/${route}`)?.title ?? fa.app.name;

type TabsLayoutProps = {
  counts: BarCounts;
  /** Open by themselves over the tabs, later ones above earlier ones; not while they are blocked. */
  overlays: readonly ComponentType<{ blocked: boolean }>[];
  hasAssistant: boolean;
};

export function TabsLayout({ counts, overlays, hasAssistant }: TabsLayoutProps) {
  const { color } = useTheme();
  const [barHeight, setBarHeight] = useState(0);
  const { data: messages = [] } = useMessages();
  const update = useAppUpdate();
  const isRevealed = useAppRevealed();
  // The navigator shows only screens that are named to it: all that have a route file in the group.
  const screens = useRouteNode()?.children ?? [];
  return (
    <AssistantOfferedContext value={hasAssistant}>
      <AppHeader unread={countUnread(messages)} />
      <BottomBarHeight value={barHeight}>
        <Tabs
          backBehavior="history"
          // Hidden screens keep their state and ask for nothing; whoever comes back reads what has grown stale.
          activityEnabled
          tabBar={() => <BottomBar counts={counts} onHeight={setBarHeight} />}
          // Seen while a screen has nothing to show yet.
          screenOptions={{ headerShown: false, sceneStyle: { backgroundColor: color.bgCanvas } }}
        >
          {screens.map(({ route }) => (
            <Tabs.Screen key={route} name={route} options={{ title: titleOf(route) }} />
          ))}
        </Tabs>
      </BottomBarHeight>
      {isRevealed && (
        <>
          <AppUpdateSheet />
          <WhatsNewSheet />
        </>
      )}
      <OnboardingGate />
      <PasswordSetupGate />
      {isRevealed &&
        overlays.map((Overlay, index) => <Overlay key={index} blocked={update.kind === 'forced'} />)}
    </AssistantOfferedContext>
  );
}
