/*
 * Sends the vendor requests and brings their replies into the shape the rest works with. Listed
 * rows get their texts and a key for each row here, before a query or a write sees them.
 */
import { listOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { writeTo } from '@/core/writes/writeTo';
import { withTexts } from '../texts';
import { type Identity, type IdentityMatch, type OwnerSource, VENDOR_TEXTS } from './records';
import { type KeyedVendor, keyedVendors, type VendorBody } from './rules';

export async function fetchVendors(signal?: AbortSignal): Promise<KeyedVendor[]> {
  const { data } = await api.buz.post('ownerSource/list', undefined, { signal });
  return keyedVendors(listOf<OwnerSource>(data).map((row) => withTexts(row, VENDOR_TEXTS)));
}

export const addVendor = (vendor: VendorBody) =>
  writeTo<OwnerSource>(api.buz, 'post', 'ownerSource', { ownerSourceDtos: vendor });

/**
 * Differs from adding by the method alone: which vendor is meant stands in the body.
 */
export const updateVendor = (vendor: VendorBody) =>
  writeTo<OwnerSource>(api.buz, 'put', 'ownerSource', { ownerSourceDtos: vendor });

export const deleteVendor = (ownerSourceId: string) =>
  writeTo(api.buz, 'post', 'ownerSource/del', { ownerSourceId });

type IdentityReply = {
  shopName?: string | null;
  firstName?: string | null;
  lastName?: string | null;
  detailCode?: string | number | null;
};

export async function lookupIdentity(
  identity: Identity,
  signal?: AbortSignal,
): Promise<IdentityMatch | null> {
  const { data } = await api.sec.post<IdentityReply | null>('detailCode', identity, { signal });
  // An empty reply means that nobody is known by this identity; it is not an error.
  if (!data) return null;
  const { shopName, firstName, lastName, detailCode } = data;
  // Used when the shop name is blank: ' ' with 'کاوه' and a null last name gives 'کاوه'.
  const person = [firstName, lastName].filter(Boolean).join(' ');
  return {
    ownerSourceName: shopName?.trim() || person.trim() || null,
    detailCode: detailCode == null ? null : String(detailCode),
  };
}
