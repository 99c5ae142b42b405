export { CashFlowScreen as default } from '@/features/reports/cashFlow/CashFlowScreen';
