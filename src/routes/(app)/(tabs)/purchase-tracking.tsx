export { PurchaseTrackingScreen as default } from '@/features/buying/tracking/PurchaseTrackingScreen';
