/*
 * Pure functions that work out the pictures, vehicles, categories and places to show for an item,
 * merging what was fetched with what the item already carries.
 */
import type { ItemUses } from '../../orders/items/uses';
import type { GalleryItem } from '../catalog/records';
import type { ItemInfo } from './queries';

/**
 * A set keeps insertion order, so the first of several equal texts holds its place.
 */
const distinct = (texts: readonly string[]) => [...new Set(texts)];

/**
 * Splits at both the Latin and the Persian comma; blanks, such as after a trailing comma, are
 * dropped.
 */
const splitNames = (text: string | null | undefined) =>
  (text ?? '')
    .split(/[,،]/)
    .map((name) => name.trim())
    .filter(Boolean);

export function picturesOf(
  found: readonly string[],
  { coverImagePath, imagePaths }: Pick<GalleryItem, 'coverImagePath' | 'imagePaths'>,
): string[] {
  // Fetched pictures replace the item's own entirely and keep their order and duplicates.
  if (found.length) return [...found];
  return distinct([coverImagePath, ...(imagePaths ?? [])].filter((path): path is string => !!path));
}

/** The item's known vehicles, else those that its features name. */
export function compatibleVehicles(known: readonly string[], features: ItemInfo['features']): string[] {
  if (known.length) return distinct(known);
  // Only features whose name mentions a vehicle or compatibility are read.
  return features.flatMap(({ name, value }) => (/خودرو|سازگار/.test(name) ? splitNames(value) : []));
}

/** The categories of an item that its other rows don't name yet. */
export function ownCategories(
  categories: string | null | undefined,
  vehicles: readonly string[],
  uses: ItemUses | null | undefined,
): string[] {
  const namedElsewhere = new Set(vehicles);
  for (const { title } of [...(uses?.places ?? []), ...(uses?.vehicles ?? [])]) namedElsewhere.add(title);
  return distinct(splitNames(categories)).filter((name) => !namedElsewhere.has(name));
}

export const placesOf = (uses: ItemUses | null | undefined) =>
  distinct((uses?.places ?? []).map(({ title }) => title));
