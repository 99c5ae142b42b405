export { OrdersScreen as default } from '@/features/orders/list/OrdersScreen';
