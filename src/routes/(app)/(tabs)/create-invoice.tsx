export { SaleListScreen as default } from '@/features/sales/saleList/SaleListScreen';
