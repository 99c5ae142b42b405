export { AllocateItemScreen as default } from '@/features/warehouse/allocation/AllocateItemScreen';
