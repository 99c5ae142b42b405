import type { Stack } from 'expo-router';
import type { ComponentProps } from 'react';

/**
 * For every stack: the address that already stands on top isn't opened once more. The second press of a double tap still
 * meets the screen that the first one leaves.
 */
export const openOnce: ComponentProps<typeof Stack>['UNSTABLE_router'] = (original) => ({
  getStateForAction(state, action, options) {
    const top = state.routes[state.index];
    const { name, params } = (action.payload ?? {}) as { name?: string; params?: object };
    const isOnTop = name === top?.name && JSON.stringify(params ?? {}) === JSON.stringify(top?.params ?? {});
    return action.type === 'PUSH' && isOnTop
      ? { state, affectedRouteKey: top?.key }
      : original.getStateForAction(state, action, options);
  },
});
