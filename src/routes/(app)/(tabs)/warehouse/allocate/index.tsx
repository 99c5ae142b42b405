export { AllocateListScreen as default } from '@/features/warehouse/allocation/AllocateListScreen';
