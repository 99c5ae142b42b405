/*
 * Gives the root layout the home's reader as a prop, without calling it here.
 */
import { readHomeAhead } from '@/features/home/readAhead';
import { RootLayout } from '@/frame/start/RootLayout';

export default function RootLayoutRoute() {
  return <RootLayout readHome={readHomeAhead} />;
}
