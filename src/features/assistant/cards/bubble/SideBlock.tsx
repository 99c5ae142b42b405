/*
 * Draws the column beside a message, with the face above the time, and lets it slide down while
 * the list scrolls. The scroll offset and the top of the message come from two contexts, the
 * height from the bubble. Together they give the stretch in which the block moves. Where one of
 * them is missing the block simply stays at the top.
 */
import { use } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Avatar } from '@/design/figures/Avatar';
import { formatTime } from '@/design/format/dates';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import type { ImageSource } from '@/platform/images';
import type { ConversationMessage } from '../../conversation/records';
import { AssistantAvatar } from './AssistantAvatar';
import { MessageScrollContext, MessageTopContext } from './messageScroll';

/**
 * Taken off the height of the message to get the longest way down. A message 360 high leaves 300.
 */
export const SIDE_BLOCK_HEIGHT = 60;

export type UserAvatar = { initials: string; photo?: ImageSource | null };

type SideBlockProps = {
  message: ConversationMessage;
  isUser: boolean;
  userAvatar?: UserAvatar;
  /** That of the whole message. */
  height: number;
};

/** The face and time of a message. They stay in sight while a tall message is scrolled past. */
export function SideBlock({ message, isUser, userAvatar, height }: SideBlockProps) {
  const { color, space } = useTheme();
  // An answer still being written has no time yet, and the whole line is left out.
  const time = message.status === 'streaming' ? '' : formatTime(message.createdAt);
  return (
    <Animated.View
      testID={`${isUser ? 'user' : 'assistant'}-side-${message.id}`}
      style={[styles.block, { gap: space[1] }, useSlide(height - SIDE_BLOCK_HEIGHT)]}
    >
      {isUser ? (
        <Avatar
          testID="assistant-user-avatar"
          size={36}
          initials={userAvatar?.initials || '؟'}
          source={userAvatar?.photo}
        />
      ) : (
        <AssistantAvatar />
      )}
      {!!time && (
        <View accessible accessibilityLabel={`زمان پیام ${time}`} style={styles.time}>
          {isUser && <MdiIcon name="check-all" size={12} color={color.textMuted} />}
          <AppText variant="caption" tone="muted">
            {time}
          </AppText>
        </View>
      )}
    </Animated.View>
  );
}

/** Follows the list, up to `furthest`. */
function useSlide(furthest: number) {
  const scrollY = use(MessageScrollContext);
  const top = use(MessageTopContext);
  // The check comes after both hooks, which must run on each render. A top of 0 is valid for a
  // first message, hence the comparison with null. Before the first layout `furthest` is -60,
  // which would give `interpolate` a descending input range.
  if (!scrollY || top === null || furthest <= 0) return null;
  // With a top of 100 and 300 to go, an offset of 50 gives 0, 150 gives 50, and 900 is clamped to
  // 300.
  const translateY = scrollY.interpolate({
    inputRange: [top, top + furthest],
    outputRange: [0, furthest],
    extrapolate: 'clamp',
  });
  return { transform: [{ translateY }] };
}

/**
 * The width is fixed, so the text beside it does not shift when the time appears.
 */
const styles = StyleSheet.create({
  block: { width: 48, alignItems: 'center' },
  time: { flexDirection: 'row', alignItems: 'center', gap: 2 },
});
