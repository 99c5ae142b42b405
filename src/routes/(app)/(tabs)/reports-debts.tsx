export { DebtsScreen as default } from '@/features/reports/debts/DebtsScreen';
