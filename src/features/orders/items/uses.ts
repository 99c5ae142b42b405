/**
 * Finds which vehicles and places of use an item belongs to, and builds vehicle options for
 * choosing among them. `usesIndex` flattens the category tree under the root with this title into
 * a map from id to title, parent and kind. `usesOf` and `vehicleChoices` work on that map alone,
 * so it has to be built first. The other functions take plain vehicle lists, or a value of unknown
 * shape.
 */
const USES_ROOT_TITLE = 'خودروهای سبک';
const PLACES_TITLE = 'محل مصرف';
export type Vehicle = { id: string; title: string };
/** A group of goods; vehicles and places of use are groups too. */
export type FacetCategory = { id: string; title: string; children?: FacetCategory[] | null };
/** Vehicles of one title: `value` holds their ids, joined by commas. */
export type VehicleOption = { value: string; label: string };

type UseKind = 'vehicle' | 'place';
/**
 * An entry without `kind` is the root or a heading and never counts as a use. The root is the one
 * without a parent, which ends the climb in `usesOf`.
 */
export type UsesIndex = ReadonlyMap<string, { title: string; parent?: string; kind?: UseKind }>;
export type ItemUses = { vehicles: Vehicle[]; places: Vehicle[] };

const titleOf = ({ title }: { title?: string | null }) => (title ?? '').trim();

/** The vehicles and places of use among the categories of the gallery. */
export function usesIndex(categories: readonly FacetCategory[]): UsesIndex {
  const index = new Map<string, { title: string; parent?: string; kind?: UseKind }>();
  // Walks depth first and hands the same `kind` down, so a node of any depth has the kind of its
  // branch. A parent is entered before its children, and the map keeps that order.
  const enter = (nodes: readonly FacetCategory[], parent: string, kind: UseKind) => {
    for (const node of nodes) {
      index.set(node.id, { title: titleOf(node), parent, kind });
      enter(node.children ?? [], node.id, kind);
    }
  };
  for (const root of categories) {
    if (titleOf(root) !== USES_ROOT_TITLE) continue;
    index.set(root.id, { title: USES_ROOT_TITLE });
    for (const branch of root.children ?? []) {
      const title = titleOf(branch);
      // The branch itself is a heading, no use.
      index.set(branch.id, { title, parent: root.id });
      // The branch titled as places gives places; every other branch under the root gives
      // vehicles.
      enter(branch.children ?? [], branch.id, title === PLACES_TITLE ? 'place' : 'vehicle');
    }
  }
  return index;
}

export function usesOf(groupIds: readonly string[] | null | undefined, index: UsesIndex): ItemUses {
  // Ids that the index doesn't know and ids of headings have no kind and drop out here.
  const kept = (groupIds ?? []).filter((id) => index.get(id)?.kind);
  const ancestors = new Set<string>();
  for (const id of kept) {
    let parent = index.get(id)?.parent;
    // The climb can stop at a parent already in the set, because the earlier walk that added it
    // also added those above it.
    while (parent && !ancestors.has(parent)) {
      ancestors.add(parent);
      parent = index.get(parent)?.parent;
    }
  }
  const uses: ItemUses = { vehicles: [], places: [] };
  for (const id of kept) {
    const entry = index.get(id);
    // A category is left out if one below it was also given: with maker and model both present,
    // just the model remains.
    if (!entry || ancestors.has(id)) continue;
    const list = entry.kind === 'place' ? uses.places : uses.vehicles;
    // Titles are unique within each list, and the first id of a title is the one kept.
    if (!list.some(({ title }) => title === entry.title)) list.push({ id, title: entry.title });
  }
  return uses;
}

/** One option per title, in the order in which the titles first come. */
export function vehicleOptions(vehicles: readonly Vehicle[]): VehicleOption[] {
  const idsOfTitle = new Map<string, string[]>();
  for (const { id, title } of vehicles) {
    const ids = idsOfTitle.get(title);
    if (ids) ids.push(id);
    else idsOfTitle.set(title, [id]);
  }
  // Ids "1" and "2" under the same title become one option with the value "1,2".
  return [...idsOfTitle].map(([label, ids]) => ({ value: ids.join(','), label }));
}

export function vehicleChoices(index: UsesIndex): VehicleOption[] {
  const vehicles = [...index].flatMap(([id, { title, kind }]) => (kind === 'vehicle' ? { id, title } : []));
  // Sorts by Persian collation, as the order of the tree means little to someone looking for a
  // name.
  return vehicleOptions(vehicles).sort((a, b) => a.label.localeCompare(b.label, 'fa'));
}

/**
 * Anything but an array gives an empty list. Entries without a string `id` and `title` are
 * skipped, so one bad entry does not lose the others.
 */
export function vehiclesFrom(value: unknown): Vehicle[] {
  if (!Array.isArray(value)) return [];
  return value.filter(
    (entry: unknown): entry is Vehicle =>
      typeof entry === 'object' &&
      entry !== null &&
      'id' in entry &&
      'title' in entry &&
      typeof entry.id === 'string' &&
      typeof entry.title === 'string',
  );
}
