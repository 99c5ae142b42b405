import { appConfig } from '@/core/config';
import { toLatinDigits } from '@/core/text/digits';

export type SupportPhone = {
  /** As it is shown. */
  display: string;
  /** What the dialler opens. */
  tel: string;
};

const COUNTRY = '+98';

function dialLink(number: string): string {
  const digits = toLatinDigits(number).replace(/[^\d+]/g, '');
  return `tel:${digits.replace(/^00/, '+').replace(/^0/, COUNTRY)}`;
}

/** The numbers of a setting, separated by commas, in its order. */
export const phonesOf = (setting: string): SupportPhone[] =>
  setting
    .split(/[,،]/)
    .map((number) => number.trim())
    .filter(Boolean)
    .map((display) => ({ display, tel: dialLink(display) }));

export const SUPPORT_PHONES: readonly SupportPhone[] = phonesOf(appConfig.supportPhones);
