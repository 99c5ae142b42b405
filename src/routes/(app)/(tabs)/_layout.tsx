import { lazy } from 'react';
import { TabsLayout } from '@/frame/start/laterLayouts';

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
