/** What was counted otherwise than expected in one operation of a warehouse. */
export type Discrepancy = {
  discrepancyId: string;
  discrepancyKind?: string | null;
  discrepancyKindDesc?: string | null;
  discrepancyStatusDesc?: string | null;
  detailCount?: number | null;
  /** Lines without a decision. */
  pendingDetailCount?: number | null;
  insertDate?: string | null;
};

export type DiscrepancyDetail = Omit<Discrepancy, 'discrepancyId'> & {
  reviewNotes?: string | null;
  rows: DiscrepancyLine[];
};

export type DiscrepancyLine = {
  discrepancyDetailId: string;
  partNumber?: string | null;
  baseItemName?: string | null;
  /** Read with `vehiclesFrom`. */
  vehicles?: unknown;
  expectedQty?: number | null;
  actualQty?: number | null;
  /** Below zero where something is missing. */
  difference?: number | null;
  reason?: string | null;
  reasonDesc?: string | null;
  reasonDescription?: string | null;
  detailStatusDesc?: string | null;
  isDecided?: boolean | null;
};

/** `isActioned`: decided on the server, or just now on this screen. */
export type ActionedLine = DiscrepancyLine & { isActioned: boolean };

export type DecisionKind = 'approveDetail' | 'rejectDetail' | 'approveMaster' | 'rejectMaster';

/** A decision about a line, or without `detailId` about the whole discrepancy. */
export type DiscrepancyDecision = {
  kind: DecisionKind;
  masterId: string;
  detailId?: string;
  /** What it is about, in the words of the confirmation. */
  label: string;
  discrepancyKind?: string | null;
  /** Of a whole discrepancy: others of its kind may wait too. */
  insertDate?: string | null;
  /** What it is about, as the user saw it when the decision was taken. */
  lines?: readonly DiscrepancyLine[];
};

export type ReasonBody = { reason: string; description: string | null };
