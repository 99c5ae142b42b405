/*
 * Shows the ordinary screen for a new sale, with the kind service provided around it.
 */
import { SaleKindProvider } from '@/features/sales/kinds';
import { NewSaleScreen } from '@/features/sales/newSale/NewSaleScreen';

export default function NewServiceSaleRoute() {
  return (
    <SaleKindProvider kind="service">
      <NewSaleScreen />
    </SaleKindProvider>
  );
}
