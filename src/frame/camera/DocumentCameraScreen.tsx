/*
 * Draws the full-screen document camera around a preview that the caller supplies, and holds no
 * camera logic itself. Settings, capture state and actions come in through `camera`; the switches
 * and the shutter call back into it, and the status line is worked out from it. Light and macro
 * belong to the caller and appear only when it passes them. The only state kept here is the
 * measured free space, from which the preview gets its size.
 */
import { type ReactNode, useState } from 'react';
import { ActivityIndicator, Modal, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText } from '@/design/AppText';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { CAPTURE_HINT_TEXT, FOCUSING_TEXT, textOf } from './capture';
import type { FrameBox } from './detection';
import type { useDocumentCamera } from './useDocumentCamera';

const TEXTS = {
  title: 'عکس رسید',
  light: 'چراغ دوربین',
  close: 'بستن دوربین',
  shutter: 'گرفتن عکس',
  manual: 'رسید را روی زمینهٔ تیره و کامل در کادر بگیرید و دکمهٔ عکس را بزنید.',
  macro: 'ماکرو',
  on: 'روشن',
  off: 'خاموش',
} as const;

/**
 * Each `setting` is both the key read from `camera.settings` and the argument of `camera.toggle`,
 * so it must match a name there. The remaining fields are spread onto the pill as they are.
 */
const SETTING_SWITCHES = [
  { setting: 'autoCapture', label: 'عکس خودکار', icon: 'camera-timer', testID: 'switch-camera-auto' },
  {
    setting: 'autoSend',
    label: 'ارسال خودکار',
    icon: 'send-clock-outline',
    testID: 'switch-camera-auto-send',
  },
  { setting: 'grayscale', label: 'سیاه‌وسفید', icon: 'invert-colors', testID: 'switch-camera-gray' },
] as const;

const WHITE = '#ffffff';
const FAINT = 'rgba(255, 255, 255, 0.4)';
/**
 * The corner radius of the ring and its face is derived from this, so both stay round when it
 * changes.
 */
const SHUTTER_SIZE = 72;

/**
 * A control whose state lives with the caller. Leaving the whole object out hides the control.
 */
type Switch = { on: boolean; toggle: () => void };

type DocumentCameraScreenProps = {
  camera: ReturnType<typeof useDocumentCamera>;
  /**
   * While false the shutter is dimmed and cannot be pressed; the other controls do not depend on
   * it.
   */
  ready: boolean;
  /** Width to height of the preview. */
  aspect: number;
  /** Absent when there is no camera to show; `blocked` then stands in its place. */
  renderPreview?: () => ReactNode;
  /**
   * Takes the room of the preview when `renderPreview` is absent, so header, switches and shutter
   * keep their places.
   */
  blocked: ReactNode;
  focusHint: string;
  light?: Switch;
  macro?: Switch;
  /**
   * Only shows or hides the grayscale switch. It does not change the setting itself.
   */
  grayOption?: boolean;
  /**
   * Handed to `textOf` together with the title, the status and the focus hint.
   */
  paper?: string;
  debugLine?: string;
  onClose: () => void;
};

export function DocumentCameraScreen({
  camera,
  ready,
  aspect,
  renderPreview,
  blocked,
  focusHint,
  light,
  macro,
  grayOption,
  paper,
  debugLine,
  onClose,
}: DocumentCameraScreenProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  // The outline needs three things at once: automatic capture is on, a box was found, and the hint
  // has moved past 'searching'. It is green for 'hold' and 'ready' and white for the other hints.
  const { settings, capture } = camera;

  // The modal draws beneath the status and navigation bars, so the padding adds the safe-area
  // insets to keep the controls clear of them. The system's back action ends in the same `onClose`
  // as the close button.
  return (
    <Modal animationType="slide" statusBarTranslucent navigationBarTranslucent onRequestClose={onClose}>
      <View
        {...DIRECTION.rtl}
        testID="document-camera"
        style={{
          flex: 1,
          gap: theme.space[3],
          paddingTop: insets.top + theme.space[3],
          paddingBottom: insets.bottom + theme.space[4],
          paddingHorizontal: theme.space[4],
          backgroundColor: '#000000',
        }}
      >
        <CameraHeader paper={paper} light={light} onClose={onClose} />
        <CameraSwitches camera={camera} grayOption={grayOption} macro={macro} />
        {renderPreview ? (
          <PreviewArea aspect={aspect}>
            {renderPreview()}
            {settings.autoCapture && capture.box && capture.hint !== 'searching' && (
              <Outline
                box={capture.box}
                color={capture.hint === 'hold' || capture.hint === 'ready' ? theme.color.success500 : WHITE}
              />
            )}
          </PreviewArea>
        ) : (
          <View style={[styles.blocked, { gap: theme.space[4] }]}>{blocked}</View>
        )}

        <CameraStatus
          camera={camera}
          focusHint={renderPreview && focusHint}
          paper={paper}
          debugLine={debugLine}
        />
        <Shutter ready={ready} taking={camera.taking} onPress={camera.shoot} />
      </View>
    </Modal>
  );
}

type CameraHeaderProps = Pick<DocumentCameraScreenProps, 'paper' | 'light' | 'onClose'>;

/**
 * The title takes the free width and so pushes the round buttons to the far end of the row. The
 * light button shows its state by colour and, for screen readers, by `aria-checked`.
 */
function CameraHeader({ paper, light, onClose }: CameraHeaderProps) {
  const theme = useTheme();
  return (
    <View style={[styles.row, { gap: theme.space[2] }]}>
      <AppText variant="heading4" role="heading" style={{ flex: 1, color: WHITE }}>
        {textOf(TEXTS.title, paper)}
      </AppText>
      {light && (
        <Pressable
          testID="switch-camera-light"
          role="switch"
          aria-checked={light.on}
          accessibilityLabel={TEXTS.light}
          onPress={light.toggle}
          style={[styles.round, light.on && { backgroundColor: theme.color.accentDefault }]}
        >
          <MdiIcon name="flashlight" color={WHITE} />
        </Pressable>
      )}
      <Pressable
        testID="btn-camera-close"
        role="button"
        accessibilityLabel={TEXTS.close}
        onPress={onClose}
        style={styles.round}
      >
        <MdiIcon name="close" color={WHITE} />
      </Pressable>
    </View>
  );
}

type CameraSwitchesProps = Pick<DocumentCameraScreenProps, 'camera' | 'grayOption' | 'macro'>;

/**
 * The pills are locked while a photo is being taken, so settings cannot be changed from here
 * halfway through a shot. The macro pill gets `on` and `toggle` from the spread object; the others
 * look theirs up by setting name.
 */
function CameraSwitches({ camera: { settings, taking, toggle }, grayOption, macro }: CameraSwitchesProps) {
  const theme = useTheme();
  return (
    <View style={[styles.switches, { gap: theme.space[2] }]}>
      {SETTING_SWITCHES.filter(({ setting }) => setting !== 'grayscale' || grayOption).map(
        ({ setting, ...look }) => (
          <SwitchPill
            key={setting}
            {...look}
            on={settings[setting]}
            disabled={taking}
            toggle={() => toggle(setting)}
          />
        ),
      )}
      {macro && (
        <SwitchPill
          testID="switch-camera-macro"
          label={TEXTS.macro}
          icon="flower-tulip-outline"
          disabled={taking}
          {...macro}
        />
      )}
    </View>
  );
}

/**
 * Takes the hint from here rather than from the screen's props, because the screen holds it back
 * when nothing can be focused.
 */
type CameraStatusProps = Pick<DocumentCameraScreenProps, 'camera' | 'paper' | 'debugLine'> & {
  /** Absent when there is no preview to focus. */
  focusHint: string | undefined;
};

/**
 * The status line is there at all times and is announced politely when it changes. The focus hint
 * gives way during a shot, while the diagnostic line stays and is laid out left to right whatever
 * the direction of the screen.
 */
function CameraStatus({ camera, focusHint, paper, debugLine }: CameraStatusProps) {
  const theme = useTheme();
  return (
    <View style={{ gap: theme.space[1] }}>
      <AppText
        testID="camera-status"
        aria-live="polite"
        variant="label"
        style={[styles.centred, { color: WHITE }]}
      >
        {textOf(statusOf(camera), paper)}
      </AppText>
      {focusHint && !camera.taking && (
        <AppText variant="caption" style={[styles.centred, { color: theme.color.neutral300 }]}>
          {textOf(focusHint, paper)}
        </AppText>
      )}
      {debugLine && (
        <AppText
          {...DIRECTION.ltr}
          testID="camera-debug"
          variant="caption"
          style={[styles.centred, { color: theme.color.neutral400 }]}
        >
          {debugLine}
        </AppText>
      )}
    </View>
  );
}

type ShutterProps = { ready: boolean; taking: boolean; onPress: () => void };

/**
 * Pressing is blocked both before the camera is ready and during a shot, which keeps a second tap
 * from starting another one. Only the first case dims the button: during a shot it keeps full
 * opacity and shows a spinner on its face.
 */
const Shutter = ({ ready, taking, onPress }: ShutterProps) => (
  <Pressable
    testID="btn-camera-shutter"
    role="button"
    accessibilityLabel={TEXTS.shutter}
    accessibilityState={{ disabled: !ready || taking, busy: taking }}
    disabled={!ready || taking}
    onPress={onPress}
    style={[styles.shutter, { opacity: ready ? 1 : 0.5 }]}
  >
    <View style={styles.shutterFace}>{taking && <ActivityIndicator color="#000000" />}</View>
  </Pressable>
);

/**
 * The order matters, as the states can overlap. Focusing is named first, even when a photo is
 * under way; a shot then shows the 'ready' text whatever the last hint was. Only an idle camera
 * tells the live hint, or the manual instruction when automatic capture is off.
 */
function statusOf({ settings, capture, taking, focusing }: DocumentCameraScreenProps['camera']) {
  if (focusing) return FOCUSING_TEXT;
  if (taking) return CAPTURE_HINT_TEXT.ready;
  return settings.autoCapture ? CAPTURE_HINT_TEXT[capture.hint] : TEXTS.manual;
}

type SwitchPillProps = Switch & { label: string; icon: MdiName; disabled: boolean; testID: string };

/**
 * The state is spelled out as words after the label as well as shown by the fill, so it does not
 * rest on colour alone.
 */
function SwitchPill({ label, icon, on, disabled, toggle, testID }: SwitchPillProps) {
  const theme = useTheme();
  return (
    <Pressable
      testID={testID}
      role="switch"
      aria-checked={on}
      accessibilityLabel={label}
      disabled={disabled}
      onPress={toggle}
      style={[
        styles.row,
        {
          gap: theme.space[1],
          minHeight: theme.controlHeight.md,
          paddingHorizontal: theme.space[3],
          borderWidth: 1,
          borderRadius: theme.radius.full,
          borderColor: on ? theme.color.accentDefault : FAINT,
          backgroundColor: on ? theme.color.accentDefault : 'transparent',
          opacity: disabled ? 0.5 : 1,
        },
      ]}
    >
      <MdiIcon name={icon} size={theme.iconSize.sm} color={WHITE} />
      <AppText variant="caption" style={{ color: WHITE }}>
        {`${label}: ${on ? TEXTS.on : TEXTS.off}`}
      </AppText>
    </Pressable>
  );
}

/** The largest rectangle of the aspect that fits into the free space. It is laid out left to right, as pictures are. */
function PreviewArea({ aspect, children }: { aspect: number; children: ReactNode }) {
  // Zero until the first layout pass, and with zero width the children are not mounted. A camera
  // view is therefore never created without a size.
  const [area, setArea] = useState({ width: 0, height: 0 });
  // The tighter side decides. With aspect 0.75, an area of 360 by 600 allows 450 of width by its
  // height, so 360 wins and the height is 480. An area of 360 by 400 gives 300 by 400.
  const width = Math.min(area.width, area.height * aspect);
  return (
    <View
      {...DIRECTION.ltr}
      testID="camera-preview-area"
      style={styles.area}
      onLayout={({ nativeEvent: { layout } }) => setArea({ width: layout.width, height: layout.height })}
    >
      {width > 0 && <View style={[styles.preview, { width, height: width / aspect }]}>{children}</View>}
    </View>
  );
}

/**
 * The box is in fractions of the preview, so percentages follow its size without any measuring: x
 * 0.1 and w 0.5 become 10% and 50%. It takes no touches, so a tap on the outlined paper reaches
 * the preview below.
 */
function Outline({ box, color }: { box: FrameBox; color: string }) {
  return (
    <View
      testID="camera-outline"
      pointerEvents="none"
      style={[
        styles.outline,
        {
          left: `${box.x * 100}%`,
          top: `${box.y * 100}%`,
          width: `${box.w * 100}%`,
          height: `${box.h * 100}%`,
          borderColor: color,
        },
      ]}
    />
  );
}

/**
 * `preview` clips its children, which gives the camera picture its round corners. The white face
 * of the shutter is what border and padding leave over: 72 - 2 × (4 + 5) = 54 across.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  switches: { flexDirection: 'row', flexWrap: 'wrap' },
  round: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  area: { flex: 1, direction: 'ltr', alignItems: 'center', justifyContent: 'center' },
  preview: { overflow: 'hidden', borderRadius: 12, backgroundColor: '#171717' },
  outline: { position: 'absolute', borderWidth: 3, borderRadius: 8 },
  blocked: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  centred: { textAlign: 'center' },
  shutter: {
    alignSelf: 'center',
    width: SHUTTER_SIZE,
    height: SHUTTER_SIZE,
    padding: 5,
    borderWidth: 4,
    borderColor: WHITE,
    borderRadius: SHUTTER_SIZE / 2,
  },
  shutterFace: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: SHUTTER_SIZE / 2,
    backgroundColor: WHITE,
  },
});
