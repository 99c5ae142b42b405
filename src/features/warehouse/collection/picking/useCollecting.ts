import { useFinishedTyping, useOnceWritten } from '@/core/writes/useField';
import type { RequisitionHeader } from '../../requisitions/records';
import { isWarehouseTransfer } from '../../requisitions/rules';
import { requisitionRecord } from '../../requisitions/standing';
import { useCollectedQuantities, usePrintCollection, useRestoreQuantities } from '../queries';
import type { PickedLine } from './ticks';
import { usePicking } from './usePicking';

type Collecting = {
  requisitions: readonly RequisitionHeader[];
  /** Once they are known. */
  lines: readonly PickedLine[] | undefined;
  /** Where the ticks are kept. */
  storageKey: string;
};

/** What is done while goods are gathered: lines are ticked, quantities corrected or put back, and all is printed. */
export function useCollecting({ requisitions, lines, storageKey }: Collecting) {
  const isTransfer = requisitions.every(isWarehouseTransfer);
  const picking = usePicking({ storageKey, lines, mode: isTransfer ? 'collected' : 'requested' });
  const quantityOf = useCollectedQuantities(picking.counts);
  const restoring = useRestoreQuantities(requisitions);
  const records = requisitions.map((row) => requisitionRecord(row.requisitionHeaderId));
  useFinishedTyping(...records);
  const { isWaiting, onceWritten } = useOnceWritten(...records);
  const { isPrinting, print } = usePrintCollection();
  return {
    /** Only between warehouses may less be collected than asked for. */
    isTransfer,
    picking,
    quantityOf,
    isRestoring: restoring.isPending,
    restore: () => restoring.mutate(),
    isWaiting,
    isBusy: restoring.isPending || isWaiting,
    onceWritten,
    isPrinting,
    print: () => onceWritten(() => print(requisitions.map((row) => row.requisitionHeaderId))),
  };
}
