/*
 * Shows the ordinary payment screen for a sale, with the kind service provided around it.
 */
import { SaleKindProvider } from '@/features/sales/kinds';
import { SalePaymentScreen } from '@/features/sales/payment/SalePaymentScreen';

export default function ServicePaymentRoute() {
  return (
    <SaleKindProvider kind="service">
      <SalePaymentScreen />
    </SaleKindProvider>
  );
}
