export { WarehouseAccessScreen as default } from '@/features/warehouse/access/WarehouseAccessScreen';
