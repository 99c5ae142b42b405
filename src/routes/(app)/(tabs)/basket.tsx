export { BasketListScreen as default } from '@/features/buying/baskets/list/BasketListScreen';
