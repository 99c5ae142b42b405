import { Share } from 'react-native';

export type CopyOutcome = 'shared' | 'copied';

/** Hands a text to the system's share sheet, where it can be copied; fails when the sheet cannot be opened. */
export async function copyText(text: string): Promise<CopyOutcome> {
  try {
    await Share.share({ message: text });
  } catch (error) {
    // So the browser tells that its sheet was closed without a choice.
    if (!(error instanceof Error && error.name === 'AbortError')) throw error;
  }
  return 'shared';
}
