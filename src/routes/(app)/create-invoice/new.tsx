export { NewSaleScreen as default } from '@/features/sales/newSale/NewSaleScreen';
