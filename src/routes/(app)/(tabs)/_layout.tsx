import { lazy } from 'react';

// The router reads the layouts of an address before it knows whether anybody is signed in.
const TabsLayout = lazy(async () => ({
  default: (await import('@/frame/navigation/TabsLayout')).TabsLayout,
}));

export default function TabsLayoutRoute() {
  return <TabsLayout />;
}
