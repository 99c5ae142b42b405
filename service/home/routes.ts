/*
 * Serves the home dashboards over two POST routes under `sal/home/dashboard`. `resolve` tells a
 * client which kinds its business may open and which to show first; the other route takes a kind's
 * path, checks the same permission and hands the request with its data sources to the builder in
 * `REPLIES`. Both take the permission from `kindsOf`, so what is offered and what is answered
 * cannot drift apart.
 */
import { HomeDashboardKind, KIND_PATHS, KIND_TITLES } from '../../src/features/home/kinds';
import type { HomeDashboardRequest } from '../../src/features/home/records';
import { homeFixtures } from '../../src/fixtures/home';
import { createCheques } from '../accounting/cheques';
import { createLedger } from '../accounting/ledger';
import type { Business } from '../accounts';
import { createBooks } from '../books';
import { createCommissions } from '../commission/plans';
import type { Area } from '../context';
import { ok, refusal, refuse } from '../replies';
import { readBody, requireSession } from '../requests';
import { createMembers } from '../warehouse/access';
import { createDocuments } from '../warehouse/documents';
import { ownWarehousesOf } from '../warehouse/ownRequisitions';
import { REPLIES } from './replies';

const ALL = Object.values(HomeDashboardKind);

/** Buyers have none. */
function kindsOf({ ownerTypeCode, isTrainee, isWarehouseman }: Business): readonly HomeDashboardKind[] {
  if (ownerTypeCode === 'buyer') return [];
  // Tested before the trainee flag, so a trainee who works in a warehouse gets the keeper's
  // dashboard.
  if (isWarehouseman) return [HomeDashboardKind.WarehouseKeeper];
  return isTrainee ? [HomeDashboardKind.Seller] : ALL;
}

export const homeArea: Area = ({ area, use, serveFixtures }) => {
  const books = use(createBooks);
  const cheques = use(createCheques);
  const ledger = use(createLedger);
  const commissions = use(createCommissions);
  const documentsOf = use(createDocuments);
  const membersOf = use(createMembers);
  serveFixtures(homeFixtures);
  const dashboards = area('sal').basePath('/home/dashboard');

  dashboards.post('resolve', (c) => {
    const allowed = kindsOf(requireSession(c).business);
    const [first] = allowed;
    if (!first) return refuse(404, 'برای نقش شما داشبوردی تعریف نشده است.');
    // The sale manager's dashboard opens first where it is allowed; a trainee, who lacks it, gets
    // the first allowed kind, the seller's.
    const kind = allowed.includes(HomeDashboardKind.SaleManager) ? HomeDashboardKind.SaleManager : first;
    return ok({ kind, kindTitle: KIND_TITLES[kind], allowed, available: ALL });
  });
  dashboards.post(':path', async (c, next) => {
    const { account, business } = requireSession(c);
    const kind = ALL.find((known) => KIND_PATHS[known] === c.req.param('path'));
    // An unknown path is left to later handlers. Kinds start at 1, so a falsy value can only mean
    // that none was found.
    if (!kind) return next();
    if (!kindsOf(business).includes(kind)) return refuse(403, 'این داشبورد برای نقش شما مجاز نیست.');
    const { fromDate, toDate, ...rest } = await readBody<HomeDashboardRequest>(c);
    // The builders slice and parse both dates, so a missing one is refused before they run.
    if (!fromDate || !toDate) throw refusal(400);
    const request = { ...rest, fromDate, toDate };
    // Put together for whichever kind is asked, though only the warehouse builders read it. The
    // account is a supervisor if a member with its user id is marked as one.
    const warehouseWork = {
      request,
      business,
      books,
      requisitions: [...documentsOf(business).requisitions.values()],
      own: ownWarehousesOf(c),
      isSupervisor: membersOf(business).members.some(
        ({ colleague, isSupervisor }) => isSupervisor && colleague.userId === account.userId,
      ),
    };
    return ok(
      REPLIES[kind]({ request, account, business, books, cheques, ledger, commissions, warehouseWork }),
    );
  });
};
