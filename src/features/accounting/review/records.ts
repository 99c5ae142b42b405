import type { ColumnMeta, TableRow } from '@/frame/tables/columns';

/** What a row holds besides these reaches the screen through the columns that the reply describes. */
type Row<Fields> = TableRow & { readonly [Field in keyof Fields]?: Fields[Field] | null };
type Id = string | number;

/** Written by the server: "4,000,000", "(4,000,000)". */
type Balances = { debitStr: string; creditStr: string; remDebitStr: string; remCreditStr: string };

export type AccountListRow = Row<
  Balances & { accountId: Id; accountCode: Id; accountName: string; parentAccountId: Id }
>;

export type DetailListRow = Row<
  Balances & {
    detailId: string;
    detailCode: Id;
    detailName: string;
    recordType: string;
    city: string;
    province: string;
    isActive: boolean | string;
    /** The subsidiary accounts that the party is in. */
    accountIds: Id[];
  }
>;

export type DocumentTurnoverRow = Row<{
  documentId: string;
  tempRegNumberStr: string;
  regNumberStr: string;
  regDate: string;
  description: string;
  documentTypeDesc: string;
  documentState: string;
  documentStateDesc: string;
  grandParentAccountCode: Id;
  grandParentAccountName: string;
  parentAccountCode: Id;
  parentAccountName: string;
  accountCode: Id;
  accountName: string;
  debitStr: string;
  creditStr: string;
  runningBalance_ScopedStr: string;
  balanceType_Scoped: string;
  journalDesc: string;
}>;

/** Columns that are not in the summary show only in the full display. */
export type ReviewColumn = ColumnMeta & { inSummary?: boolean | null };

export type ReviewPage<Row> = {
  rows: Row[];
  meta: ReviewColumn[];
  /** The server's sums over the whole list. */
  header: TableRow | null;
  /** Of the whole list, or of this reply where the service has not counted. */
  total: number;
  isCounted: boolean;
};
