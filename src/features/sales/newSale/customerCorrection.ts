/*
 * Brings a customer's stored record up to date when the form was corrected between the creation of
 * the customer and an order that went through. `correctCustomer` compares the values the customer
 * was made with to those typed by now, lets `storeDetails` write the changed contact details, and
 * collects names and national numbers as things that stay as they were. It resolves with a text
 * for the seller, or with an empty one when there is nothing to tell.
 */
import { ApiError } from '@/core/http/envelope';
import { skipToast } from '@/core/writes/failures';
import { editSince } from '@/core/writes/kinds';
import { isUnknown, type Opening, WriteStopped } from '@/core/writes/write';
import { fetchNamesakes } from '../../customers/partners/buyers/api';
import type { BuyerForm } from '../../customers/partners/buyers/records';
import { buyerFormOf, buyerValuesOf, type FormChoices } from '../../customers/partners/buyers/rules';
import { buyerWrites } from '../../customers/partners/buyers/writes';
import type { CustomerKind, NewCustomerValues } from './records';
import { legalTypeOf, nationalNumberOf } from './rules';

export type CustomerCorrection = {
  kind: CustomerKind;
  shopNetworkId: string;
  /** What the customer was made with, and what the form says by now. */
  made: NewCustomerValues;
  typed: NewCustomerValues;
  choices: FormChoices;
};

/**
 * The trim removes the space that is left at the end when there is no reason.
 */
const KEPT = (what: string, reason = '') =>
  `سفارش ثبت شد، ولی مشتری پیش از اصلاح شما ساخته شده بود و ${what} او در فهرست مشتریان همان قبلی ماند. ${reason}`.trim();
const UNKNOWN =
  'سفارش ثبت شد، ولی هنوز معلوم نیست که اصلاح مشخصات مشتری ذخیره شده است یا نه. در فهرست مشتریان ببینید.';

const NATIONAL_NUMBERS = { private: 'کد ملی', juridical: 'شناسه ملی' } as const;

/** Who somebody is can't be changed once they are known. */
const NAMES = ['firstName', 'lastName', 'shopName', 'managerFirstName', 'managerLastName'] as const;

/**
 * Both sets of values pass through here before they are compared, so the keys come in the same
 * order and a null id equals an empty one. The two company numbers take part for companies only.
 */
const detailsOf = (kind: CustomerKind, values: NewCustomerValues): Partial<BuyerForm> => ({
  mobileNumber: values.mobileNumber,
  tell: values.tellNumber,
  postalCode: values.postalCode,
  address: values.address,
  provinceId: values.provinceId ?? '',
  cityId: values.cityId ?? '',
  shopGradeId: values.shopGradeId ?? '',
  ...(kind === 'juridical' && {
    economicCode: values.economicCode,
    registeredNumber: values.registeredNumber,
  }),
});

async function storeDetails(correction: CustomerCorrection, form: Opening): Promise<void> {
  const { kind, shopNetworkId, made, typed, choices } = correction;
  // The record is looked up by the number it was made with; a number corrected since would not
  // lead to it.
  const code = kind === 'private' ? { nationalCode: made.nationalCode } : { nationalId: made.nationalId };
  const customers = await fetchNamesakes({ legalType: legalTypeOf(kind), ...code });
  const row = customers.find((one) => one.shopNetworkId === shopNetworkId);
  // `correctCustomer` catches this and turns it into its text, so the order isn't affected.
  if (!row) throw new WriteStopped('');
  // Both sides start from the same fetched row, so they can differ only in the details taken from
  // the form.
  const formWith = (values: NewCustomerValues) =>
    buyerValuesOf({ ...buyerFormOf(row), ...detailsOf(kind, values) });
  await buyerWrites.change({ ...row, choices, ...editSince(formWith(made), formWith(typed)) }, form);
}

/**
 * Gives a customer who was made before their order failed what was corrected since. The order stands by then: of what
 * can't be stored the seller is told, in the words that it resolves with.
 */
export async function correctCustomer(correction: CustomerCorrection, form: Opening = {}): Promise<string> {
  const { kind, made, typed } = correction;
  // Spaces around a name don't count as a change. The names of both kinds are compared, whichever
  // kind the customer is.
  const hasNewName = NAMES.some((name) => made[name].trim() !== typed[name].trim());
  const hasNewNumber = nationalNumberOf(kind, made) !== nationalNumberOf(kind, typed);
  const kept = [...(hasNewName ? ['نام'] : []), ...(hasNewNumber ? [NATIONAL_NUMBERS[kind]] : [])];
  const [before, now] = [made, typed].map((values) => JSON.stringify(detailsOf(kind, values)));
  try {
    // A correction of nothing but the name or the national number sends no request; it only ends
    // up in the text.
    if (before !== now) await storeDetails(correction, form);
  } catch (error) {
    skipToast(error);
    if (isUnknown(error)) return UNKNOWN;
    const reason = error instanceof ApiError ? error.serverMessage?.description : '';
    // The details join what was kept anyway: a new name plus a failed write gives «نام و مشخصات».
    return KEPT([...kept, 'مشخصات'].join(' و '), reason);
  }
  return kept.length ? KEPT(kept.join(' و ')) : '';
}
