import { Stack } from 'expo-router';
import { openOnce } from '../navigation/openOnce';
import { useAboveSystemBar } from './aboveSystemBar';

export function AuthStack() {
  return (
    <Stack
      UNSTABLE_router={openOnce}
      screenOptions={{ headerShown: false, contentStyle: useAboveSystemBar() }}
    >
      {/* Its picture fills the window, and its form keeps clear of the bar by itself. */}
      <Stack.Screen name="login" options={{ contentStyle: undefined }} />
    </Stack>
  );
}
