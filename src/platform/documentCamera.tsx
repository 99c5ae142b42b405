/*
 * Runs the phone's camera through VisionCamera: a hook reports the permission and the lenses, and
 * the preview shows the chosen lens and gives its parent a handle for snapshots, focus and photos.
 * Snapshots and focus go through the mounted camera view, while photos come from a separate output
 * attached to it.
 */
import { useImperativeHandle, useRef } from 'react';
import { Linking, StyleSheet } from 'react-native';
import {
  Camera,
  type CameraRef,
  useCameraDevice,
  useCameraDevices,
  useCameraPermission,
  usePhotoOutput,
} from 'react-native-vision-camera';
import type { CameraPreviewProps, DocumentCameraPlatform } from './documentCamera.types';

export const documentCamera: DocumentCameraPlatform = {
  useCameraAccess() {
    const { hasPermission, canRequestPermission, requestPermission } = useCameraPermission();
    return {
      granted: hasPermission,
      canAsk: canRequestPermission,
      async ask() {
        if (canRequestPermission) await requestPermission();
        else await Linking.openSettings();
      },
      backLens: useCameraDevice('back'),
      lenses: useCameraDevices(),
    };
  },
  CameraPreview,
};

function CameraPreview({
  ref,
  lens,
  zoom,
  torch,
  photoSize,
  photoQuality,
  onStarted,
  onError,
}: CameraPreviewProps) {
  const camera = useRef<CameraRef>(null);
  // The lens arrives as plain data, so its device is looked up again by id; when none matches, the
  // view falls back to the default back camera.
  const device = useCameraDevices().find(({ id }) => id === lens.id);
  const photoOutput = usePhotoOutput({
    targetResolution: photoSize,
    quality: photoQuality,
    qualityPrioritization: 'balanced',
  });

  useImperativeHandle(ref, () => {
    // Looked up at each call, because the ref is empty before the view mounts and after it
    // unmounts. The callers are async, so the error reaches them as a rejection.
    const view = () => {
      if (!camera.current) throw new Error('no camera');
      return camera.current;
    };
    return {
      snapshot: async () => view().takeSnapshot(),
      focus: async (point) => view().focusTo(point, { responsiveness: 'snappy', adaptiveness: 'locked' }),
      async photo() {
        const photo = await photoOutput.capturePhoto({ flashMode: 'off', enableShutterSound: true }, {});
        // The photo must outlive its conversion, hence the `await`; it is then released even if
        // that fails, and the caller owns the image.
        try {
          return await photo.toImageAsync();
        } finally {
          photo.dispose();
        }
      },
    };
  }, [photoOutput]);

  return (
    <Camera
      ref={camera}
      style={StyleSheet.absoluteFill}
      device={device ?? 'back'}
      isActive
      outputs={[photoOutput]}
      zoom={zoom}
      torchMode={torch ? 'on' : 'off'}
      orientationSource="device"
      resizeMode="cover"
      implementationMode="compatible"
      enableNativeTapToFocusGesture
      onPreviewStarted={onStarted}
      onError={onError}
    />
  );
}
