export { BasketDetailScreen as default } from '@/features/buying/baskets/detail/BasketDetailScreen';
