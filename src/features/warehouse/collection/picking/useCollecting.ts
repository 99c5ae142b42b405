import { useOnceWritten } from '../../requisitions/lineQuantities';
import type { RequisitionHeader } from '../../requisitions/records';
import { isWarehouseTransfer } from '../../requisitions/rules';
import { useCollectedQuantities, usePrintCollection, useRestoreQuantities } from '../queries';
import type { PickedLine } from './ticks';
import { usePicking } from './usePicking';

type Collecting = {
  requisitions: readonly RequisitionHeader[];
  /** Once they are known. */
  lines: readonly PickedLine[] | undefined;
  /** Where the ticks are kept. */
  storageKey: string;
  /** Names the writes of the quantities. */
  queue: string;
};

/** What is done while goods are gathered: lines are ticked, quantities corrected or put back, and all is printed. */
export function useCollecting({ requisitions, lines, storageKey, queue }: Collecting) {
  const isTransfer = requisitions.every(isWarehouseTransfer);
  const picking = usePicking({ storageKey, lines, mode: isTransfer ? 'collected' : 'requested' });
  const quantities = useCollectedQuantities(queue, requisitions, picking.correct);
  const restoring = useRestoreQuantities({ ...quantities, requisitions });
  const { isWaiting, onceWritten } = useOnceWritten(quantities);
  const { isPrinting, print } = usePrintCollection();
  return {
    /** Only between warehouses may less be collected than asked for. */
    isTransfer,
    picking,
    correct: quantities.correct,
    isLineBusy: (lineId: string) => restoring.isPending || quantities.isBusy(lineId),
    isRestoring: restoring.isPending,
    restore: () => restoring.mutate(),
    isWaiting,
    isBusy: restoring.isPending || isWaiting,
    onceWritten,
    isPrinting,
    print: () => onceWritten(() => print(requisitions.map((row) => row.requisitionHeaderId))),
  };
}
