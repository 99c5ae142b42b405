export { CustomerCardDetailScreen as default } from '@/features/customers/cards/detail/CustomerCardDetailScreen';
