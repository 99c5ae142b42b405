import { CountBadge } from '@/design/layout/CountBadge';
import { useBuyerActionCount } from './queries';

/** How many orders wait for the buyer. */
export const BuyerActionBadge = ({ testID }: { testID: string }) => (
  <CountBadge count={useBuyerActionCount()} testID={testID} />
);
