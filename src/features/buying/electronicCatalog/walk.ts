import type { CategoryNode } from '../catalog/catalogTree';
import type { BrandCard } from '../catalog/records';

/** How far the buyer has walked into the catalog of a store. */
export type Walk = {
  brand: BrandCard | null;
  /** The categories entered, from the top down. */
  path: CategoryNode[];
  /** Shows the items of the last category although it has sub-categories. */
  showsAllItems: boolean;
};

export const START: Walk = { brand: null, path: [], showsAllItems: false };

export const canGoUp = ({ brand, path }: Walk) => path.length > 0 || !!brand;

export function oneUp(walk: Walk): Walk {
  if (walk.showsAllItems) return { ...walk, showsAllItems: false };
  return walk.path.length ? { ...walk, path: walk.path.slice(0, -1) } : START;
}

/** What there is to choose from at that place. */
export function levelOf({ brand, path, showsAllItems }: Walk, hasBrands: boolean) {
  if (hasBrands && !brand) return 'brands';
  const category = path.at(-1);
  return category && (!category.children.length || showsAllItems) ? 'items' : 'categories';
}
