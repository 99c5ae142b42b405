import { useState } from 'react';
import { ReasonSheet } from '@/design/sheets/ReasonSheet';
import type { Transfer, TransferItem } from '../records';
import { deleteItemMessageOf, deleteTransferMessageOf, finalizeMessageOf } from '../rules';
import { AddItemSheet } from './AddItemSheet';

/** What is asked about before it happens. */
export type TransferStep =
  { name: 'finalize' } | { name: 'delete' } | { name: 'deleteItem'; item: TransferItem };

export type OpenDetailSheet = { name: 'add' } | TransferStep;

const STEPS = {
  finalize: { title: 'صادر شدن حواله', confirm: 'نهایی‌کردن' },
  delete: { title: 'حذف حواله', confirm: 'حذف حواله' },
  deleteItem: { title: 'حذف کالا از حواله', confirm: 'حذف' },
} as const;

function messageOf(step: TransferStep, transfer: Transfer): string {
  switch (step.name) {
    case 'finalize':
      return finalizeMessageOf(transfer);
    case 'delete':
      return deleteTransferMessageOf(transfer);
    case 'deleteItem':
      return deleteItemMessageOf(transfer, step.item);
  }
}

type TransferDetailSheetProps = {
  sheet: OpenDetailSheet;
  transfer: Transfer;
  items: readonly TransferItem[] | undefined;
  busy: boolean;
  /** With the items that stood there when it was asked. */
  onConfirm: (step: TransferStep, seen: readonly TransferItem[] | undefined) => void;
  onClose: () => void;
};

/** The sheet that is open over a transfer. */
export function TransferDetailSheet({
  sheet,
  transfer,
  items,
  busy,
  onConfirm,
  onClose,
}: TransferDetailSheetProps) {
  const [seen] = useState(items);
  if (sheet.name === 'add') return <AddItemSheet transfer={transfer} items={items ?? []} onClose={onClose} />;
  const { title, confirm } = STEPS[sheet.name];
  return (
    <ReasonSheet
      testID="sheet-transfer-confirm"
      title={title}
      message={messageOf(sheet, transfer)}
      confirmLabel={confirm}
      busy={busy}
      onConfirm={() => onConfirm(sheet, seen)}
      onClose={onClose}
    />
  );
}
