export { SaleInvoiceScreen as default } from '@/features/sales/invoice/InvoiceScreen';
