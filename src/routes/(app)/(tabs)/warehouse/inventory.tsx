export { InventoryReportScreen as default } from '@/features/warehouse/inventory/InventoryReportScreen';
