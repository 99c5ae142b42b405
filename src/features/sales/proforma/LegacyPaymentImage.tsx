/*
 * Shows the receipt picture of one payment and lets the buyer attach or replace it. A press on the
 * pill opens the choice of sources; the chosen one goes to the upload hook, whose progress and
 * cropping are drawn by the shared upload parts. When the upload ends the stored name goes up to
 * the parent, which gives it back as imageName. The parent is also told how long an upload runs.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { AttachPill, PictureUploadCropper, PictureUploadStatus } from '@/frame/images/PictureUploadParts';
import { usePictureUpload } from '@/frame/images/pictureUpload';
import { ServerImagePreview } from '@/frame/images/ServerImagePreview';
import { uploadPaymentImage } from '../payment/api';
import { IMAGE_REQUIRED } from './rules';

const TEXTS = {
  attach: 'پیوست تصویر',
  replace: 'جایگزینی تصویر',
  attached: 'تصویر پیوست شد.',
  nameless: 'تصویر ارسال شد ولی نام آن از سرور نیامد؛ فرم را دوباره باز کنید.',
  hint: 'پس از انتخاب، می‌توانید تصویر را برش بزنید و بچرخانید. فقط تصویر (png، jpg، gif) پذیرفته می‌شود.',
} as const;

const SOURCES = [
  { source: 'camera', label: 'دوربین', icon: 'camera-outline' },
  { source: 'gallery', label: 'گالری', icon: 'image-multiple-outline' },
  { source: 'files', label: 'فایل', icon: 'file-image-outline' },
] as const;

type LegacyPaymentImageProps = {
  orderHeaderId: string;
  paymentId: string;
  /** The stored picture. */
  imageName?: string | null;
  /** What the payment is called. */
  title: string;
  /** The picture is missing and has to be there. */
  invalid: boolean;
  disabled: boolean;
  /**
   * Called with the name the server stored the picture under, and not called at all if that name
   * came back empty.
   */
  onUploaded: (imageName: string) => void;
  /** Told when a picture starts on its way, and when it has ended. */
  onUploading: (running: boolean) => void;
  testID: string;
};

/** The picture of a payment's receipt, which goes to the server at once. */
export function LegacyPaymentImage({
  orderHeaderId,
  paymentId,
  imageName,
  title,
  invalid,
  disabled,
  onUploaded,
  onUploading,
  testID,
}: LegacyPaymentImageProps) {
  const { color, space } = useTheme();
  const [isChoosing, setChoosing] = useState(false);
  const picture = usePictureUpload(
    (image) => uploadPaymentImage({ orderHeaderId, paymentId, image, channel: 'buyer' }),
    (storedName) => {
      // An answer without a name leaves the parent's imageName as it was, so the buyer gets a
      // warning to reopen the form in place of the success message.
      if (storedName) onUploaded(storedName);
      showToast(storedName ? TEXTS.attached : TEXTS.nameless, storedName ? 'success' : 'warning');
    },
  );
  // null is the idle status; any other locks the pill and counts as an upload on its way.
  const isBusy = picture.status !== null;

  // Calls the latest onUploading without making it a dependency. The parent passes a new function
  // on each render, and as a dependency it would end and restart the report every time.
  const tellUploading = useEffectEvent(onUploading);
  useEffect(() => {
    if (!isBusy) return;
    tellUploading(true);
    // Runs when the upload ends and also when the component unmounts in the middle of one, so each
    // true is followed by one false and the parent's count returns to zero.
    return () => tellUploading(false);
  }, [isBusy]);

  const action = imageName ? TEXTS.replace : TEXTS.attach;
  return (
    <View style={{ gap: space[2] }}>
      <View style={[styles.row, { gap: space[2] }]}>
        {!!imageName && (
          <ServerImagePreview path={imageName} title={`تصویر ${title}`} testID={`${testID}-view`} />
        )}
        <AttachPill
          testID={testID}
          title={action}
          accessibilityLabel={`${action} ${title}${invalid ? ` — ${IMAGE_REQUIRED}` : ''}`}
          stored={!!imageName}
          invalid={invalid}
          busy={isBusy || disabled}
          expanded={isChoosing}
          onPress={() => setChoosing(!isChoosing)}
        />
      </View>
      <PictureUploadStatus picture={picture} testID={testID} />
      {isChoosing && (
        <>
          <View style={[styles.sources, { gap: space[2] }]}>
            {SOURCES.map(({ source, label, icon }) => (
              <View key={source} style={styles.source}>
                <AppButton
                  testID={`${testID}-source-${source}`}
                  variant="secondary"
                  title={label}
                  accessibilityLabel={`تصویر از ${label}`}
                  disabled={disabled}
                  icon={() => <MdiIcon name={icon} size={18} color={color.accentDefault} />}
                  onPress={() => {
                    // The choice closes before the picker is asked for, so it is gone when the
                    // buyer returns.
                    setChoosing(false);
                    picture.pick(source);
                  }}
                />
              </View>
            ))}
          </View>
          <AppText variant="caption" tone="muted">
            {TEXTS.hint}
          </AppText>
        </>
      )}
      <PictureUploadCropper picture={picture} title={`برش تصویر ${title}`} testID={testID} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  sources: { flexDirection: 'row', flexWrap: 'wrap' },
  source: { flexGrow: 1 },
});
