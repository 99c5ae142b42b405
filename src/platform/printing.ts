/*
 * Prints through expo-print, whose orientation constant is looked up by the same name.
 */
import { Orientation, printAsync } from 'expo-print';
import type { PrintingPlatform } from './printing.types';

export const printing: PrintingPlatform = {
  printHtml: (html, orientation) => printAsync({ html, orientation: Orientation[orientation] }),
};
