export { SearchChecksScreen as default } from '@/features/accounting/cheques/SearchChecksScreen';
