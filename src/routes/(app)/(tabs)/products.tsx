export { ProductsScreen as default } from '@/features/products/list/ProductsScreen';
