import { useState } from 'react';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import type { RequisitionHeader } from './records';

/**
 * The requisition of a screen. A step takes it off its list (`listed`) before the sheet that asked about it (`asked`),
 * and then the screen, have gone: until then it stays.
 */
export function useLeavingRow(
  listed: RequisitionHeader | undefined,
  asked: RequisitionHeader | undefined,
  goBack: () => void,
) {
  const isStillInFront = useIsStillInFront();
  const [moved, setMoved] = useState<RequisitionHeader>();
  const row = listed ?? asked ?? moved;
  return {
    row,
    leave() {
      if (!isStillInFront()) return;
      setMoved(row);
      goBack();
    },
  };
}
