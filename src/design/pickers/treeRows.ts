/*
 * Flattens a tree into the rows that are visible, given a search text and the set of open
 * branches. Titles are normalised beforehand into a map by node id, and the query is brought to
 * the same form before comparing. Without a query the open branches decide what is seen; with one,
 * the matches do.
 */
import { normalizeSearchText } from '@/core/text/searchText';

const ROW_LIMIT = 200;

export type TreeNode = {
  /** Unique across the whole tree. */
  id: string;
  title: string;
  children?: readonly TreeNode[];
};

/**
 * `depth` is 0 for the top level; `opened` is false for every node without children.
 */
export type TreeRow = { node: TreeNode; depth: number; opened: boolean };

/** The branches that have a chosen node anywhere below them. */
export function branchesAbove(nodes: readonly TreeNode[], selected: readonly string[]): Set<string> {
  const chosen = new Set(selected);
  const branches = new Set<string>();
  const holdsChosen = (node: TreeNode): boolean => {
    let below = false;
    // Goes through all children without stopping at the first hit, so that each branch with a
    // chosen node is added: for '10w' and 'gear' that is 'motor' and 'oil'.
    for (const child of node.children ?? []) {
      if (holdsChosen(child)) below = true;
    }
    if (below) branches.add(node.id);
    return below || chosen.has(node.id);
  };
  nodes.forEach(holdsChosen);
  return branches;
}

/** The search form of every title of the tree, by node id. */
export function normalizedTitles(nodes: readonly TreeNode[]): Map<string, string> {
  const titles = new Map<string, string>();
  const visit = (node: TreeNode) => {
    titles.set(node.id, normalizeSearchText(node.title));
    node.children?.forEach(visit);
  };
  nodes.forEach(visit);
  return titles;
}

/** The nodes whose title holds the text, and the branches that lead down to them. */
function nodesShownFor(nodes: readonly TreeNode[], titles: ReadonlyMap<string, string>, text: string) {
  const shown = new Set<string>();
  const belongs = (node: TreeNode): boolean => {
    let matches = titles.get(node.id)?.includes(text) ?? false;
    for (const child of node.children ?? []) {
      // `belongs` is called even when the node already matches, since it also records the matches
      // below.
      if (belongs(child)) matches = true;
    }
    if (matches) shown.add(node.id);
    return matches;
  };
  nodes.forEach(belongs);
  return shown;
}

export function treeRows(
  nodes: readonly TreeNode[],
  titles: ReadonlyMap<string, string>,
  query: string,
  openBranches: ReadonlySet<string>,
): { rows: TreeRow[]; cut: boolean } {
  const text = normalizeSearchText(query);
  // A blank query gives undefined, which means no filter; an empty set means that nothing matched.
  const shown = text ? nodesShownFor(nodes, titles, text) : undefined;
  const rows: TreeRow[] = [];
  let cut = false;
  const walk = (level: readonly TreeNode[], depth: number) => {
    for (const node of level) {
      // Checked before a row is added, so 200 rows alone aren't a cut; reaching one more node is.
      // The callers up the recursion stop at the same check.
      if (rows.length === ROW_LIMIT) {
        cut = true;
        return;
      }
      // Children of a match need a match of their own: 'روغن' shows 'oil' and 'motor' but not
      // '10w'.
      if (shown && !shown.has(node.id)) continue;
      const opened = Boolean(node.children?.length) && (shown !== undefined || openBranches.has(node.id));
      rows.push({ node, depth, opened });
      if (opened) walk(node.children ?? [], depth + 1);
    }
  };
  walk(nodes, 0);
  return { rows, cut };
}
