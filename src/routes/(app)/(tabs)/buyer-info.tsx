export { BuyerInfoScreen as default } from '@/features/customers/partners/buyers/BuyerInfoScreen';
