/*
 * Shows the menu as groups of tiles that can be searched, limited to what the user's rights allow.
 * The catalogue is filtered by rights and search text, then grouped; each group becomes a card,
 * and an open card lays its entries out in rows of three. At most one group is open by choice, and
 * that choice is stored, while a search opens all the groups it finds without touching it. Opening
 * a group also asks for a scroll, which waits until the layout has reported the group's new place.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, type ScrollViewInstance, StyleSheet, View } from 'react-native';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { MdiIcon } from '@/design/MdiIcon';
import { type Theme, toneColors, useTheme } from '@/design/theme';
import { SignOutRow } from '../account/SignOutRow';
import { createStoredChoice } from '../start/storedChoice';
import { AccessWait } from './AccessWait';
import {
  groupMenuItems,
  MENU_CATALOGUE,
  type MenuEntry,
  type MenuGroup,
  type MenuGroupOf,
  matchesMenu,
  menuPathsOf,
} from './menuCatalogue';
import { openMenuRoute } from './menuRoutes';

const TEXTS = {
  placeholder: 'جستجو در منوها، عملیات و گزارش‌ها ...',
  search: 'جستجوی منو',
  empty: 'گزینه‌ای یافت نشد.',
  menu: 'منو',
} as const;

/**
 * Holds a list of ids, although one at most is written now.
 */
const OPENED_KEY = 'more.openedGroups';
const COLUMNS = 3;
/** Of the groups that nobody knows yet. */
const SKELETONS = [70, 70, 70] as const;
/** Space left above a group that the list scrolls to. */
const SCROLL_MARGIN = 8;
/**
 * How long a scroll waits for a new layout before it makes do with the last known place.
 */
const SCROLL_DELAY_MS = 120;

/**
 * Takes the last text in the stored list: '["a","b"]' gives b, and '[]' gives null.
 */
function lastGroupOf(text: string | null): string | null {
  try {
    // Nothing stored becomes '', which is not valid JSON, so it ends in the catch like any damaged
    // text.
    const ids: unknown = JSON.parse(text ?? '');
    return Array.isArray(ids) ? (ids.findLast((id) => typeof id === 'string') ?? null) : null;
  } catch {
    return null;
  }
}

/** The group that the user opened last, if it is still open. */
const openedGroup = createStoredChoice<string | null>({
  key: OPENED_KEY,
  parse: lastGroupOf,
  // Written as a list, the form that lastGroupOf reads: null becomes '[]', and an id a list of
  // one.
  format: (id) => JSON.stringify(id ? [id] : []),
});

/** Scrolls once to a group that was just opened, as soon as its new place is known. */
function useScrollToGroup() {
  // All of this is kept in refs, since places are reported during layout and need no new render.
  const list = useRef<ScrollViewInstance>(null);
  // Groups report their place within the container, so its own place in the list has to be added.
  const container = useRef(0);
  const offsets = useRef(new Map<string, number>());
  // The one scroll still owed. A newer one replaces it, and carrying it out clears it, so later
  // layouts do not move the list under the user's finger.
  const pending = useRef<{ id: string; timer: ReturnType<typeof setTimeout> } | null>(null);

  // The timer must not outlive the screen.
  useEffect(() => () => clearTimeout(pending.current?.timer), []);

  function scroll() {
    const target = pending.current;
    const offset = target && offsets.current.get(target.id);
    // Compared with null and undefined because 0 is a valid place, that of the first group. A
    // group not yet measured stays pending, and placeGroup tries again.
    if (!target || offset === null || offset === undefined) return;
    clearTimeout(target.timer);
    pending.current = null;
    // With the container at 0, a group at 300 scrolls to 292; one at 0 would give -8 and is held
    // at 0.
    list.current?.scrollTo({ y: Math.max(0, container.current + offset - SCROLL_MARGIN), animated: true });
  }

  return {
    list,
    scrollTo(id: string) {
      clearTimeout(pending.current?.timer);
      // Usually the layout comes first and cancels this timer. It serves the case in which no
      // layout is reported for the group.
      pending.current = { id, timer: setTimeout(scroll, SCROLL_DELAY_MS) };
    },
    placeContainer(y: number) {
      container.current = y;
    },
    placeGroup(id: string, y: number) {
      offsets.current.set(id, y);
      // The place has to be stored before this, or the scroll would go to where the group stood
      // before another one closed above it.
      if (pending.current?.id === id) scroll();
    },
  };
}

/**
 * While the rights are not known, AccessWait stands above whatever can be shown already, and the
 * "nothing found" notice is held back, since an empty list means nothing yet.
 */
export function MoreScreen() {
  const theme = useTheme();
  const access = useAccess();
  const [query, setQuery] = useState('');
  const opened = openedGroup.useChoice().value;
  const { list, scrollTo, placeContainer, placeGroup } = useScrollToGroup();

  // Spaces alone are no search, so the groups keep their chosen state.
  const isSearching = query.trim() !== '';
  // An entry without a menuPath needs no right; for the others, one of their paths is enough. A
  // group is shown only if an entry of it passes both tests.
  const entries = MENU_CATALOGUE.filter(
    (entry) =>
      (!entry.menuPath || access.can({ anyMenuPath: menuPathsOf(entry) })) &&
      matchesMenu(entry.title, entry.group, query),
  );
  const groups = groupMenuItems(entries, (entry) => entry.group);

  // Choosing another group closes the open one, as a single id is stored. Pressing the open group
  // stores null.
  const toggle = (id: string) => {
    openedGroup.choose(opened === id ? null : id);
    // opened is still the value of this render, from before the choice, so this holds when a group
    // opens and not when it closes.
    if (opened !== id) scrollTo(id);
  };

  return (
    <Screen testID="screen-more" scroll={false} insetTop={false}>
      <SearchField
        testID="input-more-search"
        value={query}
        onChangeText={setQuery}
        placeholder={TEXTS.placeholder}
        accessibilityLabel={TEXTS.search}
      />
      <ScrollView
        ref={list}
        testID="more-scroll"
        style={styles.list}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
      >
        <View
          style={{ gap: theme.space[3], paddingBottom: theme.space[4] }}
          onLayout={({ nativeEvent }) => placeContainer(nativeEvent.layout.y)}
        >
          {!access.ready && <AccessWait access={access} skeletons={SKELETONS} />}
          {groups.length === 0 && access.ready && (
            <EmptyState testID="more-search-empty" title={TEXTS.empty} />
          )}
          {groups.map(({ group, items }) => (
            <View key={group.id} onLayout={({ nativeEvent }) => placeGroup(group.id, nativeEvent.layout.y)}>
              <GroupCard
                group={group}
                items={items}
                isOpen={isSearching || opened === group.id}
                isSearching={isSearching}
                onToggle={() => toggle(group.id)}
              />
            </View>
          ))}
          {!isSearching && (
            <View testID="more-group-sign-out">
              <SignOutRow />
            </View>
          )}
        </View>
      </ScrollView>
    </Screen>
  );
}

type GroupCardProps = MenuGroupOf<MenuEntry> & {
  isOpen: boolean;
  isSearching: boolean;
  onToggle: () => void;
};

/**
 * During a search the header cannot be pressed and loses its arrow, because the card is open
 * whatever is stored. The number of entries is drawn on closed cards only, but is part of the
 * spoken label in both states.
 */
function GroupCard({ group, items, isOpen, isSearching, onToggle }: GroupCardProps) {
  const theme = useTheme();
  const count = toPersianDigits(items.length);
  // An open card has the accent colour on its icon, a closed one the tone of its group.
  const box = isOpen
    ? { fg: theme.color.textOnAccent, bg: theme.color.accentDefault }
    : groupColors(theme, group.tone);
  return (
    <View
      style={[
        styles.card,
        {
          borderRadius: theme.component.cardRadius,
          borderColor: theme.color.borderSubtle,
          backgroundColor: theme.color.bgSurface,
        },
      ]}
    >
      <Pressable
        testID={`more-group-header-${group.id}`}
        accessibilityRole="button"
        accessibilityLabel={`${group.title}، ${count} ${TEXTS.menu}`}
        accessibilityHint={group.description}
        accessibilityState={{ expanded: isOpen, disabled: isSearching }}
        disabled={isSearching}
        onPress={onToggle}
        style={({ pressed }) => [
          styles.header,
          { gap: theme.space[3], padding: theme.space[3] },
          pressed && { backgroundColor: theme.color.bgSurfaceSunken },
        ]}
      >
        <View style={[styles.iconBox, { borderRadius: theme.radius.xl, backgroundColor: box.bg }]}>
          <MdiIcon name={group.icon} size={24} color={box.fg} />
        </View>
        <View style={styles.titles}>
          <AppText variant="heading5" numberOfLines={1}>
            {group.title}
          </AppText>
          <AppText variant="caption" tone="muted" numberOfLines={1}>
            {group.description}
          </AppText>
        </View>
        {!isOpen && (
          <View
            style={{
              paddingHorizontal: theme.space[2],
              borderRadius: theme.radius.full,
              backgroundColor: theme.color.bgSurfaceSunken,
            }}
          >
            <AppText variant="label" tone="secondary">
              {count}
            </AppText>
          </View>
        )}
        {!isSearching && (
          <MdiIcon name={isOpen ? 'chevron-up' : 'chevron-down'} size={22} color={theme.color.textMuted} />
        )}
      </Pressable>
      {isOpen && <GroupBody id={group.id} items={items} />}
    </View>
  );
}

/**
 * Entries are mounted only while their card is open.
 */
function GroupBody({ id, items }: { id: string; items: MenuEntry[] }) {
  const theme = useTheme();
  // Each row has three places, filled or not: 7 entries give 3 rows, the last with one entry and
  // two undefined. The empty cells are still drawn, so a lone tile keeps a third of the width
  // instead of stretching.
  const rows = Array.from({ length: Math.ceil(items.length / COLUMNS) }, (_, row) =>
    Array.from({ length: COLUMNS }, (_cell, column) => items[row * COLUMNS + column]),
  );
  return (
    <View testID={`more-group-${id}`} style={{ gap: theme.space[2], padding: theme.space[3], paddingTop: 0 }}>
      {rows.map((row, rowIndex) => (
        <View key={rowIndex} style={[styles.row, { gap: theme.space[2] }]}>
          {row.map((entry, column) => (
            <View key={column} style={styles.cell}>
              {entry && <Tile entry={entry} iconColor={iconColorAt(theme, rowIndex * COLUMNS + column)} />}
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

/**
 * Leaves the way to open an entry to openMenuRoute, which gets the whole entry and not just a
 * path.
 */
function Tile({ entry, iconColor }: { entry: MenuEntry; iconColor: string }) {
  const theme = useTheme();
  return (
    <Pressable
      testID={`more-item-${entry.key}`}
      accessibilityRole="button"
      accessibilityLabel={entry.title}
      onPress={() => openMenuRoute(entry)}
      style={({ pressed }) => [
        styles.tile,
        {
          gap: theme.space[2],
          padding: theme.space[2],
          borderRadius: theme.radius.lg,
          borderColor: theme.color.borderSubtle,
          backgroundColor: pressed ? theme.color.bgSurfaceSunken : theme.color.bgSurface,
        },
      ]}
    >
      <MdiIcon name={entry.icon} size={28} color={iconColor} />
      <AppText variant="caption" numberOfLines={3} style={styles.tileTitle}>
        {entry.title}
      </AppText>
    </Pressable>
  );
}

/**
 * The secondary tone has brand colours of its own and is sorted out here before the shared
 * toneColors is asked.
 */
const groupColors = (theme: Theme, tone: MenuGroup['tone']) =>
  tone === 'secondary'
    ? { fg: theme.color.brandSecondary, bg: theme.color.brandSecondarySubtle }
    : toneColors(theme, tone);

/**
 * Colours go by place within the group, not by entry, so a search that drops entries can recolour
 * the rest. Six colours over three columns repeat every second row: position 7 takes the second
 * colour, as position 1 does.
 */
function iconColorAt({ color }: Theme, position: number): string {
  const cycle = [
    color.statusInfoText,
    color.statusDangerText,
    color.brandSecondary,
    color.statusSuccessText,
    color.statusWarningText,
    color.accentDefault,
  ];
  // The remainder stays within the list for any position from 0 up; the fallback is there for the
  // type, which allows undefined.
  return cycle[position % cycle.length] ?? color.accentDefault;
}

/**
 * Cells take equal widths, and a tile grows to the height of its row, so tiles side by side match
 * even if one title needs three lines. The card clips its content to keep the pressed header
 * inside the rounded corners.
 */
const styles = StyleSheet.create({
  list: { flex: 1 },
  card: { borderWidth: 1, overflow: 'hidden' },
  header: { flexDirection: 'row', alignItems: 'center' },
  row: { flexDirection: 'row' },
  iconBox: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  titles: { flex: 1 },
  cell: { flex: 1 },
  tile: { flexGrow: 1, minHeight: 92, alignItems: 'center', justifyContent: 'center', borderWidth: 1 },
  tileTitle: { textAlign: 'center' },
});
