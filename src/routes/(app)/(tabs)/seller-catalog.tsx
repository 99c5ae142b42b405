export { SellerCatalogRoute as default } from '@/features/buying/catalog/SellerCatalogScreen';
