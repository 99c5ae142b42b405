/*
 * Shows a full-screen dialog in which a picture is cropped and turned, and hands the outcome to
 * the caller as numbers. `useCrop` holds the box and the turns, `CropArea` draws them and feeds
 * drags back, and the buttons here turn the picture or report the current state. The caller owns
 * the opening and closing through `image`; confirming doesn't close the dialog.
 */
import { Modal, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText } from '../AppText';
import { AppButton } from '../feedback/AppButton';
import { ToastHost } from '../feedback/toast';
import { useWindowMayOpen } from '../sheets/windowMayOpen';
import { useTheme } from '../theme';
import { CropArea, type CropperImage, useCrop } from './CropArea';
import type { CropBox } from './cropBox';
import { roundBox } from './cropGeometry';
import { PhotoButton } from './PhotoButton';

const TEXTS = {
  hint: 'گوشه‌های کادر را برای تغییر اندازه و داخل کادر را برای جابه‌جایی بکشید تا فقط بخش لازم تصویر پیوست شود.',
  handle: 'کشیدن گوشهٔ کادر برش',
  turnLeft: 'چرخش به چپ',
  turnRight: 'چرخش به راست',
  cancel: 'انصراف',
  whole: 'کل تصویر',
  confirm: 'برش و پیوست',
} as const;

/**
 * Fixed, not from the theme, because the ground of the dialog is black in every theme.
 */
const WHITE = '#ffffff';
/**
 * With an inset of 0.05 a side of 100 pixels starts with a box from 5 to 95. The smallest side
 * counts in pixels of the picture, so on a large photo it can be narrower on the screen than the
 * corner handles.
 */
const LIMITS = { inset: 0.05, smallestSide: 40 };

type ImageCropperProps = {
  /** Null closes the dialog. */
  image: CropperImage | null;
  title: string;
  /** The caller is working on a confirmed result. */
  busy?: boolean;
  /**
   * Runs for the cancel button and for the system's request to close, such as the back button of
   * Android.
   */
  onCancel: () => void;
  /** The box, in pixels of the picture after that many clockwise quarter turns; null for the whole picture. */
  onConfirm: (box: CropBox | null, steps: number) => void;
  /**
   * The two buttons are the only callers of `turn`, so a picture shown without them keeps `steps`
   * at 0.
   */
  rotatable?: boolean;
  /** In pixels of the picture before any turn. */
  initialBox?: CropBox | null;
  testID?: string;
};

/** Lets the user choose the part of a photo that matters, and turn it upright. It changes no picture itself. */
export function ImageCropper({
  image,
  title,
  busy = false,
  onCancel,
  onConfirm,
  rotatable = false,
  initialBox = null,
  testID = 'image-cropper',
}: ImageCropperProps) {
  const theme = useTheme();
  // Both system bars are translucent, so the dialog reaches under them; without these insets the
  // title and the lowest buttons would lie there too.
  const insets = useSafeAreaInsets();
  const isShown = useWindowMayOpen(image !== null);
  // Kept outside the modal's content, so an edit survives closing and is found again when the same
  // uri returns. A picture with another uri starts afresh.
  const crop = useCrop(image, initialBox, LIMITS);
  // `steps` is passed on as counted, not reduced to 0 to 3: three presses to the left give -3.
  // `fit` is missing until the area is measured, which holds back confirming a box but not the
  // whole picture.
  const { steps, box, fit, turn, isBroken } = crop;

  // The toast host stands inside the modal because a native modal lies above the rest of the app
  // and would cover a toast drawn there. The box is rounded only on confirming, so drags go on
  // from the unrounded one.
  return (
    <Modal
      visible={isShown}
      animationType="slide"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onCancel}
    >
      <View
        testID={testID}
        style={{
          flex: 1,
          rowGap: theme.space[3],
          paddingTop: insets.top + theme.space[4],
          paddingBottom: insets.bottom + theme.space[4],
          paddingHorizontal: theme.space[4],
          backgroundColor: '#000000',
        }}
      >
        <View style={{ rowGap: theme.space[1] }}>
          <AppText variant="heading5" role="heading" style={{ color: WHITE }}>
            {title}
          </AppText>
          <AppText variant="caption" style={{ color: '#d4d4d4' }}>
            {TEXTS.hint}
          </AppText>
        </View>

        <CropArea crop={crop} handleLabel={TEXTS.handle} areaTestID={`${testID}-area`} testID={testID} />

        <View style={{ flexDirection: 'row', justifyContent: 'center', columnGap: theme.space[2] }}>
          {rotatable ? (
            <>
              <PhotoButton
                icon="rotate-left"
                label={TEXTS.turnLeft}
                disabled={busy}
                onPress={() => turn(-1)}
                testID={`${testID}-rotate-left`}
              />
              <PhotoButton
                icon="rotate-right"
                label={TEXTS.turnRight}
                disabled={busy}
                onPress={() => turn(1)}
                testID={`${testID}-rotate-right`}
              />
            </>
          ) : null}
          <PhotoButton
            icon="close"
            label={TEXTS.cancel}
            disabled={busy}
            onPress={onCancel}
            testID={`${testID}-cancel`}
          />
        </View>

        <View style={{ flexDirection: 'row', columnGap: theme.space[3] }}>
          <View style={{ flex: 1 }}>
            <AppButton
              title={TEXTS.whole}
              variant="secondary"
              disabled={busy || isBroken}
              onPress={() => onConfirm(null, steps)}
              testID={`${testID}-whole`}
            />
          </View>
          <View style={{ flex: 1 }}>
            <AppButton
              title={TEXTS.confirm}
              loading={busy}
              disabled={busy || isBroken || !box || !fit}
              onPress={() => onConfirm(box && roundBox(box), steps)}
              testID={`${testID}-confirm`}
            />
          </View>
        </View>
      </View>
      <ToastHost />
    </Modal>
  );
}
