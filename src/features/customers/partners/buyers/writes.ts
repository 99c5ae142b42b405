/*
 * Defines how a buyer is added, changed and deleted, in the shape that the shared write kinds
 * take. Form values become request bodies through the rules, and stored buyers are read back
 * through the same namesake search. An add whose row already exists is carried on as a change, so
 * changeBuyer stands before buyerWrites and serves both.
 */
import type { Facts } from '@/core/writes/facts';
import { change, creation, type Edit, editSince, removal } from '@/core/writes/kinds';
import { WriteStopped } from '@/core/writes/write';
import type { WriteResult } from '@/core/writes/writeTo';
import { labelsOf } from '../fields';
import { MADE_AS_ANOTHER } from '../texts';
import { addBuyer, deleteBuyer, fetchNamesakes, updateBuyer } from './api';
import { ALL_BUYER_FIELDS } from './fields';
import type { BuyerForm, BuyerRow } from './records';
import {
  type BuyerValues,
  buildAddBuyerBody,
  buildUpdateBuyerBody,
  buyerDisplayName,
  buyerFormFrom,
  buyerFormOf,
  buyerKey,
  buyerNickname,
  buyerPlace,
  buyerShopName,
  buyerValuesOf,
  chosenNames,
  editedPartOf,
  type FormChoices,
  isBuyerOf,
  isSamePerson,
} from './rules';

type NewBuyer = { form: BuyerForm; legalType: number; choices: FormChoices };

/**
 * No row is stored yet, so the names come from the choices alone: an id that isn't among them
 * gives an empty province or city and a null group.
 */
const bodyOf = ({ form, legalType, choices }: NewBuyer) =>
  buildAddBuyerBody(form, legalType, chosenNames(form, undefined, choices));

const buyer = {
  record: (row: BuyerRow) => ['buyer', buyerKey(row)],
  // The search can give several people, so shop and user id together pick the one; undefined if
  // they are not among them.
  read: async (row: BuyerRow) => (await fetchNamesakes(row)).find((one) => buyerKey(one) === buyerKey(row)),
};

const stateOf = ({ isActive }: Pick<BuyerRow, 'isActive'>) => (isActive ? 'فعال' : 'غیرفعال');

const fields = {
  valuesOf: (row: BuyerRow) => buyerValuesOf(buyerFormOf(row)),
  names: { ...labelsOf(ALL_BUYER_FIELDS), place: 'شهر', isActive: 'وضعیت' },
  // Place and group are ids in the values, so their readable text is taken from the row.
  textOf(name: keyof BuyerValues, values: BuyerValues, row: BuyerRow) {
    if (name === 'place') return buyerPlace(row);
    if (name === 'shopGradeId') return row.shopGrade;
    return name === 'isActive' ? stateOf(values) : values[name];
  },
};

/** What the card of a customer shows. */
const shownOf = (row: BuyerRow): Facts => ({
  نام: buyerDisplayName(row),
  'کد تفصیلی': row.detailCode ?? '',
  'نام مستعار': buyerNickname(row),
  فروشگاه: buyerShopName(row),
  شهر: buyerPlace(row),
  وضعیت: stateOf(row),
  'گروه مشتری': row.shopGrade ?? '',
});

/** Gives the customer as they stand afterwards. */
const changeBuyer = change<
  BuyerRow & Edit<BuyerValues> & { choices: FormChoices },
  BuyerValues,
  BuyerRow,
  WriteResult<Partial<BuyerRow>>
>({
  ...buyer,
  ...fields,
  // The reply's data is replaced by the old row with the edited part over it, so that fields which
  // can't be edited are still there.
  async send(values, { choices }, row) {
    const form = buyerFormFrom(values);
    const names = chosenNames(form, row, choices);
    const result = await updateBuyer(buildUpdateBuyerBody(form, row, names));
    return { ...result, data: { ...row, ...editedPartOf(form, row, names) } };
  },
  found: (data, _, isUnchanged) => ({ data, hadMessage: false, isUnchanged }),
});

export const buyerWrites = {
  add: creation<NewBuyer, BuyerRow>({
    record: () => ['buyers'],
    read: (input) => fetchNamesakes(bodyOf(input)),
    idOf: buyerKey,
    isOf: (row, input) => isBuyerOf(row, bodyOf(input)),
    send: (input) => addBuyer(bodyOf(input)),
    // The edit runs from the form that was sent to the corrected one, not from the row. A
    // differing fixed field stops it first, since a change would silently keep the stored one.
    updateRow(row, input, sent) {
      if (!isSamePerson(row, bodyOf(input))) throw new WriteStopped(MADE_AS_ANOTHER);
      const changes = editSince(buyerValuesOf(sent.form), buyerValuesOf(input.form));
      return changeBuyer({ ...row, choices: input.choices, ...changes });
    },
  }),

  change: changeBuyer,

  delete: removal<BuyerRow, BuyerRow>({
    ...buyer,
    seen: shownOf,
    facts: shownOf,
    send: (row) => deleteBuyer(row),
  }),
};
