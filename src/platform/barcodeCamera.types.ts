import type { ComponentType, Ref } from 'react';

export type BarcodeCameraHandle = {
  /** The address of a JPEG file of what the camera sees. The caller deletes the file. */
  photo(): Promise<string>;
};

export type BarcodeCameraProps = {
  ref: Ref<BarcodeCameraHandle>;
  /** Called again and again while there may be a code in view. */
  onCode: () => void;
};

export type BarcodeCameraPlatform = {
  /** The back camera. It fills its parent. */
  BarcodeCamera: ComponentType<BarcodeCameraProps>;
};
