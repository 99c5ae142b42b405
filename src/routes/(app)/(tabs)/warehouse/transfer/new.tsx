export { NewTransferScreen as default } from '@/features/warehouse/transfers/NewTransferScreen';
