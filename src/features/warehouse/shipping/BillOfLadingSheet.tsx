/*
 * Lets the user enter the transport data of a requisition, saves them and, if asked, prints the
 * waybill afterwards. An outer part waits for the freight and then mounts the form with a fixed
 * starting point. The form compares what was typed with what was seen at the start, so row and
 * freight must not change under it. Saving closes the sheet, a failure leaves it open.
 */
import { useState } from 'react';
import type { Edit } from '@/core/writes/kinds';
import { sayDone } from '@/design/feedback/sayDone';
import { formatCode } from '@/design/format/money';
import { type TransportValues, transportValuesFromRow } from '../requisitions/documents';
import {
  freightValuesOf,
  isSaleRequisition,
  mayBeSale,
  type RequisitionFreight,
} from '../requisitions/freight';
import { useRequisitionFreight } from '../requisitions/queries';
import type { RequisitionHeader } from '../requisitions/records';
import { hasBillNumber } from '../requisitions/rules';
import { useSaveBillOfLading } from './queries';
import { TransportSheet } from './TransportSheet';
import type { ShippingWork } from './useShippingWork';
import { billOfLadingOf } from './writes';

const savedText = (number: string) => `اطلاعات باربری درخواست ${number} ثبت شد.`;

type BillOfLadingSheetProps = { row: RequisitionHeader; work: ShippingWork; onClose: () => void };

/** Registers or changes a bill of lading. It shows once the stored freight of a sale was read. */
export function BillOfLadingSheet({ row, ...sheet }: BillOfLadingSheetProps) {
  // The second argument tells whether freight matters for this row at all, judged from the row
  // alone. The final answer, `isSale`, also needs the freight.
  const query = useRequisitionFreight(row.requisitionHeaderId, mayBeSale(row));
  // What is read later must not touch the open form.
  const [start, setStart] = useState<{ freight?: RequisitionFreight } | null>(null);
  // Set while rendering, which React allows for a component's own state: it renders again at once.
  // `!start` keeps this to a single time. The wrapping object matters: a read that ended without
  // data gives `{ freight: undefined }`, which still opens the form, while null means waiting.
  if (!start && !query.isLoading) setStart({ freight: query.data });
  return start && <BillOfLadingForm row={row} freight={start.freight} {...sheet} />;
}

type BillOfLadingFormProps = BillOfLadingSheetProps & { freight: RequisitionFreight | undefined };

function BillOfLadingForm({ row, freight, work, onClose }: BillOfLadingFormProps) {
  const saving = useSaveBillOfLading();
  // Keeps the row of the first render. A later list may bring a changed row, which must alter
  // neither the title nor what is saved and printed.
  const [stored] = useState(row);
  const number = formatCode(stored.factorId);
  const isSale = isSaleRequisition(stored, freight);

  async function save({ seen, typed }: Edit<TransportValues>) {
    // Both sides go through the same conversion, so they differ only where the user changed
    // something that is written.
    const waybill = { row: stored, isSale, seen: billOfLadingOf(seen), typed: billOfLadingOf(typed) };
    // The reason of a failure is told by a toast, and the sheet stays for another try.
    const result = await saving.mutateAsync(waybill).catch(() => null);
    if (!result) return false;
    sayDone(result, savedText(number));
    onClose();
    return true;
  }

  return (
    <TransportSheet
      testID="sheet-transport"
      title={hasBillNumber(stored.billOfLanding) ? 'ویرایش اطلاعات باربری' : 'ثبت اطلاعات باربری'}
      subtitle={`درخواست ${number}`}
      initial={{ ...transportValuesFromRow(stored), freight: freightValuesOf(freight) }}
      showShipping
      saleFreight={isSale}
      billRequired
      confirmLabel="ثبت"
      busy={saving.isPending || work.isPrintingShipping}
      onSubmit={(_, edit) => void save(edit)}
      onSubmitAndPrint={async (_, edit) => {
        // Prints only what was saved: `save` gives false on a failure. By now it has closed the
        // sheet, but `work` belongs to the owner and carries on.
        if (await save(edit)) await work.printWaybill(stored);
      }}
      onClose={onClose}
    />
  );
}
