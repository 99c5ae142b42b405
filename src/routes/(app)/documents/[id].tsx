export { DocumentViewScreen as default } from '@/features/accounting/review/document/DocumentViewScreen';
