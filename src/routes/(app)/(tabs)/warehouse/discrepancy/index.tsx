export { DiscrepancyListScreen as default } from '@/features/warehouse/discrepancy/review/DiscrepancyListScreen';
