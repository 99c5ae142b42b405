import { links } from '@/platform/links';
import { dialNumber } from './rules';

/** Does nothing on a device without a dialler. */
export const dial = (phone: string | null | undefined): void =>
  void links.open(`tel:${dialNumber(phone)}`).catch(() => {});
