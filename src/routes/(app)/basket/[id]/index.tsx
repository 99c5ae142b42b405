export { BasketDetailScreen as default } from '@/features/buying/baskets/BasketDetailScreen';
