/** What the customers of a seller still have to pay. */
import type { FollowupRequest } from '../../src/features/reports/receivables/records';
import { RECEIVABLES_MENU_PATH } from '../../src/features/reports/receivables/rules';
import { type Claim, followupReply } from '../../src/fixtures/receivables';
import { at } from '../../src/fixtures/values';
import { businessOf, menuGuard } from '../access';
import type { Area } from '../context';
import type { Customer } from '../orders/customers';
import { createOrders } from '../orders/state';
import { ok } from '../replies';
import { readBody } from '../requests';

const SELLERS = ['رضا کریمی', 'امید سلیمی', 'نازنین فرهادی'];
const SALE_GROUPS = ['عمده‌فروشی', 'خرده‌فروشی', 'فروش سازمانی', 'نمایندگی‌ها'];
const DUE_IN = [-26, 15, -3, 40, -12, 0, -18, 7, -45, -90];
/** What a business that buys here owes: it finds the same among its own debts. */
const OF_BUSINESSES = [
  { kind: 0, amount: 96_000_000, dueIn: -26 },
  { kind: 1, amount: 18_750_000, dueIn: 0 },
] as const;

/** Figures that differ from one customer to the next, and stay the same from one start to the next. */
export function claimsOf({ detailCode, shopName, business, province, city }: Customer): Claim[] {
  const debtor = {
    detailCode,
    name: shopName,
    seller: at(SELLERS, detailCode),
    saleGroup: at(SALE_GROUPS, detailCode >> 1),
    province,
    city,
    openCheques: detailCode % 3 === 0 ? [detailCode * 40_000, detailCode * 25_000] : [],
  };
  if (business) return OF_BUSINESSES.map((claim) => ({ ...claim, debtor }));
  return Array.from({ length: 1 + (detailCode % 4) }, (_, index) => ({
    debtor,
    kind: at([0, 1, 2] as const, detailCode + index),
    amount: (1 + ((detailCode * 37 + index * 53) % 90)) * 2_500_000,
    dueIn: at(DUE_IN, detailCode + index * 3),
  }));
}

export const receivablesArea: Area = ({ area, use }) => {
  const { customersOf } = use(createOrders);
  area('fin').post('receivable/followup', menuGuard(RECEIVABLES_MENU_PATH), async (c) => {
    const claims = customersOf(businessOf(c)).flatMap(claimsOf);
    return ok(followupReply(await readBody<FollowupRequest>(c), claims));
  });
};
