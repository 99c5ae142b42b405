import { useQueryClient } from '@tanstack/react-query';
import { useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { appConfig } from '@/core/config';
import {
  type PushPayload,
  type PushToken,
  pushProvider,
  registerPushDevice,
  removePushDevice,
  routeOfPush,
} from '@/core/push';
import { useSession } from '@/core/SessionProvider';
import { notificationKeys } from './messages';
import { usePushChoice } from './pushChoice';

const ignoreFailure = () => {};
const send = (token: PushToken) => registerPushDevice(token).catch(ignoreFailure);

/** Ties the phone's notifications to the session and to the person's choice. */
export function PushBridge() {
  const queryClient = useQueryClient();
  const router = useRouter();
  const { status, profile } = useSession();
  const { choice } = usePushChoice();
  const [opened, setOpened] = useState<PushPayload | null>(null);
  const lastChoice = useRef(choice);
  const signedIn = status === 'signedIn';
  const isOn = choice === 'on';
  const shopId = profile?.shopId;

  // biome-ignore lint/correctness/useExhaustiveDependencies(shopId): every business registers the device anew
  useEffect(() => {
    if (!signedIn || !isOn) return;
    let isCurrent = true;
    pushProvider.register().then((token) => {
      if (token && isCurrent) send(token);
    });
    const unsubscribe = pushProvider.onTokenChange(send);
    return () => {
      isCurrent = false;
      unsubscribe();
    };
  }, [signedIn, isOn, shopId]);

  useEffect(() => {
    const wasOn = lastChoice.current === 'on';
    lastChoice.current = choice;
    if (!wasOn || choice === 'on' || !signedIn) return;
    removePushDevice()
      .catch(ignoreFailure)
      .then(() => {
        // Switched on again meanwhile, the phone keeps its registration.
        if (lastChoice.current !== 'on') pushProvider.unregister();
      });
  }, [choice, signedIn]);

  useEffect(
    () => pushProvider.onMessage(() => queryClient.invalidateQueries({ queryKey: notificationKeys.all })),
    [queryClient],
  );

  useEffect(() => pushProvider.onOpen(setOpened), []);

  useEffect(() => {
    if (!signedIn || !opened) return;
    setOpened(null);
    // From a screen above the tabs, the way to a tab would put a second set of tabs on top.
    if (router.canDismiss()) router.dismissAll();
    // A tap can start the app. A push would then put a second app over the one whose screens are still loading.
    router.navigate(routeOfPush(opened, appConfig.brand), { withAnchor: true });
  }, [signedIn, opened, router]);

  return null;
}
