export { DiscrepancyFollowUpScreen as default } from '@/features/warehouse/discrepancy/followUp/DiscrepancyFollowUpScreen';
