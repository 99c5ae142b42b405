import { Stack } from 'expo-router';
import { useEffect } from 'react';
import { StatusBar } from 'react-native';
import { useAccess } from '@/core/access';
import { appConfig } from '@/core/config';
import { useObservable } from '@/core/observable';
import { useSession } from '@/core/SessionProvider';
import { EnvironmentBadge } from '@/design/layout/EnvironmentBadge';
import { splash } from '@/platform/splash';
import { PushBridge } from '../messages/PushBridge';
import { AppIntro } from './AppIntro';
import { useDesignFontsSettled } from './designFonts';
import { useLayoutsSettled } from './laterLayouts';
import { useRecordingMode } from './recordingMode';
import { introDone } from './reveal';

const finishIntro = () => introDone.set(true);

export function RootNavigator() {
  const { status } = useSession();
  const fontsSettled = useDesignFontsSettled();
  const layoutsSettled = useLayoutsSettled();
  const isRecording = useRecordingMode();
  const isIntroDone = useObservable(introDone);
  const canDraw = status !== 'booting' && fontsSettled;

  useEffect(() => {
    if (canDraw) splash.hide();
  }, [canDraw]);

  if (!canDraw) return null;
  return (
    <>
      <StatusBar barStyle="dark-content" />
      <AccessReading />
      {layoutsSettled && (
        <Stack screenOptions={{ headerShown: false }}>
          <Stack.Protected guard={status === 'signedIn'} redirectTo="(auth)">
            <Stack.Screen name="(app)" />
          </Stack.Protected>
          <Stack.Protected guard={status !== 'signedIn'} redirectTo="(app)">
            <Stack.Screen name="(auth)" />
          </Stack.Protected>
        </Stack>
      )}
      <PushBridge />
      {!isRecording && <EnvironmentBadge env={appConfig.appEnv} />}
      {!isIntroDone && <AppIntro onDone={finishIntro} />}
    </>
  );
}

/** Every screen waits for the rights: they are asked for beside the scripts, not after them. */
function AccessReading() {
  useAccess();
  return null;
}
