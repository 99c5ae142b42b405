import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useState } from 'react';
import { toPersianDigits } from '@/core/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { ORDER_MANDATORY_REASON } from '../campaigns/texts';
import { useSaleKind } from '../kinds';
import { AddLineSheet } from './AddLineSheet';
import { AllocationSheet, type AllocationTarget } from './AllocationSheet';
import { BulkAllocationSheet } from './BulkAllocationSheet';
import { ChangeCustomerSheet } from './customer/ChangeCustomerSheet';
import { CustomerHistorySheet } from './customer/CustomerHistorySheet';
import { ItemHistorySheet } from './lines/ItemHistorySheet';
import { LineEditSheet } from './lines/LineEditSheet';
import { PurchaseSheet } from './PurchaseSheet';
import { ProformaSheet } from './proforma/ProformaSheet';
import { purchasePresetOf } from './purchase';
import { useDeleteInvoice, useDeleteLine, useRefreshInvoice } from './queries';
import type { InvoiceLine, ItemHistoryTarget, QuickSearchItem } from './records';
import type { Invoice } from './useInvoice';

const TEXTS = {
  actions: (code: string) => `عملیات ${code}`,
  allocate: 'تخصیص از انبار',
  history: 'تاریخچه فروش',
  edit: 'ویرایش ردیف',
  deleteLine: (noun: string) => `حذف ${noun}`,
  deleteLineQuestion: (code: string, name: string) => `آیا از حذف ${code} ${name} اطمینان دارید؟`,
  deleteInvoice: 'حذف فاکتور',
  deleteInvoiceQuestion: (number: string) =>
    `فاکتور ${number} و همهٔ اقلامش حذف شود؟ این کار بازگشت‌پذیر نیست.`,
  confirmDelete: 'حذف',
} as const;

type SheetName =
  'add' | 'bulk' | 'changeCustomer' | 'customerHistory' | 'purchase' | 'proforma' | 'deleteInvoice';

/** What is open over an invoice. The sheets of a line can open over one of the invoice's own. */
export function useInvoiceSheets(invoice: Invoice) {
  const [open, show] = useState<SheetName | null>(null);
  const [edited, setEdited] = useState<InvoiceLine | null>(null);
  const [allocated, setAllocated] = useState<AllocationTarget | null>(null);
  const [deleted, setDeleted] = useState<InvoiceLine | null>(null);
  const [withActions, setWithActions] = useState<InvoiceLine | null>(null);
  const [history, setHistory] = useState<ItemHistoryTarget | null>(null);

  const allocate = (target: AllocationTarget) => {
    if (invoice.canAllocate) setAllocated(target);
  };
  return {
    open,
    edited,
    allocated,
    deleted,
    withActions,
    history,
    show,
    setEdited,
    setAllocated,
    setDeleted,
    setWithActions,
    setHistory,
    allocate,
    allocateLine: ({ orderDetailId, partNumber, itemDesc, qty, assignmentQty }: InvoiceLine) =>
      allocate({ orderDetailId, partNumber, itemDesc, qty: qty ?? 0, assignmentQty: assignmentQty ?? 0 }),
    deleteLine: (line: InvoiceLine) => {
      if (invoice.isMandatory(line)) showToast(ORDER_MANDATORY_REASON, 'warning');
      else setDeleted(line);
    },
    showHistoryOf: ({ itemNumber, partNumber, itemDesc }: InvoiceLine) =>
      setHistory({ partId: itemNumber ?? '', partNumber, productName: itemDesc }),
  };
}

type Sheets = ReturnType<typeof useInvoiceSheets>;
type InvoiceSheetsProps = { id: string; invoice: Invoice; sheets: Sheets };

export function InvoiceSheets({ id, invoice, sheets }: InvoiceSheetsProps) {
  const { service } = useSaleKind();
  const refresh = useRefreshInvoice(id);
  const { header, summary, lines } = invoice;
  const { open, show, edited, setEdited, history, setHistory } = sheets;
  const close = () => show(null);
  const editedLine = edited && (lines.find((line) => line.orderDetailId === edited.orderDetailId) ?? edited);

  const continueWith = (orderDetailId: string, item: QuickSearchItem, qty: number) => {
    close();
    const { partNumber, baseItemName } = item;
    if (service) setEdited(lineOfService(orderDetailId, item, qty));
    else {
      const itemDesc = item.itemDesc || baseItemName;
      sheets.allocate({ orderDetailId, partNumber, itemDesc, qty, assignmentQty: 0 });
    }
  };

  return (
    <>
      <AddLineSheet
        visible={open === 'add'}
        orderHeaderId={id}
        onClose={close}
        onAdded={continueWith}
        onHistory={({ ownerMarketSourceBaseItemId, partNumber, baseItemName }) =>
          setHistory({ partId: ownerMarketSourceBaseItemId ?? '', partNumber, productName: baseItemName })
        }
      />
      <LineEditSheet
        line={editedLine}
        orderHeaderId={id}
        basePrice={editedLine ? invoice.basePriceOf(editedLine) : undefined}
        canAllocate={invoice.canAllocate}
        onClose={() => setEdited(null)}
        onAllocate={(line) => {
          setEdited(null);
          sheets.allocateLine(line);
        }}
        onHistory={sheets.showHistoryOf}
      />
      <AllocationSheet
        target={sheets.allocated}
        orderHeaderId={id}
        onClose={() => sheets.setAllocated(null)}
      />
      <BulkAllocationSheet visible={open === 'bulk'} orderHeaderId={id} onClose={close} />
      <ItemHistorySheet
        target={history}
        ownerNetworkId={header?.ownerNetworkId}
        customerName={header?.fullName}
        onClose={() => setHistory(null)}
      />
      <ChangeCustomerSheet
        visible={open === 'changeCustomer'}
        orderHeaderId={id}
        currentOwnerNetworkId={header?.ownerNetworkId}
        onClose={close}
      />
      <CustomerHistorySheet visible={open === 'customerHistory'} orderHeaderId={id} onClose={close} />
      <PurchaseSheet
        // A pull order brings the purchase's first values, once its summary is known.
        key={`${id} ${summary?.orderOriginType ?? ''}`}
        visible={open === 'purchase'}
        orderHeaderId={id}
        preset={purchasePresetOf(summary)}
        onClose={close}
      />
      <ProformaSheet
        visible={open === 'proforma'}
        orderHeaderId={id}
        summary={summary}
        mobile={header?.tel ?? ''}
        onClose={close}
        onIssued={() => {
          close();
          void refresh();
        }}
      />
      <LineActionsSheet invoice={invoice} sheets={sheets} />
      <DeleteLineSheet id={id} line={sheets.deleted} onClose={() => sheets.setDeleted(null)} />
      <DeleteInvoiceSheet id={id} invoice={invoice} visible={open === 'deleteInvoice'} onClose={close} />
    </>
  );
}

/** Stands for a service that was just added, until the invoice's lines are read again. */
const lineOfService = (orderDetailId: string, item: QuickSearchItem, qty: number): InvoiceLine => ({
  orderDetailId,
  rowNumber: 0,
  itemNumber: item.ownerMarketSourceBaseItemId ?? '',
  partNumber: item.partNumber,
  itemDesc: item.baseItemName,
  qty,
  price: item.salePrice ?? 0,
  discount: 0,
});

function LineActionsSheet({ invoice, sheets }: Omit<InvoiceSheetsProps, 'id'>) {
  const { service, noun } = useSaleKind();
  const { withActions: line, setWithActions } = sheets;
  const close = () => setWithActions(null);
  const action = (name: string, title: string, run: (line: InvoiceLine) => void) => (
    <AppButton
      testID={`btn-line-action-${name}`}
      variant="secondary"
      title={title}
      onPress={() => {
        close();
        if (line) run(line);
      }}
    />
  );
  return (
    <BottomSheet
      visible={!!line}
      testID="sheet-line-actions"
      title={TEXTS.actions(toPersianDigits(line?.partNumber ?? ''))}
      onClose={close}
    >
      {!service &&
        !invoice.locked &&
        invoice.canAllocate &&
        action('allocate', TEXTS.allocate, sheets.allocateLine)}
      {action('history', TEXTS.history, sheets.showHistoryOf)}
      {!invoice.locked && action('edit', TEXTS.edit, sheets.setEdited)}
      {!invoice.locked && action('delete', TEXTS.deleteLine(noun), sheets.deleteLine)}
    </BottomSheet>
  );
}

type DeleteLineSheetProps = { id: string; line: InvoiceLine | null; onClose: () => void };

function DeleteLineSheet({ id, line, onClose }: DeleteLineSheetProps) {
  const { noun } = useSaleKind();
  const { isPending, mutate } = useDeleteLine(id);
  return (
    <ConfirmSheet
      visible={!!line}
      testID="sheet-delete-line"
      title={TEXTS.deleteLine(noun)}
      message={TEXTS.deleteLineQuestion(toPersianDigits(line?.partNumber ?? ''), line?.itemDesc ?? '')}
      confirmLabel={TEXTS.confirmDelete}
      busy={isPending}
      onConfirm={() => {
        if (line) mutate(line.orderDetailId, { onSuccess: onClose });
      }}
      onClose={onClose}
    />
  );
}

type DeleteInvoiceSheetProps = { id: string; invoice: Invoice; visible: boolean; onClose: () => void };

function DeleteInvoiceSheet({ id, invoice, visible, onClose }: DeleteInvoiceSheetProps) {
  const router = useRouter();
  const { basePath } = useSaleKind();
  const { isPending, isIdle, mutate } = useDeleteInvoice();
  const isOver = !isPending && !isIdle;
  // If something else was opened meanwhile, the invoice is left once the seller is back at it.
  useFocusEffect(
    useCallback(() => {
      if (isOver) router.dismissTo(basePath);
    }, [isOver, router, basePath]),
  );
  return (
    <ConfirmSheet
      visible={visible && !isOver}
      testID="sheet-delete-invoice"
      title={TEXTS.deleteInvoice}
      message={TEXTS.deleteInvoiceQuestion(toPersianDigits(invoice.poNo))}
      confirmLabel={TEXTS.confirmDelete}
      busy={isPending}
      onConfirm={() => mutate({ orderHeaderId: id, currentState: invoice.header?.orderState })}
      onClose={onClose}
    />
  );
}
