import type { ServerDate } from '@/design/format/dates';

/** What the report is narrowed to; null for all. */
export type FollowUpFilters = {
  fromDay: ServerDate | null;
  toDay: ServerDate | null;
  warehouseId: string | null;
  statusId: string | null;
  kindId: string | null;
  /** As it was typed. */
  discrepancyNo: string;
  /** Of the receipt or issue, as it was typed. */
  requisitionNo: string;
  /** The accounting document. */
  document: 'all' | 'with' | 'without';
  onlyWithPendingDetails: boolean;
};

type Numbered = number | string | null;

export type FollowUpRow = {
  discrepancyId: string;
  discrepancyNo?: Numbered;
  kindDesc?: string | null;
  statusDesc?: string | null;
  warehouseName?: string | null;
  insertDate?: string | null;
  updateDate?: string | null;
  /** Of the receipt or issue. */
  requisitionNo?: Numbered;
  sourceDocumentNo?: Numbered;
  referenceNo?: Numbered;
  /** Of the accounting document. */
  documentNo?: Numbered;
  reviewNotes?: string | null;
  detailCount?: number | null;
  pendingDetailCount?: number | null;
  approvedDetailCount?: number | null;
  rejectedDetailCount?: number | null;
};

type FollowUpStatusCount = {
  statusId?: string | null;
  statusDesc?: string | null;
  count?: number | null;
};

export type FollowUpPage = {
  rows: FollowUpRow[];
  page: number;
  /** 0 where the server does not tell it. */
  pageSize: number;
  totalCount: number;
  byStatus: FollowUpStatusCount[];
};
