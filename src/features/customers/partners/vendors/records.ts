import { type FormOf, type RecordOf, textNamesOf } from '../fields';
import { ALL_VENDOR_FIELDS, type VendorField } from './fields';

export const VENDOR_TEXTS = ['ownerSourceId', ...textNamesOf(ALL_VENDOR_FIELDS)] as const;

/** A supplier of the business. One of its network has no id, and is only read. */
export type OwnerSource = RecordOf<VendorField> & {
  ownerSourceId?: string | null;
  ownerId?: string | number | null;
  detailId?: string | number | null;
  isActive: boolean;
  isNetworkSupplier?: boolean | null;
  vendorCanDelete?: boolean | null;
};

export type VendorForm = FormOf<VendorField>;

/** The complete national code of a person, or national id of a company. */
export type Identity = { nationalCode: string } | { nationalId: string };

/** What the service knows of an identity. */
export type IdentityMatch = { ownerSourceName: string | null; detailCode: string | null };
