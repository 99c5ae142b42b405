export { ShippingListScreen as default } from '@/features/warehouse/shipping/ShippingListScreen';
