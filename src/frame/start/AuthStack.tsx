import { Stack } from 'expo-router';
import { fa } from './texts';

export function AuthStack() {
  return <Stack screenOptions={{ headerShown: false, title: fa.app.name }} />;
}
