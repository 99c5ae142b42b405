/*
 * Draws release notes in two forms: one version in full, and a timeline of versions whose rows
 * open and close. Both pass the flat item list through groupByKind, so badges and details agree on
 * order, icon and colour. A timeline row owns its open state and its filter; it hands the filter
 * to the badges as props and gives Details an already filtered list. Details groups whatever it
 * gets once more, so a filtered list comes out as a single group.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatJalaliDate } from '@/design/format/dates';
import { MdiIcon } from '@/design/MdiIcon';
import { type Theme, type Tone, toneColors, useTheme } from '@/design/theme';
import type { ReleaseItem, ReleaseKind, ReleaseNote } from './appVersion';
import { groupByKind, type KindGroup } from './releaseKinds';

const TEXTS = {
  empty: 'برای این نسخه یادداشتی ثبت نشده است.',
  version: 'نسخه',
  expand: 'باز کردن تغییرات',
  collapse: 'بستن تغییرات',
} as const;

/**
 * The later spread wins, so a neutral tone gets the muted text colour as its foreground. For other
 * tones the condition is false, and spreading false adds nothing.
 */
const noteColors = (theme: Theme, tone: Tone) => ({
  ...toneColors(theme, tone),
  ...(tone === 'neutral' && { fg: theme.color.textMuted }),
});

/** All of one version's changes, by kind. */
export function ReleaseNoteBody({ note }: { note: ReleaseNote }) {
  const theme = useTheme();
  return (
    <View style={{ gap: theme.space[3] }}>
      <View style={[styles.badges, { gap: theme.space[2] }]}>
        {groupByKind(note.items).map((group) => (
          <KindBadge key={group.kind} version={note.version} group={group} />
        ))}
      </View>
      <Details items={note.items} />
    </View>
  );
}

/**
 * Takes the order as given: the note at index 0 counts as the latest and the last one ends the
 * line, so the caller must pass the newest first. Versions serve as React keys and must differ
 * from each other.
 */
export function ReleaseNotesList({ notes }: { notes: readonly ReleaseNote[] }) {
  return (
    <View>
      {notes.map((note, index) => (
        <ReleaseRow
          key={note.version}
          note={note}
          isLatest={index === 0}
          isLast={index === notes.length - 1}
        />
      ))}
    </View>
  );
}

type ReleaseRowProps = { note: ReleaseNote; isLatest: boolean; isLast: boolean };

/**
 * The head and the box below it both toggle the row. When closed, the box previews the first item
 * on one line; when open, a second box lists the details.
 */
function ReleaseRow({ note, isLatest, isLast }: ReleaseRowProps) {
  const theme = useTheme();
  const { color, radius, space } = theme;
  // isLatest is just the starting value. When a refetch puts a newer note in front, the rows
  // already mounted keep their open state, because their key is the version.
  const [isExpanded, setExpanded] = useState(isLatest);
  // Null shows all kinds. The filter is separate from the open state, so a row that is closed and
  // opened again still has it.
  const [filter, setFilter] = useState<ReleaseKind | null>(null);
  // Serves as both the visible text and the accessibility label. The testIDs use the raw
  // note.version instead, so they keep its original digits.
  const version = `${TEXTS.version} ${toPersianDigits(note.version)}`;
  // Shared by the badge box and the details box, which keeps their borders and padding alike.
  const box = { borderColor: color.borderSubtle, borderRadius: radius.lg, padding: space[3], gap: space[2] };
  const toggle = () => setExpanded(!isExpanded);

  return (
    <View style={[styles.row, { gap: space[3] }]}>
      <View style={styles.timeline}>
        <View
          style={[styles.dot, { backgroundColor: isLatest ? color.accentDefault : color.borderDefault }]}
        />
        {!isLast && <View style={[styles.line, { backgroundColor: color.borderDefault }]} />}
      </View>
      <View style={[styles.content, { gap: space[2], paddingBottom: space[5] }]}>
        <Pressable
          testID={`release-head-${note.version}`}
          accessibilityRole="button"
          accessibilityLabel={version}
          accessibilityState={{ expanded: isExpanded }}
          onPress={toggle}
          style={[styles.head, { gap: space[2] }]}
        >
          <View
            style={{
              paddingHorizontal: space[3],
              borderRadius: radius.full,
              backgroundColor: color.accentSubtle,
            }}
          >
            <AppText variant="label" tone="accent">
              {version}
            </AppText>
          </View>
          <View style={[styles.head, { gap: space[1] }]}>
            <MdiIcon name="calendar-blank-outline" size={16} color={color.textMuted} />
            <AppText variant="caption" tone="muted">
              {formatJalaliDate(note.publishedAt)}
            </AppText>
          </View>
        </Pressable>
        <Pressable
          testID={`release-${note.version}`}
          accessibilityRole="button"
          accessibilityLabel={isExpanded ? TEXTS.collapse : TEXTS.expand}
          onPress={toggle}
          style={[styles.box, box, { backgroundColor: color.bgSurface }]}
        >
          <View style={[styles.head, { gap: space[2] }]}>
            <View style={[styles.badges, styles.content, { gap: space[2] }]}>
              {groupByKind(note.items).map((group) => (
                <KindBadge
                  key={group.kind}
                  version={note.version}
                  group={group}
                  isActive={filter === group.kind}
                  onPress={() => {
                    // A filter has no visible effect on the list of a closed row, so picking a
                    // kind opens it too. The badge takes the touch itself, so the toggle of the
                    // surrounding Pressable does not run and close the row again.
                    setExpanded(true);
                    // Pressing the active badge clears the filter; pressing another one replaces
                    // it. From null, bugfix gives bugfix, a second bugfix gives null.
                    setFilter(filter === group.kind ? null : group.kind);
                  }}
                />
              ))}
            </View>
            <MdiIcon name={isExpanded ? 'chevron-up' : 'chevron-down'} size={22} color={color.textMuted} />
          </View>
          {!isExpanded && note.items[0] && (
            <AppText variant="label" tone="secondary" numberOfLines={1}>
              {note.items[0].text}
            </AppText>
          )}
        </Pressable>
        {isExpanded && (
          <View style={[styles.box, box, { backgroundColor: color.bgSurface }]}>
            <Details items={filter ? note.items.filter(({ kind }) => kind === filter) : note.items} />
          </View>
        )}
      </View>
    </View>
  );
}

type KindBadgeProps = { version: string; group: KindGroup; isActive?: boolean; onPress?: () => void };

/**
 * Works as a button or as a plain label, depending on onPress. Without it, as in ReleaseNoteBody,
 * the badge is disabled and has no button role. The version goes into the testID alone, which
 * tells apart badges of the same kind in different rows.
 */
function KindBadge({ version, group, isActive = false, onPress }: KindBadgeProps) {
  const theme = useTheme();
  // The border is 2 wide in both states and merely changes from the background colour to the
  // foreground colour, so selecting a badge does not shift the layout.
  const { fg, bg } = noteColors(theme, group.tone);
  return (
    <Pressable
      testID={`release-badge-${version}-${group.kind}`}
      accessibilityRole={onPress && 'button'}
      accessibilityLabel={group.badge}
      accessibilityState={{ selected: isActive }}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [
        styles.badge,
        {
          gap: theme.space[1],
          paddingHorizontal: theme.space[2],
          borderRadius: theme.radius.full,
          backgroundColor: bg,
          borderColor: isActive ? fg : bg,
          opacity: pressed ? 0.7 : 1,
        },
      ]}
    >
      <MdiIcon name={group.icon} size={14} color={fg} />
      <AppText variant="caption" style={{ color: fg }}>
        {group.badge}
      </AppText>
    </Pressable>
  );
}

/**
 * Lists the items under one heading per kind, with a hairline above each group but the first.
 */
function Details({ items }: { items: readonly ReleaseItem[] }) {
  const theme = useTheme();
  // Without this branch an empty list would yield no groups and leave a blank box.
  if (items.length === 0) {
    return (
      <AppText variant="caption" tone="muted">
        {TEXTS.empty}
      </AppText>
    );
  }
  return (
    <View style={{ gap: theme.space[3] }}>
      {groupByKind(items).map((group, index) => {
        const { fg } = noteColors(theme, group.tone);
        return (
          <View
            key={group.kind}
            style={[
              { gap: theme.space[2] },
              index > 0 && {
                paddingTop: theme.space[3],
                borderTopWidth: StyleSheet.hairlineWidth,
                borderColor: theme.color.borderDefault,
              },
            ]}
          >
            <View style={[styles.head, { gap: theme.space[2] }]}>
              <MdiIcon name={group.icon} size={18} color={fg} />
              <AppText variant="label" style={{ color: fg }}>
                {group.title}
              </AppText>
            </View>
            {group.items.map(({ text }, at) => (
              <View key={at} style={[styles.item, { gap: theme.space[2] }]}>
                <View style={[styles.itemDot, { backgroundColor: fg }]} />
                <AppText variant="label" tone="secondary" style={styles.content}>
                  {text}
                </AppText>
              </View>
            ))}
          </View>
        );
      })}
    </View>
  );
}

const DOT = 12;
const ITEM_DOT = 6;
/**
 * Taken as the height of one line of label text; both kinds of dot are centred on it. The timeline
 * starts (21 - 12) / 2 = 4.5 down and an item dot (21 - 6) / 2 = 7.5 down. The connecting line has
 * a bottom margin of -4.5, which carries it across the next row's top padding to that row's dot. A
 * different label line height needs a new value here.
 */
const LABEL_LINE = 21;

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  timeline: { width: DOT, alignItems: 'center', paddingTop: (LABEL_LINE - DOT) / 2 },
  dot: { width: DOT, height: DOT, borderRadius: DOT / 2 },
  line: { width: 2, flexGrow: 1, marginBottom: -(LABEL_LINE - DOT) / 2 },
  content: { flex: 1, minWidth: 0 },
  head: { flexDirection: 'row', alignItems: 'center' },
  box: { borderWidth: 1 },
  badges: { flexDirection: 'row', flexWrap: 'wrap' },
  badge: { flexDirection: 'row', alignItems: 'center', borderWidth: 2, paddingVertical: 2 },
  item: { flexDirection: 'row' },
  itemDot: {
    width: ITEM_DOT,
    height: ITEM_DOT,
    borderRadius: ITEM_DOT / 2,
    marginTop: (LABEL_LINE - ITEM_DOT) / 2,
  },
});
