export { BankAccountsScreen as default } from '@/features/accounting/banks/BankAccountsScreen';
