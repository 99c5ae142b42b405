export { DiscrepancyDetailScreen as default } from '@/features/warehouse/discrepancy/review/DiscrepancyDetailScreen';
