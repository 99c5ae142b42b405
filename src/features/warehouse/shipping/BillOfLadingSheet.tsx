import { useState } from 'react';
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
import { TransportSheet } from './TransportSheet';
import type { ShippingWork } from './useShippingWork';
import { billOfLadingOf } from './writes';

type BillOfLadingSheetProps = { row: RequisitionHeader; work: ShippingWork; onClose: () => void };

/** Registers or changes a bill of lading. It shows once the stored freight of a sale was read. */
export function BillOfLadingSheet({ row, ...sheet }: BillOfLadingSheetProps) {
  const query = useRequisitionFreight(row.requisitionHeaderId, mayBeSale(row));
  // What is read later must not touch the open form.
  const [start, setStart] = useState<{ freight?: RequisitionFreight } | null>(null);
  if (!start && !query.isLoading) setStart({ freight: query.data });
  return start && <BillOfLadingForm row={row} freight={start.freight} {...sheet} />;
}

type BillOfLadingFormProps = BillOfLadingSheetProps & { freight: RequisitionFreight | undefined };

function BillOfLadingForm({ row, freight, work, onClose }: BillOfLadingFormProps) {
  const [stored] = useState(row);
  const isSale = isSaleRequisition(stored, freight);
  const initial = { ...transportValuesFromRow(stored), freight: freightValuesOf(freight) };

  const save = (thenPrint: boolean) => (values: TransportValues) =>
    void work.saveTransport(
      stored,
      { isSale, seen: billOfLadingOf(initial), typed: billOfLadingOf(values) },
      thenPrint,
    );

  return (
    <TransportSheet
      testID="sheet-transport"
      title={hasBillNumber(stored.billOfLanding) ? 'ویرایش اطلاعات باربری' : 'ثبت اطلاعات باربری'}
      subtitle={`درخواست ${formatCode(stored.factorId)}`}
      initial={initial}
      showShipping
      saleFreight={isSale}
      billRequired
      confirmLabel="ثبت"
      busy={work.isSaving || work.isPrintingShipping}
      onSubmit={save(false)}
      onSubmitAndPrint={save(true)}
      onClose={onClose}
    />
  );
}
