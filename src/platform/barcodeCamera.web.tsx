/*
 * Stands in for the barcode camera in the browser, on top of the document camera's preview. It
 * asks for camera access on mount, shows the preview once there is a back lens, and calls onCode
 * every 500 ms while the preview runs.
 */
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import type { BarcodeCameraPlatform, BarcodeCameraProps } from './barcodeCamera.types';
import type { PreviewHandle } from './documentCamera.types';
import { documentCamera } from './documentCamera.web';

const LOOK_EVERY_MS = 500;
const PHOTO_SIZE = { width: 1280, height: 960 };
const PHOTO_QUALITY = 0.6;
const { useCameraAccess, CameraPreview } = documentCamera;

export const barcodeCamera: BarcodeCameraPlatform = { BarcodeCamera };

/** The browser finds no codes itself: whatever it sees may be one, and the service reads it. */
function BarcodeCamera({ ref, onCode }: BarcodeCameraProps) {
  const preview = useRef<PreviewHandle>(null);
  const { backLens, ask } = useCameraAccess();
  const [isRunning, setIsRunning] = useState(false);

  useImperativeHandle(
    ref,
    () => ({
      async photo() {
        // The preview is not mounted until a back lens is known, so an early call rejects here.
        if (!preview.current) throw new Error('no camera');
        const image = await preview.current.photo();
        // The quality is passed as 60 here, but as 0.6 to the preview. The image is freed whether
        // or not saving succeeds.
        return image.saveToTemporaryFileAsync('jpg', PHOTO_QUALITY * 100).finally(() => image.dispose());
      },
    }),
    [],
  );

  const findCamera = useEffectEvent(ask);
  useEffect(() => void findCamera(), []);

  // Lets the timer call the newest onCode without restarting when the parent passes a new
  // function.
  const look = useEffectEvent(onCode);
  useEffect(() => {
    if (!isRunning) return;
    const timer = setInterval(() => look(), LOOK_EVERY_MS);
    // Stops the timer on unmount and when onError sets isRunning to false.
    return () => clearInterval(timer);
  }, [isRunning]);

  if (!backLens) return null;
  return (
    <CameraPreview
      ref={preview}
      lens={backLens}
      zoom={1}
      torch={false}
      photoSize={PHOTO_SIZE}
      photoQuality={PHOTO_QUALITY}
      onStarted={() => setIsRunning(true)}
      onError={() => setIsRunning(false)}
    />
  );
}
