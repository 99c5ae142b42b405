/*
 * Draws the full-screen scanner: the camera or a request for permission, a status line, and
 * buttons to scan again, pick a picture or leave. The reading itself is done by
 * `useBarcodeReading`, which gets the camera's ref, the permission and the result handlers; this
 * component passes it the camera's signals and presses, and shows the state it returns. Closing is
 * left to the parent through `onClose`.
 */
import { useRef } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { MdiIcon } from '@/design/MdiIcon';
import { FullScreenWindow } from '@/design/sheets/FullScreenWindow';
import { useTheme } from '@/design/theme';
import { barcodeCamera } from '@/platform/barcodeCamera';
import type { BarcodeCameraHandle } from '@/platform/barcodeCamera.types';
import { documentCamera } from '@/platform/documentCamera';
import { type ScannerHandlers, useBarcodeReading } from './useBarcodeReading';

const TEXTS = {
  title: 'خواندن بارکد یا QR',
  close: 'بستن اسکنر',
  needsPermission: 'برای خواندن بارکد به دوربین نیاز است.',
  askPermission: 'اجازهٔ دوربین',
  again: 'اسکن دوباره',
  gallery: 'انتخاب عکس از گالری',
  reading: 'در حال خواندن…',
  cancel: 'انصراف',
} as const;

/**
 * Taken out once when the module loads, so the camera is the same component at each drawing and is
 * not mounted anew.
 */
const { BarcodeCamera } = barcodeCamera;

export type BarcodeScannerProps = ScannerHandlers & { onClose: () => void };

/**
 * What remains besides `onClose` goes to the hook untouched, so results and failures reach the
 * parent without passing through the drawing here.
 */
export function BarcodeScanner({ onClose, ...handlers }: BarcodeScannerProps) {
  const { color, radius, space } = useTheme();
  const insets = useSafeAreaInsets();
  const { granted, ask } = documentCamera.useCameraAccess();
  // Empty until the camera is mounted, which happens only with permission. The hook therefore gets
  // the ref itself and not its current value.
  const camera = useRef<BarcodeCameraHandle>(null);
  const reading = useBarcodeReading(camera, granted, handlers);

  // Only the camera depends on the permission. Picking from the gallery stands outside that
  // choice, so a code can still be read from a picture when the camera is refused. While a picture
  // is being read its button is disabled, which keeps a second press from starting another pick.
  return (
    <FullScreenWindow onClose={onClose}>
      <View
        testID="scanner-barcode"
        style={[
          styles.page,
          {
            gap: space[3],
            paddingTop: insets.top + space[4],
            paddingBottom: insets.bottom + space[4],
            paddingHorizontal: space[4],
            backgroundColor: color.bgSurface,
          },
        ]}
      >
        <View style={styles.header}>
          <AppText variant="label" accessibilityRole="header" style={styles.title}>
            {TEXTS.title}
          </AppText>
          <Pressable
            testID="btn-scanner-close"
            accessibilityRole="button"
            accessibilityLabel={TEXTS.close}
            hitSlop={8}
            onPress={onClose}
          >
            <MdiIcon name="close" color={color.textSecondary} />
          </Pressable>
        </View>

        {granted ? (
          <View style={[styles.camera, { borderRadius: radius.lg }]}>
            <BarcodeCamera ref={camera} onCode={() => void reading.onCodeInView()} />
          </View>
        ) : (
          <View style={[styles.blocked, { gap: space[4] }]}>
            <AppText style={styles.centred}>{TEXTS.needsPermission}</AppText>
            <AppButton
              testID="btn-scanner-permission"
              title={TEXTS.askPermission}
              onPress={() => void ask()}
            />
          </View>
        )}

        <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite" style={styles.centred}>
          {reading.status}
        </AppText>
        {reading.timedOut && (
          <AppButton testID="btn-scanner-retry" title={TEXTS.again} onPress={reading.scanAgain} />
        )}
        <AppButton
          testID="btn-scanner-gallery"
          variant="secondary"
          title={reading.isPicking ? TEXTS.reading : TEXTS.gallery}
          disabled={reading.isPicking}
          onPress={() => void reading.pickFromGallery()}
        />
        <AppButton testID="btn-scanner-cancel" variant="secondary" title={TEXTS.cancel} onPress={onClose} />
      </View>
    </FullScreenWindow>
  );
}

/**
 * The camera and the permission request both take the free height, so the controls below keep
 * their place when permission is granted. `overflow: 'hidden'` is what cuts the camera's picture
 * to the rounded corners.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
  camera: { flex: 1, overflow: 'hidden', backgroundColor: '#000000' },
  blocked: { flex: 1, justifyContent: 'center' },
  centred: { textAlign: 'center' },
});
