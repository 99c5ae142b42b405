import { Stack } from 'expo-router';
import { useObservable } from '@/core/observable';
import { PushPrompt } from '../messages/PushPrompt';
import { LastCrashNotice } from './LastCrashNotice';
import { introDone } from './reveal';
import { fa } from './texts';

/** The signed-in app: the tabs, and the detail screens above them. */
export function AppLayout() {
  return (
    <>
      <Stack screenOptions={{ headerShown: false, title: fa.app.name }}>
        <Stack.Screen name="(tabs)" />
      </Stack>
      <LastCrashNotice />
      <PushPrompt ready={useObservable(introDone)} />
    </>
  );
}
