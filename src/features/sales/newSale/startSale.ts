/*
 * Runs a sale from the filled form to the finished order. A walk-in sale first searches for
 * customers with the same mobile number and stops with those matches if there are any. Otherwise
 * `orderOf` builds the body, creating the customer through `customerOf` where needed, and the
 * order is sent; corrections to the customer and the campaign follow only once the order has an
 * id. Refs remember the created customer and the numbers tried, so a repeated attempt carries on
 * where the last one failed. Problems after the order are told in one toast and don't undo it.
 */
import { useRef } from 'react';
import { ApiError } from '@/core/http/envelope';
import { useShopGrades } from '@/core/lookups/grades';
import { useCities, useProvinces } from '@/core/lookups/places';
import { fetchWarehouses } from '@/core/lookups/warehouses';
import { skipToast } from '@/core/writes/failures';
import { useWrite } from '@/core/writes/useWrite';
import { isUnknown } from '@/core/writes/write';
import { showToast } from '@/design/feedback/toast';
import { useApplyCampaign } from '../campaigns/queries';
import { CAMPAIGN_NOT_APPLIED, CAMPAIGN_UNSURE } from '../campaigns/texts';
import { useSaleKind } from '../kinds';
import { searchBuyersByMobile } from './api';
import { useCorrectCustomer, useCreateBuyer, useCreateInvoice } from './queries';
import type { BuyerLovRow, CreatedCustomer, CustomerKind, NewCustomerValues, SaleOrderBody } from './records';
import {
  findWalkInMatches,
  invoiceForExistingBuyer,
  invoiceForNewBuyer,
  invoiceForWalkIn,
  isBuyerOf,
  nationalNumberOf,
  type SaleForm,
} from './rules';

type NewSale = { form: SaleForm; campaignId: string | null };

/** Either the new order, or the customers who are known under the number of a walk-in one. */
type Outcome = { orderHeaderId: string; matches: BuyerLovRow[] };

/** Why a campaign isn't on the new order, as far as anybody knows. */
function campaignProblem(error: unknown, service: boolean): string {
  // One message says both.
  skipToast(error);
  if (isUnknown(error)) return CAMPAIGN_UNSURE(service ? 'فهرست فروش' : 'فاکتور');
  const reason = error instanceof ApiError && error.serverMessage?.description;
  return [CAMPAIGN_NOT_APPLIED, reason].filter(Boolean).join('\n');
}

/**
 * Creates the customer where there is none yet, then the order, then applies the campaign. `provinceId`: where the new
 * customer is.
 */
export function useStartSale(provinceId: string | null) {
  const { kind: saleKind, service } = useSaleKind();
  const createBuyer = useCreateBuyer();
  const createInvoice = useCreateInvoice();
  const applyCampaign = useApplyCampaign();
  const correctCustomer = useCorrectCustomer();
  // Used only for a later correction of the customer. Until the lookups have loaded, their lists
  // are empty.
  const choices = {
    provinces: useProvinces(!!provinceId).data ?? [],
    cities: useCities(provinceId).data ?? [],
    grades: useShopGrades(!!provinceId).data ?? [],
  };

  // When only the order fails, the next attempt must not create the same customer again.
  const created = useRef<{ customer: CreatedCustomer; values: NewCustomerValues } | null>(null);
  // Collects the numbers of all attempts, so a creation after a corrected number still passes the
  // earlier ones along.
  const mobiles = useRef(new Set<string>());
  // Returns the customer of an earlier attempt if it is still the same one: by an equal national
  // number, or by an equal mobile number and name. Otherwise it creates one, and gives null when
  // the reply holds no customer.
  const customerOf = async (kind: CustomerKind, values: NewCustomerValues) => {
    if (created.current) {
      const { customer, values: made } = created.current;
      const isSame = nationalNumberOf(kind, made) === nationalNumberOf(kind, values);
      // A mistyped national code may be what is corrected.
      if (isSame || isBuyerOf(kind, values, { ...made, ...customer })) return customer;
    }
    // Added before the request, so the number is remembered even if the creation fails.
    mobiles.current.add(values.mobileNumber);
    const made = await createBuyer.mutateAsync({ kind, values, mobiles: [...mobiles.current] });
    if (!made) return null;
    // An undefined warehouse means that the reply didn't mention one, so the customer's first
    // warehouse is looked up. A null is taken as the answer and costs no request.
    const { shopNetworkId } = made;
    // Only the answer to a creation tells the warehouse.
    const warehouseId =
      made.warehouseId === undefined
        ? (await fetchWarehouses({ OwnerNetworkId: shopNetworkId }))[0]?.warehouseId
        : made.warehouseId;
    const customer = { shopNetworkId, warehouseId };
    // Stored before the order is tried, together with the values used, which a later attempt is
    // compared with.
    created.current = { customer, values };
    return customer;
  };

  // The type of sale decides first, then a chosen buyer; only a sale with neither reaches the
  // creation of a customer. Null means that there is nobody to sell to.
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
        // This comes before anything is created, so stopping here leaves nothing behind.
        const matches = findWalkInMatches(mobileNumber, await searchBuyersByMobile(mobileNumber));
        if (matches.length) return { orderHeaderId: '', matches };
      }
      const order = await orderOf(form);
      const orderHeaderId = order ? await createInvoice.mutateAsync({ body: order, kind: saleKind }) : '';
      // An empty id ends the attempt: there is no order to correct a customer for or to apply a
      // campaign to.
      if (!orderHeaderId) return { orderHeaderId, matches: [] };
      const problems: string[] = [];
      const { buyer, customerKind: kind, values: typed } = form;
      // The values are compared by reference. A customer made in this very attempt holds the same
      // object and needs no correction; one kept from an earlier attempt holds an older object
      // once something was typed. A walk-in order has no `ownerNetworkId` and is left out.
      if (!buyer && created.current && created.current.values !== typed && order?.ownerNetworkId) {
        const { customer, values: made } = created.current;
        const { shopNetworkId } = customer;
        problems.push(await correctCustomer.mutateAsync({ kind, shopNetworkId, made, typed, choices }));
      }
      // A failure is caught and turned into a text, because the order exists by now and a
      // rejection would make the whole sale look failed.
      if (campaignId) {
        await applyCampaign
          .mutateAsync({ orderHeaderId, salesCampaignId: campaignId })
          .catch((error) => problems.push(campaignProblem(error, service)));
      }
      // A correction that went well adds an empty text, which is dropped here so that no empty
      // toast appears.
      const told = problems.filter(Boolean).join('\n');
      if (told) showToast(told, 'warning');
      return { orderHeaderId, matches: [] };
    },
    { outdates: [] },
  );
  return { ...start, isApplyingCampaign: applyCampaign.isPending };
}
