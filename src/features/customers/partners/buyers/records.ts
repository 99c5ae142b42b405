/** A person or a company. */
export type BuyerKind = 'private' | 'legal';
export type BuyerTab = 'all' | BuyerKind;

export const BUYER_TEXTS = [
  'shopId',
  'userId',
  'mobileNumber',
  'firstName',
  'lastName',
  'fullName',
  'shopName',
  'nickName',
  'nationalCode',
  'nationalId',
  'economicCode',
  'registeredNumber',
  'tell',
  'postalCode',
  'province',
  'city',
  'provinceId',
  'cityId',
  'address',
  'shopGrade',
  'shopGradeId',
  'shopNetworkId',
] as const;

/** A customer of the business. A company's first and last name are those of the person responsible. */
export type BuyerRow = Partial<Record<(typeof BUYER_TEXTS)[number], string | null>> & {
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

export type BuyerForm = {
  mobileNumber: string;
  firstName: string;
  lastName: string;
  shopName: string;
  nickName: string;
  nationalCode: string;
  nationalId: string;
  economicCode: string;
  registeredNumber: string;
  tell: string;
  postalCode: string;
  provinceId: string;
  cityId: string;
  address: string;
  shopGradeId: string;
  isActive: boolean;
};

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
