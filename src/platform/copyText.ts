import { Share } from 'react-native';

/** Hands a text to the system's share sheet, where it can be copied; fails when the sheet cannot be opened. */
export async function copyText(text: string): Promise<void> {
  try {
    await Share.share({ message: text });
  } catch (error) {
    // The browser throws this error when the user closes its share sheet without a choice.
    if (!(error instanceof Error && error.name === 'AbortError')) throw error;
  }
}
