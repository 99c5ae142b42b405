export { PermanentReceiptScreen as default } from '@/features/warehouse/receipts/permanent/PermanentReceiptScreen';
