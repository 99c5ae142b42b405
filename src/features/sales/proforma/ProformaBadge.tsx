import { CountBadge } from '@/design/layout/CountBadge';
import { useProformaCount } from './queries';

/** How many proformas wait for the buyer. */
export const ProformaBadge = ({ testID }: { testID: string }) => (
  <CountBadge count={useProformaCount()} testID={testID} />
);
