/*
 * Shows the person's messages as an inbox with tabs. `Inbox` sorts the loaded messages once and
 * draws the rows, the counts and the mark on the newest unread one from that same order. A tap
 * opens the card in place and, for an unread message, travels up to `Inbox`, which remembers the
 * id and marks the message as seen. The chosen tab, the remembered ids and the open cards last for
 * one visit, because the outer screen unmounts the inbox when it loses focus.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useIsFocused } from 'expo-router';
import { useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { formatJalaliDateTime } from '@/design/format/dates';
import { Badge } from '@/design/layout/Badge';
import { PressableCard } from '@/design/layout/PressableCard';
import { Screen } from '@/design/layout/Screen';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { QueryView } from '@/design/lists/QueryView';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { ScrollToTopButton, useScrollToTop } from '@/design/text/ScrollToTopButton';
import { useTheme } from '@/design/theme';
import {
  filterMessages,
  type MessageCounts,
  type MessageFilter,
  messageCounts,
  sortNewestFirst,
  type UserMessage,
  useMarkAllMessagesSeen,
  useMarkMessageSeen,
  useMessages,
} from './messages';

const TEXTS = {
  filter: 'فیلتر اعلان‌ها',
  readAll: 'همه خوانده شد',
  markFailed: 'علامت‌گذاری پیام به‌عنوان خوانده‌شده انجام نشد. دوباره تلاش کنید.',
  loadFailed: 'دریافت اعلان‌ها با خطا مواجه شد.',
  message: 'پیام',
  newest: 'جدید',
  unseen: 'خوانده‌نشده، ',
} as const;

/**
 * `value` does double duty: it selects the filter and is the key under which the tab finds its
 * number in the counts. `empty` is the text for a tab without rows.
 */
type Tab = { value: MessageFilter; label: string; icon?: MdiName; empty: string };

/**
 * Drawn in this order. The empty text of the list is looked up here by value too, so a filter
 * without an entry would have neither a tab nor a text.
 */
const TABS: readonly Tab[] = [
  { value: 'all', label: 'همه', empty: 'اعلانی ندارید' },
  { value: 'unread', label: 'خوانده‌نشده', empty: 'پیام خوانده‌نشده‌ای ندارید' },
  { value: 'read', label: 'خوانده‌شده', empty: 'پیام خوانده‌شده‌ای ندارید' },
  { value: 'important', label: 'مهم', icon: 'star-outline', empty: 'پیام مهمی ندارید' },
];

const PLACEHOLDERS = [84, 84] as const;
/**
 * Used while there is no data, so sorting and counting need no special case. It is one array
 * shared by all renders and must not be changed in place.
 */
const NO_MESSAGES: UserMessage[] = [];

export function NotificationsScreen() {
  // The tabs keep a screen that was left; each visit begins anew.
  const isVisited = useIsFocused();
  return (
    <Screen testID="screen-notifications" scroll={false} insetTop={false}>
      {isVisited && <Inbox />}
    </Screen>
  );
}

function Inbox() {
  const { space } = useTheme();
  const messages = useMessages();
  const markSeen = useMarkMessageSeen();
  const markAllSeen = useMarkAllMessagesSeen();
  // Null while the list is not on the screen, for instance before `QueryView` draws it, hence the
  // optional calls below.
  const list = useRef<FlashListRef<UserMessage>>(null);
  const scrollToTop = useScrollToTop();
  const [filter, setFilter] = useState<MessageFilter>('all');
  // Ids opened during this visit. With A and B unread, opening A keeps both rows under the unread
  // tab once A comes back as seen, while the count beside the tab falls from 2 to 1. The next
  // visit starts with an empty list, and A is gone from that tab.
  const [openedIds, setOpenedIds] = useState<readonly string[]>([]);
  // True just for a refetch that the person pulled for. The refresh control gets this flag and not
  // the query's own state, so a refetch in the background does not show as a pull.
  const [isPulled, setIsPulled] = useState(false);

  // Sorting comes first because the search for the newest unread message below takes the first
  // match, which is the newest only in this order.
  const sorted = sortNewestFirst(messages.data ?? NO_MESSAGES);
  const counts = messageCounts(sorted);
  // Undefined when everything is seen; no id equals it, so no card gets the badge. The list also
  // takes it as `extraData`, so rows are drawn again when the badge moves to another message.
  const newestUnseen = sorted.find(({ isSeen }) => !isSeen)?.userMessageId;
  // A message that was just opened must not vanish under the finger.
  const rows =
    filter === 'unread'
      ? sorted.filter(({ isSeen, userMessageId }) => !isSeen || openedIds.includes(userMessageId))
      : filterMessages(sorted, filter);

  // Goes back to the top together with the change of tab. The list stays mounted, so the offset of
  // a long tab would otherwise carry over to the next one. The jump is not animated, as the rows
  // are different ones anyway.
  const show = (next: MessageFilter) => {
    setFilter(next);
    list.current?.scrollToOffset({ offset: 0, animated: false });
  };
  // Remembers the id along with the request, so the row is already held when the message turns to
  // seen. For an id that is known the same array is returned, which leaves the state as it was.
  const open = (id: string) => {
    setOpenedIds((ids) => (ids.includes(id) ? ids : [...ids, id]));
    markSeen.mutate(id);
  };
  // Awaits the refetch so that the spinner stays for as long as the request runs.
  const refresh = async () => {
    setIsPulled(true);
    await messages.refetch();
    setIsPulled(false);
  };

  // The counts are of all messages and not of the rows in view, so the read-all button stands
  // above every tab while anything is unread and leaves with the last unread message.
  return (
    <>
      <MessageTabs value={filter} counts={counts} onChange={show} />
      {counts.unread > 0 && (
        <View style={styles.readAll}>
          <AppButton
            testID="btn-notifications-read-all"
            title={TEXTS.readAll}
            variant="secondary"
            loading={markAllSeen.isPending}
            onPress={() => markAllSeen.mutate()}
            icon={(iconColor) => <MdiIcon name="check-all" size={18} color={iconColor} />}
          />
        </View>
      )}
      {markSeen.isError && (
        <AppText variant="caption" tone="danger" accessibilityLiveRegion="polite">
          {TEXTS.markFailed}
        </AppText>
      )}
      <QueryView query={messages} failed={TEXTS.loadFailed} skeletons={PLACEHOLDERS}>
        {() => (
          <FlashList
            ref={list}
            testID="notifications-list"
            data={rows}
            keyExtractor={({ userMessageId }) => userMessageId}
            extraData={newestUnseen}
            // A new message on top must show, and so must the first one of another tab.
            maintainVisibleContentPosition={{ disabled: true }}
            renderItem={({ item }) => (
              // The list reuses its rows; the key keeps one message from opening with another's state.
              <View key={item.userMessageId} style={{ paddingBottom: space[3] }}>
                <MessageCard
                  message={item}
                  highlighted={item.userMessageId === newestUnseen}
                  onOpen={() => open(item.userMessageId)}
                />
              </View>
            )}
            ListEmptyComponent={
              <EmptyState
                testID="notifications-empty"
                title={TABS.find(({ value }) => value === filter)?.empty ?? ''}
              />
            }
            refreshControl={<PullToRefresh query={{ isRefetching: isPulled, refetch: refresh }} />}
            onScroll={scrollToTop.onScroll}
            showsVerticalScrollIndicator={false}
          />
        )}
      </QueryView>
      <ScrollToTopButton
        testID="notifications-scroll-top"
        visible={scrollToTop.visible}
        onPress={() => list.current?.scrollToOffset({ offset: 0, animated: true })}
      />
    </>
  );
}

/**
 * The choice belongs to the parent: the tabs report a press through `onChange` and show as
 * selected whatever `value` comes back.
 */
type MessageTabsProps = {
  value: MessageFilter;
  counts: MessageCounts;
  onChange: (filter: MessageFilter) => void;
};

export function MessageTabs({ value, counts, onChange }: MessageTabsProps) {
  const { color, radius, space } = useTheme();
  return (
    <View
      testID="notifications-tabs"
      accessibilityRole="tablist"
      accessibilityLabel={TEXTS.filter}
      style={[
        styles.row,
        { gap: space[1], padding: space[1], borderRadius: radius.lg, backgroundColor: color.bgSurfaceSunken },
      ]}
    >
      {TABS.map((tab) => {
        const isSelected = tab.value === value;
        // One text for two uses: drawn in the pill and appended to the label that a screen reader
        // speaks, so both give the same number.
        const count = toPersianDigits(counts[tab.value]);
        // Shared by icon, label and count, so that a tab changes colour as a whole.
        const ink = isSelected ? color.accentDefault : color.textSecondary;
        return (
          <Pressable
            key={tab.value}
            testID={`notifications-tab-${tab.value}`}
            accessibilityRole="tab"
            accessibilityState={{ selected: isSelected }}
            accessibilityLabel={`${tab.label}، ${count}`}
            onPress={() => onChange(tab.value)}
            style={[
              styles.tab,
              {
                gap: space[1],
                paddingVertical: space[2],
                borderRadius: radius.md,
                backgroundColor: isSelected ? color.bgSurface : undefined,
              },
            ]}
          >
            <View style={[styles.row, { gap: 2 }]}>
              {tab.icon && <MdiIcon name={tab.icon} size={14} color={ink} />}
              <AppText variant="caption" numberOfLines={1} style={{ color: ink }}>
                {tab.label}
              </AppText>
            </View>
            <View
              style={{
                paddingHorizontal: space[2],
                borderRadius: radius.full,
                backgroundColor: isSelected ? color.accentSubtle : color.bgSurface,
              }}
            >
              <AppText variant="caption" style={{ color: ink }}>
                {count}
              </AppText>
            </View>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * `highlighted` comes from outside because a card knows just its own message and cannot tell
 * whether it is the newest unread one. `onOpen` is called for an unseen message only.
 */
type MessageCardProps = { message: UserMessage; highlighted: boolean; onOpen: () => void };

export function MessageCard({ message, highlighted, onOpen }: MessageCardProps) {
  const { color, radius, space } = useTheme();
  // Kept in the card and not in the message, which is why the list gives each row a key: a reused
  // row would otherwise show the next message already open.
  const [isExpanded, setIsExpanded] = useState(false);
  const { userMessageId, isSeen } = message;
  // `||` lets an empty title fall back to the general word as well as a missing one. The body
  // needs no such word: a missing one becomes '' and its text is left out below.
  const title = message.title || TEXTS.message;
  const body = message.message ?? '';
  // Either part may be left out of the line: empty ones are filtered before joining, so a date
  // without a time shows no lone dot after it.
  const { date, time } = formatJalaliDateTime(message.sendDateTime);
  return (
    <PressableCard
      testID={`notification-${userMessageId}`}
      accessibilityRole="button"
      accessibilityState={{ expanded: isExpanded }}
      accessibilityLabel={`${isSeen ? '' : TEXTS.unseen}${title}، ${body}`}
      onPress={() => {
        // Each press opens or closes the card, but a message that is already seen sends nothing.
        // Closing it again therefore costs no request.
        setIsExpanded(!isExpanded);
        if (!isSeen) onOpen();
      }}
      style={[styles.card, { gap: space[3] }]}
    >
      <View style={[styles.tile, { borderRadius: radius.xl, backgroundColor: color.accentSubtle }]}>
        <MdiIcon name="message-text-outline" size={22} color={color.accentDefault} />
      </View>
      <View style={[styles.texts, { gap: space[1] }]}>
        <View style={[styles.row, { gap: space[2] }]}>
          <AppText variant="heading5" numberOfLines={1} style={styles.title}>
            {title}
          </AppText>
          {highlighted && <Badge label={TEXTS.newest} tone="accent" />}
        </View>
        {body !== '' && (
          <AppText variant="label" tone="secondary" numberOfLines={isExpanded ? undefined : 2}>
            {body}
          </AppText>
        )}
        <AppText variant="caption" tone="muted">
          {[date, time].filter(Boolean).join(' · ')}
        </AppText>
      </View>
      {!isSeen && (
        <View
          testID={`notification-unread-${userMessageId}`}
          style={[styles.dot, { backgroundColor: color.accentDefault }]}
        />
      )}
      <MdiIcon name={isExpanded ? 'chevron-down' : 'chevron-left'} size={20} color={color.textMuted} />
    </PressableCard>
  );
}

/**
 * `title` may shrink but does not grow: a short one has the badge right beside it, a long one is
 * cut to make room. The radius of `dot` is half its side, 4 of 8, which makes it a circle.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  readAll: { alignSelf: 'flex-end' },
  tab: { flex: 1, minWidth: 0, alignItems: 'center' },
  card: { flexDirection: 'row', alignItems: 'center' },
  tile: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, minWidth: 0 },
  title: { flexShrink: 1 },
  dot: { width: 8, height: 8, borderRadius: 4 },
});
