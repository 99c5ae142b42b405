/*
 * Turns unknown data from the service into typed records by combining small readers. A reader
 * returns the value, converted where needed, or undefined when it cannot be used. The combinators
 * for lists, maps and records decide how far one bad value reaches: normally it is dropped or set
 * to null, but in what somebody confirms it refuses the whole record. Callers pick a reader by
 * name through payloadOf, and the input is copied, not changed.
 */
import { plainNumberText } from '@/core/text/numberText';
import type {
  ActionDecision,
  ActionState,
  AssistantHistoryMessage,
  AssistantImage,
  AssistantProduct,
  BarcodeDocument,
  BarcodeResult,
  CartEvent,
  ChartSpec,
  ChoicesPrompt,
  ConfirmLine,
  ConfirmPreview,
  ConfirmRequest,
  DashboardFigure,
  DashboardSection,
  DashboardSectionData,
  ProductsResult,
  QuestionOption,
  ReadCode,
  ReadField,
  ReceiptPrepareResult,
  ReceiptQuestion,
  ReceiptQuestions,
  ReceiptReading,
  RecordLink,
  StructuredTableData,
  TableColumn,
  TableRow,
  WelcomeDashboard,
} from './records';

/**
 * What the service sends is read once, where it arrives, into records that every card can draw: one odd field would
 * take the whole screen down, and from the history again at each start. Nothing comes of what cannot be shown.
 */
type Reader<Value> = (value: unknown) => Value | undefined;

type Fields = Record<string, unknown>;
/**
 * Arrays are objects too, and have to be kept out before fields are read by name.
 */
const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
/**
 * Absent and null both count as missing, which is allowed for optional fields. A value that is
 * present but unreadable is odd, and record treats the two differently.
 */
const isMissing = (value: unknown) => value === undefined || value === null;

/**
 * Empty text passes. A number such as 12 becomes "12"; NaN, booleans and objects give nothing.
 */
const text: Reader<string> = (value) => {
  if (typeof value === 'string') return value;
  return Number.isFinite(value) ? String(value) : undefined;
};
/**
 * For ids and names that must not be empty. The number 0 still passes, as "0".
 */
const key: Reader<string> = (value) => text(value) || undefined;
/**
 * Number() alone would turn "", null and [] into 0 and true into 1. The test for "" and the detour
 * through text keep these out, while a real 0 passes.
 */
const number: Reader<number> = (value) => {
  const digits = typeof value === 'string' ? plainNumberText(value) : value;
  return digits !== '' && text(digits) && Number.isFinite(Number(digits)) ? Number(digits) : undefined;
};
const flag: Reader<boolean> = (value) => (typeof value === 'boolean' ? value : undefined);
/** As it came: what shows it reads numbers and texts itself. */
const cell: Reader<string | number> = (value) => (typeof value === 'number' ? value : text(value));

/**
 * Covers odd values as well as missing ones, so a needed field read this way does not cost the
 * record.
 */
const or =
  <Value>(read: Reader<Value>, fallback: Value): Reader<Value> =>
  (value) =>
    read(value) ?? fallback;

/** Those that can be shown. */
const list =
  <Value>(read: Reader<Value>): Reader<Value[]> =>
  (value) => {
    // Unreadable entries become [] and vanish when flatMap flattens. It would also flatten the
    // result of a reader that returns an array, so such a reader must not be passed in.
    if (!Array.isArray(value)) return undefined;
    const sound = value.flatMap((each) => read(each) ?? []);
    // An empty list stays empty, but a list whose entries are all unreadable gives nothing. For
    // texts, ["a", {}] gives ["a"] and [{}] gives undefined.
    return sound.length || !value.length ? sound : undefined;
  };
/** All or none. */
const wholeList =
  <Value>(read: Reader<Value>): Reader<Value[]> =>
  (value) => {
    // Two entries of which one is readable compare as 1 and 2, so the list is refused. What is not
    // an array gives undefined either way.
    const sound = list(read)(value);
    return sound?.length === (value as unknown[] | undefined)?.length ? sound : undefined;
  };
const mapOf =
  <Value>(read: Reader<Value>): Reader<Record<string, Value>> =>
  (value) =>
    isRecord(value)
      ? Object.fromEntries(
          Object.entries(value).flatMap(([name, each]) => {
            // Only the odd entry is dropped, so the map can end up empty without being refused.
            const sound = read(each);
            return sound === undefined ? [] : [[name, sound]];
          }),
        )
      : undefined;

/**
 * These two types split the fields by whether undefined is allowed and demand a reader for each
 * one. A field added to a record type therefore does not compile until it is read here.
 */
type Needed<Value> = {
  [Name in keyof Value as undefined extends Value[Name] ? never : Name]: Reader<Value[Name]>;
};
type Optional<Value> = {
  [Name in keyof Value as undefined extends Value[Name] ? Name : never]-?: Reader<NonNullable<Value[Name]>>;
};

/** Without what is needed there is no record; an odd field besides is left out. Fields that no card draws stay. */
const record =
  <Value extends object>(
    needed: Needed<Value>,
    optional: Optional<Value>,
    { isWhole = false } = {},
  ): Reader<Value> =>
  (value) => {
    if (!isRecord(value)) return undefined;
    // Starts from a copy of everything, so fields without a reader remain as they came, unchecked.
    const sound: Fields = { ...value };
    for (const [name, read] of Object.entries<Reader<unknown>>({ ...needed, ...optional })) {
      const held = read(value[name]);
      const isOdd = held === undefined && !isMissing(value[name]);
      // A missing optional field is accepted even when isWhole is set; only a value that is there
      // and cannot be read ends the record.
      if ((held === undefined && name in needed) || (isWhole && isOdd)) return undefined;
      // With a number reader, "12" is stored as 12, an object becomes null, and an absent field
      // stays absent. The null tells an unreadable value from text that might otherwise be drawn.
      if (held !== undefined || isOdd) sound[name] = held ?? null;
    }
    return sound as Value;
  };
/** For what somebody is to confirm: none of it may be hidden. */
const whole = { isWhole: true };

export const NAMELESS = 'کالای بی‌نام';

const links = mapOf(record<RecordLink>({}, { entity: text, page_path: text, url: text, reference_id: text }));
/**
 * Only the links are checked here, as the cells that matter are not known until the columns have
 * been read.
 */
const row: Reader<TableRow> = (value) => {
  if (!isRecord(value)) return undefined;
  return isMissing(value._links)
    ? (value as TableRow)
    : ({ ...value, _links: links(value._links) ?? null } as TableRow);
};
const labelled = record<{ key: string; label: string }>({ key, label: or(text, '') }, {});
/**
 * First pass over a table: columns and rows are needed, while an odd chart or total becomes null
 * and leaves the table standing.
 */
const looseTable = record<StructuredTableData>(
  { columns: list(record<TableColumn>({ key, label: or(text, '') }, { type: text })), rows: list(row) },
  {
    title: text,
    total: row,
    total_label: text,
    truncated: flag,
    note: text,
    default_view: text,
    tool: text,
    chart: record<ChartSpec>({ x: text, series: list(labelled) }, { type: text, types: list(text) }),
  },
);
/**
 * Second pass, now that the names of the columns are known. In a column "qty" a cell holding an
 * object becomes null; cells that neither a column nor the chart names are left alone.
 */
const table: Reader<StructuredTableData> = (value) => {
  const loose = looseTable(value);
  if (!loose) return undefined;
  const { columns, chart, rows, total } = loose;
  // The chart may draw fields that have no column, so its series and its x count as well.
  const keys = [...columns, ...(chart?.series ?? [])].map((column) => column.key).concat(chart?.x ?? []);
  // Only rows with an odd cell are copied: tables can be long.
  const soundRow = (held: TableRow): TableRow => {
    // Missing cells are not odd and do not cause a copy.
    const odd = keys.filter((name) => !isMissing(held[name]) && cell(held[name]) === undefined);
    return odd.length ? { ...held, ...Object.fromEntries(odd.map((name) => [name, null])) } : held;
  };
  // The total row is held to the same columns; where there is none, its null or undefined stays.
  return { ...loose, rows: rows.map(soundRow), total: total && soundRow(total) };
};

/**
 * A product without an id is dropped from its list, while one without a name stays under the
 * general name. A numeric id such as 7 becomes "7".
 */
const product = record<AssistantProduct>(
  { product_id: key, name: or(key, NAMELESS) },
  {
    msbi_id: text,
    brand: text,
    part_number: text,
    unit_price_rial: number,
    max_price_rial: number,
    min_order_qty: number,
    images: list(text),
    coverImagePath: text,
    prices: list(
      record<{ seller: string; price_rial?: number | null }>({ seller: text }, { price_rial: number }),
    ),
    available_qty: number,
  },
);
/**
 * An empty result is valid, but if items came and none can be read, the whole result is refused.
 */
const products = record<ProductsResult>(
  { items: list(product) },
  {
    total_matches: number,
    page: number,
    pages: number,
    query: text,
    price_columns: list(record<{ seller: string; own?: boolean | null }>({ seller: text }, { own: flag })),
  },
);

const section = record<DashboardSection>(
  { key },
  {
    title: text,
    status: text,
    note: text,
    compare_range: text,
    cards: list(
      record<DashboardFigure>({ label: or(text, '') }, { value: cell, type: text, sub: text, tone: text }),
    ),
  },
);

const readFields = mapOf(record<ReadField>({}, { value: cell, needs_review: flag }));

/**
 * Being whole at every level, one unreadable price refuses its line, then the lines, the store,
 * the stores and at last the preview, so a total is not shown above lines that are incomplete. A
 * missing price is accepted, and an odd name is replaced by the general one.
 */
const preview = record<ConfirmPreview>(
  {},
  {
    kind: text,
    title: text,
    channel: text,
    stores: wholeList(
      record<NonNullable<ConfirmPreview['stores']>[number]>(
        {},
        {
          title: text,
          lines: wholeList(
            record<ConfirmLine>(
              { name: or(key, NAMELESS), qty: number },
              { part_number: text, unit_price_rial: number, line_total_rial: number, price_source: text },
              whole,
            ),
          ),
        },
        whole,
      ),
    ),
    total_rial: number,
    warnings: wholeList(text),
    outcome: text,
    counterparty: text,
    account: text,
    number_label: text,
    number: text,
    date: text,
    amount_rial: number,
    description: text,
  },
  whole,
);
/**
 * Shared by a fresh decision and by the result kept in an action's state. The status is added
 * separately, because the first needs it and the second may lack it.
 */
const decisionFields: Optional<ActionDecision> = {
  message: text,
  orders: list(
    record<NonNullable<ActionDecision['orders']>[number]>({}, { po_no: text, order_header_id: text }),
  ),
  receipt_no: text,
  receipt_id: text,
  image_name: text,
};
/**
 * The cast is for the compiler only: any text that is not empty passes, so a status outside the
 * type can reach the cards.
 */
const decisionStatus = key as Reader<ActionDecision['status']>;
const state = record<ActionState>(
  { status: key as Reader<ActionState['status']> },
  { result: record<Partial<ActionDecision>>({}, { ...decisionFields, status: decisionStatus }), error: text },
);

const options = list(record<QuestionOption>({ id: key, label: text }, {}));
/**
 * The quantity is needed, which is why the cart reader below sets it to 0 for a removal before
 * calling this.
 */
const cart = record<CartEvent>({ product, qty: number }, { action: text });
const code = record<ReadCode>({ type: or(text, ''), text }, {});

/**
 * The names here are the ones payloadOf accepts, and its result types follow from them. The
 * strictness differs by entry: an odd preview refuses a confirm, but in prepared it becomes null
 * and the errors and questions beside it survive. Where all fields are optional, as in dashboard,
 * even an empty object passes.
 */
const READERS = {
  table,
  products,
  dashboard: record<WelcomeDashboard>(
    {},
    {
      greeting: text,
      sections: list(section),
      periods: list(record<{ key: string; label: string }>({ key, label: text }, {})),
      period: text,
      range: text,
      section_key: text,
    },
  ),
  dashboardSection: record<DashboardSectionData>({ section_key: key }, { section }),
  receipt: record<ReceiptReading>(
    { index: or(number, 1) },
    {
      kind: text,
      attachment_id: text,
      fields: readFields,
      summary: readFields,
      transactions: list(readFields),
      missing: list(text),
      skipped: flag,
    },
  ),
  confirm: record<ConfirmRequest>({ action_id: key, preview }, { expires_at: text, state }, whole),
  decision: record<ActionDecision>({ status: decisionStatus }, decisionFields),
  choices: record<ChoicesPrompt>(
    {
      options: list(record<ChoicesPrompt['options'][number]>({ value: key, label: key }, { message: text })),
    },
    { question: text },
  ),
  questions: record<ReceiptQuestions>(
    {},
    {
      title: text,
      hint: text,
      fields: list(
        record<ReceiptQuestion>(
          { field: key, label: or(text, '') },
          { input: text, question: text, options, allow_text: flag, read_value: cell },
        ),
      ),
    },
  ),
  image: record<AssistantImage>({}, { name: text, url: text, guide: text, heading: text, caption: text }),
  /** Nobody counts what is taken out. */
  cart: (value: unknown) => cart(isRecord(value) && value.action === 'remove' ? { ...value, qty: 0 } : value),
  prepared: record<ReceiptPrepareResult>(
    {},
    {
      errors: list(text),
      confirmation_required: flag,
      action_id: text,
      expires_at: text,
      preview,
      complete: flag,
      field: text,
      question: text,
      options,
      missing: list(text),
    },
  ),
  codes: list(code),
  barcode: record<BarcodeResult>(
    { codes: list(code) },
    {
      products,
      document: record<BarcodeDocument>(
        {},
        {
          title: text,
          number: text,
          date: text,
          issuer_name: text,
          amount_text: text,
          status: text,
          status_text: text,
          can_navigate: flag,
          block_reason_text: text,
          page_path: text,
          document_id: text,
        },
      ),
      message: text,
    },
  ),
  history: list(
    record<AssistantHistoryMessage>(
      { index: number, role: text },
      {
        content: text,
        created_at: text,
        events: list(
          record<NonNullable<AssistantHistoryMessage['events']>[number]>(
            { type: text },
            { data: (value) => value ?? undefined },
          ),
        ),
      },
    ),
  ),
} as const;

/**
 * Includes undefined, so callers have to deal with a payload that could not be read.
 */
type Payload<Name extends keyof typeof READERS> = ReturnType<(typeof READERS)[Name]>;

/** The payload as a sound record; nothing when it cannot be shown. */
export const payloadOf = <Name extends keyof typeof READERS>(name: Name, data: unknown): Payload<Name> =>
  READERS[name](data) as Payload<Name>;

/** For texts of an event that only the conversation reads. */
export const textField = (data: unknown, name: string): string | undefined =>
  isRecord(data) ? text(data[name]) : undefined;

/**
 * The entries are handed over unread, and anything but an array gives an empty list, so callers
 * can loop without a check but must test each entry.
 */
export const listField = (data: unknown, name: string): unknown[] => {
  const value = isRecord(data) ? data[name] : undefined;
  return Array.isArray(value) ? value : [];
};
