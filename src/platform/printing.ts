import { printAsync } from 'expo-print';
import type { PrintingPlatform } from './printing.types';

export const printing: PrintingPlatform = { printHtml: (html) => printAsync({ html }) };
