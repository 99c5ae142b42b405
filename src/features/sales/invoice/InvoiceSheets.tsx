/*
 * Decides what is open over an invoice and draws it. `useInvoiceSheets` holds one sheet and, apart
 * from it, one sales history; `show` is the way in for all sheets and first lets typed fields be
 * stored where the sheet depends on them. `InvoiceSheets` turns that state into components and
 * keeps the few choices that outlive a sheet. The smaller components below link one sheet to the
 * next, such as a new line to its allocation, and carry out the deletions.
 */
import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useState } from 'react';
import { useSettledSearch } from '@/core/debounced';
import { toPersianDigits } from '@/core/text/digits';
import { finishTyping } from '@/core/writes/fields';
import type { RecordName } from '@/core/writes/late';
import { useOnceWritten } from '@/core/writes/useField';
import { isUnknown, WriteStopped } from '@/core/writes/write';
import { AppButton, type AppButtonVariant } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { ORDER_MANDATORY_REASON } from '../campaigns/texts';
import { useSaleKind } from '../kinds';
import { AddLineSheet, TYPING_PAUSE_MS } from './AddLineSheet';
import { AllocationSheet, type AllocationTarget } from './AllocationSheet';
import { BulkAllocationSheet } from './BulkAllocationSheet';
import { ChangeCustomerSheet } from './customer/ChangeCustomerSheet';
import { CustomerHistorySheet } from './customer/CustomerHistorySheet';
import { ItemHistorySheet } from './lines/ItemHistorySheet';
import { LineEditSheet } from './lines/LineEditSheet';
import { lineCells } from './lines/writes';
import { PurchaseSheet } from './PurchaseSheet';
import { DEFAULT_ISSUE, ProformaSheet } from './proforma/ProformaSheet';
import { purchasePresetOf } from './purchase';
import { useDeleteInvoice, useDeleteLine, useRefreshInvoice } from './queries';
import type { InvoiceLine, ItemHistoryTarget, QuickSearchItem } from './records';
import { deleteInvoiceBody } from './rules';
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

/**
 * `name` tells the members apart and brings along what each sheet needs. A `line` is the one from
 * the moment of opening and may have been read again since.
 */
export type InvoiceSheet =
  | {
      name: 'add' | 'bulk' | 'changeCustomer' | 'customerHistory' | 'purchase' | 'proforma' | 'deleteInvoice';
    }
  | { name: 'editLine' | 'lineActions' | 'deleteLine'; line: InvoiceLine }
  | { name: 'allocate'; target: AllocationTarget };

/** The fields that a sheet shows or moves on: what was typed there is stored before it opens. */
function recordsOf(id: string, sheet: InvoiceSheet): readonly RecordName[] {
  // One name for each editable cell of this line, so typing in another line does not hold the
  // sheet back.
  const cellsOf = (line: InvoiceLine) =>
    Object.values(lineCells).map(({ record }) => record({ orderHeaderId: id, line }));
  switch (sheet.name) {
    case 'editLine':
      return cellsOf(sheet.line);
    case 'allocate':
      return cellsOf(sheet.target);
    case 'bulk':
    case 'purchase':
    case 'deleteInvoice':
      // These take in the whole invoice, so they wait for the cells of every line, though not for
      // the overall discount.
      return [['invoice', id, 'line']];
    case 'proforma':
      // Wider than the lines: the overall discount counts too, as the proforma shows the sum after
      // it. If that discount is refused, the sheet stays shut.
      return [['invoice', id]];
    default:
      return [];
  }
}

/** What is open over an invoice. The sales history of an item can open over another sheet. */
export function useInvoiceSheets(id: string, invoice: Invoice) {
  const [sheet, setSheet] = useState<InvoiceSheet | null>(null);
  const { isWaiting, onceWritten } = useOnceWritten(['invoice', id]);
  // Not cleared once the sheet is open, so it means something only while `isWaiting` holds.
  const [wanted, setWanted] = useState<InvoiceSheet['name']>();
  // Opens, replaces or, with null, closes. A sheet opened over nothing or from a line's actions
  // first has its fields stored; any other change takes effect at once.
  function show(next: InvoiceSheet | null) {
    // What leads on from another sheet finds nothing typed.
    const isFirst = !sheet || sheet.name === 'lineActions';
    const records = next && isFirst ? recordsOf(id, next) : [];
    if (!next || !records.length) return setSheet(next);
    // Whoever opens a sheet has left the fields behind it.
    finishTyping(['invoice', id, 'line']);
    setWanted(next.name);
    // Another sheet may have been opened during the wait, and then it stays. If line `a` is still
    // being stored when `b` opens, the end of that write does not push `b` aside.
    onceWritten(() => setSheet((current) => current ?? next), records);
  }
  const [history, setHistory] = useState<ItemHistoryTarget | null>(null);

  // Without the right to allocate this closes whatever is open. After goods are added, the seller
  // is thus back at the invoice instead of at a sheet of no use.
  const allocate = (target: AllocationTarget) =>
    show(invoice.canAllocate ? { name: 'allocate', target } : null);
  return {
    sheet,
    show,
    /** The sheet that is about to open. */
    awaited: isWaiting ? wanted : undefined,
    close: () => show(null),
    history,
    setHistory,
    allocate,
    allocateLine: ({ orderDetailId, partNumber, itemDesc, qty, assignmentQty }: InvoiceLine) =>
      allocate({ orderDetailId, partNumber, itemDesc, qty: qty ?? 0, assignmentQty: assignmentQty ?? 0 }),
    // A mandatory item of a campaign is refused before any question is put, so the seller is not
    // asked to confirm what cannot be done.
    deleteLine(line: InvoiceLine) {
      if (invoice.isMandatory(line)) showToast(ORDER_MANDATORY_REASON, 'warning');
      else show({ name: 'deleteLine', line });
    },
    showHistoryOf: ({ itemNumber, partNumber, itemDesc }: InvoiceLine) =>
      setHistory({ partId: itemNumber ?? '', partNumber, productName: itemDesc }),
  };
}

export type InvoiceSheetsState = ReturnType<typeof useInvoiceSheets>;
type InvoiceSheetsProps = { id: string; invoice: Invoice; sheets: InvoiceSheetsState };

export function InvoiceSheets({ id, invoice, sheets }: InvoiceSheetsProps) {
  const leave = useLeaveForList();
  // These stay from one opening to the next.
  const itemSearch = useSettledSearch(TYPING_PAUSE_MS);
  const [issue, setIssue] = useState(DEFAULT_ISSUE);

  const { header, summary } = invoice;
  const { close, show, setHistory } = sheets;

  // Narrowing by `name` gives each branch its own `line` or `target`. A new member of
  // `InvoiceSheet` needs a branch here, and one in `recordsOf` if it shows typed fields.
  const sheetOf = (sheet: InvoiceSheet) => {
    switch (sheet.name) {
      case 'add':
        return <NewLine id={id} sheets={sheets} search={itemSearch} />;
      case 'editLine':
        return <LineEdit id={id} invoice={invoice} sheets={sheets} line={sheet.line} />;
      case 'lineActions':
        return <LineActionsSheet invoice={invoice} sheets={sheets} line={sheet.line} />;
      case 'deleteLine':
        return <DeleteLineSheet id={id} line={sheet.line} onClose={close} />;
      case 'allocate':
        return <AllocationSheet target={sheet.target} orderHeaderId={id} onClose={close} />;
      case 'bulk':
        return <BulkAllocationSheet orderHeaderId={id} onClose={close} />;
      case 'changeCustomer':
        return <ChangeCustomerSheet orderHeaderId={id} header={header} onClose={close} />;
      case 'customerHistory':
        return <CustomerHistorySheet orderHeaderId={id} onClose={close} />;
      case 'purchase':
        return <PurchaseSheet orderHeaderId={id} preset={purchasePresetOf(summary)} onClose={close} />;
      case 'proforma':
        // `onChoose` passes only what was changed; merging it into the current choices leaves the
        // others as they were.
        return (
          <ProformaSheet
            orderHeaderId={id}
            header={header}
            summary={summary}
            choices={issue}
            onChoose={(choice) => setIssue((current) => ({ ...current, ...choice }))}
            onClose={close}
          />
        );
      case 'deleteInvoice':
        return (
          <DeleteInvoiceSheet
            id={id}
            invoice={invoice}
            onClose={close}
            onOver={() => {
              // Closed at once, as the move to the list may have to wait until the screen has
              // focus.
              show(null);
              leave();
            }}
          />
        );
    }
  };

  // Two holders with separate state: closing the history leaves the sheet beneath it as it was.
  return (
    <>
      <SheetHolder sheet={sheets.sheet}>{sheetOf}</SheetHolder>
      <SheetHolder sheet={sheets.history}>
        {(target) => (
          <ItemHistorySheet
            target={target}
            ownerNetworkId={header?.ownerNetworkId}
            customerName={header?.fullName}
            onClose={() => setHistory(null)}
          />
        )}
      </SheetHolder>
    </>
  );
}

/** If something else was opened meanwhile, the invoice is left once the seller is back at it. */
function useLeaveForList() {
  const router = useRouter();
  const { basePath } = useSaleKind();
  // A flag instead of a direct move. The focus effect runs again when its callback changes, so
  // setting this leaves at once if the screen has focus; otherwise the effect runs at the next
  // focus.
  const [isOver, setOver] = useState(false);
  useFocusEffect(
    useCallback(() => {
      if (isOver) router.dismissTo(basePath);
    }, [isOver, router, basePath]),
  );
  return () => setOver(true);
}

type NewLineProps = { id: string; sheets: InvoiceSheetsState; search: ReturnType<typeof useSettledSearch> };

/** A new line goes on to what it lacks: goods to their allocation, a service to its price. */
function NewLine({ id, sheets, search }: NewLineProps) {
  const { service } = useSaleKind();
  const { close, show, allocate, setHistory } = sheets;
  return (
    <AddLineSheet
      orderHeaderId={id}
      search={search}
      onClose={close}
      onAdded={(orderDetailId, item, qty) => {
        const { partNumber, baseItemName } = item;
        // `||` and not `??`, so an empty description gives way to the base name as well.
        const itemDesc = item.itemDesc || baseItemName;
        // The sheet for adding is still the open one here, so `show` swaps it for the next without
        // waiting for fields.
        if (service) show({ name: 'editLine', line: lineOfService(orderDetailId, item, qty) });
        else allocate({ orderDetailId, partNumber, itemDesc, qty, assignmentQty: 0 });
      }}
      onHistory={({ ownerMarketSourceBaseItemId, partNumber, baseItemName }) =>
        setHistory({ partId: ownerMarketSourceBaseItemId ?? '', partNumber, productName: baseItemName })
      }
    />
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

type LineSheetProps = Omit<InvoiceSheetsProps, 'id'> & { line: InvoiceLine };

function LineEdit({ id, invoice, sheets, line: opened }: LineSheetProps & { id: string }) {
  // Follows the line through rereadings, so the sheet gets stored values and not those from its
  // opening. A service just added is not among the lines yet, and until it is, `opened` fills in
  // with row number 0 and the item's sale price.
  const line = invoice.lines.find(({ orderDetailId }) => orderDetailId === opened.orderDetailId) ?? opened;
  return (
    <LineEditSheet
      line={line}
      orderHeaderId={id}
      basePrice={invoice.basePriceOf(line)}
      canAllocate={invoice.canAllocate}
      onClose={sheets.close}
      onAllocate={() => sheets.allocateLine(line)}
      onHistory={() => sheets.showHistoryOf(line)}
    />
  );
}

function LineActionsSheet({ invoice, sheets, line }: LineSheetProps) {
  const { service, noun } = useSaleKind();
  const action = (name: string, title: string, run: () => void, variant: AppButtonVariant = 'secondary') => (
    <AppButton
      testID={`btn-line-action-${name}`}
      variant={variant}
      title={title}
      onPress={() => {
        // Must come before `run`. The sheet that follows is set with `current ?? next`, so with
        // the actions still in place it would never open.
        sheets.close();
        run();
      }}
    />
  );
  // On a locked invoice only the sales history is left. Allocation is offered for goods alone, and
  // only to those who may allocate.
  return (
    <BottomSheet
      visible
      testID="sheet-line-actions"
      title={TEXTS.actions(toPersianDigits(line.partNumber ?? ''))}
      onClose={sheets.close}
    >
      {!service &&
        !invoice.locked &&
        invoice.canAllocate &&
        action('allocate', TEXTS.allocate, () => sheets.allocateLine(line))}
      {action('history', TEXTS.history, () => sheets.showHistoryOf(line))}
      {!invoice.locked && action('edit', TEXTS.edit, () => sheets.show({ name: 'editLine', line }))}
      {!invoice.locked && action('delete', TEXTS.deleteLine(noun), () => sheets.deleteLine(line), 'danger')}
    </BottomSheet>
  );
}

type DeleteLineSheetProps = { id: string; line: InvoiceLine; onClose: () => void };

function DeleteLineSheet({ id, line, onClose }: DeleteLineSheetProps) {
  const { noun } = useSaleKind();
  const { mutateAsync: remove } = useDeleteLine(id);
  return (
    <ConfirmSheet
      testID="sheet-delete-line"
      title={TEXTS.deleteLine(noun)}
      message={TEXTS.deleteLineQuestion(toPersianDigits(line.partNumber ?? ''), line.itemDesc ?? '')}
      confirmLabel={TEXTS.confirmDelete}
      onConfirm={async () => {
        // If the removal fails, the error skips the close and the sheet stays open for another
        // try.
        await remove({ orderHeaderId: id, line });
        onClose();
      }}
      onClose={onClose}
    />
  );
}

type DeleteInvoiceSheetProps = {
  id: string;
  invoice: Invoice;
  onClose: () => void;
  /** The deletion has ended. */
  onOver: () => void;
};

function DeleteInvoiceSheet({ id, invoice, onClose, onOver }: DeleteInvoiceSheetProps) {
  const { mutateAsync: remove } = useDeleteInvoice();
  const refresh = useRefreshInvoice(id);
  // `useState` takes its argument at the first render only, so this stays the invoice the seller
  // was asked about. If two lines stood there and a colleague adds a third, `seen` still holds
  // two, and the deletion can notice the difference.
  const [{ header, linesQuery }] = useState(invoice);
  return (
    <ConfirmSheet
      testID="sheet-delete-invoice"
      title={TEXTS.deleteInvoice}
      message={TEXTS.deleteInvoiceQuestion(toPersianDigits(invoice.poNo))}
      confirmLabel={TEXTS.confirmDelete}
      onConfirm={async () => {
        // `seen` goes along so that the deletion can stop when the invoice no longer matches it.
        await remove({
          body: deleteInvoiceBody(id, header?.orderState),
          seen: { header, lines: linesQuery.data?.rows },
        }).catch((error) => {
          // Here the seller reads why, and decides. Of any other failure the service client tells; the list shows what stands.
          if (!(error instanceof WriteStopped) || isUnknown(error)) return;
          // Brings the colleague's change into the list behind the sheet. It isn't awaited, so the
          // reason shows without delay, and the rethrown error keeps `onOver` from running.
          void refresh();
          throw error;
        });
        // Reached after a success, but also after failures that were swallowed above, including a
        // stop whose outcome is unknown. Being here is no proof that the invoice was deleted.
        onOver();
      }}
      onClose={onClose}
    />
  );
}
