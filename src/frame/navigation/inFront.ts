import { useNavigation } from 'expo-router';
import { useEffect, useRef } from 'react';

/** Tells a reply that came late whether its screen is still the one in front. */
export function useIsStillInFront(): () => boolean {
  // Asked for at that moment: a screen that the sign-in group opens with is told of no focus.
  const navigation = useNavigation();
  const isThere = useRef(false);
  useEffect(() => {
    isThere.current = true;
    return () => {
      isThere.current = false;
    };
  }, []);
  return () => isThere.current && navigation.isFocused();
}
