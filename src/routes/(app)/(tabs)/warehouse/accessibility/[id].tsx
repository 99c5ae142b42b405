export { WarehouseMembersScreen as default } from '@/features/warehouse/access/WarehouseMembersScreen';
