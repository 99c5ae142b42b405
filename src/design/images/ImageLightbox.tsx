/*
 * Lays a single picture over the whole screen and leaves its visibility to the caller. The
 * backdrop, the close button and the system's request to close all end in `onClose`, which must
 * set `visible` to false for the viewer to go away.
 */
import { Modal, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Image, type ImageSource } from '@/platform/images';
import { AppText } from '../AppText';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';

const TEXTS = { backdrop: 'بستن تصویر', close: 'بستن' } as const;

type ImageLightboxProps = {
  /**
   * Without a source the backdrop, the caption and the close button still show, so the viewer can
   * be closed.
   */
  source?: ImageSource | null;
  /** What a screen reader calls the picture. */
  title?: string;
  /** Stands under the picture. */
  caption?: string;
  visible: boolean;
  onClose: () => void;
  /**
   * Names the picture's own view; the backdrop and the close button add their endings to it, and
   * go without an id when it is left out.
   */
  testID?: string;
  closeTestID?: string;
};

/** One picture, large, over a dark backdrop. */
export function ImageLightbox({
  source,
  title,
  caption,
  visible,
  onClose,
  testID,
  closeTestID = testID && `${testID}-close`,
}: ImageLightboxProps) {
  const theme = useTheme();
  // Needed for the close button alone: it is placed absolutely, so the padding of the screen
  // doesn't move it clear of the status bar.
  const insets = useSafeAreaInsets();
  return (
    <Modal
      visible={visible}
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onClose}
    >
      <View style={[styles.screen, { padding: theme.space[4] }]}>
        {/* Beside the picture, not around it: a tap on the picture must not close the viewer. */}
        <Pressable
          testID={testID && `${testID}-backdrop`}
          role="button"
          aria-label={TEXTS.backdrop}
          onPress={onClose}
          style={[StyleSheet.absoluteFill, styles.backdrop]}
        />
        {source ? (
          <View testID={testID} style={styles.picture}>
            <Image
              source={source}
              contentFit="contain"
              accessible
              accessibilityLabel={title}
              style={StyleSheet.absoluteFill}
            />
          </View>
        ) : null}
        {!!caption && (
          <AppText variant="caption" style={[styles.caption, { color: theme.color.mediaOnSurface }]}>
            {caption}
          </AppText>
        )}
        <Pressable
          testID={closeTestID}
          role="button"
          aria-label={TEXTS.close}
          hitSlop={8}
          onPress={onClose}
          style={{ position: 'absolute', top: insets.top + theme.space[4], end: theme.space[4] }}
        >
          <MdiIcon name="close" size={26} color="#ffffff" />
        </Pressable>
      </View>
    </Modal>
  );
}

/**
 * The image is stretched over `picture` and lends it no size, so without this width and height
 * nothing would be seen.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  backdrop: { backgroundColor: 'rgba(0, 0, 0, 0.9)' },
  picture: { width: '100%', height: '80%' },
  caption: { textAlign: 'center' },
});
