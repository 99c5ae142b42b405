export { SalePaymentScreen as default } from '@/features/sales/payment/SalePaymentScreen';
