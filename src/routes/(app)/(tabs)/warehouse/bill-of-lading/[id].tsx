export { ShippingDetailScreen as default } from '@/features/warehouse/shipping/ShippingDetailScreen';
