import { type QueryClient, useQueryClient } from '@tanstack/react-query';
import { Stack, usePathname } from 'expo-router';
import { useDeferredValue, useEffect, useEffectEvent } from 'react';
import { StatusBar } from 'react-native';
import { appConfig } from '@/core/config';
import { useObservable } from '@/core/observable';
import { useAccess } from '@/core/session/access';
import { useSession } from '@/core/session/SessionProvider';
import type { ActiveProfile } from '@/core/session/session';
import { EnvironmentBadge } from '@/design/layout/EnvironmentBadge';
import { splash } from '@/platform/splash';
import { PushBridge } from '../messages/PushBridge';
import { AppIntro } from './AppIntro';
import { useDesignFontsSettled } from './designFonts';
import { useRecordingMode } from './recordingMode';
import { introDone } from './reveal';

const finishIntro = () => introDone.set(true);

export type StartReadings = {
  /** Asks for what the home screen shows first. */
  readHome?: (client: QueryClient, profile: ActiveProfile | null) => unknown;
};

export function RootNavigator({ readHome }: StartReadings) {
  const { status } = useSession();
  const fontsSettled = useDesignFontsSettled();
  const isRecording = useRecordingMode();
  const isIntroDone = useObservable(introDone);
  // Drawn one step later than known, so that the first readings are on their way before the first long drawing.
  const canDraw = useDeferredValue(status !== 'booting' && fontsSettled, false);

  useEffect(() => {
    if (canDraw) splash.hide();
  }, [canDraw]);

  return (
    <>
      {status !== 'booting' && <FirstReadings readHome={readHome} />}
      {canDraw && (
        <>
          <StatusBar barStyle="dark-content" />
          <Stack screenOptions={{ headerShown: false }}>
            <Stack.Protected guard={status === 'signedIn'} redirectTo="(auth)">
              <Stack.Screen name="(app)" />
            </Stack.Protected>
            <Stack.Protected guard={status !== 'signedIn'} redirectTo="(app)">
              <Stack.Screen name="(auth)" />
            </Stack.Protected>
          </Stack>
          <PushBridge />
          {!isRecording && <EnvironmentBadge env={appConfig.appEnv} />}
          {!isIntroDone && <AppIntro onDone={finishIntro} />}
        </>
      )}
    </>
  );
}

/** Every screen waits for the rights, and most starts lead home: both are asked for before the screens are drawn. */
function FirstReadings({ readHome }: StartReadings) {
  useAccess();
  const client = useQueryClient();
  const { profile } = useSession();
  const path = usePathname();
  const read = useEffectEvent(() => {
    if (path === '/') readHome?.(client, profile);
  });
  useEffect(read, []);
  return null;
}
