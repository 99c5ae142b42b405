import { useState } from 'react';
import { useSettledSearch } from '@/core/debounced';
import { useWarehouses } from '@/core/lookups/warehouses';
import { onlyOr } from '@/design/pickers/SelectField';
import { useActiveCampaigns } from '../campaigns/queries';
import { warehouseOptionsOf } from '../invoice/rules';
import { useSaleKind } from '../kinds';
import { usePullSources } from './queries';
import type { CustomerKind, DeliveryChoice, NewCustomerValues } from './records';
import {
  DEFAULT_DELIVERY,
  type SaleForm as Decisions,
  EMPTY_NEW_CUSTOMER,
  type SaleFormErrors,
  validate,
} from './rules';

type FormState = Decisions & {
  campaignId: string | null;
  /** From the first attempt on, the form shows what is wrong. */
  submitted: boolean;
};

const NO_CUSTOMER = {
  buyer: null,
  campaignId: null,
  values: EMPTY_NEW_CUSTOMER,
  delivery: DEFAULT_DELIVERY,
  submitted: false,
} as const;

const START: FormState = {
  ...NO_CUSTOMER,
  saleType: 'fixed',
  customerKind: 'private',
  buyerMode: 'existing',
};

const NO_ERRORS: SaleFormErrors = {};

/** The form of a new sale: what was decided, and what follows from it for the buyer that is chosen. */
export function useSaleForm() {
  const { service } = useSaleKind();
  const [state, setState] = useState(START);
  const { saleType, customerKind, buyer, delivery } = state;
  const change = (next: Partial<FormState>) => setState((previous) => ({ ...previous, ...next }));
  const startOver = (next: Partial<FormState>) => change({ ...NO_CUSTOMER, ...next });

  /** Stays from one opening of the search to the next. */
  const buyerSearch = useSettledSearch();

  const buyerId = buyer?.shopNetworkId;
  const warehouses = useWarehouses({ OwnerNetworkId: buyerId }, !service && !!buyerId);
  const sources = usePullSources(service ? null : buyerId);
  const campaigns = useActiveCampaigns(buyerId);

  const warehouseOptions = warehouseOptionsOf(warehouses.data);
  const warehouseId = delivery.isFaceToFace ? null : onlyOr(delivery.warehouseId, warehouseOptions);
  const sourceOptions = (delivery.isFaceToFace ? [] : (sources.data ?? [])).map((source) => ({
    value: source.ownerSourceId,
    label: source.ownerSourceName ?? '',
  }));
  const source = warehouseId && sourceOptions.find(({ value }) => value === delivery.requestedOwnerSourceId);

  /** As it goes out, whatever was chosen before something else changed. */
  const decisions: Decisions = {
    ...state,
    delivery: { ...delivery, warehouseId, requestedOwnerSourceId: source ? source.value : null },
  };
  const errors = validate(decisions);

  return {
    ...decisions,
    campaign: campaigns.data?.find(({ value }) => value === state.campaignId) ?? null,
    errors: state.submitted ? errors : NO_ERRORS,
    isValid: Object.keys(errors).length === 0,
    warehouses,
    warehouseOptions,
    sourceOptions,
    campaigns,
    buyerSearch,

    showErrors: () => change({ submitted: true }),
    startOver,
    chooseType(next: Decisions['saleType']) {
      // The control reports the chosen segment too; what was typed must outlive that.
      if (next !== saleType) startOver({ saleType: next, buyerMode: 'existing' });
    },
    chooseKind(next: CustomerKind) {
      if (next === customerKind) return;
      // A search for persons is none for companies.
      buyerSearch.clear();
      startOver({ customerKind: next });
    },
    chooseBuyer: (next: NonNullable<Decisions['buyer']>) =>
      change({ buyer: next, campaignId: null, delivery: DEFAULT_DELIVERY }),
    chooseCampaign: (campaignId: string | null) => change({ campaignId }),
    type: (typed: Partial<NewCustomerValues>) =>
      setState((previous) => ({ ...previous, values: { ...previous.values, ...typed } })),
    deliver: (next: Partial<DeliveryChoice>) =>
      setState((previous) => ({ ...previous, delivery: { ...previous.delivery, ...next } })),
  };
}

type SaleForm = ReturnType<typeof useSaleForm>;

/** What the sections of the form are given. While the sale is being created nothing can be changed. */
export type SaleFormProps = { form: SaleForm; busy: boolean };
