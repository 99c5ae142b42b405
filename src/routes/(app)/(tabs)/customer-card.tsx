export { CustomerCardListScreen as default } from '@/features/customers/cards/list/CustomerCardListScreen';
