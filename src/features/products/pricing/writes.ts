/*
 * Defines how a new pricing is saved: which record it belongs to, how the item is read, how its
 * values are named and shown, and what is sent. Only the patch that patchFor makes from the item
 * and the new values goes out.
 */
import { change, type Edit } from '@/core/writes/kinds';
import { formatMoney } from '@/design/format/money';
import { fetchPriceViewItem, updatePricing } from '../api';
import type { PriceViewItem, ProductKind } from '../records';
import { ORDER_QUANTITIES } from '../rules';
import { type PricingValues, patchFor, pricingOf } from './rules';

/**
 * Object.fromEntries widens the keys to string, so the cast gives the names back to the type.
 */
const orderQuantityNames = Object.fromEntries(ORDER_QUANTITIES) as Record<
  (typeof ORDER_QUANTITIES)[number][0],
  string
>;

export type Repricing = Edit<PricingValues> & { kind: ProductKind; id: string };

export const pricingWrites = {
  change: change<Repricing, PricingValues, PriceViewItem>({
    record: ({ id }) => ['product', id],
    read: ({ kind, id }) => fetchPriceViewItem(kind, id),
    valuesOf: pricingOf,
    names: {
      salePrice: 'قیمت فروش',
      displayPrice: 'نمایش قیمت',
      ...orderQuantityNames,
    },
    // The display price is the id of an option, so its readable text comes from the item; the
    // other values are numbers.
    textOf: (name, pricing, item) =>
      name === 'displayPrice' ? item.showPriceStr : formatMoney(pricing[name]),
    send: (pricing, _, item) => updatePricing(patchFor(item, pricing)),
  }),
};
