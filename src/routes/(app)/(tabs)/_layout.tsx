/*
 * Draws the tabs and hands their frame what comes from the features: counts, an overlay and
 * whether the assistant is available.
 */
import { useAssistantCapabilities } from '@/features/assistant/chat/queries';
import { CampaignBannerPopup } from '@/features/buying/campaigns/CampaignBannerPopup';
import { BuyerActionCount } from '@/features/buying/tracking/BuyerActionCount';
import { ProformaCount } from '@/features/sales/proforma/ProformaCount';
import { TabsLayout } from '@/frame/navigation/TabsLayout';

/**
 * Made once outside the component, so each render passes the same objects.
 */
const COUNTS = { basket: BuyerActionCount, buyerProforma: ProformaCount };
const OVERLAYS = [CampaignBannerPopup];

export default function TabsLayoutRoute() {
  const { available } = useAssistantCapabilities();
  return <TabsLayout counts={COUNTS} overlays={OVERLAYS} hasAssistant={available} />;
}
