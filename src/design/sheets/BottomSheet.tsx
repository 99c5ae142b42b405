import { Children, Fragment, isValidElement, memo, type ReactNode, use, useEffect, useState } from 'react';
import {
  Animated,
  Modal,
  Platform,
  Pressable,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import {
  initialWindowMetrics,
  SafeAreaInsetsContext,
  SafeAreaProvider,
  useSafeAreaInsets,
} from 'react-native-safe-area-context';
import { useObservable } from '@/core/observable';
import { screenCover } from '@/core/session/screenCover';
import { useLiesInFront } from '@/core/writes/opening';
import { secondPress } from '@/core/writes/press';
import { DIRECTION } from '@/platform/direction';
import { AppText } from '../AppText';
import { ToastHost } from '../feedback/toast';
import { useKeyboardHeight } from '../layout/keyboard';
import { StepsAside } from '../layout/StepsAside';
import { TypingScroll } from '../layout/TypingScroll';
import { OwnWindow, SurroundingsContext, useTypedField } from '../layout/typedField';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';
import { SheetOpenContext } from './SheetHolder';

const SLIDE_MS = 260;
const TALLEST = 0.88;
const CLOSE = 'بستن';
const stay = () => {};
const NO_INSETS = { top: 0, bottom: 0, left: 0, right: 0 };

export type BottomSheetProps = {
  visible: boolean;
  title: string;
  /** A request only: the sheet closes when the owner turns `visible` off. */
  onClose: () => void;
  /** While something is being written the sheet can't be left. */
  busy?: boolean;
  /** Actions under the body, side by side; a `flex` in an action's own style is its share of the row. */
  footer?: ReactNode;
  children?: ReactNode;
  testID?: string;
};

export function BottomSheet({ busy = false, onClose, ...rest }: BottomSheetProps) {
  const isWanted = use(SheetOpenContext);
  const props = { ...rest, visible: rest.visible && isWanted, onClose: busy ? stay : onClose };
  useLiesInFront(props.visible);
  const isCovered = useObservable(screenCover);
  const [mounted, setMounted] = useState(props.visible && !isCovered);
  // A sheet opens in a window of its own, which would lie above the app lock.
  if (props.visible && !mounted && !isCovered) setMounted(true);
  // All that costs something (subscriptions, animation, the body) exists only while the sheet is on screen.
  return mounted ? <SheetLayer {...props} setMounted={setMounted} /> : null;
}

type SheetLayerProps = Omit<BottomSheetProps, 'busy'> & { setMounted: (mounted: boolean) => void };

function SheetLayer({ visible, setMounted, ...content }: SheetLayerProps) {
  const { color } = useTheme();
  const { height, width } = useWindowDimensions();
  const openerInsets = use(SafeAreaInsetsContext) ?? NO_INSETS;
  const [backdrop] = useState(() => new Animated.Value(0));
  const [offset] = useState(() => new Animated.Value(height));
  const { onClose, title } = content;
  const isMisplaced = useMisplacedTouches();

  useEffect(() => {
    const run = (value: Animated.Value, toValue: number) =>
      Animated.timing(value, { toValue, duration: SLIDE_MS, useNativeDriver: Platform.OS !== 'web' });
    Animated.parallel([run(backdrop, visible ? 1 : 0), run(offset, visible ? 0 : height)]).start(
      ({ finished }) => {
        if (finished && !visible) setMounted(false);
      },
    );
  }, [visible, height, backdrop, offset, setMounted]);

  return (
    <Modal
      transparent
      animationType="none"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={() => {
        if (visible) onClose();
      }}
    >
      <SafeAreaProvider
        initialMetrics={
          initialWindowMetrics ?? { frame: { x: 0, y: 0, width, height }, insets: openerInsets }
        }
      >
        {/* The layer stands outside the app's root view, which otherwise gives the direction. */}
        <View
          {...DIRECTION.rtl}
          style={styles.layer}
          pointerEvents={visible ? 'auto' : 'none'}
          onStartShouldSetResponderCapture={({ nativeEvent }) => isMisplaced(nativeEvent)}
        >
          <Animated.View
            style={[StyleSheet.absoluteFill, { backgroundColor: color.bgBackdrop, opacity: backdrop }]}
          >
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`${CLOSE} ${title}`}
              style={styles.backdrop}
              onPress={onClose}
            />
          </Animated.View>
          <OwnWindow>
            <SheetPanel {...content} live={visible} offset={offset} openerInset={openerInsets.bottom} />
          </OwnWindow>
          {/* The app's own host lies behind this window. */}
          <ToastHost />
        </View>
      </SafeAreaProvider>
    </Modal>
  );
}

/**
 * Gives a function that tells whether a touch was meant for what lay there before: for the screen, as the sheet rises,
 * or for a button of the sheet, which moves with the keyboard.
 */
function useMisplacedTouches() {
  const [openedAt] = useState(() => Date.now());
  const keyboard = useKeyboardHeight();
  const [place, setPlace] = useState(() => ({ keyboard, isSecondPress: secondPress() }));
  if (place.keyboard !== keyboard) setPlace({ keyboard, isSecondPress: secondPress() });
  return (touch: { pageX: number; pageY: number }) =>
    Date.now() - openedAt < SLIDE_MS || place.isSecondPress(touch);
}

type SheetPanelProps = Omit<BottomSheetProps, 'visible' | 'busy'> & {
  live: boolean;
  offset: Animated.Value;
  openerInset: number;
};

/**
 * While the sheet falls it keeps the content that it was closed with: owners often clear the shown
 * record and `visible` in one go, and the panel must not collapse on its way down.
 */
const SheetPanel = memo(
  function SheetPanel({ title, onClose, footer, children, testID, offset, openerInset }: SheetPanelProps) {
    const { color, radius, space } = useTheme();
    const { height } = useWindowDimensions();
    const keyboard = useKeyboardHeight();
    const insets = useSafeAreaInsets();
    const { window } = use(SurroundingsContext);
    const typed = useTypedField();
    // While the user searches in it, the sheet keeps its full height, however little is found.
    const isSearched = typed?.isSearch && typed.window === window;
    return (
      <Animated.View
        testID={testID}
        style={{
          maxHeight: TALLEST * (height - keyboard),
          minHeight: isSearched ? TALLEST * (height - keyboard) : 0,
          marginBottom: keyboard,
          paddingBottom: Math.max(insets.bottom, openerInset),
          borderTopStartRadius: radius.xl,
          borderTopEndRadius: radius.xl,
          backgroundColor: color.bgSurface,
          transform: [{ translateY: offset }],
        }}
      >
        <StepsAside style={[styles.header, { padding: space[4], paddingBottom: space[2], gap: space[2] }]}>
          <AppText variant="heading4" accessibilityRole="header" style={styles.title}>
            {title}
          </AppText>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={CLOSE}
            testID={testID && `${testID}-close`}
            hitSlop={8}
            onPress={onClose}
          >
            <MdiIcon name="close" size={22} color={color.textSecondary} />
          </Pressable>
        </StepsAside>
        <TypingScroll
          style={[styles.body, isSearched && styles.searched]}
          contentContainerStyle={{ gap: space[4], padding: space[4], paddingTop: space[2] }}
        >
          {children}
        </TypingScroll>
        {footer ? (
          <View
            style={[styles.footer, { gap: space[2], padding: space[4], borderColor: color.borderSubtle }]}
          >
            {footerItems(footer).map((item, index) => (
              <FooterCell key={index} item={item} />
            ))}
          </View>
        ) : null}
      </Animated.View>
    );
  },
  (_, next) => !next.live,
);

function FooterCell({ item }: { item: ReactNode }) {
  const ownFlex = isValidElement<{ style?: ViewStyle }>(item)
    ? StyleSheet.flatten(item.props.style)?.flex
    : undefined;
  // An item with a flex of its own fills a row; in a column the same flex would take away its height.
  return (
    <View style={{ flex: ownFlex ?? 1, minWidth: 0, flexDirection: ownFlex ? 'row' : 'column' }}>{item}</View>
  );
}

/** The footer's entries, a fragment opened one level deep; absent and false ones are dropped. */
function footerItems(footer: ReactNode): ReactNode[] {
  return Children.toArray(footer).flatMap((item) =>
    isValidElement<{ children?: ReactNode }>(item) && item.type === Fragment
      ? Children.toArray(item.props.children)
      : [item],
  );
}

const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end' },
  backdrop: { flex: 1, outlineStyle: 'solid', outlineWidth: 0 },
  header: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
  body: { flexGrow: 0, flexShrink: 1 },
  searched: { flexGrow: 1 },
  footer: { flexDirection: 'row', borderTopWidth: 1 },
});
