import type { ServiceArea } from '../../src/core/config';
import { ONBOARDING_REQUIRED_FALLBACK } from '../../src/core/http/envelope';
import { onboardingFixtures } from '../../src/fixtures/onboarding';
import { createBanks } from '../accounting/banks';
import type { Business } from '../accounts';
import type { Area } from '../context';
import { perBusiness } from '../perBusiness';
import { refusal, refuse } from '../replies';
import { requireSession } from '../requests';

/** What a new business cannot use yet. The areas in which the steps' own data is entered stay open. */
const WAITING_AREAS: readonly ServiceArea[] = ['sal', 'inv', 'prd', 'shop', 'hr'];

/** Comes before the other areas, so that its refusal does. Trainees and warehousemen only see the setup. */
export const onboardingArea: Area = ({ area, use, serveFixtures }) => {
  const banks = use(createBanks);
  /** A step that one person opens is open for all who work there. */
  const setupOf = perBusiness((business) =>
    onboardingFixtures({
      finished: !business.needsSetup,
      countOf(code) {
        const { branches, accounts } = banks.of(business);
        const records = new Map<string, readonly unknown[]>([
          ['bank-branches', branches],
          ['bank-accounts', accounts],
        ]);
        return records.get(code)?.length ?? 0;
      },
    }),
  );
  const fixturesOf = serveFixtures((business) => {
    const fixtures = setupOf(business);
    if (!business.isTrainee && !business.isWarehouseman) return fixtures;
    return fixtures.map((fixture) => ({
      ...fixture,
      reply(body: unknown, path: string) {
        if (fixture.method !== 'GET') throw refusal(403);
        const status = fixture.reply(body, path) as { header: object };
        return { ...status, header: { ...status.header, canManage: false } };
      },
    }));
  });

  function isFinished(business: Business): boolean {
    const status = fixturesOf(business).find(({ method, path }) => method === 'GET' && path === 'onboarding');
    if (!status) return true;
    return (status.reply(undefined, status.path) as { header: { isComplete: boolean } }).header.isComplete;
  }

  for (const name of WAITING_AREAS) {
    area(name).use('*', async (c, next) => {
      if (isFinished(requireSession(c).business)) return next();
      return refuse(428, ONBOARDING_REQUIRED_FALLBACK, {
        title: 'OnboardingRequiredException',
        detail: 'راه‌اندازی کسب‌وکار شما کامل نیست؛ ابتدا مراحل باز را انجام دهید.',
      });
    });
  }
};
