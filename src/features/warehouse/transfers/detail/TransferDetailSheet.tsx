/*
 * Draws the sheet that is open over a transfer: the form that adds an item, or a question before
 * finalizing, deleting, or deleting one item. For a question, `sheet.name` picks the title, label
 * and variant from `STEPS` and the wording in `messageOf`. Confirming hands the step back to the
 * caller with the items remembered at opening.
 */
import { useState } from 'react';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import type { Transfer, TransferItem } from '../records';
import { deleteItemMessageOf, deleteTransferMessageOf, finalizeMessageOf, linesOfItem } from '../rules';
import { AddItemSheet } from './AddItemSheet';

/** What is asked about before it happens. */
export type TransferStep =
  { name: 'finalize' } | { name: 'delete' } | { name: 'deleteItem'; item: TransferItem };

export type OpenDetailSheet = { name: 'add' } | TransferStep;

const STEPS = {
  finalize: { title: 'صادر شدن حواله', confirm: 'نهایی‌کردن', variant: 'primary' },
  delete: { title: 'حذف حواله', confirm: 'حذف حواله', variant: 'danger' },
  deleteItem: { title: 'حذف کالا از حواله', confirm: 'حذف', variant: 'danger' },
} as const;

function messageOf(step: TransferStep, transfer: Transfer, items: readonly TransferItem[] = []): string {
  switch (step.name) {
    case 'finalize':
      return finalizeMessageOf(transfer);
    case 'delete':
      return deleteTransferMessageOf(transfer);
    case 'deleteItem':
      // Passes on how many lines the item has, for example 2 when it was entered twice.
      return deleteItemMessageOf(transfer, step.item, linesOfItem(items, step.item).length);
  }
}

type TransferDetailSheetProps = {
  sheet: OpenDetailSheet;
  transfer: Transfer;
  items: readonly TransferItem[] | undefined;
  /** Does it with the items that stood there when it was asked, and closes the sheet in the end. */
  onConfirm: (step: TransferStep, seen: readonly TransferItem[] | undefined) => Promise<void>;
  onClose: () => void;
};

/** The sheet that is open over a transfer. */
export function TransferDetailSheet({
  sheet,
  transfer,
  items,
  onConfirm,
  onClose,
}: TransferDetailSheetProps) {
  // `useState` keeps the items of the first render, so a refetch behind the open sheet changes
  // neither the question nor what is written after it.
  const [seen] = useState(items);
  // Has to return before the lookup below, as `STEPS` has no entry for 'add'. The form gets the
  // current items, not the remembered ones.
  if (sheet.name === 'add') return <AddItemSheet transfer={transfer} items={items ?? []} onClose={onClose} />;
  const { title, confirm, variant } = STEPS[sheet.name];
  return (
    <ConfirmSheet
      testID="sheet-transfer-confirm"
      title={title}
      message={messageOf(sheet, transfer, seen)}
      confirmLabel={confirm}
      variant={variant}
      onConfirm={() => onConfirm(sheet, seen)}
      onClose={onClose}
    />
  );
}
