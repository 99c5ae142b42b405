export { AllocationItemScreen as default } from '@/features/warehouse/allocation/AllocationItemScreen';
