import type { ColumnMeta } from '@/frame/tables/columns';

/** A payment of a returned proforma, in the older form. Fields that are not named here go back as they came. */
export type LegacyPaymentRow = {
  orderPaymentId: string;
  title?: string | null;
  amount?: number | string | null;
  /** A text for display. */
  paymentDate?: string | null;
  /** The number of the payment's document. */
  trackingNumber?: string | null;
  imageName?: string | null;
  [field: string]: unknown;
};

/** `dirty` marks a row whose number or picture was changed; it is never sent. */
export type EditedPaymentRow = LegacyPaymentRow & { dirty?: boolean };

export type CorrectedField = 'trackingNumber' | 'imageName';
/** What a buyer has typed of payments, by `orderPaymentId`. */
export type Corrections = Readonly<Record<string, Partial<Record<CorrectedField, string | null>>>>;

/** A line with the columns that the server describes. */
export type ProformaItem = Readonly<Record<string, unknown>>;

export type ProformaItemList = { meta: ColumnMeta[]; rows: ProformaItem[] };
