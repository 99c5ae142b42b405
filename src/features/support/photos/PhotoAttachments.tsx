/*
 * Offers three sources for photos and shows the attached ones as thumbnails that can be enlarged
 * or removed. The list, the picking, the cropping and the failure live in the attachments object
 * of the caller; the only state kept here is which photo is enlarged. A press on a source calls
 * pick, and its outcome comes back through attachments, as the list, the failure or the preparing
 * state.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { ImageLightbox } from '@/design/images/ImageLightbox';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { PictureUploadCropper, PictureUploadStatus } from '@/frame/images/PictureUploadParts';
import type { PictureSource } from '@/frame/images/pictureUpload';
import { Image } from '@/platform/images';
import { MAX_ATTACHMENTS } from '../rules';
import type { AttachmentPhoto, AttachmentPhotos } from './useAttachmentPhotos';

const TEXTS = {
  label: (count: number) => `پیوست عکس (${toPersianDigits(count)} از ${toPersianDigits(MAX_ATTACHMENTS)})`,
  hint: 'پس از انتخاب، می‌توانید عکس را برش بزنید، کادر را جابه‌جا کنید و بچرخانید.',
  enlarge: (number: number) => `نمایش بزرگ عکس ${toPersianDigits(number)}`,
  remove: (number: number) => `حذف عکس ${toPersianDigits(number)}`,
  photo: 'عکس پیوست',
  crop: 'برش عکس',
} as const;

/**
 * The source is what pick receives, and it is also the React key and the end of the button's test
 * ID, so each may appear only once.
 */
const SOURCES: readonly { source: PictureSource; title: string; label: string; icon: MdiName }[] = [
  { source: 'camera', title: 'دوربین', label: 'گرفتن عکس با دوربین', icon: 'camera-outline' },
  { source: 'gallery', title: 'گالری', label: 'انتخاب عکس از گالری', icon: 'image-outline' },
  { source: 'files', title: 'فایل', label: 'انتخاب عکس از فایل‌ها', icon: 'file-image-outline' },
];

/**
 * testID is a prefix: the buttons, the error, the thumbnails and the lightbox add their own
 * endings to it.
 */
type PhotoAttachmentsProps = { attachments: AttachmentPhotos; disabled?: boolean; testID: string };

/** Adds photos to what is being written, and shows them until it is sent. */
export function PhotoAttachments({ attachments, disabled = false, testID }: PhotoAttachmentsProps) {
  const { space } = useTheme();
  // Holds the photo, not its place in the list, so the picture on show does not shift when other
  // photos are added or removed.
  const [enlarged, setEnlarged] = useState<AttachmentPhoto | null>(null);
  // Renamed because the map over SOURCES below uses the name source for each button's own.
  const { photos, source: busySource, failure, isPreparing } = attachments;
  // Only the source at work shows as loading, but all three are locked while a photo is prepared,
  // so a second pick cannot start meanwhile. Thumbnails are keyed by name, so the names have to
  // differ within one list. The lightbox stays mounted and gets a null source while no photo is
  // enlarged.
  return (
    <View style={{ gap: space[2] }}>
      <AppText variant="label">{TEXTS.label(photos.length)}</AppText>
      <View style={[styles.row, { gap: space[2] }]}>
        {SOURCES.map(({ source, title, label, icon }) => (
          <View key={source} style={styles.source}>
            <AppButton
              testID={`${testID}-${source}`}
              variant="secondary"
              title={title}
              accessibilityLabel={label}
              icon={(color) => <MdiIcon name={icon} size={18} color={color} />}
              loading={busySource === source}
              disabled={disabled || isPreparing}
              onPress={() => void attachments.pick(source)}
            />
          </View>
        ))}
      </View>
      {/* Further down it would lie out of sight. */}
      {failure && <InlineMessage testID={`${testID}-error`} tone="danger" text={failure} />}
      <AppText variant="caption" tone="muted">
        {TEXTS.hint}
      </AppText>
      <PictureUploadStatus picture={attachments} testID={testID} />
      {photos.length > 0 && (
        <View style={[styles.row, styles.photos, { gap: space[3] }]}>
          {photos.map((photo, index) => (
            <Thumbnail
              key={photo.name}
              photo={photo}
              index={index}
              disabled={disabled}
              onEnlarge={() => setEnlarged(photo)}
              onRemove={() => attachments.drop([photo])}
              testID={testID}
            />
          ))}
        </View>
      )}
      <PictureUploadCropper picture={attachments} title={TEXTS.crop} testID={testID} />
      <ImageLightbox
        testID={`${testID}-zoom`}
        title={TEXTS.photo}
        source={enlarged && { uri: enlarged.uri }}
        visible={enlarged !== null}
        onClose={() => setEnlarged(null)}
      />
    </View>
  );
}

type ThumbnailProps = {
  photo: AttachmentPhoto;
  /**
   * Counts from zero. The spoken labels add one, so index 0 is read as photo 1, while the test IDs
   * keep the 0.
   */
  index: number;
  /**
   * Blocks removal only; the photo can still be enlarged while the rest is locked.
   */
  disabled: boolean;
  onEnlarge: () => void;
  onRemove: () => void;
  testID: string;
};

function Thumbnail({ photo, index, disabled, onEnlarge, onRemove, testID }: ThumbnailProps) {
  const { color, radius } = useTheme();
  // The two pressables are siblings, so a press on remove does not also enlarge the photo. The
  // remove button could not sit inside the thumbnail anyway, as overflow hidden would cut off the
  // part that sticks out. Its hitSlop of 10 on each side turns 24 points into 44 to touch.
  return (
    <View>
      <Pressable
        testID={`${testID}-view-${index}`}
        accessibilityRole="imagebutton"
        accessibilityLabel={TEXTS.enlarge(index + 1)}
        onPress={onEnlarge}
        style={[styles.thumbnail, { borderRadius: radius.md, backgroundColor: color.bgSurfaceSunken }]}
      >
        <Image source={{ uri: photo.uri }} contentFit="cover" style={StyleSheet.absoluteFill} />
      </Pressable>
      <Pressable
        testID={`${testID}-remove-${index}`}
        accessibilityRole="button"
        accessibilityLabel={TEXTS.remove(index + 1)}
        accessibilityState={{ disabled }}
        disabled={disabled}
        hitSlop={10}
        onPress={onRemove}
        style={[styles.remove, { backgroundColor: color.bgSurface, borderColor: color.borderDefault }]}
      >
        <MdiIcon name="close" size={14} color={color.statusDangerText} />
      </Pressable>
    </View>
  );
}

/**
 * The 6 of paddingTop matches the -6 of the remove button, which would otherwise reach into what
 * stands above the first row. A radius of 12 on a box of 24 makes that button round, and "end"
 * instead of "right" lets it follow the writing direction. With a minimum of 30% the three source
 * buttons can share a line with their gaps, and wrap when they need more.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap' },
  // Alike, until large type needs the room.
  source: { flexGrow: 1, minWidth: '30%' },
  photos: { paddingTop: 6 },
  thumbnail: { width: 72, height: 72, overflow: 'hidden' },
  remove: {
    position: 'absolute',
    top: -6,
    end: -6,
    width: 24,
    height: 24,
    borderWidth: 1,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
