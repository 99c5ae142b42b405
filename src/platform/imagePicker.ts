import type { ImagePickerResult } from 'expo-image-picker';
import { launchCameraAsync, launchImageLibraryAsync, requestCameraPermissionsAsync } from 'expo-image-picker';

/** A copy of the photo. The caller deletes its file. */
export type PickedPhoto = {
  uri: string;
  width: number;
  height: number;
  mimeType: string | undefined;
  name?: string;
};

const ONE_PHOTO = { mediaTypes: ['images' as const], quality: 1, allowsMultipleSelection: false };

function photoOf({ assets }: ImagePickerResult): PickedPhoto | null {
  const photo = assets?.[0];
  if (!photo) return null;
  const { uri, width, height, mimeType, fileName } = photo;
  return { uri, width, height, mimeType, name: fileName ?? undefined };
}

/** The system's camera and photo library; null means that the user gave up. The browser opens a file dialog. */
export const imagePicker = {
  askForCamera: async (): Promise<boolean> => (await requestCameraPermissionsAsync()).granted,
  takePhoto: async () => photoOf(await launchCameraAsync(ONE_PHOTO)),
  /** The quality runs from 0 to 1. */
  pickPhoto: async (quality = 1) => photoOf(await launchImageLibraryAsync({ ...ONE_PHOTO, quality })),
};
