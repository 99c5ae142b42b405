export { BankBranchesScreen as default } from '@/features/accounting/banks/BankBranchesScreen';
