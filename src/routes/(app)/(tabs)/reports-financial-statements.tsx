export { FinancialStatementsScreen as default } from '@/features/reports/statements/FinancialStatementsScreen';
