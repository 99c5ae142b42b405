import { Stack } from 'expo-router';
import { LastCrashNotice } from './LastCrashNotice';
import { fa } from './texts';

/** The signed-in app: the tabs, and the detail screens above them. */
export function AppLayout() {
  return (
    <>
      <Stack screenOptions={{ headerShown: false, title: fa.app.name }}>
        <Stack.Screen name="(tabs)" />
      </Stack>
      <LastCrashNotice />
    </>
  );
}
