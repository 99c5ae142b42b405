export { TransferListScreen as default } from '@/features/warehouse/transfers/TransferListScreen';
