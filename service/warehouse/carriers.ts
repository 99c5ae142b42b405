import { idOf } from '../accounts';

/** The accounts of the carriers that freight may be owed to. */
export const CARRIERS = [
  { detailId: idOf(7, 901), detailCode: 901, fullDetailName: 'باربری تندر' },
  { detailId: idOf(7, 902), detailCode: 902, fullDetailName: 'باربری راه ابریشم' },
  { detailId: idOf(7, 903), detailCode: 903, fullDetailName: 'پست پیشتاز' },
] as const;
