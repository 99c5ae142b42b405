export { ElectronicCatalogRoute as default } from '@/features/buying/electronicCatalog/ElectronicCatalogScreen';
