import { Money } from '@/design/format/Money';
import { useTheme } from '@/design/theme';

type FullAmountProps = { amount: number | null | undefined; testID?: string };

/** What is earned, always to the last Rial. */
export const FullAmount = (props: FullAmountProps) => (
  <Money {...props} unit="ریال" kind="review" variant="heading4" color={useTheme().color.textLink} />
);
