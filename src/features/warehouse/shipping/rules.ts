/*
 * Decides from a requisition row which actions a shipping screen offers and which sheet an action
 * opens. `shippingActionsOf` builds the groups; actions that need a sheet hand `show` a name with
 * the row, and the others call their handler directly. No state is kept here, so labels and sheets
 * follow the row that is passed in.
 */
import type { ShippingListKind } from '../requisitions/queries';
import type { RequisitionHeader } from '../requisitions/records';
import {
  canPrintDocument,
  hasBillNumber,
  hasPrintableDocument,
  isAwaitingInvoice,
  isReturnDocument,
} from '../requisitions/rules';
import type { ActionGroup } from '../sheets/ActionSheet';

/** The sheets of one requisition. */
export type OpenShippingSheet = {
  /**
   * Both the transport and the document action can end in `noInvoice`.
   */
  name: 'transport' | 'noInvoice' | 'invoicePrint' | 'returnPrint' | 'parcelLabel';
  row: RequisitionHeader;
};

/** Nothing is sent without its invoice. */
export const transportSheetOf = (row: RequisitionHeader): OpenShippingSheet => ({
  name: isAwaitingInvoice(row) ? 'noInvoice' : 'transport',
  row,
});

/**
 * The check for an invoice comes first. A sale with order 'o' and no invoice number gives
 * `noInvoice`, and with number 7 `invoicePrint`; if it has a return as well, it gives
 * `returnPrint`.
 */
export function documentSheetOf(row: RequisitionHeader): OpenShippingSheet {
  if (!canPrintDocument(row)) return { name: 'noInvoice', row };
  return { name: isReturnDocument(row) ? 'returnPrint' : 'invoicePrint', row };
}

export const transportLabelOf = ({ billOfLanding }: RequisitionHeader) =>
  hasBillNumber(billOfLanding) ? 'ویرایش بارنامه' : 'ثبت و ارسال بارنامه';

export const documentLabelOf = (row: RequisitionHeader) =>
  isReturnDocument(row) ? 'چاپ رسید بازگشتی' : 'چاپ فاکتور';

export const SHIPPING_TEXTS = {
  waybill: 'چاپ بارنامه',
  parcelLabel: 'برچسب بسته',
  packingList: 'فهرست محموله',
} as const;

type Handlers = {
  show: (sheet: OpenShippingSheet) => void;
  onViewItems: () => void;
  onWaybill: () => void;
  onPackingList: () => void;
};

/** What can be done with a requisition that waits for its bill of lading, or was sent. */
export function shippingActionsOf(
  row: RequisitionHeader,
  list: ShippingListKind,
  { show, onViewItems, onWaybill, onPackingList }: Handlers,
): ActionGroup[] {
  // Whether the action appears and which sheet it opens are separate questions: a sale without
  // invoice still shows it, and the press then tells why nothing can be printed. A transfer has no
  // such action.
  const documents: ActionGroup['actions'] = hasPrintableDocument(row)
    ? [
        {
          key: 'document',
          label: documentLabelOf(row),
          icon: 'file-document-outline',
          onPress: () => show(documentSheetOf(row)),
        },
      ]
    : [];
  const prints: ActionGroup['actions'] =
    list === 'history'
      ? [{ key: 'waybill', label: SHIPPING_TEXTS.waybill, icon: 'printer-outline', onPress: onWaybill }]
      : [
          {
            key: 'parcelLabel',
            label: SHIPPING_TEXTS.parcelLabel,
            icon: 'tag-outline',
            onPress: () => show({ name: 'parcelLabel', row }),
          },
          {
            key: 'packingList',
            label: SHIPPING_TEXTS.packingList,
            icon: 'clipboard-list-outline',
            onPress: onPackingList,
          },
        ];
  // For the history the list is empty, but its titled group is still returned below.
  const transport: ActionGroup['actions'] =
    list === 'history'
      ? []
      : [
          {
            key: 'transport',
            label: transportLabelOf(row),
            icon: hasBillNumber(row.billOfLanding) ? 'pencil-outline' : 'truck-fast-outline',
            onPress: () => show(transportSheetOf(row)),
          },
        ];
  // The tests compare the keys in this order, across all groups.
  return [
    {
      title: 'مشاهده',
      actions: [{ key: 'items', label: 'اقلام درخواست', icon: 'format-list-bulleted', onPress: onViewItems }],
    },
    { title: 'خروجی', actions: [...documents, ...prints] },
    { title: 'عملیات', actions: transport },
  ];
}

/** The service gives one address for every print of a return; this reads its page anew. */
export const freshAddressOf = (address: string | null, now = Date.now()): string | null =>
  address && `${address}${address.includes('?') ? '&' : '?'}_=${now}`;
