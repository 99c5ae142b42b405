export { AccountReviewScreen as default } from '@/features/accounting/review/AccountReviewScreen';
