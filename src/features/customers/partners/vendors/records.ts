export const VENDOR_TEXTS = [
  'ownerSourceId',
  'ownerSourceName',
  'nickName',
  'nationalCode',
  'nationalId',
  'defaultPurchaseWarehouseId',
] as const;

/** A supplier of the business. One of its network has no id, and is only read. */
export type OwnerSource = Partial<Record<(typeof VENDOR_TEXTS)[number], string | null>> & {
  ownerId?: string | number | null;
  detailId?: string | number | null;
  detailCode?: number | null;
  isActive: boolean;
  /** Customers may choose it; then a commission and a warehouse belong to it. */
  isBuyerSelectable?: boolean | null;
  /** The supplier bears the freight. */
  isFreightCostReimbursable?: boolean | null;
  purchaseCommissionPercent?: number | null;
  isNetworkSupplier?: boolean | null;
  vendorCanDelete?: boolean | null;
};

export type VendorForm = {
  nationalCode: string;
  nationalId: string;
  nickName: string;
  detailCode: string;
  ownerSourceName: string;
  purchaseCommissionPercent: string;
  defaultPurchaseWarehouseId: string;
  isActive: boolean;
  isBuyerSelectable: boolean;
  isFreightCostReimbursable: boolean;
};

/** The complete national code of a person, or national id of a company. */
export type Identity = { nationalCode: string } | { nationalId: string };

/** What the service knows of an identity. */
export type IdentityMatch = { ownerSourceName: string | null; detailCode: string | null };
