/*
 * Draws nothing and keeps the phone's push registration in step with session and choice. Signed in
 * with the choice on, it registers the device; when the choice is switched off, it removes it.
 * Messages that arrive refresh the list of notifications, and one that was tapped is held in state
 * until there is a session to open it in.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { appConfig } from '@/core/config';
import {
  type PushPayload,
  type PushToken,
  pushProvider,
  registerPushDevice,
  removePushDevice,
  routeOfPush,
  settlePushRemoval,
} from '@/core/session/push';
import { useSession } from '@/core/session/SessionProvider';
import { network } from '@/platform/network';
import { useOpenFromOutside } from '../navigation/fromOutside';
import { notificationKeys } from './messages';
import { usePushChoice } from './pushChoice';

const ignoreFailure = () => {};
const send = (token: PushToken) => registerPushDevice(token).catch(ignoreFailure);

/** Ties the phone's notifications to the session and to the person's choice. */
export function PushBridge() {
  const queryClient = useQueryClient();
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
    // Cleared on clean-up and looked at twice, since a sign-out or a change of shop can fall into
    // the wait for the removal or into the one for the token.
    let isCurrent = true;
    // What is still owed for an earlier session ends the registration that it finds: it must not find the new one.
    settlePushRemoval().then(async () => {
      const token = isCurrent && (await pushProvider.register());
      if (token && isCurrent) send(token);
    });
    const unsubscribe = pushProvider.onTokenChange(send);
    return () => {
      isCurrent = false;
      unsubscribe();
    };
  }, [signedIn, isOn, shopId]);

  const isWanted = signedIn && isOn;
  useEffect(() => {
    if (isWanted) return;
    // With no registration wanted, every return of the network is a chance to settle a removal
    // still owed. When one is wanted, the effect above settles it first.
    return network.onChange((isOnline) => {
      if (isOnline) settlePushRemoval();
    });
  }, [isWanted]);

  useEffect(() => {
    // The last choice is replaced before any early return, so each run compares with the one just
    // before. A start with 'off' removes nothing: there was no 'on' to leave.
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

  const openFromOutside = useOpenFromOutside();
  const follow = useEffectEvent((payload: PushPayload) => {
    // Emptied before the route opens, so that a later sign-in does not follow the same message
    // again.
    setOpened(null);
    openFromOutside(routeOfPush(payload, appConfig.brand));
  });
  useEffect(() => {
    if (signedIn && opened) follow(opened);
  }, [signedIn, opened]);

  return null;
}
