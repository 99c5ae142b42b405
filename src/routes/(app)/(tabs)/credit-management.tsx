export { CreditManagementScreen as default } from '@/features/customers/credit/CreditManagementScreen';
