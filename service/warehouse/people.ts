/** Who works in the warehouses of a business. */
import { type Account, type Business, idOf, personNameOf } from '../accounts';
import type { Person } from './requisition';

/** As the service names people; `userId` is the one of their account. */
export type Colleague = Person & { ownerUserInfoId: string; isActive: boolean };

const OTHERS = [
  'پریسا یگانه',
  'سامان درویش',
  'فرزانه کاظمی',
  'مهران اسدی',
  'نیلوفر رستگار',
  'کیوان شهابی',
  'آرزو معینی',
  'حمید نجفی',
];
/** Left the business; may work nowhere. */
const INACTIVE = 'حمید نجفی';

export const colleaguesOf = (accounts: readonly Account[], { shopId }: Pick<Business, 'shopId'>) => [
  ...accounts.flatMap((account) =>
    account.businesses
      .filter((own) => own.shopId === shopId)
      .map(
        ({ ownerUserInfoId }): Colleague => ({
          userId: account.userId,
          ownerUserInfoId,
          name: personNameOf(account),
          isActive: true,
        }),
      ),
  ),
  ...OTHERS.map((name, index): Colleague => {
    const number = Number(shopId.slice(-12)) * 1000 + index;
    return { userId: idOf(3, number), ownerUserInfoId: idOf(2, number), name, isActive: name !== INACTIVE };
  }),
];

/** Who did what was done before the service started: the manager and some others. */
export function pastWorkersOf(accounts: readonly Account[], business: Pick<Business, 'shopId'>): Person[] {
  const [manager] = colleaguesOf(accounts, business);
  return [manager, ...colleaguesOf([], business).slice(0, 3)].flatMap((one) =>
    one ? { userId: one.userId, name: one.name } : [],
  );
}
