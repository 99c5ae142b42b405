/** The income statement and the balance sheet. */
import { toServerDate } from '../../src/design/format/dates';
import {
  STATEMENT_KIND,
  type StatementKind,
  type StatementRequest,
} from '../../src/features/reports/statements/records';
import { FINANCIAL_STATEMENTS_MENU_PATH } from '../../src/features/reports/statements/rules';
import { statementReply } from '../../src/fixtures/statements';
import { businessOf, menuGuard } from '../access';
import { businessNameOf, shopIdOf } from '../accounts';
import { FISCAL_YEAR } from '../business/routes';
import type { Area } from '../context';
import { no, ok } from '../replies';
import { readBody } from '../requests';

/** This business has yet to say which accounts make up its statements. */
const WITHOUT_ACCOUNT_TREE = shopIdOf(4);

const [YEAR_START, YEAR_END] = [FISCAL_YEAR.startFiscalDate ?? '', FISCAL_YEAR.finishFiscalDate ?? ''];
const isReversed = (from?: string | null, to?: string | null) => !!from && !!to && from > to;

function check({ fromDate, toDate, compareFromDate, compareToDate }: Partial<StatementRequest>) {
  if (isReversed(fromDate, toDate) || isReversed(compareFromDate, compareToDate)) {
    throw no('تاریخ پایان پیش از تاریخ شروع است.');
  }
  if ((compareFromDate && compareFromDate < YEAR_START) || (compareToDate && compareToDate > YEAR_END)) {
    throw no('بازه مقایسه بیرون از سال مالی است.');
  }
}

export const statementsArea: Area = ({ area }) => {
  const serve = (path: string, kind: StatementKind) =>
    area('fin').post(path, menuGuard(FINANCIAL_STATEMENTS_MENU_PATH), async (c) => {
      const business = businessOf(c);
      if (business.shopId === WITHOUT_ACCOUNT_TREE) throw no('درخت‌واره حساب این صورت مالی تعریف نشده است.');
      const request = await readBody<StatementRequest>(c);
      check(request);
      const today = `${toServerDate(new Date())}T00:00:00`;
      const reply = statementReply(
        kind,
        { ...request, toDate: request.toDate ?? today },
        businessNameOf(business),
      );
      const { fromDate, toDate } = request;
      const isOutsideYear = (!!toDate && toDate < YEAR_START) || (!!fromDate && fromDate > YEAR_END);
      return ok(isOutsideYear ? { ...reply, list: [] } : reply);
    });
  serve('statement/incomestatement', STATEMENT_KIND.incomeStatement);
  serve('statement/balancesheet', STATEMENT_KIND.balanceSheet);
};
