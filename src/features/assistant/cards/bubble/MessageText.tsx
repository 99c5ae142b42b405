/*
 * Draws the text of a message in its bubble. The user's words appear as they are, on a gradient.
 * An answer first passes through `withOwnSigns` and is then split into blocks, each drawn as a
 * table or as Markdown in the order they were written. An answer without text yet shows «…», so a
 * bubble stands there from the start of the stream.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { GradientFill } from '@/design/layout/GradientFill';
import { fonts, useTheme } from '@/design/theme';
import { AnswerTable } from '../text/AnswerTable';
import { splitAnswer } from '../text/answerBlocks';
import { Markdown } from '../text/Markdown';
import { withOwnSigns } from '../text/ownSigns';

/**
 * Offsets run from 0 to 1 and have to stay in ascending order.
 */
const GRADIENT = [
  { offset: 0, color: '#6B2A75' },
  { offset: 0.45, color: '#5A245F' },
  { offset: 1, color: '#4B1F50' },
];
/**
 * Below this width the user's bubble may take a larger share: at 389 it gets 82%, at 390 already
 * 78%.
 */
const NARROW_WINDOW = 390;

export function UserBubble({ text }: { text: string }) {
  // Read through the hook, so the share adapts when the window is resized or turned.
  const { width } = useWindowDimensions();
  return (
    <View style={[styles.user, { maxWidth: width < NARROW_WINDOW ? '82%' : '78%' }]}>
      <View style={styles.userFill}>
        <GradientFill stops={GRADIENT} />
      </View>
      <AppText side="start" style={styles.userText}>
        {text}
      </AppText>
    </View>
  );
}

/** What the assistant says, with the tables that it wrote into it. */
export function AnswerBubble({ text, messageId }: { text: string; messageId: string }) {
  const { color, component, space } = useTheme();
  // Shared by bubble and tail, so that the turned square melts into the bubble.
  const surface = { backgroundColor: color.bgSurface };
  return (
    <View
      style={[
        styles.answer,
        surface,
        {
          gap: space[2],
          paddingHorizontal: space[3],
          paddingVertical: space[2],
          boxShadow: component.cardShadow,
        },
      ]}
    >
      <View style={[styles.tail, surface]} />
      {splitAnswer(withOwnSigns(text) || '…').map((block, index) =>
        block.kind === 'table' ? (
          <AnswerTable key={index} testID={`assistant-table-${messageId}-${index}`} block={block} />
        ) : (
          <Markdown key={index} text={block.text} />
        ),
      )}
    </View>
  );
}

/**
 * The rounding is repeated on `userFill` because the clipping happens there. With `overflow:
 * 'hidden'` on the bubble itself, its shadow could be cut off too. Change the corners of both
 * together.
 */
const styles = StyleSheet.create({
  // The square corner and the tail point to the face.
  user: {
    minWidth: 120,
    paddingStart: 16,
    paddingEnd: 14,
    paddingTop: 12,
    paddingBottom: 10,
    borderRadius: 16,
    borderBottomStartRadius: 0,
    boxShadow: '0 3px 10px rgba(73, 32, 79, 0.16)',
  },
  userFill: {
    ...StyleSheet.absoluteFill,
    overflow: 'hidden',
    borderRadius: 16,
    borderBottomStartRadius: 0,
  },
  userText: { color: '#ffffff', fontFamily: fonts.medium, fontSize: 14, lineHeight: 25 },
  answer: { maxWidth: '100%', borderRadius: 16, borderBottomEndRadius: 0 },
  tail: {
    position: 'absolute',
    bottom: 4,
    end: -4,
    width: 10,
    height: 10,
    borderRadius: 2,
    transform: [{ rotate: '45deg' }],
  },
});
