import { lazy } from 'react';

// The router reads the layouts of an address before it knows whether anybody is signed in.
const TabsLayout = lazy(async () => ({
  default: (await import('@/frame/navigation/TabsLayout')).TabsLayout,
}));

const BADGES = {
  basket: lazy(async () => ({
    default: (await import('@/features/buying/tracking/BuyerActionBadge')).BuyerActionBadge,
  })),
  buyerProforma: lazy(async () => ({
    default: (await import('@/features/sales/proforma/ProformaBadge')).ProformaBadge,
  })),
};

const OVERLAYS = [
  lazy(async () => ({
    default: (await import('@/features/buying/campaigns/CampaignBannerPopup')).CampaignBannerPopup,
  })),
];

export default function TabsLayoutRoute() {
  return <TabsLayout badges={BADGES} overlays={OVERLAYS} />;
}
