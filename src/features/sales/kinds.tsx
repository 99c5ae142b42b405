import { createContext, type PropsWithChildren, use } from 'react';
import { type BuyingKind, itemTypeFor, orderCategoryFor } from '../orders/kinds';

/** A seller sells goods and services on two sets of screens that are built from the same parts. */
export type SaleKind = BuyingKind;

export const SALE_KINDS = {
  goods: {
    category: orderCategoryFor('goods'),
    itemType: itemTypeFor('goods'),
    basePath: '/create-invoice',
    noun: 'کالا',
    plural: 'کالاها',
  },
  service: {
    category: orderCategoryFor('service'),
    itemType: itemTypeFor('service'),
    basePath: '/create-service-invoice',
    noun: 'خدمت',
    plural: 'خدمات',
  },
} as const satisfies Record<SaleKind, object>;

const SaleKindContext = createContext<SaleKind>('goods');

export const SaleKindProvider = ({ kind, children }: PropsWithChildren<{ kind: SaleKind }>) => (
  <SaleKindContext value={kind}>{children}</SaleKindContext>
);

export function useSaleKind() {
  const kind = use(SaleKindContext);
  const entry = SALE_KINDS[kind];
  return {
    kind,
    service: kind === 'service',
    ...entry,
    /** The screens of this kind: the list, and `new` or an order id below it. */
    path: (sub?: string) =>
      sub ? (`${entry.basePath}/${encodeURIComponent(sub)}` as const) : entry.basePath,
  };
}
