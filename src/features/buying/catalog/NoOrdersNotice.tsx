import { InlineMessage } from '@/design/feedback/InlineMessage';
import type { StoreBrands } from './records';

const REASON = 'خرید از این فروشنده ممکن نیست.';

/** Says why a store takes no orders from the buyer. */
export function NoOrdersNotice({ offer, testID }: { offer: StoreBrands | undefined; testID: string }) {
  if (offer?.canOrder ?? true) return null;
  return <InlineMessage testID={testID} tone="warning" text={offer?.cannotOrderReason || REASON} />;
}
