/*
 * Shows the same list screen as create-invoice, with the kind service provided around it.
 */
import { SaleKindProvider } from '@/features/sales/kinds';
import { SaleListScreen } from '@/features/sales/saleList/SaleListScreen';

export default function ServiceSaleListRoute() {
  return (
    <SaleKindProvider kind="service">
      <SaleListScreen />
    </SaleKindProvider>
  );
}
