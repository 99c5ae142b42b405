import { useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { BackHandler, Platform } from 'react-native';

/** Where the phone's back key leads from a screen; null leaves that to the navigator. The browser has no such key. */
export function useBackKey(onBack: (() => void) | null) {
  useFocusEffect(
    useCallback(() => {
      if (!onBack || Platform.OS === 'web') return;
      const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
        onBack();
        return true;
      });
      return () => subscription.remove();
    }, [onBack]),
  );
}
