/*
 * Shows the field for a question with its microphone, send and menu buttons, and a notice while
 * sending has to wait. The text belongs to the owner: it comes in as value, and each change goes
 * back through onChangeText. A hidden copy of the text is laid out beside the input, and its
 * measured height sets the height of the field. The button and the keyboard's send key share one
 * send function, which notes the time so that a stop pressed right after it is ignored.
 */
import { useRef, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { TypingInput } from '@/design/inputs/TypingInput';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { fonts, useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { textSide } from '@/platform/textSide';
import { ToolsSheet } from './ToolsSheet';

const TEXTS = {
  placeholder: 'سوالتان را بپرسید...',
  question: 'پرسش از دستیار',
  speak: 'نوشتن پرسش با صدا',
  stopSpeaking: 'توقف ورودی صدا',
  stop: 'توقف پاسخ',
  send: 'ارسال پرسش',
  more: 'گزینه‌های بیشتر پرسش',
} as const;

/**
 * One line with its padding: 24 + 2 * 7 = 38.
 */
const MIN_HEIGHT = 38;
/**
 * Four lines with their padding: 4 * 24 + 2 * 7 = 110. Longer text scrolls inside the field.
 */
const MAX_HEIGHT = 110;
const LINE_HEIGHT = 24;
const PADDING = 7;
const MAX_LENGTH = 2000;
/** Takes no room, but makes an empty last line count. */
const AT_END = '\u200b';
/** For a thumb. The buttons in the field touch each other: to the sides they would reach over the next one. */
const REACH = { top: 5, bottom: 5 };
/** The button that stops stands where the one that sends stood: a double tap must not stop what it has sent. */
const DOUBLE_TAP_MS = 500;

type AssistantComposerProps = {
  value: string;
  onChangeText: (text: string) => void;
  /**
   * Gets no text and clears nothing here: the owner holds the value and has to empty it after
   * sending.
   */
  onSend: () => void;
  onStop: () => void;
  streaming: boolean;
  /** Until something can be sent again; 0 when it can. */
  retrySeconds: number;
  /**
   * Of onScan, onAttach and onCamera, each one left out takes its tool from the sheet; without all
   * three the menu button goes too.
   */
  onScan?: () => void;
  onAttach?: () => void;
  onCamera?: () => void;
  /**
   * Called both to begin and to stop listening; the owner tells them apart by its own state.
   */
  onMic?: () => void;
  listening?: boolean;
  /** Receipts that go with the next message. */
  attachedCount?: number;
};

/**
 * Streaming and waiting lock different things. While an answer streams, the user can go on typing,
 * but the menu and the microphone are disabled. During the wait the input itself is locked, yet
 * the menu still opens, because reading a barcode sends no message.
 */
export function AssistantComposer({
  value,
  onChangeText,
  onSend,
  onStop,
  streaming,
  retrySeconds,
  onScan,
  onAttach,
  onCamera,
  onMic,
  listening = false,
  attachedCount = 0,
}: AssistantComposerProps) {
  const theme = useTheme();
  const { color, space } = theme;
  const [focused, setFocused] = useState(false);
  const [toolsOpen, setToolsOpen] = useState(false);
  // Stays 0 until the first layout, when the lower bound alone gives the field its height of 38.
  const [textHeight, setTextHeight] = useState(0);
  const waiting = retrySeconds > 0;
  // Spaces and line breaks alone are no question, but attached receipts can go without any text.
  const canSubmit = !streaming && !waiting && (value.trim() !== '' || attachedCount > 0);
  const hasTools = !!(onCamera || onScan || onAttach);
  // Three lines measure 72 and give 72 + 14 = 86; five give 120 + 14 = 134 and are cut to 110.
  // Rounding up keeps a fractional height from clipping the last line.
  const height = Math.min(MAX_HEIGHT, Math.max(MIN_HEIGHT, Math.ceil(textHeight) + 2 * PADDING));
  // A ref, since a new time needs no render.
  const sentAt = useRef(0);
  const send = () => {
    sentAt.current = Date.now();
    onSend();
  };
  // The second press of a double tap finds this button in the place of the other.
  const stop = () => {
    // Sent at 10 000, a press at 10 200 is dropped and one at 11 000 stops the answer. If nothing
    // was sent from here the time is 0, so an answer already under way can be stopped at once.
    if (Date.now() - sentAt.current > DOUBLE_TAP_MS) onStop();
  };
  // Shared by the input and its hidden copy: with another font, size or line height in one of them
  // the lines would break elsewhere and the measured height would be wrong.
  const textStyle = [
    styles.text,
    { fontFamily: fonts.regular, fontSize: theme.fontSize.md, color: color.textPrimary },
  ];

  return (
    <View style={{ gap: space[1] }}>
      {waiting && (
        <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite">
          {`می‌توانید ${toPersianDigits(retrySeconds)} ثانیهٔ دیگر پیام بفرستید.`}
        </AppText>
      )}
      <View style={[styles.row, { gap: space[2] }]}>
        <View
          style={[
            styles.field,
            {
              borderColor: focused ? theme.fieldFocus.border : theme.component.fieldBorder,
              backgroundColor: theme.component.fieldBg,
            },
          ]}
        >
          <View style={styles.writing}>
            <TypingInput
              {...DIRECTION.rtl}
              testID="input-assistant-question"
              accessibilityLabel={TEXTS.question}
              placeholder={TEXTS.placeholder}
              placeholderTextColor={color.textDisabled}
              multiline
              maxLength={MAX_LENGTH}
              editable={!waiting}
              value={value}
              onChangeText={onChangeText}
              submitBehavior="submit"
              returnKeyType="send"
              onSubmitEditing={() => {
                // The keyboard's key knows nothing of the disabled button, so the same condition
                // is checked again here. With submitBehavior "submit" the key sends instead of
                // adding a line, and the field keeps the focus.
                if (canSubmit) send();
              }}
              onFocus={() => setFocused(true)}
              onBlur={() => setFocused(false)}
              style={[textStyle, styles.input, { height }]}
            />
            {/* Laid out as the field is: its height is what the text needs. */}
            <AppText
              aria-hidden
              style={[textStyle, styles.measure]}
              onLayout={({ nativeEvent }) => setTextHeight(nativeEvent.layout.height)}
            >
              {value + AT_END}
            </AppText>
          </View>
          {onMic && <MicButton listening={listening} disabled={streaming || waiting} onPress={onMic} />}
          <SendButton canSubmit={canSubmit} streaming={streaming} onSend={send} onStop={stop} />
        </View>
        {hasTools && (
          <Pressable
            testID="btn-assistant-menu"
            accessibilityRole="button"
            accessibilityLabel={TEXTS.more}
            accessibilityState={{ disabled: streaming }}
            disabled={streaming}
            hitSlop={5}
            onPress={() => setToolsOpen(true)}
            style={[styles.button, styles.menu, streaming && styles.faint]}
          >
            <MdiIcon name="dots-vertical" size={24} color={color.textSecondary} />
          </Pressable>
        )}
      </View>
      <SheetHolder sheet={toolsOpen}>
        {() => (
          <ToolsSheet
            onCamera={onCamera}
            onScan={onScan}
            onAttach={onAttach}
            streaming={streaming}
            waiting={waiting}
            attachedCount={attachedCount}
            onClose={() => setToolsOpen(false)}
          />
        )}
      </SheetHolder>
    </View>
  );
}

type MicButtonProps = { listening: boolean; disabled: boolean; onPress: () => void };

/**
 * Keeps no state of its own: listening changes only the icon, the colours and what a screen reader
 * says, while the press goes to the same handler in both cases.
 */
function MicButton({ listening, disabled, onPress }: MicButtonProps) {
  const { color } = useTheme();
  return (
    <Pressable
      testID="btn-assistant-mic"
      accessibilityRole="button"
      accessibilityLabel={listening ? TEXTS.stopSpeaking : TEXTS.speak}
      accessibilityState={{ disabled, selected: listening }}
      disabled={disabled}
      hitSlop={REACH}
      onPress={onPress}
      style={[styles.button, listening && { backgroundColor: color.accentSubtle }, disabled && styles.faint]}
    >
      <MdiIcon
        name={listening ? 'microphone' : 'microphone-outline'}
        size={22}
        color={listening ? color.accentDefault : color.textSecondary}
      />
    </Pressable>
  );
}

/**
 * The types are those of the composer's props, but the composer passes its own send and stop,
 * which carry the guard against a double tap.
 */
type SendButtonProps = Pick<AssistantComposerProps, 'onSend' | 'onStop' | 'streaming'> & {
  canSubmit: boolean;
};

/** Sends the question, and stops the answer while one comes. */
function SendButton({ canSubmit, streaming, onSend, onStop }: SendButtonProps) {
  const { color } = useTheme();
  // Comes first because canSubmit is false during an answer: judged by that alone, the button
  // would be disabled just when it is needed to stop.
  if (streaming) {
    return (
      <Pressable
        testID="btn-assistant-stop"
        accessibilityRole="button"
        accessibilityLabel={TEXTS.stop}
        hitSlop={REACH}
        onPress={onStop}
        style={styles.button}
      >
        <ActivityIndicator color={color.accentDefault} />
      </Pressable>
    );
  }
  return (
    <Pressable
      testID="btn-assistant-send"
      accessibilityRole="button"
      accessibilityLabel={TEXTS.send}
      accessibilityState={{ disabled: !canSubmit }}
      disabled={!canSubmit}
      hitSlop={REACH}
      onPress={onSend}
      style={styles.button}
    >
      <View style={styles.mirrored}>
        <MdiIcon name="send" size={22} color={canSubmit ? color.accentDefault : color.textDisabled} />
      </View>
    </Pressable>
  );
}

/**
 * Several sizes depend on each other. A button takes 34 + 2 * 2 = 38, the height of a one-line
 * field, and the menu button 34 + 2 * 3 = 40, which adds the field's two borders of 1. The hidden
 * copy is inset by 8 on both sides, like the input's horizontal padding, so that its lines wrap at
 * the same width. It is positioned absolutely so that it adds no height itself.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end' },
  field: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'flex-end',
    borderWidth: 1,
    borderRadius: 12,
    paddingHorizontal: 4,
  },
  text: { lineHeight: LINE_HEIGHT, ...textSide('start'), writingDirection: 'rtl' },
  writing: { flex: 1, minWidth: 0 },
  input: {
    maxHeight: MAX_HEIGHT,
    paddingVertical: PADDING,
    paddingHorizontal: 8,
    textAlignVertical: 'center',
    // The field shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  measure: { position: 'absolute', start: 8, end: 8, opacity: 0, pointerEvents: 'none' },
  button: {
    width: 34,
    height: 34,
    marginVertical: 2,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
  },
  menu: { marginVertical: 3 },
  faint: { opacity: 0.5 },
  mirrored: { transform: [{ scaleX: -1 }] },
});
