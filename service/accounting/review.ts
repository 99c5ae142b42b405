/** The books of a business, read from its account groups down to one document. */
import { parseServerDate, toServerDate } from '../../src/design/format/dates';
import {
  APPROVED_DOCUMENT_STATE,
  amountValueOf,
  cellText,
  isAmountField,
} from '../../src/features/accounting/review/cells';
import {
  ACCOUNT_REVIEW_EXCEL_ROLE,
  ACCOUNT_REVIEW_MENU_PATH,
} from '../../src/features/accounting/review/levels';
import { ACCOUNT_COLUMNS, DETAIL_COLUMNS, DOCUMENT_COLUMNS } from '../../src/fixtures/accountReview';
import type { ListRequest } from '../../src/fixtures/gridRequest';
import { amountText } from '../../src/fixtures/values';
import { flattenMeta } from '../../src/frame/tables/columns';
import { businessOf, requireMenu, requireRole } from '../access';
import { FISCAL_YEAR, FISCAL_YEARS } from '../business/routes';
import type { Area } from '../context';
import { listPageOf } from '../listPages';
import { no, ok, refuse } from '../replies';
import { readBody } from '../requests';
import { ACCOUNTS, accountPathOf, createLedger, type LedgerDocument, type LedgerLine } from './ledger';
import { workbookReply } from './workbook';

/**
 * One shape for the bodies of several requests: each handler reads the fields it needs and leaves
 * the others alone.
 */
type ReviewRequest = ListRequest & {
  level: number | null;
  withUnBalanced: boolean;
  fromDate: string;
  toDate: string;
  fromCode: number;
  toCode: number;
  accountIds: string[];
  parentAccountIds: string[];
  grandParentAccountIds: string[];
  accountId: string;
  fromLevel: number;
  detailId: string;
  fiscalYearId: string;
  hasTurnover: boolean;
};
/**
 * Any field may be missing. A missing filter lets everything pass, a missing level counts as 1 in
 * the account list, and a missing fiscal year as the current one.
 */
type Asked = Partial<ReviewRequest>;

/**
 * Puts an amount below zero in brackets without a minus sign: -200 becomes (200).
 */
const negative = (amount: number) => (amount < 0 ? `(${amountText(-amount)})` : amountText(amount));
/**
 * An empty or missing list is no filter. With a list, a missing id is compared as an empty text,
 * so an account without a parent drops out once parents are selected.
 */
const isIn = (ids: readonly string[] | undefined, id: string | undefined) =>
  !ids?.length || ids.includes(id ?? '');

/** The lines of the documents that the filters leave. */
function linesOf(documents: readonly LedgerDocument[], asked: Asked): LedgerLine[] {
  const { fromDate, toDate, fromCode = 0, toCode = Number.POSITIVE_INFINITY, detailId } = asked;
  if (fromCode > toCode) throw no('بازهٔ شماره سند درست نیست.');
  // Reads a date and writes it back, so that both bounds have the one form in which they are
  // compared as text with the day of a document.
  const dayOf = (text: string | undefined) => {
    const day = parseServerDate(text);
    return day && toServerDate(day);
  };
  // Both bounds are inclusive. Without a date the empty text sorts before every day, and '9' after
  // days such as 2025-03-21, because '2' comes before '9'.
  const [from, to] = [dayOf(fromDate) ?? '', dayOf(toDate) ?? '9'];
  return documents
    .filter(
      ({ day, number, isBalanced }) =>
        day >= from &&
        day <= to &&
        number >= fromCode &&
        number <= toCode &&
        (isBalanced || asked.withUnBalanced),
    )
    .flatMap(({ lines }) => lines)
    .filter(({ party }) => !detailId || party?.detailId === detailId);
}

const sumOf = (lines: readonly LedgerLine[]) =>
  lines.reduce((sum, { debit, credit }) => ({ debit: sum.debit + debit, credit: sum.credit + credit }), {
    debit: 0,
    credit: 0,
  });

type Amounts = Record<'debit' | 'credit' | 'remDebit' | 'remCredit', number>;

/**
 * At most one of the two remainders is above zero: 700 debit and 200 credit leave remDebit 500 and
 * remCredit 0. No lines give four zeros.
 */
function amountsOf(lines: readonly LedgerLine[]): Amounts {
  const { debit, credit } = sumOf(lines);
  return {
    debit,
    credit,
    remDebit: Math.max(0, debit - credit),
    remCredit: Math.max(0, credit - debit),
  };
}

const textsOf = ({ debit, credit, remDebit, remCredit }: Amounts) => ({
  debitStr: amountText(debit),
  creditStr: amountText(credit),
  remDebitStr: amountText(remDebit),
  remCreditStr: amountText(remCredit),
});

/** The sum of each column, over all pages. */
function headerOf(rows: readonly (readonly LedgerLine[])[]) {
  // Remainders are taken row by row and then added, not worked out from the totals. A row with 500
  // left in debit and one with 300 left in credit give 500 and 300, not 200 and 0.
  const amounts = rows.map(amountsOf);
  const sum = (column: keyof Amounts) =>
    amountText(amounts.reduce((total, amount) => total + amount[column], 0));
  return {
    sumDebitStr: sum('debit'),
    sumCreditStr: sum('credit'),
    sumRemDebitStr: sum('remDebit'),
    sumRemCreditStr: sum('remCredit'),
  };
}

function accountsReply(documents: readonly LedgerDocument[], asked: Asked) {
  const level = Number(asked.level ?? 1);
  const lines = linesOf(documents, asked);
  const rows = ACCOUNTS.filter((account) => {
    // The path begins with the account itself and goes upwards, hence the skipped first place.
    const [, parent, grandParent] = accountPathOf(account.accountId);
    return (
      account.level === level &&
      isIn(asked.accountIds, account.accountId) &&
      isIn(asked.parentAccountIds, parent?.accountId) &&
      isIn(asked.grandParentAccountIds, grandParent?.accountId)
    );
  }).flatMap(({ level: _level, ...account }) => {
    // A line counts for the account it is booked on and for those above it, so a group sums up the
    // lines of its whole branch.
    const own = lines.filter((line) =>
      accountPathOf(line.accountId).some(({ accountId }) => accountId === account.accountId),
    );
    // Turnover means lines, not a balance: an account with 100 in debit and 100 in credit stays.
    // The empty list drops the account before the rows are numbered, so the numbers have no gaps.
    if (asked.hasTurnover && !own.length) return [];
    const [, parent] = accountPathOf(account.accountId);
    const fullAccountName = `${account.accountCode} - ${account.accountName}`;
    return [
      {
        row: {
          ...account,
          fullAccountName,
          parentAccountName: parent?.accountName,
          ...textsOf(amountsOf(own)),
        },
        own,
      },
    ];
  });
  return {
    list: rows.map(({ row }, index) => ({ ...row, rowNumber: index + 1 })),
    meta: ACCOUNT_COLUMNS,
    header: headerOf(rows.map(({ own }) => own)),
    totalRecords: rows.length,
  };
}

function partiesReply(documents: readonly LedgerDocument[], asked: Asked) {
  // Here the selected ids must be the accounts that the lines are booked on; the id of a group
  // above them matches nothing, unlike in turnoverReply.
  const lines = linesOf(documents, asked).filter(({ accountId }) => isIn(asked.accountIds, accountId));
  const parties = new Map<string, LedgerLine[]>();
  for (const line of lines) {
    // Lines without a party are left out, so these sums can be lower than those of the account.
    // The map keeps the parties in the order of their first lines.
    if (line.party) parties.set(line.party.detailId, [...(parties.get(line.party.detailId) ?? []), line]);
  }
  const rows = [...parties.values()].map((own) => ({ ...own[0]?.party, ...textsOf(amountsOf(own)), own }));
  // Asks for one page that spans all rows, because the header needs every party found and not just
  // those shown. The cut to startRow and endRow follows below. Math.max keeps the range from being
  // empty when there are no rows.
  const found = listPageOf(
    rows,
    { ...asked, startRow: 0, endRow: Math.max(1, rows.length) },
    (row, column) => {
      const value = row[column as keyof typeof row];
      // The remainders are texts with separators. As numbers 900 comes before 1,200; as texts it
      // would come after.
      return column.startsWith('rem') ? Number(String(value).replaceAll(',', '')) : value;
    },
  ).list;
  const { startRow = 0, endRow = found.length } = asked;
  // The list is cut, but header and totalRecords come from all that was found. The lines in own
  // served the sums and are taken off the rows.
  return {
    list: found.slice(startRow, endRow).map(({ own: _own, ...row }) => row),
    meta: DETAIL_COLUMNS,
    header: headerOf(found.map(({ own }) => own)),
    totalRecords: found.length,
  };
}

function turnoverReply(documents: readonly LedgerDocument[], asked: Asked) {
  const { accountId, pageNumber, pageSize, sortModel } = asked;
  const fiscalYearId = asked.fiscalYearId ?? FISCAL_YEAR.fiscalYearId;
  if (!FISCAL_YEARS.some((year) => year.fiscalYearId === fiscalYearId)) throw no('سال مالی پیدا نشد.');
  // Runs through the lines in ledger order, so it must be complete before the rows are reversed,
  // sorted or cut into pages. It starts at zero with the first line that the filters leave. A
  // debit of 500 and then a credit of 700 show 500 and (200).
  let balance = 0;
  // A known year other than the current one has no documents here and gives an empty list; an
  // unknown year was refused above.
  const rows = linesOf(fiscalYearId === FISCAL_YEAR.fiscalYearId ? documents : [], asked)
    .filter((line) => !accountId || accountPathOf(line.accountId).some((one) => one.accountId === accountId))
    .map(({ document, accountId: own, debit, credit, text }, index) => {
      balance += debit - credit;
      const [account, parent, grandParent] = accountPathOf(own);
      return {
        rowNumber: index + 1,
        documentId: document.documentId,
        tempRegNumberStr: numberOf(document),
        regNumberStr: permanentNumberOf(document),
        regDate: `${document.day}T00:00:00`,
        description: document.description,
        documentTypeDesc: document.type,
        documentState: document.state,
        documentStateDesc: document.stateTitle,
        grandParentAccountCode: grandParent?.accountCode,
        grandParentAccountName: grandParent?.accountName,
        parentAccountCode: parent?.accountCode,
        parentAccountName: parent?.accountName,
        accountCode: account?.accountCode,
        accountName: account?.accountName,
        debitStr: amountText(debit),
        creditStr: amountText(credit),
        runningBalance_ScopedStr: negative(balance),
        balanceType_Scoped: balance === 0 ? '-' : balance > 0 ? 'بدهکار' : 'بستانکار',
        journalDesc: text,
      };
    });
  // Sorting keeps the order within a day: the latest balance comes first when the latest day does.
  if (sortModel?.[0]?.sort === 'desc') rows.reverse();
  // The filters have done their work in linesOf, so just the page and the sorting are handed on.
  return { ...listPageOf(rows, { pageNumber, pageSize, sortModel }), meta: DOCUMENT_COLUMNS, header: null };
}

const numberOf = ({ number }: LedgerDocument) => `${FISCAL_YEAR.fiscalYear}-${number}`;
/**
 * Until a document is approved its permanent number is an empty text, while numberOf gives a
 * number in any state.
 */
const permanentNumberOf = ({ number, state }: LedgerDocument) =>
  state === APPROVED_DOCUMENT_STATE ? String(number) : '';

const JOURNAL_COLUMNS = [
  { field: 'accountCode', headerName: 'کد حساب' },
  { field: 'accountName', headerName: 'نام حساب' },
  { field: 'detailName', headerName: 'تفصیلی' },
  { field: 'debit', headerName: 'بدهکار' },
  { field: 'credit', headerName: 'بستانکار' },
  { field: 'actions', headerName: '' },
];

export const accountReviewArea: Area = ({ area, use }) => {
  const ledger = use(createLedger);
  const fin = area('fin');

  // Accounts and parties are also asked for by the names alone, from screens with menus of their own.
  fin.post('account/list', async (c) =>
    ok(accountsReply(ledger.documentsOf(businessOf(c)), await readBody<ReviewRequest>(c))),
  );
  fin.post('detail/list', async (c, next) => {
    const asked = await readBody<ReviewRequest>(c);
    // A request without a level is not meant for the review: next() passes it on to whatever else
    // answers this path.
    if (!asked.level) return next();
    return ok(partiesReply(ledger.documentsOf(businessOf(c)), asked));
  });
  fin.post('document/detail', async (c) => {
    requireMenu(c, ACCOUNT_REVIEW_MENU_PATH);
    return ok(turnoverReply(ledger.documentsOf(businessOf(c)), await readBody<ReviewRequest>(c)));
  });

  area('root').post('excel/download', async (c) => {
    requireRole(c, ACCOUNT_REVIEW_EXCEL_ROLE);
    const { excelType, data } = await readBody<{ excelType: string; data: Asked & { model: Asked } }>(c);
    if (excelType !== 'documents-review-detail-list') throw no('این گزارش خروجی اکسل ندارد.');
    // Fields directly in data win over those of its model, since they are spread last. A startRow
    // or endRow among them limits the file as it limits the list.
    const { list, meta } = partiesReply(ledger.documentsOf(businessOf(c)), { ...data?.model, ...data });
    // The refusal goes out with status 200, so a caller has to look at the reply itself to tell it
    // from a file.
    if (!list.length) return refuse(200, 'رکوردی برای خروجی پیدا نشد.');
    // Amounts turn from text back into numbers, which cellOf writes as numeric cells; the other
    // columns stay text.
    const rows = list.map((row) =>
      flattenMeta(meta).map((column) =>
        isAmountField(column.field)
          ? amountValueOf(row[column.field as keyof typeof row])
          : cellText(row, column),
      ),
    );
    const names = meta.map(({ headerName }) => headerName ?? '');
    return workbookReply('مرور حساب‌ها - تفصیلی.xlsx', 'تفصیلی', [names, ...rows]);
  });

  // Searches the documents of the caller's own business, so the id of another's document is simply
  // not found.
  const find = async (c: Parameters<typeof businessOf>[0]) => {
    const { documentId } = await readBody<{ documentId: string }>(c);
    return ledger.documentsOf(businessOf(c)).find((document) => document.documentId === documentId);
  };
  fin.post('document/byId', async (c) => {
    const document = await find(c);
    if (!document) return ok();
    return ok({
      documentNoStr: numberOf(document),
      regDate: `${document.day}T00:00:00`,
      description: document.description,
      amount: sumOf(document.lines).debit,
      author: 'رضا کریمی',
      status: document.stateTitle,
    });
  });
  fin.post('journal/doc', async (c) => {
    // An unknown document gives an empty list here, where document/byId answers without data.
    const lines = (await find(c))?.lines ?? [];
    // Debit and credit leave as plain numbers, not as the formatted texts of the other lists.
    return ok({
      list: lines.map(({ accountId, party, debit, credit }) => {
        const [account] = accountPathOf(accountId);
        return {
          accountCode: account?.accountCode,
          accountName: account?.accountName,
          detailName: party?.detailName,
          debit,
          credit,
        };
      }),
      meta: JOURNAL_COLUMNS,
    });
  });
};
