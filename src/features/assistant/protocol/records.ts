/** The names and payloads are the chat service's own: what it sends goes back to it as it came. */

export type AssistantCapabilities = {
  /** The tools that the account may use; without any, the assistant is not offered. */
  tools: string[];
  /** Exactly true allows photo attachments. */
  attachments?: unknown;
};

export type ReadCode = { type: string; text: string };

/** A record of the business that a table or an answer leads to. */
export type RecordLink = {
  entity?: string | null;
  /** A page of the business's web panel. */
  page_path?: string | null;
  url?: string | null;
  reference_id?: string | null;
};

export type TableValue = string | number | null | undefined;
export type TableColumn = {
  key: string;
  label: string;
  /** "text", "money", "number" or "percent"; whatever else is a text. */
  type?: string | null;
};
export type TableRow = Record<string, unknown> & { _links?: Record<string, RecordLink> | null };
export type ChartSpec = {
  type?: string | null;
  types?: string[] | null;
  /** The column that names the categories. */
  x: string;
  series: { key: string; label: string }[];
};
export type StructuredTableData = {
  title?: string | null;
  columns: TableColumn[];
  rows: TableRow[];
  total?: Record<string, unknown> | null;
  total_label?: string | null;
  truncated?: boolean | null;
  note?: string | null;
  default_view?: string | null;
  chart?: ChartSpec | null;
  /** The tool that made the table. */
  tool?: string | null;
};

export type AssistantProduct = {
  product_id: string;
  /** The seller's item, a `marketSourceBaseItemId`. */
  msbi_id?: string | null;
  name: string;
  brand?: string | null;
  part_number?: string | null;
  /** The price, or the low end of a range. */
  unit_price_rial?: number | null;
  max_price_rial?: number | null;
  min_order_qty?: number | null;
  images?: string[] | null;
  coverImagePath?: string | null;
  prices?: { seller: string; price_rial?: number | null }[] | null;
  available_qty?: number | null;
};
export type ProductsResult = {
  items: AssistantProduct[];
  total_matches?: number | null;
  page?: number | null;
  pages?: number | null;
  /** The search behind the result; without it there are no further pages. */
  query?: string | null;
  price_columns?: { seller: string; own?: boolean | null }[] | null;
};

export type DashboardFigure = {
  label: string;
  value?: number | string | null;
  type?: string | null;
  sub?: string | null;
  tone?: string | null;
};
export type DashboardSection = {
  key: string;
  title?: string | null;
  /** "slow": its figures come later; "timeout": they do not come, and only the note shows. */
  status?: string | null;
  note?: string | null;
  cards?: DashboardFigure[] | null;
  compare_range?: string | null;
};
export type WelcomeDashboard = {
  greeting?: string | null;
  sections?: DashboardSection[] | null;
  periods?: { key: string; label: string }[] | null;
  period?: string | null;
  range?: string | null;
  /** The one section that a card is about. */
  section_key?: string | null;
};
export type DashboardSectionData = { section_key: string; section?: DashboardSection | null };

export type AssistantImage = {
  name?: string | null;
  url?: string | null;
  guide?: string | null;
  heading?: string | null;
  caption?: string | null;
};

export type ReadField = { value?: string | number | null; needs_review?: boolean | null };
export type ReadFields = Record<string, ReadField | null | undefined>;
export type ReceiptReading = {
  /** The number of the receipt on the photo, from 1. */
  index: number;
  kind?: string | null;
  attachment_id?: string | null;
  fields?: ReadFields | null;
  summary?: ReadFields | null;
  transactions?: ReadFields[] | null;
  missing?: string[] | null;
  /** Too blurred to read. */
  skipped?: boolean | null;
};

export type ConfirmLine = {
  name: string;
  part_number?: string | null;
  qty: number;
  unit_price_rial?: number | null;
  line_total_rial?: number | null;
  price_source?: string | null;
};
export type ConfirmPreview = {
  /** "purchase_order" or "receipt". */
  kind?: string | null;
  title?: string | null;
  channel?: string | null;
  stores?: { title?: string | null; lines?: ConfirmLine[] | null }[] | null;
  total_rial?: number | null;
  warnings?: string[] | null;
  outcome?: string | null;
  counterparty?: string | null;
  account?: string | null;
  number_label?: string | null;
  number?: string | null;
  date?: string | null;
  amount_rial?: number | null;
  description?: string | null;
};
export type ActionStatus = 'pending' | 'executing' | 'done' | 'failed' | 'cancelled' | 'expired';
/** What became of a confirmed or cancelled action. */
export type ActionDecision = {
  status: 'done' | 'failed' | 'cancelled';
  message?: string | null;
  orders?: { po_no?: string | number | null; order_header_id?: string | null }[] | null;
  receipt_no?: string | number | null;
  receipt_id?: string | null;
  /** Missing when the picture was not attached to the receipt. */
  image_name?: string | null;
};
export type ActionState = {
  status: ActionStatus;
  result?: Partial<ActionDecision> | null;
  error?: string | null;
};
export type ConfirmRequest = {
  action_id: string;
  expires_at?: string | null;
  state?: ActionState | null;
  preview: ConfirmPreview;
};

export type ChoicesPrompt = {
  question?: string | null;
  options: { value: string; label: string; message?: string | null }[];
};

export type QuestionOption = { id: string; label: string };
export type ReceiptQuestion = {
  field: string;
  label: string;
  /** "text", "date", "amount" or "choice"; whatever else is a text. */
  input?: string | null;
  question?: string | null;
  options?: QuestionOption[] | null;
  allow_text?: boolean | null;
  read_value?: string | number | null;
};
export type ReceiptQuestions = {
  title?: string | null;
  hint?: string | null;
  fields?: ReceiptQuestion[] | null;
};
/** Answers by the key of their field. */
export type ReceiptAnswers = Record<string, string>;

export type CartEvent = {
  /** "add", "set" or "remove"; whatever else adds. */
  action?: string | null;
  product: Omit<AssistantProduct, 'images' | 'prices'>;
  qty: number;
};

type EventData = {
  session: { session_id?: string | null };
  tool: { name?: string | null };
  delta: { text?: string | null };
  table: StructuredTableData;
  products: ProductsResult;
  dashboard: WelcomeDashboard;
  dashboard_section: DashboardSectionData;
  voucher: ReceiptReading;
  confirm: ConfirmRequest;
  choices: ChoicesPrompt;
  receipt_questions: ReceiptQuestions;
  help_images: { images?: AssistantImage[] | null };
  doc_images: { images?: AssistantImage[] | null };
  cart: CartEvent;
  done: object;
  error: { message?: string | null; reason?: string | null };
};
export type SseEventName = keyof EventData;
/**
 * One event of a streamed answer. Its data is only known to be JSON: whoever makes something of it checks what it
 * needs.
 */
export type SseEvent = { event: SseEventName; data: unknown };
export type DataOf<Name extends SseEventName> = EventData[Name];

export type AssistantHistoryMessage = {
  index: number;
  role: string;
  content?: string | null;
  created_at?: string | null;
  events?: { type: string; data?: unknown }[] | null;
};

export type ReceiptPrepareRequest = {
  sessionId: string | null;
  attachmentId: string;
  receiptIndex: number;
  number: string;
  date: string;
  /** The digits of the amount. */
  amountRial: string;
  counterparty?: string | null;
  account?: string | null;
};
export type ReceiptPrepareResult = {
  errors?: string[] | null;
  confirmation_required?: boolean | null;
  action_id?: string | null;
  expires_at?: string | null;
  preview?: ConfirmPreview | null;
  /** False means that a question follows. */
  complete?: boolean | null;
  field?: string | null;
  question?: string | null;
  options?: QuestionOption[] | null;
  missing?: string[] | null;
};

/** How a receipt photo is to be read. */
export type ReceiptKind = 'auto' | 'pos_voucher' | 'bank_transfer';
export type ReceiptAttachment = { attachment_id: string; barcodes?: ReadCode[] | null };

export type BarcodeDocument = {
  title?: string | null;
  number?: string | null;
  date?: string | null;
  issuer_name?: string | null;
  amount_text?: string | null;
  /** "valid", "draft" or "canceled". */
  status?: string | null;
  status_text?: string | null;
  can_navigate?: boolean | null;
  block_reason_text?: string | null;
  page_path?: string | null;
  document_id?: string | null;
};
export type BarcodeResult = {
  /** Empty when nothing was read. */
  codes: ReadCode[];
  products?: ProductsResult | null;
  document?: BarcodeDocument | null;
  message?: string | null;
};

export type FeedbackBody = {
  rating: 'like' | 'dislike';
  message_index?: number;
  reasons?: string[];
  comment?: string;
};
