import { type FormOf, type RecordOf, textNamesOf } from '../fields';
import { ALL_BUYER_FIELDS, type BuyerField } from './fields';

/** A person or a company. */
export type BuyerKind = 'private' | 'legal';
export type BuyerTab = 'all' | BuyerKind;

const OTHER_TEXTS = [
  'shopId',
  'userId',
  'fullName',
  'province',
  'city',
  'shopGrade',
  'shopNetworkId',
] as const;
export const BUYER_TEXTS = [...textNamesOf(ALL_BUYER_FIELDS), ...OTHER_TEXTS];

/** A customer of the business. A company's first and last name are those of the person responsible. */
export type BuyerRow = RecordOf<BuyerField> &
  Partial<Record<(typeof OTHER_TEXTS)[number], string | null>> & {
    /** The customer's business; with the user it tells the rows apart. */
    shopId: string;
    userId: string;
    /** 1 a person, 2 a company. */
    legalType: number;
    detailCode?: number | null;
    isActive: boolean;
    /** Only false forbids it. */
    canDelete?: boolean | null;
  };

export type BuyerForm = FormOf<BuyerField>;

export type BuyerFilters = {
  status: 'all' | 'active' | 'inactive';
  /** Only tells which cities there are to choose from: the server filters by names. */
  provinceId: string | null;
  province: string | null;
  city: string | null;
  grade: string | null;
};

export type BuyerPage = {
  list: BuyerRow[];
  /** There may be further rows of some kind. */
  more: boolean;
};
