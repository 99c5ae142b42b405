import type { ConversationMessage } from '../conversation/records';
import type {
  AssistantImage,
  AssistantProduct,
  ChoicesPrompt,
  ConfirmRequest,
  ProductsResult,
  ReceiptAnswers,
  ReceiptQuestions,
  ReceiptReading,
  StructuredTableData,
  WelcomeDashboard,
} from '../protocol/records';

export const USER_ID = 'user';
export const ASSISTANT_ID = 'assistant';

export type CartNoteLine = {
  product_id: string;
  name: string;
  qty: number;
  unit_price_rial: number | null;
};

export type CardContent =
  | { kind: 'table'; table: StructuredTableData }
  | { kind: 'products'; products: ProductsResult }
  | { kind: 'dashboard'; dashboard: WelcomeDashboard }
  | { kind: 'help'; image: AssistantImage }
  | { kind: 'docImage'; image: AssistantImage }
  | { kind: 'receipt'; receipt: ReceiptReading }
  | { kind: 'confirm'; confirm: ConfirmRequest }
  | { kind: 'choices'; choices: ChoicesPrompt }
  | { kind: 'questions'; questions: ReceiptQuestions }
  /** Without `cart` when something was removed. */
  | { kind: 'note'; text: string; cart?: CartNoteLine };

/** What an answer shows besides its text. The id stays the same when the content is replaced. */
export type AssistantCard = { id: string } & CardContent;

export type CardsByMessage = ReadonlyMap<string, readonly AssistantCard[]>;

export type CartLine = {
  product_id: string;
  msbi_id: string | null;
  name: string;
  part_number: string | null;
  unit_price_rial: number | null;
  min_order_qty: number | null;
  qty: number;
};

/** What goes into the cart from a card. */
export type CartProduct = Pick<
  AssistantProduct,
  'product_id' | 'msbi_id' | 'name' | 'part_number' | 'unit_price_rial' | 'min_order_qty'
>;
export type CartItem = { product: CartProduct; qty: number };

/** What a conversation starts with. */
export type AssistantBoot = {
  sessionId: string | null;
  messages: ConversationMessage[];
  cards: CardsByMessage;
  /** Why what was said before is missing. */
  failure?: unknown;
};

export type AssistantCart = {
  lines: readonly CartLine[];
  /** Neither of the two rejects: the cart tells its failures itself. */
  add(product: CartProduct, qty: number): Promise<void>;
  /** Counts what the cart holds after the write. */
  addAll(items: readonly CartItem[]): Promise<{ added: number; already: number }>;
};

export type EarlierMessages = {
  /** Absent while nothing is missing. */
  failure: unknown;
  isReading: boolean;
  read(): Promise<void>;
};

export type AssistantChatState = {
  messages: readonly ConversationMessage[];
  cards: CardsByMessage;
  cart: AssistantCart;
  isStreaming: boolean;
  /** What the service is doing while it answers. */
  activity: string | null;
  /** Whole seconds until something can be sent again. */
  retrySeconds: number;
  canSend: boolean;
  getSessionId(): string | null;
  /** For what was said before and could not be read. */
  earlier: EarlierMessages;
  /** False when nothing could be sent: the caller keeps what was typed. */
  send(text: string, attachmentIds?: readonly string[], receiptAnswers?: ReceiptAnswers | null): boolean;
  /** Asks again what that failed answer was to answer. */
  retry(messageId: string): void;
  stop(): void;
  /** These three reject when the service fails; the card stays as it was. */
  pageProducts(messageId: string, cardIndex: number, page: number): Promise<void>;
  loadMoreProducts(messageId: string, cardIndex: number): Promise<void>;
  setDashboardPeriod(messageId: string, cardIndex: number, period: string): Promise<void>;
};
