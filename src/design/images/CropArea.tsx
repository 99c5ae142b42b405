import { useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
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
  startingBox,
  toPixels,
  toScreen,
} from './cropGeometry';
import { TurnedImage } from './TurnedImage';
import { boxOnTurned, type PictureSize, type TurnDirection, turnBox, turnedSize } from './turns';
import { draggable, useRectDrag } from './useRectDrag';

const BROKEN = 'این تصویر خوانده نشد؛ تصویر دیگری انتخاب کنید.';
const HANDLE_SIZE = 48;
const DOT_SIZE = 28;

export type CropperImage = PictureSize & { uri: string };

/** What the user has changed on one picture; `presses` counts the turns asked for, in either direction. */
type Edit = { uri: string; steps: number; presses: number; box: CropBox };

type CropLimits = {
  /** The part of each side that the first box leaves out at either end. */
  inset: number;
  /** Of the box, in pixels of the picture. */
  smallestSide: number;
};

/** The box and the turns that a user gives a picture. Until the first change the box follows `initialBox`. */
export function useCrop(image: CropperImage | null, initialBox: CropBox | null, limits: CropLimits) {
  const [area, setArea] = useState<PictureSize>({ width: 0, height: 0 });
  const [lastEdit, setLastEdit] = useState<Edit | null>(null);
  const [brokenUri, setBrokenUri] = useState<string | null>(null);

  const edit = lastEdit && lastEdit.uri === image?.uri ? lastEdit : null;
  const steps = edit?.steps ?? 0;
  const presses = edit?.presses ?? 0;
  const size = image && turnedSize(image, steps);
  const box =
    edit?.box ??
    (image && initialBox
      ? boxOnTurned(initialBox, image, steps)
      : size
        ? startingBox(size, limits.inset)
        : null);
  const fit = size && fitPicture(size, area);

  return {
    image,
    steps,
    presses,
    box,
    fit,
    /** Nothing of the picture can be shown. */
    isBroken: !!image && (image.uri === brokenUri || !(image.width && image.height)),
    noteBroken: () => setBrokenUri(image?.uri ?? null),
    smallestSide: limits.smallestSide,
    measure({ width, height }: PictureSize) {
      if (width !== area.width || height !== area.height) setArea({ width, height });
    },
    changeBox(rect: CropBox) {
      if (image && fit) setLastEdit({ uri: image.uri, steps, presses, box: toPixels(rect, fit) });
    },
    turn(direction: TurnDirection) {
      if (!image || !size || !box) return;
      setLastEdit({
        uri: image.uri,
        steps: steps + direction,
        presses: presses + 1,
        box: turnBox(box, size, direction),
      });
    },
  };
}

type CropAreaProps = {
  crop: ReturnType<typeof useCrop>;
  handleLabel: string;
  areaTestID?: string;
  /** The test ids of the frame's parts begin with this. */
  testID: string;
};

/** Fills its parent with the picture and its crop box. Left to right in every layout, as the picture's pixels are. */
export function CropArea({ crop, handleLabel, areaTestID, testID }: CropAreaProps) {
  const { image, steps, presses, box, fit, isBroken } = crop;
  return (
    <View
      {...{ dir: 'ltr' }}
      testID={areaTestID}
      style={{ flex: 1, direction: 'ltr' }}
      onLayout={({ nativeEvent }) => crop.measure(nativeEvent.layout)}
    >
      {isBroken && (
        <AppText role="alert" accessibilityLiveRegion="polite" style={styles.broken}>
          {BROKEN}
        </AppText>
      )}
      {image && box && fit && !isBroken ? (
        <CropStage
          key={image.uri}
          uri={image.uri}
          steps={steps}
          presses={presses}
          fit={fit}
          rect={toScreen(box, fit)}
          smallestSide={crop.smallestSide}
          onChange={crop.changeBox}
          onBroken={crop.noteBroken}
          handleLabel={handleLabel}
          testID={testID}
        />
      ) : null}
    </View>
  );
}

type CropStageProps = {
  uri: string;
  steps: number;
  presses: number;
  fit: PictureFit;
  /** The crop box on the screen. */
  rect: CropBox;
  smallestSide: number;
  onChange: (rect: CropBox) => void;
  onBroken: () => void;
  handleLabel: string;
  testID: string;
};

/**
 * The picture and the crop frame over it. The frame is hidden while the picture turns. Only this component remembers
 * which turns have ended, so a turn cut short by closing the dialog doesn't hide the frame when it opens again.
 */
function CropStage({
  uri,
  steps,
  presses,
  fit,
  rect,
  smallestSide,
  onChange,
  onBroken,
  handleLabel,
  testID,
}: CropStageProps) {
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
        onError={onBroken}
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
                onChange(resizeRect(start, pulledCorner(start, corner, dx, dy), dx, dy, fit, smallestSide))
              }
              label={handleLabel}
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
  label: string;
  testID: string;
};

function Handle({ corner, rect, onDrag, label, testID }: HandleProps) {
  const theme = useTheme();
  const drag = useRectDrag(rect, onDrag);
  const x = corner.endsWith('l') ? rect.x : rect.x + rect.w;
  const y = corner.startsWith('t') ? rect.y : rect.y + rect.h;
  return (
    <View
      testID={testID}
      accessible
      aria-label={label}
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

const styles = StyleSheet.create({
  broken: { margin: 'auto', color: '#ffffff', textAlign: 'center' },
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
