import { type ReactNode, useMemo, useState } from 'react';
import { Modal, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText } from '../AppText';
import { AppButton } from '../feedback/AppButton';
import { MdiIcon, type MdiName } from '../MdiIcon';
import { useWindowMayOpen } from '../sheets/windowMayOpen';
import { useTheme } from '../theme';
import { CropMoveArea } from './CropMoveArea';
import { type CropBox, moveRect } from './cropBox';
import {
  CORNERS,
  type Corner,
  fitPicture,
  type PictureFit,
  pulledCorner,
  resizeRect,
  roundBox,
  startingBox,
  toPixels,
  toScreen,
} from './cropGeometry';
import { TurnedImage } from './TurnedImage';
import { boxOnTurned, type PictureSize, type TurnDirection, turnBox, turnedSize } from './turns';
import { draggable, useRectDrag } from './useRectDrag';

const TEXTS = {
  hint: 'گوشه‌های کادر را برای تغییر اندازه و داخل کادر را برای جابه‌جایی بکشید تا فقط بخش لازم تصویر پیوست شود.',
  handle: 'کشیدن گوشهٔ کادر برش',
  turnLeft: 'چرخش به چپ',
  turnRight: 'چرخش به راست',
  cancel: 'انصراف',
  whole: 'کل تصویر',
  confirm: 'برش و پیوست',
} as const;

const HANDLE_SIZE = 48;
const DOT_SIZE = 28;
const WHITE = '#ffffff';

export type CropperImage = PictureSize & { uri: string };

type ImageCropperProps = {
  /** Null closes the dialog. */
  image: CropperImage | null;
  title: string;
  /** The caller is working on a confirmed result. */
  busy?: boolean;
  onCancel: () => void;
  /** The box, in pixels of the picture after that many clockwise quarter turns; null for the whole picture. */
  onConfirm: (box: CropBox | null, steps: number) => void;
  rotatable?: boolean;
  /** In pixels of the picture before any turn. */
  initialBox?: CropBox | null;
  testID?: string;
};

/** What the user has changed on one picture; `presses` counts the turns asked for, in either direction. */
type Edit = { uri: string; steps: number; presses: number; box: CropBox };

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
  const insets = useSafeAreaInsets();
  const isShown = useWindowMayOpen(image !== null);
  const [area, setArea] = useState<PictureSize>({ width: 0, height: 0 });
  const [lastEdit, setLastEdit] = useState<Edit | null>(null);

  const edit = lastEdit && lastEdit.uri === image?.uri ? lastEdit : null;
  const steps = edit?.steps ?? 0;
  const presses = edit?.presses ?? 0;
  const size = image && turnedSize(image, steps);
  const box =
    edit?.box ??
    (image && initialBox ? boxOnTurned(initialBox, image, steps) : size ? startingBox(size) : null);
  const fit = size && fitPicture(size, area);

  const changeBox = (rect: CropBox) => {
    if (image && fit) setLastEdit({ uri: image.uri, steps, presses, box: toPixels(rect, fit) });
  };
  const turn = (direction: TurnDirection) => {
    if (!image || !size || !box) return;
    setLastEdit({
      uri: image.uri,
      steps: steps + direction,
      presses: presses + 1,
      box: turnBox(box, size, direction),
    });
  };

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

        {/* Left to right in every layout: x grows to the right, as in the picture. */}
        <View
          {...{ dir: 'ltr' }}
          testID={`${testID}-area`}
          style={{ flex: 1, direction: 'ltr' }}
          onLayout={({ nativeEvent: { layout } }) => {
            if (layout.width !== area.width || layout.height !== area.height) {
              setArea({ width: layout.width, height: layout.height });
            }
          }}
        >
          {image && box && fit ? (
            <CropStage
              key={image.uri}
              uri={image.uri}
              steps={steps}
              presses={presses}
              fit={fit}
              rect={toScreen(box, fit)}
              onChange={changeBox}
              testID={testID}
            />
          ) : null}
        </View>

        <View style={{ flexDirection: 'row', justifyContent: 'center', columnGap: theme.space[2] }}>
          {rotatable ? (
            <>
              <PillButton
                icon="rotate-left"
                label={TEXTS.turnLeft}
                disabled={busy}
                onPress={() => turn(-1)}
                testID={`${testID}-rotate-left`}
              />
              <PillButton
                icon="rotate-right"
                label={TEXTS.turnRight}
                disabled={busy}
                onPress={() => turn(1)}
                testID={`${testID}-rotate-right`}
              />
            </>
          ) : null}
          <PillButton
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
              disabled={busy}
              onPress={() => onConfirm(null, steps)}
              testID={`${testID}-whole`}
            />
          </View>
          <View style={{ flex: 1 }}>
            <AppButton
              title={TEXTS.confirm}
              loading={busy}
              disabled={busy || !box || !fit}
              onPress={() => onConfirm(box && roundBox(box), steps)}
              testID={`${testID}-confirm`}
            />
          </View>
        </View>
      </View>
    </Modal>
  );
}

type CropStageProps = {
  uri: string;
  steps: number;
  presses: number;
  fit: PictureFit;
  /** The crop box on the screen. */
  rect: CropBox;
  onChange: (rect: CropBox) => void;
  testID: string;
};

/**
 * The picture and the frame over it. The frame hides until the last turn asked for has come to rest; what has come
 * to rest is known here alone, so a turn cut short by closing the dialog is forgotten with it.
 */
function CropStage({ uri, steps, presses, fit, rect, onChange, testID }: CropStageProps) {
  const theme = useTheme();
  const [settledPresses, setSettledPresses] = useState(presses);
  // A new source would load the picture again, at every step of a drag.
  const source = useMemo(() => ({ uri }), [uri]);
  const accent = theme.color.accentDefault;
  return (
    <>
      <TurnedImage
        source={source}
        steps={steps}
        bounds={fit.bounds}
        onSettled={() => setSettledPresses(presses)}
      />
      {settledPresses === presses ? (
        <>
          <Shade rect={rect} />
          <View
            style={[
              styles.overlay,
              {
                left: rect.x,
                top: rect.y,
                width: rect.w,
                height: rect.h,
                borderWidth: 2,
                borderColor: accent,
              },
            ]}
          />
          <CropMoveArea
            rect={rect}
            onMove={(start, dx, dy) => onChange(moveRect(start, dx, dy, fit.bounds))}
            testID={`${testID}-move`}
          />
          {CORNERS.map((corner) => (
            <Handle
              key={corner}
              corner={corner}
              rect={rect}
              onDrag={(start, dx, dy) =>
                onChange(resizeRect(start, pulledCorner(start, corner, dx, dy), dx, dy, fit))
              }
              testID={`${testID}-${corner}`}
            />
          ))}
        </>
      ) : null}
    </>
  );
}

/** Darkens all that lies outside the box. */
function Shade({ rect }: { rect: CropBox }) {
  const bottom = rect.y + rect.h;
  return (
    <View style={[styles.overlay, styles.shadeFrame]}>
      <View style={[styles.shade, { left: 0, right: 0, top: 0, height: Math.max(0, rect.y) }]} />
      <View style={[styles.shade, { left: 0, top: rect.y, width: Math.max(0, rect.x), height: rect.h }]} />
      <View style={[styles.shade, { left: rect.x + rect.w, right: 0, top: rect.y, height: rect.h }]} />
      <View style={[styles.shade, { left: 0, right: 0, top: bottom, bottom: 0 }]} />
    </View>
  );
}

type HandleProps = {
  corner: Corner;
  rect: CropBox;
  onDrag: (start: CropBox, dx: number, dy: number) => void;
  testID: string;
};

function Handle({ corner, rect, onDrag, testID }: HandleProps) {
  const theme = useTheme();
  const drag = useRectDrag(rect, onDrag);
  const x = corner.endsWith('l') ? rect.x : rect.x + rect.w;
  const y = corner.startsWith('t') ? rect.y : rect.y + rect.h;
  return (
    <View
      testID={testID}
      accessible
      aria-label={TEXTS.handle}
      {...drag}
      style={[draggable, styles.handle, { left: x - HANDLE_SIZE / 2, top: y - HANDLE_SIZE / 2 }]}
    >
      <View
        style={[
          styles.dot,
          { borderColor: theme.color.bgSurface, backgroundColor: theme.color.accentDefault },
        ]}
      />
    </View>
  );
}

type PillButtonProps = {
  icon: MdiName;
  label: string;
  disabled: boolean;
  onPress: () => void;
  testID: string;
};

function PillButton({ icon, label, disabled, onPress, testID }: PillButtonProps): ReactNode {
  const theme = useTheme();
  return (
    <Pressable
      testID={testID}
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        columnGap: theme.space[1],
        minHeight: theme.controlHeight.md,
        paddingHorizontal: theme.space[3],
        borderWidth: 1,
        borderColor: WHITE,
        borderRadius: theme.radius.full,
        opacity: disabled ? 0.5 : 1,
      }}
    >
      <MdiIcon name={icon} size={18} color={WHITE} />
      <AppText variant="caption" style={{ color: WHITE }}>
        {label}
      </AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  overlay: { position: 'absolute', pointerEvents: 'none' },
  shadeFrame: { left: 0, right: 0, top: 0, bottom: 0, overflow: 'hidden' },
  shade: { position: 'absolute', backgroundColor: 'rgba(0, 0, 0, 0.55)' },
  handle: {
    position: 'absolute',
    width: HANDLE_SIZE,
    height: HANDLE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: {
    width: DOT_SIZE,
    height: DOT_SIZE,
    borderWidth: 3,
    borderRadius: DOT_SIZE / 2,
    pointerEvents: 'none',
  },
});
