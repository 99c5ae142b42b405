/*
 * Shows a tree as a flat list of indented rows under a search field, for choosing one node or
 * several. The owner holds the selection, while the query and the open branches live here. Nodes,
 * query and open branches go through `treeRows`, which decides what is visible, and each resulting
 * row is drawn by a memoised view. Rows report presses by node id, which either opens or closes a
 * branch or sends a complete new selection to the owner.
 */
import { memo, useDeferredValue, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { SearchField } from '../inputs/SearchField';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';
import { branchesAbove, normalizedTitles, type TreeNode, type TreeRow, treeRows } from './treeRows';

export type { TreeNode } from './treeRows';

const TEXTS = {
  search: 'جستجو',
  nothingFound: 'موردی با این جستجو پیدا نشد.',
  tooMany: 'نتیجه‌ها زیاد است؛ عبارت جستجو را دقیق‌تر کنید.',
} as const;
/**
 * Width of one level: a row at depth 2 starts 40 in.
 */
const INDENT = 20;

type TreeSelectProps = {
  nodes: readonly TreeNode[];
  mode: 'single' | 'multi';
  /**
   * Ids of branches and leaves alike; choosing a branch says nothing about its children.
   */
  selected: readonly string[];
  onChange: (selected: string[]) => void;
  searchPlaceholder?: string;
  emptyText: string;
  testID?: string;
};

export function TreeSelect({
  nodes,
  mode,
  selected,
  onChange,
  searchPlaceholder = TEXTS.search,
  emptyText,
  testID,
}: TreeSelectProps) {
  const { space } = useTheme();
  const [query, setQuery] = useState('');
  // The field shows each letter at once, while the rows may lag behind and be worked out at lower
  // priority.
  const settledQuery = useDeferredValue(query);
  // Worked out at the first render only. A later change of `selected` doesn't open or close
  // branches, so what the user has folded stays folded.
  const [openBranches, setOpenBranches] = useState(() => branchesAbove(nodes, selected));
  const titles = normalizedTitles(nodes);
  const { rows, cut } = treeRows(nodes, titles, settledQuery, openBranches);
  // A set, because membership is asked once per row drawn.
  const chosen = new Set(selected);

  // Makes a new set, since React ignores an update that returns the same object. `delete` tells
  // whether the id was there; if not, the branch was closed and is added.
  const toggle = (id: string) => {
    setOpenBranches((before) => {
      const after = new Set(before);
      if (!after.delete(id)) after.add(id);
      return after;
    });
  };
  // Drops the id before adding it, so it can't occur twice, and puts a new choice last: ['gear']
  // plus 'oil' gives ['gear', 'oil']. In single mode the others are dropped, so unticking gives an
  // empty list.
  const choose = (id: string, ticked: boolean) => {
    const others = mode === 'single' ? [] : selected.filter((item) => item !== id);
    onChange(ticked ? [...others, id] : others);
  };

  // Must stay below the hooks, which have to run in the same order whether or not there are nodes.
  if (nodes.length === 0) {
    return (
      <AppText tone="muted" testID={testID}>
        {emptyText}
      </AppText>
    );
  }
  return (
    <View testID={testID} style={{ gap: space[2] }}>
      <SearchField
        value={query}
        onChangeText={setQuery}
        placeholder={searchPlaceholder}
        accessibilityLabel={searchPlaceholder}
        testID={testID && `${testID}-search`}
      />
      {rows.length === 0 ? (
        <AppText tone="muted">{TEXTS.nothingFound}</AppText>
      ) : (
        <View>
          {rows.map((row) => (
            <TreeRowView
              key={row.node.id}
              row={row}
              ticked={chosen.has(row.node.id)}
              mode={mode}
              onToggle={toggle}
              onChoose={choose}
              testID={testID}
            />
          ))}
        </View>
      )}
      {cut && <AppText tone="muted">{TEXTS.tooMany}</AppText>}
    </View>
  );
}

/**
 * The callbacks take the id, so one pair serves all rows. `memo` compares props by reference: a
 * new `row` object or a new callback draws the row again.
 */
type TreeRowProps = {
  row: TreeRow;
  ticked: boolean;
  mode: 'single' | 'multi';
  onToggle: (id: string) => void;
  onChoose: (id: string, ticked: boolean) => void;
  testID?: string;
};

// Memoised: up to 200 of these stand under the search field, and would be drawn again at every typed letter.
const TreeRowView = memo(function TreeRowView({
  row: { node, depth, opened },
  ticked,
  mode,
  onToggle,
  onChoose,
  testID,
}: TreeRowProps) {
  const { color, controlHeight, radius, space } = useTheme();
  const icons = mode === 'multi' ? CHECK_ICONS : RADIO_ICONS;
  return (
    <View
      style={[
        styles.row,
        {
          gap: space[1],
          paddingStart: depth * INDENT,
          borderRadius: radius.md,
          backgroundColor: ticked ? color.accentSubtle : undefined,
        },
      ]}
    >
      {node.children?.length ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={opened ? `بستن ${node.title}` : `بازکردن ${node.title}`}
          accessibilityState={{ expanded: opened }}
          testID={testID && `${testID}-toggle-${node.id}`}
          hitSlop={8}
          onPress={() => onToggle(node.id)}
          style={styles.toggle}
        >
          <MdiIcon name={opened ? 'chevron-down' : 'chevron-left'} size={22} color={color.textSecondary} />
        </Pressable>
      ) : (
        <View style={styles.toggle} />
      )}
      <Pressable
        accessibilityRole={mode === 'multi' ? 'checkbox' : 'radio'}
        accessibilityState={{ checked: ticked }}
        accessibilityLabel={node.title}
        testID={testID && `${testID}-option-${node.id}`}
        onPress={() => onChoose(node.id, !ticked)}
        style={[styles.choice, { gap: space[2], minHeight: controlHeight.md }]}
      >
        <MdiIcon
          name={ticked ? icons.on : icons.off}
          size={22}
          color={ticked ? color.accentDefault : color.textMuted}
        />
        <AppText style={styles.title}>{node.title}</AppText>
      </Pressable>
    </View>
  );
});

/**
 * Declared below the row view that uses them, which works because its body runs only at render,
 * after the module has loaded.
 */
const CHECK_ICONS = { on: 'checkbox-marked', off: 'checkbox-blank-outline' } as const;
const RADIO_ICONS = { on: 'radiobox-marked', off: 'radiobox-blank' } as const;

/**
 * `toggle` also sizes the empty box of a leaf, which keeps its title in line with those of
 * branches at the same depth.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  toggle: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center' },
  choice: { flex: 1, minWidth: 0, flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
});
