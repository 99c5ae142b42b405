export { InProgressDetailScreen as default } from '@/features/warehouse/transfers/inProgress/InProgressDetailScreen';
