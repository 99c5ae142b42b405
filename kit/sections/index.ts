import type { ComponentType } from 'react';
import { AmountsSection } from './amounts';
import { CalendarSection } from './calendar';
import { CameraSection } from './camera';
import { ChartsSection } from './charts';
import { DatesSection } from './dates';
import { FeedbackSection } from './feedback';
import { FiguresSection } from './figures';
import { ImagesSection } from './images';
import { InputsSection } from './inputs';
import { LayoutSection } from './layout';
import { LoadSection } from './load';
import { MoneySection } from './money';
import { PickersSection } from './pickers';
import { SheetsSection } from './sheets';
import { TextSection } from './text';
import { TextsSection } from './texts';

/** One entry for each group of widgets; the key is what `?section=` names. */
export const kitSections: Record<string, ComponentType> = {
  text: TextSection,
  money: MoneySection,
  amounts: AmountsSection,
  layout: LayoutSection,
  feedback: FeedbackSection,
  dates: DatesSection,
  calendar: CalendarSection,
  inputs: InputsSection,
  sheets: SheetsSection,
  pickers: PickersSection,
  figures: FiguresSection,
  charts: ChartsSection,
  texts: TextsSection,
  images: ImagesSection,
  camera: CameraSection,
  load: LoadSection,
};
