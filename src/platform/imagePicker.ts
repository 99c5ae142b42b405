import type { ImagePickerResult } from 'expo-image-picker';
import { launchCameraAsync, launchImageLibraryAsync, requestCameraPermissionsAsync } from 'expo-image-picker';

export type PickedPhoto = { uri: string; width: number; height: number; mimeType: string | undefined };

const ONE_PHOTO = { mediaTypes: ['images' as const], quality: 1, allowsMultipleSelection: false };

function photoOf({ assets }: ImagePickerResult): PickedPhoto | null {
  const photo = assets?.[0];
  return photo
    ? { uri: photo.uri, width: photo.width, height: photo.height, mimeType: photo.mimeType }
    : null;
}

/** The system's camera and photo library; null means that the user gave up. The browser opens a file dialog. */
export const imagePicker = {
  askForCamera: async (): Promise<boolean> => (await requestCameraPermissionsAsync()).granted,
  takePhoto: async () => photoOf(await launchCameraAsync(ONE_PHOTO)),
  pickPhoto: async () => photoOf(await launchImageLibraryAsync(ONE_PHOTO)),
};
