import { customerCardFixtures, type Party } from '../../src/fixtures/customerCards';
import type { Area } from '../context';
import { createCredits } from '../orders/credits';
import { createOrders } from '../orders/state';

/** The account of everybody whom a business sells to. */
export const customerCardsArea: Area = ({ use, serveFixtures }) => {
  const orders = use(createOrders);
  const credits = use(createCredits);
  serveFixtures((business) =>
    customerCardFixtures(() =>
      orders.customersOf(business).map((customer): Party => {
        const { active, used, remaining } = credits.standingOf(customer);
        return {
          detailId: customer.shopNetworkId,
          detailName: customer.shopName,
          detailCode: customer.detailCode,
          nationalId: customer.nationalId || customer.nationalCode,
          city: customer.city,
          province: customer.province,
          credit: { limit: active, used, available: remaining },
        };
      }),
    ),
  );
};
