import { useRef } from 'react';
import { fetchWarehouses } from '@/core/lookups/warehouses';
import { useWrite } from '@/core/writes/useWrite';
import { showToast } from '@/design/feedback/toast';
import { useApplyCampaign } from '../campaigns/queries';
import { CAMPAIGN_NOT_APPLIED } from '../campaigns/texts';
import { useSaleKind } from '../kinds';
import { searchBuyersByMobile } from './api';
import { useCreateBuyer, useCreateInvoice } from './queries';
import type { BuyerLovRow, CreatedCustomer, CustomerKind, NewCustomerValues, SaleOrderBody } from './records';
import {
  findWalkInMatches,
  invoiceForExistingBuyer,
  invoiceForNewBuyer,
  invoiceForWalkIn,
  type SaleForm,
} from './rules';

type NewSale = { form: SaleForm; campaignId: string | null };

/** Either the new order, or the customers who are known under the number of a walk-in one. */
type Outcome = { orderHeaderId: string; matches: BuyerLovRow[] };

/** Creates the customer where there is none yet, then the order, then applies the campaign. */
export function useStartSale() {
  const { kind: saleKind } = useSaleKind();
  const createBuyer = useCreateBuyer();
  const createInvoice = useCreateInvoice();
  const applyCampaign = useApplyCampaign();

  // When only the order fails, the next attempt must not create the same customer again.
  const created = useRef<{ nationalNumber: string; customer: CreatedCustomer } | null>(null);
  const mobiles = useRef(new Set<string>());
  const customerOf = async (kind: CustomerKind, values: NewCustomerValues) => {
    const nationalNumber = kind === 'private' ? values.nationalCode : values.nationalId;
    if (created.current?.nationalNumber === nationalNumber) return created.current.customer;
    mobiles.current.add(values.mobileNumber);
    const made = await createBuyer.mutateAsync({ kind, values, mobiles: [...mobiles.current] });
    if (!made) return null;
    const { shopNetworkId } = made;
    // Only the answer to a creation tells the warehouse.
    const warehouseId =
      made.warehouseId === undefined
        ? (await fetchWarehouses({ OwnerNetworkId: shopNetworkId }))[0]?.warehouseId
        : made.warehouseId;
    const customer = { shopNetworkId, warehouseId };
    created.current = { nationalNumber, customer };
    return customer;
  };

  const orderOf = async ({ buyer, ...form }: SaleForm): Promise<SaleOrderBody | null> => {
    const { saleType, customerKind, values, delivery } = form;
    if (saleType === 'walkIn') return invoiceForWalkIn(values, saleKind);
    if (buyer) return invoiceForExistingBuyer(customerKind, buyer, delivery, saleKind);
    const customer = await customerOf(customerKind, values);
    return customer && invoiceForNewBuyer(customerKind, values, customer, delivery, saleKind);
  };

  // Each part outdates what it changes.
  const start = useWrite(
    async ({ form, campaignId }: NewSale): Promise<Outcome> => {
      if (form.saleType === 'walkIn') {
        const { mobileNumber } = form.values;
        const matches = findWalkInMatches(mobileNumber, await searchBuyersByMobile(mobileNumber));
        if (matches.length) return { orderHeaderId: '', matches };
      }
      const order = await orderOf(form);
      const orderHeaderId = order ? await createInvoice.mutateAsync({ body: order, kind: saleKind }) : '';
      if (orderHeaderId && campaignId) {
        await applyCampaign
          .mutateAsync({ orderHeaderId, salesCampaignId: campaignId })
          .catch(() => showToast(CAMPAIGN_NOT_APPLIED, 'warning'));
      }
      return { orderHeaderId, matches: [] };
    },
    { outdates: [] },
  );
  return { ...start, isApplyingCampaign: applyCampaign.isPending };
}
