export { ReceiptDetailScreen as default } from '@/features/accounting/receipts/ReceiptDetailScreen';
