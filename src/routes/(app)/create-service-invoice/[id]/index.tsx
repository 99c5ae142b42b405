/*
 * Shows the ordinary invoice screen with the kind service provided around it.
 */
import { SaleInvoiceScreen } from '@/features/sales/invoice/InvoiceScreen';
import { SaleKindProvider } from '@/features/sales/kinds';

export default () => (
  <SaleKindProvider kind="service">
    <SaleInvoiceScreen />
  </SaleKindProvider>
);
