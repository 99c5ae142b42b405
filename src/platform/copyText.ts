import { Share } from 'react-native';

/** Hands a text to the system's share sheet, where it can be copied; fails when the sheet cannot be opened. */
export async function copyText(text: string): Promise<void> {
  try {
    await Share.share({ message: text });
  } catch (error) {
    // So the browser tells that its sheet was closed without a choice.
    if (!(error instanceof Error && error.name === 'AbortError')) throw error;
  }
}
