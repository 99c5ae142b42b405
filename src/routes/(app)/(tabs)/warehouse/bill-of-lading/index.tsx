export { BillOfLadingScreen as default } from '@/features/warehouse/shipping/BillOfLadingScreen';
