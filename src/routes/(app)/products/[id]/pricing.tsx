export { PricingScreen as default } from '@/features/products/pricing/PricingScreen';
