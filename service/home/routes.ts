import { HomeDashboardKind, KIND_PATHS, KIND_TITLES } from '../../src/features/home/kinds';
import type { HomeDashboardRequest } from '../../src/features/home/records';
import { homeFixtures } from '../../src/fixtures/home';
import type { Business } from '../accounts';
import type { Area } from '../context';
import { ok, refusal, refuse } from '../replies';
import { readBody, requireSession } from '../requests';
import { REPLIES } from './replies';

const ALL = Object.values(HomeDashboardKind);

/** Buyers have none. */
function kindsOf({ ownerTypeCode, isTrainee }: Business): readonly HomeDashboardKind[] {
  if (ownerTypeCode === 'buyer') return [];
  return isTrainee ? [HomeDashboardKind.Seller] : ALL;
}

export const homeArea: Area = ({ area, serveFixtures }) => {
  serveFixtures(homeFixtures);
  const dashboards = area('sal').basePath('/home/dashboard');

  dashboards.post('resolve', (c) => {
    const allowed = kindsOf(requireSession(c).business);
    const [first] = allowed;
    if (!first) return refuse(404, 'برای نقش شما داشبوردی تعریف نشده است.');
    const kind = allowed.includes(HomeDashboardKind.SaleManager) ? HomeDashboardKind.SaleManager : first;
    return ok({ kind, kindTitle: KIND_TITLES[kind], allowed, available: ALL });
  });
  dashboards.post(':path', async (c, next) => {
    const { account, business } = requireSession(c);
    const kind = ALL.find((known) => KIND_PATHS[known] === c.req.param('path'));
    if (!kind) return next();
    if (!kindsOf(business).includes(kind)) return refuse(403, 'این داشبورد برای نقش شما مجاز نیست.');
    const { fromDate, toDate, ...rest } = await readBody<HomeDashboardRequest>(c);
    if (!fromDate || !toDate) throw refusal(400);
    return ok(REPLIES[kind]({ request: { ...rest, fromDate, toDate }, account }));
  });
};
