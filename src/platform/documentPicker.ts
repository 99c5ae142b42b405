import { getDocumentAsync } from 'expo-document-picker';

type PickedFile = { uri: string; name: string; mimeType: string | undefined };

/** The system's file picker, also in the browser. */
export const documentPicker = {
  /** One file of the given media types, copied to where the app may read it; null when the user gave up. */
  async pickFile(types: readonly string[]): Promise<PickedFile | null> {
    const { assets } = await getDocumentAsync({
      type: [...types],
      copyToCacheDirectory: true,
      base64: false,
    });
    const file = assets?.[0];
    // The browser gives an empty text for a type that it doesn't know.
    return file ? { uri: file.uri, name: file.name, mimeType: file.mimeType || undefined } : null;
  },
};
