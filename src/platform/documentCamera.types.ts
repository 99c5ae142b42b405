import type { ComponentType, Ref } from 'react';

/** The order of the bytes of one pixel in memory; X is a byte without meaning. */
export type PixelFormat =
  'ARGB' | 'BGRA' | 'ABGR' | 'RGBA' | 'XRGB' | 'BGRX' | 'XBGR' | 'RGBX' | 'RGB' | 'BGR' | 'unknown';

/** In `buffer`, each row may end with bytes that don't belong to the picture. */
export type RawPixels = { buffer: ArrayBuffer; width: number; height: number; pixelFormat: PixelFormat };

/** A picture in the camera's memory. The code that asked for it must call `dispose`. */
export type CameraImage = {
  readonly width: number;
  readonly height: number;
  resizeAsync(width: number, height: number): Promise<CameraImage>;
  toRawPixelDataAsync(): Promise<RawPixels>;
  /** Gives the path of the file; the quality runs from 0 to 100. */
  saveToTemporaryFileAsync(format: 'jpg', quality: number): Promise<string>;
  dispose(): void;
};

export type CameraLens = {
  readonly id: string;
  readonly localizedName: string;
  /** Such as "wide-angle" or "ultra-wide-angle". */
  readonly type: string;
  readonly position: string;
  readonly supportsFocusMetering: boolean;
  readonly hasTorch: boolean;
  readonly minZoom: number;
  readonly maxZoom: number;
};

export type CameraAccess = {
  granted: boolean;
  /** The system would still show its question. */
  canAsk: boolean;
  /** Asks for the permission; where the system asks no more, it opens the app's settings. */
  ask(): Promise<void>;
  /** The lens that the phone itself would take for the back. */
  backLens: CameraLens | undefined;
  lenses: readonly CameraLens[];
};

/** What can be done with a running preview. Every call fails while the camera is not there. */
export type PreviewHandle = {
  /** The preview as it is seen. */
  snapshot(): Promise<CameraImage>;
  /** Focuses on a point of the view, fast, and keeps the focus. */
  focus(point: { x: number; y: number }): Promise<void>;
  /** Takes an upright photo, with the shutter's sound and without flash. */
  photo(): Promise<CameraImage>;
};

export type CameraPreviewProps = {
  ref: Ref<PreviewHandle>;
  lens: CameraLens;
  zoom: number;
  torch: boolean;
  photoSize: { width: number; height: number };
  /** From 0 to 1. */
  photoQuality: number;
  onStarted: () => void;
  onError: () => void;
};

export type DocumentCameraPlatform = {
  useCameraAccess(): CameraAccess;
  /** Fills its parent. A tap focuses where the lens can. */
  CameraPreview: ComponentType<CameraPreviewProps>;
};
