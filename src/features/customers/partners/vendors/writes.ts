/*
 * Defines how a vendor is added, changed and deleted, as functions handed to the shared write
 * helpers. They tell how to read the present state, how to recognise the record and what to send.
 * An addition that turns out to exist already can go on as a change, through `updateRow`.
 */
import { factsOfFields } from '@/core/writes/facts';
import { change, creation, type Edit, editSince, removal } from '@/core/writes/kinds';
import { WriteStopped } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { labelsOf } from '../fields';
import { MADE_AS_ANOTHER } from '../texts';
import { addVendor, deleteVendor, fetchVendors, updateVendor } from './api';
import { ALL_VENDOR_FIELDS } from './fields';
import type { OwnerSource, VendorForm } from './records';
import {
  buildVendorBody,
  isSameVendor,
  isVendorOf,
  type KeyedVendor,
  keptVendorForm,
  vendorFormOf,
  vendorValuesOf,
  YES,
} from './rules';

const vendor = {
  record: ({ ownerSourceId }: OwnerSource) => ['vendor', ownerSourceId],
  // Fetches the whole list and picks the vendor from it; undefined if it is no longer there.
  read: async ({ ownerSourceId }: OwnerSource) =>
    (await fetchVendors()).find((one) => one.ownerSourceId === ownerSourceId),
};

const fields = {
  // Brought into the kept form, so that stored and typed values compare alike.
  valuesOf: (row: OwnerSource) => keptVendorForm(vendorFormOf(row)),
  names: labelsOf(ALL_VENDOR_FIELDS),
  textOf(name: keyof VendorForm, form: VendorForm) {
    if (name === 'defaultPurchaseWarehouseId') return form[name] && 'انباری دیگر';
    const value = form[name];
    return typeof value === 'boolean' ? YES[value ? 'yes' : 'no'] : value;
  },
};

const { ownerSourceName, nickName, detailCode, purchaseCommissionPercent, isActive, isBuyerSelectable } =
  fields.names;
/** What the card of a supplier shows. */
const shownOf = factsOfFields<VendorForm, OwnerSource>({
  ...fields,
  names: { ownerSourceName, nickName, detailCode, purchaseCommissionPercent, isActive, isBuyerSelectable },
});

const changeVendor = change<
  OwnerSource & Edit<VendorForm>,
  VendorForm,
  OwnerSource,
  WriteResult<Partial<OwnerSource>>
>({
  ...vendor,
  ...fields,
  send: (form, _, row) => updateVendor(buildVendorBody(form, row)),
});

export const vendorWrites = {
  add: creation<VendorForm, KeyedVendor>({
    // A new vendor has no id yet, so the record is the list as a whole.
    record: () => ['vendors'],
    read: () => fetchVendors(),
    // The key and not `ownerSourceId`, which suppliers of the network lack.
    idOf: ({ key }) => key,
    isOf: isVendorOf,
    send: (form) => addVendor(buildVendorBody(form, null)),
    updateRow(row, form, sent) {
      // A change can't alter the name or the identity codes, so a row that differs in them can't
      // be brought in line with the form.
      if (!isSameVendor(row, form)) throw new WriteStopped(MADE_AS_ANOTHER);
      // The row with what was sent laid over it is the base that the present form is compared
      // with.
      const seen = fields.valuesOf({ ...row, ...buildVendorBody(sent, null) });
      return changeVendor({ ...row, ...editSince(seen, vendorValuesOf(form, seen)) });
    },
  }),

  change: changeVendor,

  delete: removal<OwnerSource, OwnerSource>({
    ...vendor,
    seen: shownOf,
    facts: shownOf,
    send: ({ ownerSourceId }) => deleteVendor(ownerSourceId ?? ''),
  }),
};
