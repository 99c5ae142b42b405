import { Stack } from 'expo-router';
import { createContext } from 'react';
import { useIsOpenTab } from './openTab';

/** Whether the tab of the stack around a screen is the open one; null outside of such a stack. */
export const StackTabContext = createContext<boolean | null>(null);

/** A tab of several screens that draw headers of their own. What lies under a detail screen goes on with its visit. */
export const TabStack = () => (
  <StackTabContext value={useIsOpenTab()}>
    <Stack screenOptions={{ headerShown: false }} />
  </StackTabContext>
);
