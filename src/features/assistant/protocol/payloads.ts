import type {
  ActionDecision,
  AssistantImage,
  BarcodeResult,
  CartEvent,
  ChoicesPrompt,
  ConfirmRequest,
  DashboardSectionData,
  ProductsResult,
  ReceiptPrepareResult,
  ReceiptQuestions,
  ReceiptReading,
  StructuredTableData,
  WelcomeDashboard,
} from './records';

/**
 * The cards draw what the service sends as it comes, so its shape is looked at once, where it arrives: a list where a
 * text should stand would take the whole screen down. Fields that no card draws may hold anything.
 */
type Check = (value: unknown) => boolean;

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const isPlain: Check = (value) => value === null || typeof value !== 'object';
const isKey: Check = (value) => isPlain(value) && value !== undefined && value !== null && value !== '';
const isNumber: Check = Number.isFinite;

const listOf =
  (check: Check): Check =>
  (value) =>
    Array.isArray(value) && value.every(check);
const mapOf =
  (check: Check): Check =>
  (value) =>
    isRecord(value) && Object.values(value).every(check);
const maybe =
  (check: Check): Check =>
  (value) =>
    value === undefined || value === null || check(value);
const maybeList = (check: Check) => maybe(listOf(check));

/** `plain` names the texts, numbers and flags that may be missing. */
function record(plain: string, fields: Record<string, Check> = {}): Check {
  const names = plain.split(' ');
  const checks = Object.entries(fields);
  return (value) =>
    isRecord(value) &&
    names.every((name) => isPlain(value[name])) &&
    checks.every(([name, check]) => check(value[name]));
}

const links = maybe(mapOf(maybe(record('entity page_path url reference_id'))));
const hasPlainCells: Check = (row) =>
  isRecord(row) &&
  links(row._links) &&
  Object.entries(row).every(([key, cell]) => key === '_links' || isPlain(cell));

const product = record(
  'name brand part_number unit_price_rial max_price_rial min_order_qty msbi_id coverImagePath available_qty',
  { product_id: isKey, images: maybeList(isPlain), prices: maybeList(record('seller price_rial')) },
);
const products = record('total_matches page pages query', {
  items: listOf(product),
  price_columns: maybeList(record('seller own')),
});
const section = record('title status note compare_range', {
  key: isKey,
  cards: maybeList(record('label value type sub tone')),
});
const readFields = mapOf(maybe(record('value needs_review')));
const preview = record(
  'kind title channel total_rial outcome counterparty account number_label number date amount_rial description',
  {
    stores: maybeList(
      record('title', {
        lines: maybeList(record('name part_number qty unit_price_rial line_total_rial price_source')),
      }),
    ),
    warnings: maybeList(isPlain),
  },
);
const decision = record('message receipt_no receipt_id image_name', {
  orders: maybeList(record('po_no order_header_id')),
});
const options = maybeList(record('id label'));

const CHECKS = {
  table: record('title total_label truncated note default_view tool', {
    columns: listOf(record('label type', { key: isKey })),
    rows: listOf(hasPlainCells),
    total: maybe(hasPlainCells),
    chart: maybe(
      record('type x', { types: maybeList(isPlain), series: listOf(record('label', { key: isKey })) }),
    ),
  }),
  products,
  dashboard: record('greeting period range section_key', {
    sections: maybeList(section),
    periods: maybeList(record('label', { key: isKey })),
  }),
  dashboardSection: record('', { section_key: isKey, section: maybe(section) }),
  receipt: record('index kind attachment_id skipped', {
    fields: maybe(readFields),
    summary: maybe(readFields),
    transactions: maybeList(readFields),
    missing: maybeList(isPlain),
  }),
  confirm: record('expires_at', {
    action_id: isKey,
    preview,
    state: maybe(record('status error', { result: maybe(decision) })),
  }),
  decision: (value) => decision(value) && record('', { status: isKey })(value),
  choices: record('question', { options: listOf(record('message', { value: isKey, label: isKey })) }),
  questions: record('title hint', {
    fields: maybeList(record('label input question allow_text read_value', { field: isKey, options })),
  }),
  image: record('name url guide heading caption'),
  cart: record('action', {
    product: record('name part_number unit_price_rial min_order_qty msbi_id', { product_id: isKey }),
    qty: isNumber,
  }),
  prepared: record('confirmation_required action_id expires_at complete field question', {
    errors: maybeList(isPlain),
    preview: maybe(preview),
    options,
    missing: maybeList(isPlain),
  }),
  barcode: record('message', {
    codes: listOf(record('type text')),
    products: maybe(products),
    document: maybe(
      record(
        'title number date issuer_name amount_text status status_text can_navigate block_reason_text page_path document_id',
      ),
    ),
  }),
} as const satisfies Record<string, Check>;

type Payloads = {
  table: StructuredTableData;
  products: ProductsResult;
  dashboard: WelcomeDashboard;
  dashboardSection: DashboardSectionData;
  receipt: ReceiptReading;
  confirm: ConfirmRequest;
  decision: ActionDecision;
  choices: ChoicesPrompt;
  questions: ReceiptQuestions;
  image: AssistantImage;
  cart: CartEvent;
  prepared: ReceiptPrepareResult;
  barcode: BarcodeResult;
};

/** The payload, unless it is malformed. */
export const payloadOf = <Name extends keyof Payloads>(
  name: Name,
  data: unknown,
): Payloads[Name] | undefined => (CHECKS[name](data) ? (data as Payloads[Name]) : undefined);

/** For texts of an event that only the conversation reads. */
export const textField = (data: unknown, name: string): string | undefined => {
  const value = isRecord(data) ? data[name] : undefined;
  return typeof value === 'string' ? value : undefined;
};

export const listField = (data: unknown, name: string): unknown[] => {
  const value = isRecord(data) ? data[name] : undefined;
  return Array.isArray(value) ? value : [];
};
