export { TransfersInProgressScreen as default } from '@/features/warehouse/transfers/inProgress/TransfersInProgressScreen';
