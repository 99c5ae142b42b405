import { Redirect } from 'expo-router';
import { useAccess } from '@/core/access';
import { HomeWelcome } from './HomeWelcome';

/** Where a sign-in lands. Buyers begin among the goods of their suppliers. */
export function HomeTab() {
  const { ready, isSeller } = useAccess();
  if (!ready) return null;
  return isSeller ? <HomeWelcome /> : <Redirect href="/seller-catalog" />;
}
