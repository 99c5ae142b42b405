import { useEffect, useState } from 'react';
import { Animated, Easing, Platform, Pressable, StyleSheet, View } from 'react-native';
import { isRightToLeft } from '@/platform/direction';
import { AppText } from '../AppText';
import { type TextVariant, type Theme, type Tone, toneColors, useTheme } from '../theme';

type MarqueeItem = { id: string; label: string; tone?: Tone };

type MarqueeProps = {
  items: readonly MarqueeItem[];
  /** Points a second. */
  speed?: number;
  testID?: string;
  plain?: boolean;
  /** Read once, when the strip is created. */
  autoPlay?: boolean;
  /** The colour under the strip; the pause marker covers the text with it. */
  surface?: string;
  textVariant?: TextVariant;
  muted?: boolean;
  color?: string;
  /** Takes the place of pausing and resuming. */
  onPress?: () => void;
  pressLabel?: string;
};

const TEXTS = { pause: 'توقف حرکت نوار', resume: 'ادامهٔ حرکت نوار', cut: '…' } as const;
const MEASURING_WIDTH = 4000;
const PASS_IS_OVER = 0.5;
const USES_NATIVE_DRIVER = Platform.OS !== 'web';

/** The measures of the moving track for a strip and items of these widths. */
export function marqueeTrack(stripWidth: number, itemsWidth: number, gap: number) {
  const overflows = stripWidth > 0 && itemsWidth > stripWidth;
  const copyWidth = itemsWidth > 0 ? Math.ceil(itemsWidth) + 1 : 0;
  const period = copyWidth + gap;
  return { overflows, copyWidth, period, copies: Math.max(2, Math.ceil(stripWidth / period) + 1) };
}

/** Where a pass goes on from, and how long the rest of it takes. */
export function marqueePass(offset: number, period: number, speed: number) {
  const from = period - offset <= PASS_IS_OVER ? 0 : offset;
  return { from, duration: ((period - from) / speed) * 1000 };
}

/** A line of texts or chips that scrolls sideways, endlessly, when it does not fit. */
export function Marquee({
  items,
  speed = 40,
  testID,
  plain = false,
  autoPlay = true,
  surface,
  textVariant = 'label',
  muted = false,
  color,
  onPress,
  pressLabel,
}: MarqueeProps) {
  const theme = useTheme();
  const [stripWidth, setStripWidth] = useState(0);
  const [itemsWidth, setItemsWidth] = useState(0);
  const [paused, setPaused] = useState(!autoPlay);
  const track = marqueeTrack(stripWidth, itemsWidth, theme.space[6]);
  const { overflows, copyWidth, period } = track;
  const offset = useMarqueeOffset({ overflows, paused, period, speed });

  const row = items.map((item) =>
    plain ? (
      <AppText
        key={item.id}
        variant={textVariant}
        tone={muted ? 'muted' : 'primary'}
        numberOfLines={1}
        style={[styles.item, color ? { color } : null]}
      >
        {item.label}
      </AppText>
    ) : (
      <Chip key={item.id} item={item} theme={theme} />
    ),
  );
  const gap = { columnGap: theme.space[2] };

  return (
    <View
      testID={testID}
      onLayout={(event) => setStripWidth(event.nativeEvent.layout.width)}
      style={styles.strip}
    >
      {/* Gives the strip its height, also while the moving copies stand in front of it. */}
      <View aria-hidden={overflows} style={[styles.row, gap, overflows && styles.transparent]}>
        {row}
      </View>
      {/* Wide enough for the items to take their natural width, whatever the width of the strip. */}
      <View aria-hidden style={styles.measuringLayer}>
        <View
          testID={testID && `${testID}-items`}
          onLayout={(event) => setItemsWidth(event.nativeEvent.layout.width)}
          style={[styles.row, gap]}
        >
          {row}
        </View>
      </View>
      {overflows ? (
        <Animated.View
          style={[
            styles.track,
            {
              width: track.copies * period,
              transform: [{ translateX: isRightToLeft ? offset : Animated.multiply(offset, -1) }],
            },
          ]}
        >
          {Array.from({ length: track.copies }, (_, copy) => (
            <View
              key={copy}
              aria-hidden={copy > 0}
              style={[styles.row, gap, { width: copyWidth, marginEnd: theme.space[6] }]}
            >
              {row}
            </View>
          ))}
        </Animated.View>
      ) : null}
      {overflows && paused ? (
        <View
          aria-hidden
          style={[
            styles.marker,
            { paddingHorizontal: theme.space[1], backgroundColor: surface ?? theme.color.bgSurface },
          ]}
        >
          <AppText variant="label" tone="muted">
            {TEXTS.cut}
          </AppText>
        </View>
      ) : null}
      {/* Beside the items, not around them: a button's spoken label would hide them from screen readers. */}
      {(onPress || overflows) && (
        <Pressable
          testID={testID && `${testID}-viewport`}
          role="button"
          aria-label={onPress ? pressLabel : paused ? TEXTS.resume : TEXTS.pause}
          aria-selected={onPress ? undefined : paused}
          onPress={onPress ?? (() => setPaused(!paused))}
          style={StyleSheet.absoluteFill}
        />
      )}
    </View>
  );
}

type Run = { overflows: boolean; paused: boolean; period: number; speed: number };

/** The scroll offset, animated away from the script thread; a pause keeps it where it is. */
function useMarqueeOffset({ overflows, paused, period, speed }: Run) {
  const [offset] = useState(() => new Animated.Value(0));
  const [passes, setPasses] = useState(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: each finished pass starts the next one
  useEffect(() => {
    let current = true;
    offset.stopAnimation((reached) => {
      if (!current) return;
      if (!overflows) offset.setValue(0);
      if (!overflows || paused) return;
      const { from, duration } = marqueePass(reached, period, speed);
      offset.setValue(from);
      Animated.timing(offset, {
        toValue: period,
        duration,
        easing: Easing.linear,
        isInteraction: false,
        useNativeDriver: USES_NATIVE_DRIVER,
      }).start(({ finished }) => {
        if (finished && current) setPasses((count) => count + 1);
      });
    });
    return () => {
      current = false;
      offset.stopAnimation();
    };
  }, [offset, overflows, paused, period, speed, passes]);

  return offset;
}

function Chip({ item, theme }: { item: MarqueeItem; theme: Theme }) {
  const { fg, bg, border } = toneColors(theme, item.tone ?? 'info');
  return (
    <View
      style={[
        styles.item,
        {
          paddingHorizontal: theme.space[3],
          paddingVertical: theme.space[1],
          borderWidth: 1,
          borderColor: border,
          borderRadius: theme.radius.full,
          backgroundColor: bg,
        },
      ]}
    >
      <AppText variant="label" numberOfLines={1} style={{ color: fg }}>
        {item.label}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  strip: { maxWidth: '100%', overflow: 'hidden' },
  row: { flexDirection: 'row', alignItems: 'center', flexShrink: 0 },
  item: { flexShrink: 0 },
  transparent: { opacity: 0 },
  measuringLayer: {
    position: 'absolute',
    top: 0,
    start: 0,
    width: MEASURING_WIDTH,
    flexDirection: 'row',
    opacity: 0,
    pointerEvents: 'none',
  },
  track: { position: 'absolute', top: 0, bottom: 0, start: 0, flexDirection: 'row', alignItems: 'center' },
  marker: { position: 'absolute', top: 0, bottom: 0, end: 0, justifyContent: 'center' },
});
