/** The income statement and the balance sheet, from the same documents as the review of the accounts. */
import { toServerDate } from '../../src/design/format/dates';
import {
  BALANCE_CHECK_LINE_CODE,
  STATEMENT_KIND,
  STATEMENT_LINE_TYPE,
  type StatementKind,
  type StatementRequest,
} from '../../src/features/reports/statements/records';
import { FINANCIAL_STATEMENTS_MENU_PATH } from '../../src/features/reports/statements/rules';
import { statementReply, type TemplateLine } from '../../src/fixtures/statements';
import { businessOf, menuGuard } from '../access';
import { ACCOUNT, balancesOf, createLedger } from '../accounting/ledger';
import { businessNameOf, shopIdOf } from '../accounts';
import { FISCAL_YEAR } from '../business/routes';
import type { Area } from '../context';
import { no, ok } from '../replies';
import { readBody } from '../requests';

/** This business has yet to say which accounts make up its statements. */
const WITHOUT_ACCOUNT_TREE = shopIdOf(4);

const [YEAR_START, YEAR_END] = [FISCAL_YEAR.startFiscalDate ?? '', FISCAL_YEAR.finishFiscalDate ?? ''];
/**
 * Dates are compared as text, which works because they start with the year, then month and day. A
 * missing end is never reversed, nor are two equal dates.
 */
const isReversed = (from?: string | null, to?: string | null) => !!from && !!to && from > to;

/**
 * Refuses by throwing, so it must run before any balance is worked out. Only the comparison is
 * bound to the fiscal year; a main period outside it is answered with an empty list further down.
 */
function check({ fromDate, toDate, compareFromDate, compareToDate }: Partial<StatementRequest>) {
  if (isReversed(fromDate, toDate) || isReversed(compareFromDate, compareToDate)) {
    throw no('تاریخ پایان پیش از تاریخ شروع است.');
  }
  // When both dates are given they are in order by now, so testing the start against the start of
  // the year and the end against its end covers the whole range.
  if ((compareFromDate && compareFromDate < YEAR_START) || (compareToDate && compareToDate > YEAR_END)) {
    throw no('بازه مقایسه بیرون از سال مالی است.');
  }
}

type Balances = ReturnType<typeof balancesOf>;

const { header, accountRange, formula, spacer } = STATEMENT_LINE_TYPE;
/**
 * The helpers fill a tuple whose order matters: the amount stands sixth, and the comparison column
 * is later picked by that position. Headings and gaps carry null there, as they have no amount.
 */
const heading = (code: string, label: string): TemplateLine => [code, label, header, 0, true, null];
const line = (code: string, label: string, amount: number): TemplateLine => [
  code,
  label,
  accountRange,
  1,
  false,
  amount,
];
const total = (code: string, label: string, amount: number): TemplateLine => [
  code,
  label,
  formula,
  0,
  true,
  amount,
];
const gap = (code: string): TemplateLine => [code, '', spacer, 0, false, null];

/**
 * A balance takes several accounts and sums them, with debits positive and credits negative. Sales
 * of -1000 with cost 600, wages 100 and rent 50 sum to -250, so the profit is 250.
 */
const { cash, banks, customers, cheques, advances, stock, suppliers, tax, prepaid, capital } = ACCOUNT;
const { sales, cost, wages, rent } = ACCOUNT;
// What has been earned stands on the credit side.
const profitOf = (balance: Balances) => -balance(sales, cost, wages, rent);

/**
 * Both builders work on signed balances and flip the sign where a credit should read as positive.
 * In the income statement the costs are flipped as well and print as negative: sales 1000 and cost
 * -600 give a gross profit of 400.
 */
const LINES: Record<StatementKind, (balance: Balances) => TemplateLine[]> = {
  [STATEMENT_KIND.incomeStatement]: (balance) => [
    heading('REV', 'درآمدهای عملیاتی'),
    line('REV_SALES', 'فروش خالص کالا', -balance(sales)),
    line('COGS', 'بهای تمام شده کالای فروش رفته', -balance(cost)),
    total('GROSS', 'سود ناخالص', -balance(sales, cost)),
    gap('SP1'),
    heading('OPEX', 'هزینه‌های عملیاتی'),
    line('OPEX_SALARY', 'حقوق و دستمزد', -balance(wages)),
    line('OPEX_RENT', 'اجاره', -balance(rent)),
    total('NET', 'سود خالص', profitOf(balance)),
  ],
  [STATEMENT_KIND.balanceSheet]: (balance) => {
    const assets = balance(cash, banks, customers, cheques, advances, stock);
    const debts = -balance(suppliers, tax, prepaid);
    // The period's profit is part of equity, since it isn't yet booked to capital: a profit of 250
    // and a capital balance of -500 give 750.
    const equity = profitOf(balance) - balance(capital);
    // The check line works out as the plain sum of all the signed balances used here, so it is 0
    // as long as the documents balance and post to these accounts only. The last line repeats the
    // profit that the equity line already contains, so it must not be added to the total again.
    return [
      heading('ASSET', 'دارایی‌ها'),
      line('ASSET_CASH', 'موجودی نقد و بانک', balance(cash, banks)),
      line('ASSET_AR', 'مطالبات از مشتریان', balance(customers)),
      line('ASSET_CHEQUES', 'چک‌های وصول‌نشده', balance(cheques)),
      line('ASSET_ADVANCE', 'پیش‌پرداخت به فروشندگان', balance(advances)),
      line('ASSET_INV', 'موجودی کالا', balance(stock)),
      total('ASSET_TOTAL', 'جمع دارایی‌ها', assets),
      gap('SP1'),
      heading('LIAB', 'بدهی‌ها و حقوق مالکانه'),
      line('LIAB_AP', 'بدهی به تامین‌کنندگان', -balance(suppliers)),
      line('LIAB_TAX', 'مالیات بر ارزش افزوده', -balance(tax)),
      line('LIAB_PREPAID', 'پیش‌دریافت از مشتریان', -balance(prepaid)),
      line('EQUITY', 'سرمایه و سود انباشته', equity),
      total('LIAB_TOTAL', 'جمع بدهی‌ها و حقوق مالکانه', debts + equity),
      total(BALANCE_CHECK_LINE_CODE, 'کنترل تراز', assets - debts - equity),
      ['EQUITY_PROFIT', 'سود انباشته در حقوق مالکانه', formula, 1, false, profitOf(balance), true],
    ];
  },
};

export const statementsArea: Area = ({ area, use }) => {
  const ledger = use(createLedger);
  // Both statements share this handler; the kind decides which lines are built and whether the
  // start of the period counts.
  const serve = (path: string, kind: StatementKind) =>
    area('fin').post(path, menuGuard(FINANCIAL_STATEMENTS_MENU_PATH), async (c) => {
      const business = businessOf(c);
      if (business.shopId === WITHOUT_ACCOUNT_TREE) throw no('درخت‌واره حساب این صورت مالی تعریف نشده است.');
      const request = await readBody<StatementRequest>(c);
      check(request);
      // Has the same shape as the dates in a request, so it can take the place of a missing end
      // date.
      const today = `${toServerDate(new Date())}T00:00:00`;
      const { fromDate, toDate, compareFromDate, compareToDate, isBalanced } = request;
      const documents = ledger.documentsOf(business);
      // Works on documents fetched once for both periods. Times are cut off, leaving the first ten
      // characters. Unbalanced documents count only when the request says isBalanced is false;
      // leaving it out keeps them away.
      const linesIn = (from: string, to: string) =>
        LINES[kind](
          balancesOf(documents, {
            // Balances are those at the end of the period.
            from: kind === STATEMENT_KIND.balanceSheet ? undefined : from.slice(0, 10),
            to: to.slice(0, 10),
            withUnbalanced: isBalanced === false,
          }),
        );
      // The main period brings whole lines, the comparison only amounts matched by position. That
      // holds because the same builder makes both lists, with the same lines in the same order.
      // Without comparison dates the second list runs from the start of the year to today.
      const reply = statementReply(
        kind,
        { ...request, toDate: toDate ?? today },
        businessNameOf(business),
        linesIn(fromDate ?? YEAR_START, toDate ?? today),
        linesIn(compareFromDate ?? YEAR_START, compareToDate ?? today).map(([, , , , , amount]) => amount),
      );
      // True only if the period lies wholly before or wholly after the fiscal year; one that
      // merely overlaps it keeps its lines. The rest of the reply is still sent.
      const isOutsideYear = (!!toDate && toDate < YEAR_START) || (!!fromDate && fromDate > YEAR_END);
      return ok(isOutsideYear ? { ...reply, list: [] } : reply);
    });
  serve('statement/incomestatement', STATEMENT_KIND.incomeStatement);
  serve('statement/balancesheet', STATEMENT_KIND.balanceSheet);
};
