import { CampaignBannerPopup } from '@/features/buying/campaigns/CampaignBannerPopup';
import { BuyerActionBadge } from '@/features/buying/tracking/BuyerActionBadge';
import { ProformaBadge } from '@/features/sales/proforma/ProformaBadge';
import { TabsLayout } from '@/frame/navigation/TabsLayout';

const BADGES = { basket: BuyerActionBadge, buyerProforma: ProformaBadge };
const OVERLAYS = [CampaignBannerPopup];

export default function TabsLayoutRoute() {
  return <TabsLayout badges={BADGES} overlays={OVERLAYS} />;
}
