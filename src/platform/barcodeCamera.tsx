/*
 * Gives the native app a back camera that reports barcodes and takes photos on request. Two
 * outputs feed from one camera: the scanner output calls onCode, and the photo output serves the
 * photo method that the parent calls through its ref.
 */
import { useImperativeHandle } from 'react';
import { StyleSheet } from 'react-native';
import { Camera, usePhotoOutput } from 'react-native-vision-camera';
import {
  type TargetBarcodeFormat,
  useBarcodeScannerOutput,
} from 'react-native-vision-camera-barcode-scanner';
import type { BarcodeCameraPlatform, BarcodeCameraProps } from './barcodeCamera.types';

const FORMATS: TargetBarcodeFormat[] = [
  'qr-code',
  'ean-13',
  'ean-8',
  'upc-a',
  'upc-e',
  'code-128',
  'code-39',
  'pdf-417',
  'data-matrix',
];
const PHOTO_QUALITY = 0.6;
const ignore = () => {};

export const barcodeCamera: BarcodeCameraPlatform = { BarcodeCamera };

function BarcodeCamera({ ref, onCode }: BarcodeCameraProps) {
  const photoOutput = usePhotoOutput({ quality: PHOTO_QUALITY, qualityPrioritization: 'speed' });
  const codeOutput = useBarcodeScannerOutput({
    barcodeFormats: FORMATS,
    // onCode gets no code value, just the signal that something was found; an empty result is not
    // reported.
    onBarcodeScanned: (codes) => {
      if (codes.length > 0) onCode();
    },
    onError: ignore,
  });

  useImperativeHandle(
    ref,
    () => ({
      async photo() {
        const photo = await photoOutput.capturePhoto({ flashMode: 'off', enableShutterSound: false }, {});
        // The await inside the try keeps the photo alive until the file is written. The finally
        // then frees it, also when saving fails.
        try {
          return `file://${await photo.saveToTemporaryFileAsync()}`;
        } finally {
          photo.dispose();
        }
      },
    }),
    [photoOutput],
  );

  return (
    <Camera
      style={StyleSheet.absoluteFill}
      device="back"
      isActive
      outputs={[photoOutput, codeOutput]}
      implementationMode="compatible"
    />
  );
}
