/*
 * Turns the server's flat category groups into the ordered tree that the catalog shows, and
 * prepares brand cards and titles for display and search. `catalogTreeOf` is the way through: it
 * picks the roots of a kind, links their descendants, cuts out the parts branch, fills in pictures
 * and finally marks what has no items. Availability comes last because it compares node ids with a
 * set made from either stock counts or the chosen brand's own tree. Everything here builds new
 * arrays and nodes and leaves the server's groups unchanged.
 */
import { normalizeSearchText } from '@/core/text/searchText';
import type { BuyingKind } from '../../orders/kinds';
import { itemTypeFor } from '../../orders/kinds';
import type { BrandCard, CatalogGroup } from './records';
import { marketSourceIdsOf } from './rules';

/** The group whose branch forms the catalog. */
export const PARTS_CATALOG_CODE = 'PARTS';

/**
 * A group after linking. It carries no item count, so stock has to be read from the groups
 * themselves.
 */
type CategoryBranch = {
  id: string;
  title: string;
  code: string;
  imagePath: string | null;
  children: CategoryBranch[];
};

export type CategoryNode = Omit<CategoryBranch, 'children'> & {
  children: CategoryNode[];
  /** The category has no items in the present scope. */
  disabled: boolean;
};

/** The items that a brand card stands for. */
export type BrandScope = {
  sellerItemsOnly: boolean;
  sourceIds: string[];
  galleryOthersOnly: boolean;
  marketSourceIds: string[];
};

export function groupsOfKind(groups: readonly CatalogGroup[], kind: BuyingKind): CatalogGroup[] {
  // One typed group makes types binding for the whole list, and untyped groups then match neither
  // kind. If no group has a type, the list is taken as goods, and services get nothing.
  if (groups.some(({ itemType }) => itemType)) {
    return groups.filter(({ itemType }) => itemType === itemTypeFor(kind));
  }
  return kind === 'goods' ? [...groups] : [];
}

/**
 * `root.children` holds descendants of every depth in one list. They are first indexed by parent,
 * then nested from the root down.
 */
function branchOf(root: CatalogGroup): CategoryBranch {
  const descendants = root.children ?? [];
  const ids = new Set(descendants.map(({ groupItemId }) => groupItemId));
  const direct: CatalogGroup[] = [];
  const childrenOf = new Map<string, CatalogGroup[]>();
  for (const group of descendants) {
    const parent = group.masterGroupItemId;
    // The root's id is normally not among `ids`, so its own children arrive here together with
    // groups that name no parent or an unknown one. Nothing is lost for want of its parent.
    if (!parent || !ids.has(parent)) {
      direct.push(group);
      continue;
    }
    const siblings = childrenOf.get(parent);
    if (siblings) siblings.push(group);
    else childrenOf.set(parent, [group]);
  }

  // `path` ends the walk where a group names itself or one of its descendants as its parent.
  const nodeOf = (
    group: CatalogGroup,
    children: readonly CatalogGroup[],
    path: ReadonlySet<string>,
  ): CategoryBranch => {
    // Each node gets its own copy of the path, so an id is barred only below itself and not in
    // neighbouring branches.
    const ownPath = new Set(path).add(group.groupItemId);
    return {
      id: group.groupItemId,
      title: group.description ?? '',
      code: group.code ?? '',
      imagePath: group.imagePath || null,
      children: children
        .filter(({ groupItemId }) => !ownPath.has(groupItemId))
        .map((child) => nodeOf(child, childrenOf.get(child.groupItemId) ?? [], ownPath)),
    };
  };
  return nodeOf(root, direct, new Set());
}

export const asCategoryTree = (roots: readonly CatalogGroup[]): CategoryBranch[] => roots.map(branchOf);

const codeForm = (code: string) => code.trim().toUpperCase();

/** What lies below the shallowest group of the code; everything when there is no such group. */
export function catalogBranchOf(
  nodes: readonly CategoryBranch[],
  code: string = PARTS_CATALOG_CODE,
): CategoryBranch[] {
  // Searches level by level, so a match at depth 1 wins over one at depth 2 even if the deeper one
  // was listed first. A match without children gives an empty catalog, not the fallback.
  const wanted = codeForm(code);
  let level = [...nodes];
  while (level.length) {
    const match = level.find((node) => codeForm(node.code) === wanted);
    if (match) return match.children;
    level = level.flatMap(({ children }) => children);
  }
  return [...nodes];
}

/**
 * The node's own picture is not looked at. Among pictures at equal depth the first in list order
 * wins.
 */
function nearestImageBelow({ children }: CategoryBranch): string | null {
  let level = children;
  while (level.length) {
    const pictured = level.find(({ imagePath }) => imagePath);
    if (pictured) return pictured.imagePath;
    level = level.flatMap((node) => node.children);
  }
  return null;
}

/**
 * Each node searches the unfilled children, so a borrowed picture is always one that a descendant
 * really has.
 */
export function withFallbackImages(nodes: readonly CategoryBranch[]): CategoryBranch[] {
  return nodes.map((node) => ({
    ...node,
    imagePath: node.imagePath || nearestImageBelow(node),
    children: withFallbackImages(node.children),
  }));
}

/**
 * A root and its flat `children` already cover all depths, so one `flatMap` reaches every group.
 */
export function stockedGroupIds(groups: readonly CatalogGroup[]): Set<string> {
  // A missing count means unknown and passes as stocked; null and 0 do not.
  const isStocked = ({ itemCount }: CatalogGroup) =>
    itemCount === undefined || (itemCount !== null && itemCount > 0);
  return new Set(
    groups
      .flatMap((root) => [root, ...(root.children ?? [])])
      .filter(isStocked)
      .map(({ groupItemId }) => groupItemId),
  );
}

export function idsOfTree(nodes: readonly CategoryBranch[]): Set<string> {
  const ids = new Set<string>();
  const enter = (level: readonly CategoryBranch[]) => {
    for (const node of level) {
      ids.add(node.id);
      enter(node.children);
    }
  };
  enter(nodes);
  return ids;
}

/** Marks the categories outside the set and lists them after the others. */
export function withAvailability(
  nodes: readonly CategoryBranch[],
  available: ReadonlySet<string>,
): CategoryNode[] {
  // A node is judged by its own id alone: a disabled category may contain enabled ones, and the
  // other way round.
  const marked = nodes.map((node) => ({
    ...node,
    disabled: !available.has(node.id),
    children: withAvailability(node.children, available),
  }));
  // Two filters instead of a sort keep the given order within each half.
  return [...marked.filter(({ disabled }) => !disabled), ...marked.filter(({ disabled }) => disabled)];
}

/** `brandGroups` are the groups in which the chosen brand has items; null when no brand is chosen. */
export function catalogTreeOf(
  groups: readonly CatalogGroup[],
  brandGroups: readonly CatalogGroup[] | null,
  kind: BuyingKind,
): CategoryNode[] {
  // Both lists go through the same steps, so the ids of the brand's tree can be compared with
  // those of the shown tree.
  const shape = (list: readonly CatalogGroup[]) =>
    withFallbackImages(catalogBranchOf(asCategoryTree(groupsOfKind(list, kind))));
  // The stock set is taken from the raw groups and may hold ids outside the shown branch; these
  // match no node and change nothing.
  return withAvailability(
    shape(groups),
    brandGroups ? idsOfTree(shape(brandGroups)) : stockedGroupIds(groups),
  );
}

/**
 * Null stands for no card and thus no narrowing.
 */
export function brandScopeOf(card: BrandCard | null | undefined): BrandScope | null {
  if (!card) return null;
  const { ids } = marketSourceIdsOf(card);
  // Exactly one id selects by market source. With none or several, the scope depends on the card's
  // kind below.
  if (ids.length === 1) {
    return { sellerItemsOnly: false, sourceIds: [], galleryOthersOnly: false, marketSourceIds: ids };
  }
  // A `source` card that gets here narrows no further than the seller's items, because only
  // `brand` passes on source ids and only `others` sets its flag.
  return {
    sellerItemsOnly: true,
    sourceIds: card.kind === 'brand' ? (card.sourceIds ?? []) : [],
    galleryOthersOnly: card.kind === 'others',
    marketSourceIds: [],
  };
}

/** The brand cards worth showing: "others" alone is no choice. */
export function displayableBrands(cards: readonly BrandCard[] | null | undefined): BrandCard[] {
  const shown = (cards ?? []).filter(
    ({ kind }) => kind === 'brand' || kind === 'source' || kind === 'others',
  );
  // With `others` and `source` both cards stay; with `others` alone the result is empty.
  return shown.some(({ kind }) => kind !== 'others') ? shown : [];
}

/**
 * Being disabled is checked first, so an empty leaf says that it has no goods instead of inviting
 * a look at them.
 */
export function categorySubtitle(node: CategoryNode, writeCount: (count: number) => string): string {
  if (node.disabled) return 'بدون کالا';
  if (!node.children.length) return 'مشاهده کالاها';
  // Counts the enabled children alone: four children of which two are disabled give 2.
  return `${writeCount(node.children.filter(({ disabled }) => !disabled).length)} زیردسته`;
}

export function brandSubtitle(card: BrandCard, writeCount: (count: number) => string): string {
  // A card without a count reads as 0 items.
  const count = `${writeCount(card.itemCount ?? 0)} کالا`;
  return card.kind === 'source' ? `منبع مجاز | ${count}` : count;
}

/** The form in which the titles of cards and categories are searched. */
export function normalizeForMatch(text: string): string {
  // Replacing the joiner by a space has to come first, so that the normalizer can merge it with
  // the spaces around it. Text and search term must both pass through here to match.
  return normalizeSearchText(text.replaceAll('ى', 'ی').replaceAll('\u200c', ' '));
}
