import { type NavigationState, useNavigationContainerRef } from 'expo-router';

/** The route group of the signed-in app. */
const APP = '(app)';

/** The navigator that holds the signed-in app, along the open screens. */
function holderOf(state: NavigationState | undefined): NavigationState | undefined {
  if (!state || state.routes.some(({ name }) => name === APP)) return state;
  return holderOf(state.routes[state.index]?.state as NavigationState | undefined);
}

/**
 * Gives a function that opens the signed-in app anew at its first screen. No screen that was open, below others or
 * in another tab, lives on with what was typed in it or with the records that its path names.
 */
export function useStartOver(): () => void {
  const navigation = useNavigationContainerRef();
  return () => {
    const holder = holderOf(navigation.getRootState());
    if (!holder) return;
    const { history: _, ...state } = holder;
    // A route without a key is a new one to the navigator, whatever its name.
    const payload = { ...state, index: 0, routes: [{ name: APP }] };
    navigation.dispatchSync({ type: 'RESET', target: holder.key, payload });
  };
}
