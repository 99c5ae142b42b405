export { BuyerCampaignsScreen as default } from '@/features/buying/campaigns/BuyerCampaignsScreen';
