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
import { type BarBadges, BottomBar } from './BottomBar';
import { AssistantOfferedContext } from './bottomBar';

/** The titles of the tab screens, by route; the app's own bar and header don't draw them. */
const TAB_TITLES: Readonly<Record<string, string>> = {
  index: fa.tabs.home,
  products: fa.tabs.products,
  orders: fa.tabs.orders,
  assistant: fa.tabs.assistant,
  more: fa.tabs.more,
  'reports-receivables': 'پیگیری مطالبات',
  'reports-debts': 'بدهی‌ها',
  'warehouse-cardex': 'کاردکس کالا',
  warehouse: 'انبار',
  'customer-card': 'کارت حساب طرف مقابل',
  'customer-card-detail': 'کارت طرف حساب',
  'credit-management': 'مدیریت اعتبارات',
  'due-reminders': 'یادآورهای سررسید',
  'search-checks': 'چک',
  'bank-branches': 'تعریف شعب بانک',
  'bank-accounts': 'تعریف حساب بانکی',
  onboarding: 'راه‌اندازی اولیه سیستم',
  'reports-cash-flow': 'جریان نقدی',
  'reports-financial-statements': 'صورت‌های مالی',
  'account-review': 'مرور حساب‌ها',
  'my-commission': 'پورسانت من',
  'support-tickets': 'درخواست پشتیبانی',
  'support-contact': 'ارتباط با پشتیبانی',
  'leave-mission': 'مرخصی و مأموریت',
  basket: 'سبد خرید',
  'buyer-campaigns': 'طرح‌های من',
  'seller-catalog': 'گالری',
  'electronic-catalog': 'کاتالوگ الکترونیکی',
  'buyer-info': 'مشتریان',
  'buyer-proforma': 'پیش فاکتور',
  'purchase-tracking': 'ردیابی درخواست خرید',
  'create-invoice': 'فروش کالا',
  'create-service-invoice': 'فروش خدمت',
  'vendor-list': 'تامین‌کنندگان',
  settings: 'تنظیمات',
  'settings-password': 'تغییر رمز عبور',
  about: 'درباره اپلیکیشن',
  'release-notes': 'تغییرات نسخه‌ها',
  profile: 'پروفایل کاربری',
  notifications: fa.tabs.notifications,
};

type TabsLayoutProps = {
  badges: BarBadges;
  /** Open by themselves over the tabs, later ones above earlier ones; not while they are blocked. */
  overlays: readonly ComponentType<{ blocked: boolean }>[];
  hasAssistant: boolean;
};

export function TabsLayout({ badges, overlays, hasAssistant }: TabsLayoutProps) {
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
          tabBar={() => <BottomBar badges={badges} onHeight={setBarHeight} />}
          // Seen while a screen has nothing to show yet.
          screenOptions={{ headerShown: false, sceneStyle: { backgroundColor: color.bgCanvas } }}
        >
          {screens.map(({ route }) => (
            <Tabs.Screen key={route} name={route} options={{ title: TAB_TITLES[route] ?? fa.app.name }} />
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
