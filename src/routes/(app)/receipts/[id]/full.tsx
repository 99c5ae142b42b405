export { ReceiptFullScreen as default } from '@/features/accounting/receipts/ReceiptFullScreen';
