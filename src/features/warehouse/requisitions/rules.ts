import type { StatusHistoryEntry } from '@/design/figures/StatusHistory';
import { formatCode } from '@/design/format/money';
import { REQUISITION_KIND, type RequisitionHeader, type RequisitionStateChangeRow } from './records';

export const isKind = (kindId: string | null | undefined, id: string): boolean =>
  !!kindId && kindId.toLowerCase() === id;

type Kinded = Pick<RequisitionHeader, 'requisitionKind'>;
export const isWarehouseTransfer = ({ requisitionKind }: Kinded) =>
  isKind(requisitionKind, REQUISITION_KIND.warehouseTransfer);
export const isInitialStock = ({ requisitionKind }: Kinded) =>
  isKind(requisitionKind, REQUISITION_KIND.initialStock);

/** "0" stands for nothing where somebody should have entered a text. */
export const isEntered = (text: string | number | null | undefined): boolean =>
  !['', '0'].includes(String(text ?? '').trim());

export const hasBillNumber = (billOfLanding: string | number | null | undefined): boolean =>
  isEntered(billOfLanding);

/** The province and the city that the goods go to. */
export const placeNameOf = ({ prev, city }: Pick<RequisitionHeader, 'prev' | 'city'>): string =>
  [prev, city].filter(Boolean).join('، ');

// The documents behind a requisition

type Documented = Pick<RequisitionHeader, 'orderHeaderId' | 'orderHeaderReturnId' | 'invoiceNo'>;

export const isReturnDocument = (row: Documented) => !!row.orderHeaderReturnId;
export const hasPrintableDocument = (row: Documented) => !!row.orderHeaderId || !!row.orderHeaderReturnId;
/** A sale whose invoice was not issued yet. */
export const isAwaitingInvoice = (row: Documented) => !!row.orderHeaderId && !row.invoiceNo;
export const canPrintDocument = (row: Documented) =>
  !!row.orderHeaderReturnId || (!!row.orderHeaderId && !!row.invoiceNo);

// Packed texts

/** One place of an item in a warehouse. */
type WarehouseLocation = { row: string; column: string; shelf: string };

/** Places stand between "|", their parts between "-". */
export const parseWarehouseLocations = (text: string | null | undefined): WarehouseLocation[] =>
  (text ?? '')
    .split('|')
    .map((place) => place.trim())
    .filter(Boolean)
    .map((place) => {
      const [row = '', column = '', shelf = ''] = place.split('-');
      return { row, column, shelf };
    });

export const warehouseLocationLabel = ({ row, column, shelf }: WarehouseLocation): string =>
  `ردیف ${formatCode(row)}، ستون ${formatCode(column)}، قفسه ${formatCode(shelf)}`;

/** A warehouse that takes part in collecting, and how far it is. */
type CollectionWarehouse = { name: string; state: string | null };

/** Names stand between "،", each followed by its state in brackets. */
export const parseCollectionWarehouses = (text: string | null | undefined): CollectionWarehouse[] =>
  (text ?? '')
    .split('،')
    .map((entry) => entry.trim())
    .filter(Boolean)
    .map((entry) => {
      const [, name, state] = /^(.*\S)\s*\(([^()]*)\)$/s.exec(entry) ?? [];
      return name === undefined ? { name: entry, state: null } : { name, state: state?.trim() || null };
    });

/** The server writes the two words with a blank, a joiner or nothing between them. */
export const isCollecting = (state: string | null | undefined): boolean =>
  /جمع[\s\u200c]*آوری/.test(state ?? '');

// The history

export const historyEntriesOf = (rows: readonly RequisitionStateChangeRow[]): StatusHistoryEntry[] =>
  rows.map((row, index) => ({
    id: `${row.rowNumber ?? 'r'}-${index}`,
    stage: row.stage,
    fromState: row.fromState,
    toState: row.toState,
    date: row.changeDateStr,
    time: row.changeTimeStr,
    user: row.actorText || row.changeUserName,
    reference: row.referenceTitle,
    reason: row.reason,
  }));
