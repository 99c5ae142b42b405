/**
 * Ties the two kinds of buying, goods and services, to their order category id, item type id and
 * Persian labels. The lookups read one constant table; `kindLabel` accepts any string and treats
 * whatever is not "goods" as a service.
 */
export type BuyingKind = 'goods' | 'service';

const KINDS = {
  goods: {
    orderCategory: 'b7620e64-8dab-4269-b513-f3d489d9616f',
    itemType: 'fc40c4cb-9e86-41b0-960e-a4844b7ec51e',
    label: 'کالا',
    anyLabel: 'کالایی',
  },
  service: {
    orderCategory: '0ee43e5c-8f08-41f2-9bc1-ed226bb13991',
    itemType: '480238ba-a0bf-424e-8857-506c5cf71c90',
    label: 'خدمت',
    anyLabel: 'خدمتی',
  },
} as const;

export const orderCategoryFor = (kind: BuyingKind) => KINDS[kind].orderCategory;
export const itemTypeFor = (kind: BuyingKind) => KINDS[kind].itemType;
export const kindLabel = (kind: string) => (kind === 'goods' ? KINDS.goods : KINDS.service).label;
/** For sentences that say there is none: "کالایی پیدا نشد". */
export const anyKindLabel = (kind: BuyingKind) => KINDS[kind].anyLabel;
