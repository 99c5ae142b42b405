/** How old a claim is: its bucket is the place in this list. */
export const AGING_BUCKET_LABELS = [
  'سررسید نشده',
  '۱ تا ۷ روز',
  '۸ تا ۱۴ روز',
  '۱۵ تا ۲۱ روز',
  '۲۲ تا ۳۰ روز',
  '۳۱ تا ۶۰ روز',
  'بیش از ۶۰ روز',
] as const;
