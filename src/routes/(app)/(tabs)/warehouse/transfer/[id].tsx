export { TransferDetailScreen as default } from '@/features/warehouse/transfers/detail/TransferDetailScreen';
