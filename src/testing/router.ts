import { act } from '@testing-library/react-native';
import { type EffectCallback, useEffect } from 'react';
import { createObservable, useObservable } from '@/core/observable';

const START = {
  path: '/',
  params: {} as Record<string, string | string[]>,
  isFocused: true,
  isNavigating: false,
};
const place = createObservable(START);
const usePlace = () => useObservable(place);

export const router = {
  push: jest.fn(),
  navigate: jest.fn(),
  replace: jest.fn(),
  dismissTo: jest.fn(),
  dismissAll: jest.fn(),
  back: jest.fn(),
  setParams: jest.fn(),
  canGoBack: jest.fn(() => false),
  canDismiss: jest.fn(() => false),
};

/** The state of all navigators. */
export const navigation = { getRootState: jest.fn(), dispatchSync: jest.fn() };

/** Moves the screen under test; what is left out is as at the start. */
export const standAt = (next: Partial<typeof START>) => act(async () => place.set({ ...START, ...next }));

beforeEach(() => {
  for (const call of [...Object.values(router), ...Object.values(navigation)]) call.mockReset();
  router.canGoBack.mockReturnValue(false);
  router.canDismiss.mockReturnValue(false);
  place.set(START);
});

/**
 * Stands in for `expo-router` in every unit test (see `scripts/jestSetup.ts`): the calls are noted, and nothing
 * moves until the test says so.
 */
export const expoRouter = {
  router,
  useRouter: () => router,
  unstable_useIsNavigating: () => usePlace().isNavigating,
  useNavigationContainerRef: () => navigation,
  useNavigation: () => ({ isFocused: () => place.get().isFocused }),
  usePathname: () => usePlace().path,
  useLocalSearchParams: () => usePlace().params,
  useIsFocused: () => usePlace().isFocused,
  useFocusEffect(effect: EffectCallback) {
    const { isFocused } = usePlace();
    useEffect(() => (isFocused ? effect() : undefined), [effect, isFocused]);
  },
  Redirect({ href }: { href: unknown }) {
    useEffect(() => router.replace(href), [href]);
    return null;
  },
};
