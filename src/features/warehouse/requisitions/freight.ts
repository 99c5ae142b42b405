/*
 * Translates the freight of a sale between the form's answers and the server's codes, and tells
 * which answers are still missing. Server data is read by requisitionFreightOf and split into
 * party and mode by freightValuesOf. On the way back freightPayerOf joins the two into one payer
 * code, on which needsSettlement, freightErrorsOf and freightBodyOf rest. Whether a row counts as
 * a sale is decided here too, from the stored record first and the row second.
 */
import { REQUISITION_KIND, type RequisitionHeader } from './records';
import { isKind } from './rules';

/** 1: the company pays the freight; 2: the customer, in advance; 3: the customer, on delivery. */
type FreightPayer = 1 | 2 | 3;
/** Paid from the cash box (1) or the bank (2), or owed to the carrier (3). */
export type FreightSettlement = 1 | 2 | 3;

/**
 * The server's one payer code is two questions here: 1 is the company without a mode, 2 is the
 * customer with 'prepaid', 3 is the customer with 'collect'.
 */
export type FreightValues = {
  party: 'company' | 'customer' | null;
  /** Asked of a customer only. */
  mode: 'prepaid' | 'collect' | null;
  settlement: FreightSettlement | null;
  /**
   * Reaches the server only with settlement 3; with another settlement freightBodyOf sends null
   * instead.
   */
  carrierDetailId: string | null;
};

export const NO_FREIGHT_VALUES: FreightValues = {
  party: null,
  mode: null,
  settlement: null,
  carrierDetailId: null,
};

/** The choice as the server keeps it. */
export type RequisitionFreight = {
  requisitionKind: string | null;
  payer: FreightPayer | null;
  settlement: FreightSettlement | null;
  carrierDetailId: string | null;
};

export const PARTY_OPTIONS = [
  { value: 'company', label: 'شرکت' },
  { value: 'customer', label: 'مشتری' },
] as const;

export const MODE_OPTIONS = [
  { value: 'prepaid', label: 'پیش کرایه' },
  { value: 'collect', label: 'پس کرایه' },
] as const;

/**
 * The values are strings while FreightSettlement is a number, so freightText compares through
 * String(). A settlement of null becomes 'null' there and matches no option.
 */
export const SETTLEMENT_OPTIONS = [
  { value: '1', label: 'صندوق' },
  { value: '2', label: 'بانک' },
  { value: '3', label: 'بدهی به باربری' },
] as const;

const FREIGHT_PARTY_REQUIRED = 'مشخص کنید هزینه حمل با کیست';
const FREIGHT_MODE_REQUIRED = 'پیش کرایه یا پس کرایه را انتخاب کنید';
const FREIGHT_SETTLEMENT_REQUIRED = 'مشخص کنید کرایه از کجا پرداخت شد';

const SALE_KIND_TITLE = 'فروش';

/**
 * Compares strictly: the string '1', 0 or 4 gives null and does not pass as a code.
 */
const codeOf = (value: unknown): 1 | 2 | 3 | null =>
  value === 1 || value === 2 || value === 3 ? value : null;
const textOrNull = (value: unknown) => (typeof value === 'string' ? value : null);

export function requisitionFreightOf(data: unknown): RequisitionFreight {
  // Accepts a single record or a list, of which the first entry counts. An empty list, null or
  // undefined ends as {}, and then all four fields come out null.
  const record = ((Array.isArray(data) ? data[0] : data) ?? {}) as Record<string, unknown>;
  return {
    requisitionKind: textOrNull(record.requisitionKind ?? record.requisitionKindId),
    payer: codeOf(record.freightPayer),
    settlement: codeOf(record.freightSettlement),
    carrierDetailId: textOrNull(record.freightCarrierDetailId),
  };
}

/** The choice in words. */
export const freightText = ({ party, mode, settlement }: FreightValues): string =>
  [
    PARTY_OPTIONS.find(({ value }) => value === party),
    MODE_OPTIONS.find(({ value }) => value === mode),
    SETTLEMENT_OPTIONS.find(({ value }) => value === String(settlement)),
  ]
    .flatMap((option) => option?.label ?? [])
    .join('، ');

type Kinded = Pick<RequisitionHeader, 'requisitionKind' | 'requisitionKindDesc'>;

/** Freight is asked for sales only. The stored record knows the kind better than the row. */
export function isSaleRequisition(row: Kinded, freight?: RequisitionFreight | null): boolean {
  // An empty kind in the stored record also falls back to the row, which ?? would not do. The
  // title is compared only when neither of them has a kind.
  const kind = freight?.requisitionKind || row.requisitionKind;
  return kind ? isKind(kind, REQUISITION_KIND.sale) : row.requisitionKindDesc === SALE_KIND_TITLE;
}

/** Also a row that does not tell: then the stored record decides. */
export const mayBeSale = (row: Kinded): boolean =>
  isSaleRequisition(row) || (!row.requisitionKind && !row.requisitionKindDesc);

/**
 * These tables must stay the inverse of each other: payer 3 is read as 'customer' and 'collect',
 * and CUSTOMER_PAYERS turns 'collect' back into 3.
 */
const PARTIES = { 1: 'company', 2: 'customer', 3: 'customer' } as const;
const MODES = { 1: null, 2: 'prepaid', 3: 'collect' } as const;
const CUSTOMER_PAYERS = { prepaid: 2, collect: 3 } as const;

export const freightValuesOf = (freight: RequisitionFreight | null | undefined): FreightValues => ({
  party: freight?.payer ? PARTIES[freight.payer] : null,
  mode: freight?.payer ? MODES[freight.payer] : null,
  settlement: freight?.settlement ?? null,
  carrierDetailId: freight?.carrierDetailId ?? null,
});

/**
 * For the company a leftover mode is ignored. A customer without a mode has no code yet, so the
 * result is null, just as when no party is chosen.
 */
function freightPayerOf({ party, mode }: FreightValues): FreightPayer | null {
  if (party === 'company') return 1;
  if (party !== 'customer' || !mode) return null;
  return CUSTOMER_PAYERS[mode];
}

export function needsSettlement(values: FreightValues): boolean {
  const payer = freightPayerOf(values);
  return payer === 1 || payer === 2;
}

export type FreightErrors = { party?: string; mode?: string; settlement?: string };

/** Nothing needs to be said of a transport that costs nothing. */
export function freightErrorsOf(
  transportationCost: number | null | undefined,
  values: FreightValues,
): FreightErrors {
  if (!transportationCost || transportationCost <= 0) return {};
  // The questions come one after another: with a cost of 900,000 and a customer without a mode,
  // only the mode is reported, because the settlement is not asked before the payer is known.
  return {
    ...(!values.party && { party: FREIGHT_PARTY_REQUIRED }),
    ...(values.party === 'customer' && !values.mode && { mode: FREIGHT_MODE_REQUIRED }),
    ...(needsSettlement(values) && !values.settlement && { settlement: FREIGHT_SETTLEMENT_REQUIRED }),
  };
}

export const hasFreightErrors = ({ party, mode, settlement }: FreightErrors): boolean =>
  !!party || !!mode || !!settlement;

/** What the save of a bill of lading carries of the freight. */
export function freightBodyOf(values: FreightValues) {
  const freightPayer = freightPayerOf(values);
  // An undecided payer gives an empty object, not nulls, so spreading it into a body adds no
  // freight keys.
  if (freightPayer === null) return {};
  // Drops a settlement left over from an earlier choice: customer, 'collect' and settlement 3 give
  // payer 3 with both the settlement and the carrier null.
  const freightSettlement = needsSettlement(values) ? values.settlement : null;
  return {
    freightPayer,
    freightSettlement,
    freightCarrierDetailId: freightSettlement === 3 ? values.carrierDetailId : null,
  };
}
