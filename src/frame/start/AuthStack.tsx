import { Stack } from 'expo-router';
import { useAboveSystemBar } from './aboveSystemBar';

export function AuthStack() {
  return (
    <Stack screenOptions={{ headerShown: false, contentStyle: useAboveSystemBar() }}>
      {/* Its picture fills the window, and its form keeps clear of the bar by itself. */}
      <Stack.Screen name="login" options={{ contentStyle: undefined }} />
    </Stack>
  );
}
