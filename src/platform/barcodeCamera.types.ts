import type { ComponentType, Ref } from 'react';

export type BarcodeCameraHandle = {
  /** The address of a JPEG file of what the camera sees; whoever asked for it deletes it. */
  photo(): Promise<string>;
};

export type BarcodeCameraProps = {
  ref: Ref<BarcodeCameraHandle>;
  /** There may be a code in view. Told again and again while it is there. */
  onCode: () => void;
};

export type BarcodeCameraPlatform = {
  /** The back camera. It fills its parent. */
  BarcodeCamera: ComponentType<BarcodeCameraProps>;
};
