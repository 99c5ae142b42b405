export type BankBranch = {
  bankBranchId: string;
  bankNameId?: string | null;
  branchName?: string | null;
  branchNo?: string | null;
  address?: string | null;
  isActive?: boolean | null;
};

/** A bank account of the business. Whatever else the service sends of it goes back with a change. */
export type OwnerBankAccount = {
  /** The account is a detail of the books. */
  detailId: string;
  detailName?: string | null;
  bankNameId?: string | null;
  bankName?: string | null;
  bankBranchId?: string | null;
  branchName?: string | null;
  branchNo?: string | null;
  bankAccountType?: string | null;
  accountNo?: string | null;
  cardNo?: string | null;
  /** Without "IR". */
  sheba?: string | null;
  bankAccountOwnerName?: string | null;
  /** Begins with the day. */
  initiateDate?: string | null;
  /** In Rial. */
  initiateAmount?: number | null;
  currency?: string | null;
  isActive?: boolean | null;
  /** Customers see the account and may pay into it. */
  isPayable?: boolean | null;
};
