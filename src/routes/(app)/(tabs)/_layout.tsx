import { useAssistantCapabilities } from '@/features/assistant/chat/queries';
import { CampaignBannerPopup } from '@/features/buying/campaigns/CampaignBannerPopup';
import { BuyerActionBadge } from '@/features/buying/tracking/BuyerActionBadge';
import { ProformaBadge } from '@/features/sales/proforma/ProformaBadge';
import { TabsLayout } from '@/frame/navigation/TabsLayout';

const BADGES = { basket: BuyerActionBadge, buyerProforma: ProformaBadge };
const OVERLAYS = [CampaignBannerPopup];

export default function TabsLayoutRoute() {
  const { available } = useAssistantCapabilities();
  return <TabsLayout badges={BADGES} overlays={OVERLAYS} hasAssistant={available} />;
}
