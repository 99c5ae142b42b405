import type { Area } from '../context';
import { buyerRoutes } from './buyers';
import { vendorRoutes } from './vendors';

/** Whom a business sells to and buys from. */
export const partnersArea: Area = (context) => {
  buyerRoutes(context);
  vendorRoutes(context);
};
