import { type Nesieh, saveNesieh } from '../api';
import { usePaymentChannel } from '../channel';
import { rowOf } from '../rules';
import { type OnPlanChanged, usePaymentWrite } from './sectionWrites';

/** Defers what is open of the cash share or of a credit period to a day, or takes that back. */
export function useDeferral(onChanged: OnPlanChanged) {
  const { channel } = usePaymentChannel();
  return usePaymentWrite({
    write: (nesieh: Nesieh) => saveNesieh(nesieh, channel),
    isDone(plan, { orderPaymentTermId, dueDate }) {
      const isOfCash = plan?.cash?.list?.some(({ orderPaymentId }) => orderPaymentId === orderPaymentTermId);
      const deferred = isOfCash ? plan?.cash : rowOf(plan, orderPaymentTermId);
      return !!deferred?.dueDate === !!dueDate;
    },
    onChanged,
  });
}
