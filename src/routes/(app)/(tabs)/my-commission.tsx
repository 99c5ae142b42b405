export { MyCommissionScreen as default } from '@/features/commission/MyCommissionScreen';
