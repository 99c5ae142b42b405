export { BuyerProformaPaymentScreen as default } from '@/features/sales/proforma/BuyerProformaPaymentScreen';
