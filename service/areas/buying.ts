import type { ServiceContext } from '../context';

/** Baskets, catalogs, campaigns and the buyer's orders. */
export function buyingArea(_context: ServiceContext): void {}
