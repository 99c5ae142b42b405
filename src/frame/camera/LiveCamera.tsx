/*
 * Runs the document camera on the lenses of the phone: it asks for access, chooses lens and zoom,
 * and wraps the preview in a source of frames, focus and photos. `useDocumentCamera` drives that
 * source, and `DocumentCameraScreen` draws the result. The preview handle and its size sit in
 * refs, because the source reads them at the time of a call and no drawing depends on them. Frames
 * and photos are native images that must be disposed of after their pixels are read.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { documentCamera } from '@/platform/documentCamera';
import type { CameraLens, PreviewHandle } from '@/platform/documentCamera.types';
import { textOf } from './capture';
import { DocumentCameraScreen } from './DocumentCameraScreen';
import type { DocumentShot } from './documentCamera';
import { setPhotoSetting, usePhotoSetting } from './photoSettings';
import { grayOfImage } from './pixels';
import { type DocumentCameraSource, useDocumentCamera } from './useDocumentCamera';

const TEXTS = {
  mainLensHint: 'گوشی را حدود ۲۰ سانتی‌متر بالای رسید نگه دارید؛ اگر متن واضح نیست، روی رسید بزنید.',
  closeLensHint: 'اگر متن رسید واضح نیست، روی رسید بزنید تا دوربین همانجا فوکوس کند.',
  needsPermission: 'برای عکس رسید به دوربین نیاز است.',
  askPermission: 'اجازهٔ دوربین',
  noCamera: 'دوربین پشت گوشی پیدا نشد.',
} as const;

/**
 * Has the same shape as the preview, 1500 / 2000 = 0.75. Change `PREVIEW_ASPECT` along with it, or
 * the photo and the picture on the screen will differ in shape.
 */
const PHOTO_SIZE = { width: 1500, height: 2000 };
/**
 * On a scale up to 1, while the quality for saving below counts up to 100. The two are not
 * interchangeable.
 */
const PHOTO_QUALITY = 0.92;
const SAVED_QUALITY = 92;
const PREVIEW_ASPECT = 0.75;
const MAIN_ZOOM = 2;
const CLOSE_ZOOM = 1;
const MAX_MESSAGE = 120;

const { useCameraAccess, CameraPreview } = documentCamera;

/**
 * All three conditions are needed: without focus metering the lens could not be told where to
 * focus, and macro is then not offered.
 */
const isCloseFocus = ({ position, type, supportsFocusMetering }: CameraLens) =>
  position === 'back' && type === 'ultra-wide-angle' && supportsFocusMetering;

function debugLineOf(lens: CameraLens, zoom: number, lastFocus: string) {
  const range = `(${lens.minZoom.toFixed(1)}–${lens.maxZoom.toFixed(1)})`;
  return [
    lens.localizedName,
    lens.type,
    `focus ${lens.supportsFocusMetering ? 'yes' : 'no'}`,
    `zoom ${zoom.toFixed(1)}× ${range}`,
    `last focus: ${lastFocus}`,
  ].join(' · ');
}

/** The path of a temporary file as an address; the browser's twin gives an address already. */
const addressOf = (path: string) => (path.startsWith('/') ? `file://${path}` : path);

/** The preview that is on the screen now, with its size. */
type ViewSize = { width: number; height: number };

type DocumentCameraProps = {
  /**
   * Gets null when the person closes the camera without a photo.
   */
  onDone: (shot: DocumentShot | null) => void;
  diagnostics: boolean;
  gray: boolean;
  paper: string | undefined;
};

/** The camera on the phone's own lenses. */
export function DocumentCamera({ onDone, diagnostics, gray, paper }: DocumentCameraProps) {
  const access = useCameraAccess();
  const wantsMacro = usePhotoSetting('macro');
  const preview = useRef<PreviewHandle>(null);
  const viewSize = useRef<ViewSize | null>(null);
  // Holds the id of the lens that reported its start, not a mere flag. After a change of lens the
  // old id no longer matches, so `ready` is false until the new view has started.
  const [startedLens, setStartedLens] = useState<string | null>(null);
  const [torch, setTorch] = useState(false);
  const [lastFocus, setLastFocus] = useState('—');

  const closeLens = access.lenses.find(isCloseFocus);
  // The stored wish for macro counts only on a phone that has such a lens; elsewhere the back lens
  // is used.
  const isClose = closeLens !== undefined && wantsMacro;
  const lens = isClose ? closeLens : access.backLens;
  // The wanted zoom is held within the range of the lens: a range of 1 to 1.5 gives 1.5, one of
  // 0.5 to 10 gives 2.
  const mainZoom = lens ? Math.min(Math.max(MAIN_ZOOM, lens.minZoom), lens.maxZoom) : MAIN_ZOOM;
  const zoom = isClose ? CLOSE_ZOOM : mainZoom;
  const ready = access.granted && lens !== undefined && startedLens === lens.id;

  // An effect event, so a new `ask` function on a later render does not run the effect again. Only
  // a change of `mayAsk` does.
  const askPermission = useEffectEvent(access.ask);
  const mayAsk = !access.granted && access.canAsk;
  useEffect(() => {
    if (mayAsk) askPermission();
  }, [mayAsk]);

  const source: DocumentCameraSource = {
    async frame() {
      if (!preview.current) throw new Error('no camera');
      const snapshot = await preview.current.snapshot();
      // The snapshot is released after the reading has settled, whether it worked or not.
      return grayOfImage(snapshot).finally(() => snapshot.dispose());
    },
    async focus({ x, y, w, h }) {
      const size = viewSize.current;
      if (!preview.current || !size) return;
      const start = Date.now();
      // Aims at the middle of the box, turned from fractions into view units. With x 0.2, w 0.4
      // and a view 300 wide that is (0.2 + 0.2) × 300 = 120.
      const focused = preview.current.focus({ x: (x + w / 2) * size.width, y: (y + h / 2) * size.height });
      // This branch only records the outcome for the diagnostic line and handles the rejection on
      // its own. The await below still passes a failure on to the caller.
      focused.then(
        () => setLastFocus(`ok ${Date.now() - start}ms`),
        (error) => setLastFocus(`error: ${String(error?.message ?? error).slice(0, MAX_MESSAGE)}`),
      );
      await focused;
    },
    async photo() {
      if (!preview.current) throw new Error('no camera');
      const image = await preview.current.photo();
      const { width, height } = image;
      const saved = image.saveToTemporaryFileAsync('jpg', SAVED_QUALITY);
      // Grey pixels are an extra: if reading them fails the photo is delivered with null, whereas
      // a failed save rejects the whole call.
      const read = grayOfImage(image).catch(() => null);
      return Promise.all([saved, read])
        .then(([path, frame]) => ({ uri: addressOf(path), width, height, gray: frame }))
        .finally(() => image.dispose());
    },
  };
  const camera = useDocumentCamera(source, ready, onDone);

  return (
    <DocumentCameraScreen
      camera={camera}
      ready={ready}
      aspect={PREVIEW_ASPECT}
      grayOption={gray}
      paper={paper}
      onClose={() => onDone(null)}
      focusHint={isClose ? TEXTS.closeLensHint : TEXTS.mainLensHint}
      debugLine={diagnostics && lens ? debugLineOf(lens, zoom, lastFocus) : undefined}
      light={lens?.hasTorch ? { on: torch, toggle: () => setTorch(!torch) } : undefined}
      macro={
        closeLens && {
          on: wantsMacro,
          toggle() {
            // Clears readiness at once, so the shutter is blocked before the other lens takes
            // over.
            setStartedLens(null);
            setPhotoSetting('macro', !wantsMacro);
          },
        }
      }
      blocked={
        access.granted ? (
          <BlockedText text={TEXTS.noCamera} />
        ) : (
          <>
            <BlockedText text={textOf(TEXTS.needsPermission, paper)} />
            <AppButton title={TEXTS.askPermission} onPress={access.ask} testID="btn-camera-permission" />
          </>
        )
      }
      renderPreview={
        access.granted && lens
          ? () => (
              <View
                testID="camera-preview"
                style={StyleSheet.absoluteFill}
                onLayout={({ nativeEvent }) => {
                  // Kept for `focus`, which cannot place its point until the first layout has come
                  // in.
                  viewSize.current = nativeEvent.layout;
                }}
              >
                <CameraPreview
                  // The view of one lens does not say when another has taken over.
                  key={lens.id}
                  ref={preview}
                  lens={lens}
                  zoom={zoom}
                  torch={torch}
                  photoSize={PHOTO_SIZE}
                  photoQuality={PHOTO_QUALITY}
                  onStarted={() => setStartedLens(lens.id)}
                  onError={() => setStartedLens(null)}
                />
              </View>
            )
          : undefined
      }
    />
  );
}

function BlockedText({ text }: { text: string }) {
  return <AppText style={{ color: '#ffffff', textAlign: 'center' }}>{text}</AppText>;
}
