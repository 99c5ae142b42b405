import { Stack } from 'expo-router';
import { appConfig } from '@/core/config';
import { useObservable } from '@/core/observable';
import { DocumentCameraHost } from '../camera/documentCamera';
import { PushPrompt } from '../messages/PushPrompt';
import { useListBelowAtStart } from '../navigation/fromOutside';
import { openOnce } from '../navigation/openOnce';
import { useAboveSystemBar } from './aboveSystemBar';
import { LastCrashNotice } from './LastCrashNotice';
import { introDone } from './reveal';

/** The signed-in app: the tabs, and the detail screens above them. */
export function AppLayout() {
  useListBelowAtStart();
  return (
    <>
      <Stack
        UNSTABLE_router={openOnce}
        screenOptions={{ headerShown: false, contentStyle: useAboveSystemBar() }}
      >
        <Stack.Screen name="(tabs)" options={{ contentStyle: undefined }} />
      </Stack>
      <LastCrashNotice />
      <PushPrompt ready={useObservable(introDone)} />
      <DocumentCameraHost diagnostics={appConfig.appEnv === 'dev' || appConfig.appEnv === 'test'} />
    </>
  );
}
