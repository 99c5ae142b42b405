import { appConfig } from '@/core/config';
import { pushProvider } from '@/core/session/push';
import { createStoredChoice } from '../start/storedChoice';

export const PUSH_AVAILABLE = appConfig.pushProvider !== 'none';

/** "unset" until the person has answered for the first time. */
type PushChoice = 'on' | 'off' | 'unset';
export type PushChoiceState = { choice: PushChoice; loaded: boolean };

const stored = createStoredChoice<PushChoice>({
  key: 'push.enabled',
  parse: (text) => (text === 'on' || text === 'off' ? text : 'unset'),
  format: (choice) => (choice === 'unset' ? null : choice),
});

/** Whether this installation receives notifications; the choice of no one user. */
export function usePushChoice(): PushChoiceState {
  const { value, loaded } = stored.useChoice();
  return PUSH_AVAILABLE ? { choice: value, loaded } : { choice: 'unset', loaded: true };
}

export const setPushChoice = (choice: 'on' | 'off') => stored.choose(choice);

/** Asks the phone for permission. The push bridge does the rest when the choice is on. */
export async function enablePush(): Promise<boolean> {
  if (!(await pushProvider.register())) return false;
  await setPushChoice('on');
  return true;
}
