import type { ReactElement } from 'react';
import { SheetList } from '@/design/lists/SheetList';

/** Fewer are drawn as they are; more scroll by themselves, and only those in sight exist. */
const MOST_PLAIN = 30;

type BoundedRowsProps<Row> = {
  rows: readonly Row[];
  renderRow: (row: Row, index: number) => ReactElement;
  /** Stands under the last row. */
  footer?: ReactElement | null;
  tallest?: number;
};

/** The rows of a table in a card, however many there are. */
export function BoundedRows<Row>({ rows, renderRow, footer, tallest }: BoundedRowsProps<Row>) {
  if (rows.length <= MOST_PLAIN) {
    return (
      <>
        {rows.map(renderRow)}
        {footer}
      </>
    );
  }
  return (
    <SheetList
      data={rows}
      tallest={tallest}
      renderItem={({ item, index }) => renderRow(item, index)}
      ListFooterComponent={footer}
    />
  );
}
