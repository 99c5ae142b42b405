export { ReceiptRegistrationScreen as default } from '@/features/warehouse/receipts/ReceiptRegistrationScreen';
