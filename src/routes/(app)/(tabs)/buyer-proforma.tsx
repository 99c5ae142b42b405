export { BuyerProformaScreen as default } from '@/features/sales/proforma/BuyerProformaScreen';
