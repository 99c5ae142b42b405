export { BasketListScreen as default } from '@/features/buying/baskets/BasketListScreen';
