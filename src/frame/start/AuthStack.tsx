import { Stack } from 'expo-router';

export function AuthStack() {
  return <Stack screenOptions={{ headerShown: false }} />;
}
