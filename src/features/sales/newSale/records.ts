import type { BuyerListRow } from '../invoice/records';

/** A person or a company. */
export type CustomerKind = 'private' | 'juridical';

/** What the seller types of a customer. Numbers are Latin digits, texts stand as they were typed. */
export type NewCustomerValues = {
  walkInName: string;
  firstName: string;
  lastName: string;
  nationalCode: string;
  shopName: string;
  managerFirstName: string;
  managerLastName: string;
  economicCode: string;
  nationalId: string;
  registeredNumber: string;
  mobileNumber: string;
  tellNumber: string;
  provinceId: string | null;
  cityId: string | null;
  address: string;
  postalCode: string;
  shopGradeId: string | null;
};

export type DeliveryChoice = {
  /** The buyer's warehouse that receives the goods. */
  warehouseId: string | null;
  /** The customer takes the goods along. */
  isFaceToFace: boolean;
  /** Where the goods come from; null for the seller's own stock. */
  requestedOwnerSourceId: string | null;
};

/** A buyer of the seller's network; its `shopNetworkId` becomes the `ownerNetworkId` of an order. */
export type BuyerLovRow = BuyerListRow & {
  legalType?: number | null;
  firstName?: string | null;
  lastName?: string | null;
  isActive?: boolean | null;
};

export type BuyerLovPage = {
  list: BuyerLovRow[];
  totalRecords: number;
  totalPages: number;
  currentPage: number;
};

export type CreatedCustomer = {
  shopNetworkId: string;
  /** The customer's first warehouse. */
  warehouseId?: string | null;
};

/** `isFaceToFace` marks the kind of sale here; delivery in person is a missing warehouse. */
export type SaleOrderBody = {
  fullName: string;
  ownerNetworkId?: string;
  warehouseId?: string | null;
  address: string;
  tel: string | null | undefined;
  isFaceToFace: true;
  category: string;
  requestedOwnerSourceId: string | null;
};
