/*
 * Shows what can be done with one transfer of the list, and confirms its deletion. The sheet state
 * passed in decides which of the two steps is drawn; choosing to delete replaces the actions by
 * the confirmation for the same transfer. Viewing and editing both go to the transfer's own
 * screen.
 */
import { router } from 'expo-router';
import { sayDone } from '@/design/feedback/sayDone';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { type ActionGroup, ActionSheet } from '../sheets/ActionSheet';
import { transferRoute } from './paths';
import { useDeleteTransfer } from './queries';
import type { Transfer, TransferStatus } from './records';
import { deleteTransferMessageOf, transferTitleOf } from './rules';

const TEXTS = { delete: 'حذف حواله', deleted: (title: string) => `${title} حذف شد.` } as const;

/**
 * The transfer travels with the name of the step, so the confirmation needs no lookup in the list.
 */
export type OpenTransferSheet = { name: 'actions' | 'delete'; transfer: Transfer };

type TransferListSheetProps = {
  sheet: OpenTransferSheet;
  /**
   * Replaces the open sheet by another one; null closes it.
   */
  show: (sheet: OpenTransferSheet | null) => void;
  status: TransferStatus;
};

/** The sheet that is open over the transfers. */
export function TransferListSheet({ sheet, show, status }: TransferListSheetProps) {
  const close = () => show(null);
  const { transfer } = sheet;
  if (sheet.name === 'actions') {
    return (
      <ActionSheet
        testID="sheet-transfer-actions"
        title={transferTitleOf(transfer)}
        groups={actionsOf(transfer, status, () => show({ name: 'delete', transfer }))}
        onClose={close}
      />
    );
  }

  return <DeleteTransferSheet transfer={transfer} onClose={close} />;
}

/**
 * A component of its own, so that the deletion hook runs only while the confirmation is shown.
 */
function DeleteTransferSheet({ transfer, onClose }: { transfer: Transfer; onClose: () => void }) {
  const deletion = useDeleteTransfer();

  async function remove() {
    // If this rejects, the steps below are skipped: no success is told, the sheet is not closed
    // from here, and the rejection passes to ConfirmSheet, which called it.
    const result = await deletion.mutateAsync(transfer);
    sayDone(result, TEXTS.deleted(transferTitleOf(transfer)));
    onClose();
  }

  return (
    <ConfirmSheet
      testID="sheet-transfer-delete"
      title={TEXTS.delete}
      message={deleteTransferMessageOf(transfer)}
      confirmLabel={TEXTS.delete}
      onConfirm={remove}
      onClose={onClose}
    />
  );
}

/**
 * Final transfers can just be viewed. Drafts can be edited or deleted, where the deletion only
 * calls onDelete to ask first.
 */
function actionsOf(transfer: Transfer, status: TransferStatus, onDelete: () => void): ActionGroup[] {
  const open = () => router.push(transferRoute(transfer.transferBetweenWarehouseId));
  if (status === 'final') {
    return [
      {
        title: 'مشاهده',
        actions: [{ key: 'view', label: 'مشاهده', icon: 'eye-outline', onPress: open }],
      },
    ];
  }
  return [
    {
      title: 'مشاهده',
      actions: [{ key: 'edit', label: 'ویرایش حواله', icon: 'pencil-outline', onPress: open }],
    },
    {
      title: 'حذف',
      actions: [
        { key: 'delete', label: 'حذف حواله', icon: 'trash-can-outline', danger: true, onPress: onDelete },
      ],
    },
  ];
}
