import type { QueryClient, QueryKey } from '@tanstack/react-query';
import { toPersianDigits } from '@/core/text/digits';
import type { FieldKind } from '@/core/writes/field';
import { updateItemQty } from '../api';
import type { RequisitionDetail, RequisitionHeader } from '../records';
import { requisitionRecord } from '../standing';

export type CountedLine = {
  row: RequisitionHeader;
  line: Pick<RequisitionDetail, 'requisitionDetailId' | 'partNumber' | 'itemName' | 'qty'>;
};

/** How much of a line was collected or received. The service may accept less than was asked for. */
export const lineQuantity = (
  title: string,
  readLines: (row: RequisitionHeader) => Promise<readonly RequisitionDetail[]>,
): FieldKind<CountedLine, number, RequisitionDetail> => ({
  record: ({ row, line }) =>
    requisitionRecord(row.requisitionHeaderId, 'line', line.requisitionDetailId, 'qty'),
  nameOf: ({ line }) => toPersianDigits(`${title} «${line.partNumber || line.itemName || ''}»`),
  read: async ({ row, line }) =>
    (await readLines(row)).find((one) => one.requisitionDetailId === line.requisitionDetailId),
  valueOf: ({ qty }) => qty ?? 0,
  send: (qty, { line }) => updateItemQty(line.requisitionDetailId, qty),
});

/** Brings an accepted quantity to the screens without reading the lines again. */
export function patchReadings<Data>(client: QueryClient, queryKey: QueryKey, patch: (data: Data) => Data) {
  // A reading on its way would put the old quantity back.
  const readAgain = () => client.invalidateQueries({ queryKey });
  for (const { promise } of client.getQueryCache().findAll({ queryKey, fetchStatus: 'fetching' })) {
    void promise?.then(readAgain, readAgain);
  }
  client.setQueriesData<Data>({ queryKey }, (data) => data && patch(data));
}

export const withQty = (
  lines: RequisitionDetail[],
  { requisitionDetailId: id }: CountedLine['line'],
  qty: number,
): RequisitionDetail[] =>
  lines.some((line) => line.requisitionDetailId === id)
    ? lines.map((line) => (line.requisitionDetailId === id ? { ...line, qty } : line))
    : lines;
