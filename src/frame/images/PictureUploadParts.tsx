/*
 * Draws the visible pieces of a picture upload: a pill that starts it, a line that tells its
 * progress, and the cropper where a picked picture waits. None of them keeps state of its own. The
 * line and the cropper read the upload object they are given, and its status drives both: while it
 * is set, the line shows and the cropper is busy.
 */
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { ImageCropper } from '@/design/images/ImageCropper';
import { MdiIcon } from '@/design/MdiIcon';
import { toneColors, useTheme } from '@/design/theme';
import type { PictureUpload } from './pictureUpload';

type AttachPillProps = {
  title: string;
  accessibilityLabel: string;
  /** The service has the picture. */
  stored: boolean;
  /** The picture is missing and has to be there. */
  invalid?: boolean;
  busy: boolean;
  /** For a button that shows and hides the sources itself. */
  expanded?: boolean;
  onPress: () => void;
  testID?: string;
};

/** Attaches a picture, or replaces the stored one. */
export function AttachPill({
  title,
  accessibilityLabel,
  stored,
  invalid = false,
  busy,
  expanded,
  onPress,
  testID,
}: AttachPillProps) {
  const theme = useTheme();
  // Being stored wins over being invalid: with both true the pill has the success colours and the
  // check.
  const { fg, bg, border } = toneColors(theme, stored ? 'success' : invalid ? 'danger' : 'accent');
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled: busy, busy, expanded }}
      disabled={busy}
      hitSlop={6}
      onPress={onPress}
      style={[
        styles.pill,
        {
          gap: theme.space[1],
          minHeight: theme.controlHeight.sm,
          paddingHorizontal: theme.space[3],
          backgroundColor: bg,
          borderColor: border,
        },
        busy && styles.dimmed,
      ]}
    >
      <MdiIcon name={stored ? 'check' : 'paperclip'} size={16} color={fg} />
      <AppText variant="caption" style={{ color: fg }}>
        {title}
      </AppText>
    </Pressable>
  );
}

type PictureUploadPartProps = { picture: PictureUpload; testID: string };

/** What is being done with the picture, while something is. */
export function PictureUploadStatus({ picture: { status }, testID }: PictureUploadPartProps) {
  const theme = useTheme();
  // Null means idle, and then the line takes up no room at all.
  if (!status) return null;
  return (
    <View
      testID={`${testID}-status`}
      accessibilityLiveRegion="polite"
      style={[styles.status, { gap: theme.space[2] }]}
    >
      <ActivityIndicator size="small" color={theme.color.accentDefault} />
      <AppText variant="caption" tone="secondary" style={styles.statusText}>
        {status}
      </AppText>
    </View>
  );
}

/**
 * The waiting picture stays set while it is being sent and is cleared after a success or a cancel.
 * So the cropper keeps its image during the sending, and a failure leaves it there for another
 * try. The box found by the camera, if there is one, is where the cropping starts.
 */
export const PictureUploadCropper = ({
  picture: { status, waiting, confirm, cancel },
  title,
  testID,
}: PictureUploadPartProps & { title: string }) => (
  <ImageCropper
    testID={`${testID}-cropper`}
    image={waiting}
    title={title}
    rotatable
    initialBox={waiting?.box}
    busy={status !== null}
    onCancel={cancel}
    onConfirm={confirm}
  />
);

const styles = StyleSheet.create({
  pill: { flexDirection: 'row', alignItems: 'center', borderWidth: 1, borderRadius: 999 },
  dimmed: { opacity: 0.6 },
  status: { flexDirection: 'row', alignItems: 'center' },
  statusText: { flexShrink: 1 },
});
