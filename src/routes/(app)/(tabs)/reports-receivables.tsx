export { ReceivablesFollowupScreen as default } from '@/features/reports/receivables/ReceivablesFollowupScreen';
