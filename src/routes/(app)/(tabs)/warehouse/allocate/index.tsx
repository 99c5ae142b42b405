export { AllocationListScreen as default } from '@/features/warehouse/allocation/AllocationListScreen';
