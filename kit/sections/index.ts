import type { ComponentType } from 'react';
import { TextSection } from './text';

/** One entry for each group of widgets; the key is what `?section=` names. */
export const kitSections: Record<string, ComponentType> = {
  text: TextSection,
};
