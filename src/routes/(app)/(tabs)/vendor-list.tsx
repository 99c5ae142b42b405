export { VendorListScreen as default } from '@/features/customers/partners/vendors/VendorListScreen';
