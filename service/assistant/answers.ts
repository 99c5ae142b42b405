/**
 * Chooses an answer by the words of a message: the first of `TOPICS` whose words occur.
 *
 *     لنت ترمز داری؟ · ارزان‌ترین فیلتر روغن · مقایسه قیمت فیلتر روغن       products, or what each seller asks
 *     ۱۰ تا لنت ترمز سفارش بده · سبد را سفارش بده                           a purchase to confirm, or a choice before it
 *     ۳ تا لنت ترمز به سبد اضافه کن · از سبد حذف کن                          a change of the cart
 *     a photo · بله، ثبت کن · گزارش سرجمع رسید                              receipts
 *     سه فاکتور آخر · اقلام فاکتور اولی · فروش · موجودی انبار · اعتبار        tables, some with a chart
 *     داشبورد · داشبورد فروش · خلاصه · راهنما · سند                          figures, text with tables and links, pictures
 */
import { toPersianDigits } from '../../src/core/text/digits';
import type { CartEvent, ReceiptAnswers } from '../../src/features/assistant/protocol/records';
import { snapOrderQty } from '../../src/features/buying/quantity/orderUnits';
import { devAnswer } from '../../src/fixtures/assistant';
import type { Books } from '../books';
import { soldOn } from '../books/accounts';
import { type CatalogItem, searchFormOf } from '../books/catalog';
import { jalaliDayOf } from '../orders/rows';
import type { Session } from '../state';
import { type Action, type Actions, requestOf } from './actions';
import { type Conversation, event, type Reply, type Wanted } from './conversations';
import { dashboardOf } from './dashboards';
import { documentAnswer, helpAnswer, summaryAnswer } from './explanations';
import {
  buyableBy,
  isOrdered,
  namesGoods,
  productOf,
  productsFor,
  quantityOf,
  searchItems,
} from './products';
import { type Channel, prepareCart, preparePurchase } from './purchases';
import { type Attachment, type Receipts, readingOf, SUMMARY_READING, wishesOf } from './receipts';
import {
  collectingTable,
  creditTable,
  itemsTable,
  numberOf,
  ordersTable,
  recentOrdersOf,
  salesTable,
  stockTable,
} from './tables';

/**
 * One message with all that is needed to answer it. The answering functions share `conversation`
 * and write to it what a later message may refer to: the last search, the listed orders, a
 * purchase awaiting its channel and the receipt in hand.
 */
export type Question = {
  text: string;
  session: Session;
  conversation: Conversation;
  attachments: readonly Attachment[];
  receiptAnswers: ReceiptAnswers | null;
  books: Books;
  actions: Actions;
  receipts: Receipts;
  attachmentOf: (id: string) => Attachment | undefined;
};

const MOST_CHOICES = 5;
const say = (text: string, more: Omit<Reply, 'text'> = {}): Reply => ({ text, ...more });

// Goods

function findProducts({ text, conversation, books, session }: Question): Reply {
  // "The cheapest" alone means the cheapest of what was found before.
  const query = namesGoods(text) ? text : `${text} ${conversation.search}`;
  // Only a text that names goods is remembered, not the joined query. Several vague messages in a
  // row are therefore each joined to the same search and do not pile up.
  conversation.search = namesGoods(text) ? text : conversation.search;
  const products = productsFor(books, session.business, query);
  return say(products.total_matches ? 'این کالاها را پیدا کردم.' : 'کالایی با این مشخصات پیدا نشد.', {
    tool: 'search_products',
    events: [event('products', products)],
  });
}

/** The goods that a message means, unless it leaves a choice. */
function meantGoods(
  { text, conversation, books, session }: Question,
  among: readonly CatalogItem[] = buyableBy(books, session.business),
): readonly CatalogItem[] {
  // A vague message is replaced by the remembered search here, not joined to it as in
  // `findProducts`, since words such as an order's verb say nothing of the goods. With neither
  // there is nothing to search for, and the result is empty.
  const query = namesGoods(text) ? text : conversation.search;
  const found = query ? searchItems(among, query) : [];
  // A search that finds nothing is not remembered, so the goods spoken of before remain the
  // subject.
  if (found.length) conversation.search = query;
  return found;
}

/**
 * Each option carries a complete request in words that `TOPICS` knows. Sent as a new message, it
 * needs no memory of the choice that was offered.
 */
function chooseGoods(found: readonly CatalogItem[], messageOf: (item: CatalogItem) => string): Reply {
  if (!found.length) return say('این کالا را نزد فروشنده‌های شما پیدا نکردم.');
  const options = found.slice(0, MOST_CHOICES).map((item) => ({
    value: item.marketSourceBaseItemId,
    label: `${item.title} · ${item.producer ?? ''} · ${item.partNumber ?? ''}`,
    message: messageOf(item),
  }));
  return { events: [event('choices', { question: 'کدام کالا را می‌خواهید؟', options })] };
}

const CHANNEL_QUESTION = 'این خرید را داخل شبکه انجام دهم یا از منبع بیرونی؟';

function offerPurchase(question: Question, wanted: readonly Wanted[], channel?: Channel): Reply {
  const { session, conversation, books, actions } = question;
  const isSeller = session.business.ownerTypeCode === 'seller';
  // A seller has to name a channel first, so the goods are kept until `answerTo` sees the reply.
  // In every other case the list is emptied, or a later mention of the network would start the
  // same purchase again.
  conversation.purchase = isSeller && !channel ? wanted : [];
  if (isSeller && !channel) return say(CHANNEL_QUESTION, { tool: 'prepare_purchase_order' });
  return askToConfirm(preparePurchase(books, actions, session, wanted, channel));
}

/**
 * Nothing is bought at this point: the event carries the action's id, its expiry and the preview,
 * and the work waits for a confirmation.
 */
const askToConfirm = (action: Action) =>
  say('پیش‌نمایش سفارش آماده است؛ آن را بررسی و تأیید کنید.', {
    tool: 'prepare_purchase_order',
    events: [event('confirm', requestOf(action))],
  });

/** Whoever shares no cart with a seller has a list on the phone, of which the service knows nothing. */
const CART_ON_PHONE =
  'سبد شما فقط روی گوشی است و من آن را نمی‌بینم. نام کالا و تعداد را بنویسید تا سفارش را آماده کنم.';

const EMPTY_CART = 'سبد شما خالی است.';

function orderCart({ books, actions, session }: Question): Reply {
  if (!session.business.cartSellerOwnerId) return say(CART_ON_PHONE);
  const cart = books.orders.cartOf(session.business);
  // Lines with a quantity of 0 do not count, so a cart holding only such lines is treated as
  // empty.
  if (!cart?.lines.some(({ qty }) => qty > 0)) return say(EMPTY_CART);
  return askToConfirm(prepareCart(books, actions, session, cart));
}

function order(question: Question): Reply {
  const { text } = question;
  // The word for cart means everything in it, so no goods are looked for in the text.
  if (searchFormOf(text).includes('سبد')) return orderCart(question);
  const found = meantGoods(question);
  // A missing quantity and a quantity of 0 both become 1; there is no order of nothing.
  const qty = quantityOf(text) || 1;
  const [item] = found;
  // Only a single match is ordered at once. None or several go to `chooseGoods`, whose messages
  // repeat the quantity: three pieces asked for are still three after the choice.
  if (item && found.length === 1) return offerPurchase(question, [{ item, qty }]);
  return chooseGoods(
    found,
    ({ title, partNumber }) => `${toPersianDigits(qty)} تا ${title} ${partNumber ?? ''} سفارش بده`,
  );
}

/** Proposes a change of the cart: the app writes it there, and tells what has come of it. */
const proposeChange = (text: string, action: CartEvent['action'], item: CatalogItem, qty: number) =>
  say(text, {
    tool: 'prepare_purchase_order',
    events: [event('cart', { action, product: productOf(item), qty })],
  });

/**
 * Gives undefined if the business shares no cart with a known seller. Callers then pass undefined
 * to `meantGoods`, whose default widens the search to all that the business can buy.
 */
const cartSellerOf = ({ books, session }: Question) =>
  books.goods.stores.find(({ masterOwnerId }) => masterOwnerId === session.business.cartSellerOwnerId);

function takeFromCart(question: Question): Reply {
  const { text, books, session } = question;
  const seller = cartSellerOf(question);
  const cart = books.orders.cartOf(session.business);
  // Lines with a quantity of 0 are dropped, so they can be neither the last line held nor a match.
  const held = cart?.lines.flatMap(({ item, qty }) => (qty ? item : [])) ?? [];
  if (seller && !namesGoods(text) && !held.length) return say(EMPTY_CART);
  // If no goods are named, the last line held in the shared cart is meant. Otherwise the search is
  // kept to what the cart holds, so a product that the seller offers in several forms need not be
  // asked about when only one is in the cart.
  const inCart = seller && !namesGoods(text) ? held.slice(-1) : meantGoods(question, held);
  // The phone may still be writing what was added, or keep the cart for itself.
  const found = inCart.length ? inCart : meantGoods(question, seller?.items);
  const [item] = found;
  if (!item) return say('این کالا در سبد شما نیست.');
  if (found.length > 1) {
    return chooseGoods(found, ({ title, partNumber }) => `${title} ${partNumber ?? ''} را از سبد حذف کن`);
  }
  return proposeChange(`«${item.title}» را از سبد حذف می‌کنم.`, 'remove', item, 0);
}

function changeCart(question: Question): Reply {
  const { text } = question;
  // Unlike in `order`, a 0 is kept here, because setting a quantity to 0 means removal and goes to
  // `takeFromCart`. Only a missing number becomes 1.
  const asked = quantityOf(text) ?? 1;
  if (/حذف|بردار/.test(text) || !asked) return takeFromCart(question);
  // With this word the number is the new total, and without it an addition: for a cart holding 2,
  // a 5 means 5 in the first case and 7 in the second.
  const isCount = text.includes('تعداد');
  const found = meantGoods(question, cartSellerOf(question)?.items);
  const [item] = found;
  if (!item || found.length > 1) {
    const count = `${toPersianDigits(asked)} تا`;
    return chooseGoods(found, ({ title, partNumber }) => {
      const name = `${title} ${partNumber ?? ''}`;
      return isCount ? `تعداد ${name} را در سبد ${count} کن` : `${count} ${name} به سبد اضافه کن`;
    });
  }
  // The quantity can be fitted to the order unit only once a single item is known, since the unit
  // depends on the item. The reply names the fitted number, while the choices above repeat the
  // number asked for.
  const qty = snapOrderQty(asked, item);
  const count = toPersianDigits(qty);
  return isCount
    ? proposeChange(`تعداد «${item.title}» را در سبد ${count} می‌کنم.`, 'set', item, qty)
    : proposeChange(`${count} عدد «${item.title}» را به سبد اضافه می‌کنم.`, 'add', item, qty);
}

// Receipts

function readReceipts({ attachments, conversation, books, session }: Question): Reply {
  const [first] = attachments;
  // Every attachment is read and shown, but only the first becomes the receipt that later messages
  // are about. Its answers start empty, so those given for an earlier receipt are not carried
  // over.
  if (first) conversation.receipt = { attachmentId: first.id, receiptIndex: 0, answers: {} };
  const customers = books.orders.customersOf(session.business);
  return say('رسید را خواندم. این رسید دریافت را ثبت کنم؟', {
    tool: 'prepare_receipt',
    events: attachments.map((attachment) => event('voucher', readingOf(attachment, customers))),
  });
}

function askForReceipt({ conversation, receipts, session, attachmentOf }: Question): Reply {
  const attachment = attachmentOf(conversation.receipt?.attachmentId ?? '');
  if (!attachment) return say('ابتدا عکس رسید را بفرستید.');
  // The answers given so far go along, so the questions are made with them at hand.
  const questions = receipts.questionsFor(session.business, attachment, conversation.receipt?.answers);
  return { tool: 'prepare_receipt', events: [event('receipt_questions', questions)] };
}

function takeAnswers(question: Question): Reply {
  const { receiptAnswers, conversation, receipts, session, attachmentOf } = question;
  const attachment = attachmentOf(conversation.receipt?.attachmentId ?? '');
  if (!attachment || !conversation.receipt) return say('ابتدا عکس رسید را بفرستید.');
  // New answers are laid over the old: the same key is replaced and the others stay. A receipt can
  // thus be completed over several messages.
  conversation.receipt.answers = { ...conversation.receipt.answers, ...receiptAnswers };
  const result = receipts.prepare(session, wishesOf(attachment, conversation.receipt.answers));
  // A confirmation is offered only if an action was really prepared. Otherwise the errors or the
  // open question are told, and the form is sent once more.
  if (result.action_id && result.preview) {
    const { action_id, expires_at, preview } = result;
    return say('پیش‌نمایش رسید آماده است؛ آن را بررسی و تأیید کنید.', {
      events: [event('confirm', { action_id, expires_at, preview })],
    });
  }
  // The attachment was found above, so `askForReceipt` returns its questions without a text of its
  // own, which would replace the one given here.
  return say(result.errors?.join('\n') ?? result.question ?? '', askForReceipt(question));
}

// Orders

const COUNTS = ['یک', 'دو', 'سه', 'چهار', 'پنج', 'شش', 'هفت', 'هشت', 'نه', 'ده'];
const FEW = 5;

/**
 * The first whole word that is a number above 0 and up to 100 wins, so a long invoice number is
 * passed over. Next come the number words: سه stands at index 2 and gives 3. If none occurs, -1 +
 * 1 is 0 and `FEW` applies.
 */
function countOf(text: string): number {
  const words = searchFormOf(text).split(/\s+/);
  const digits = words.map(Number).find((number) => number > 0 && number <= 100);
  return digits ?? (COUNTS.findIndex((word) => words.includes(word)) + 1 || FEW);
}

function listOrders({ text, conversation, books, session: { business } }: Question): Reply {
  // Kept so that a following message can ask for the items of the first one in this list.
  conversation.listed = recentOrdersOf(books, business).slice(0, countOf(text));
  return {
    tool: business.ownerTypeCode === 'seller' ? 'get_recent_orders' : 'get_my_purchase_orders',
    events: [event('table', ordersTable(conversation.listed, business))],
  };
}

function listItems({ text, conversation, books, session: { business } }: Question): Reply {
  const recent = recentOrdersOf(books, business);
  const wanted = searchFormOf(text);
  const isFirst = /اول/.test(wanted);
  // The first means the first of the list last shown, or of the recent orders if none was. A
  // number is compared with a space after it, so that order 12 is not found in a message about
  // 123; the space added to the text lets a number at its very end match too.
  const found = isFirst
    ? (conversation.listed[0] ?? recent[0])
    : recent.find((one) => `${wanted} `.includes(`${numberOf(one, business).toLowerCase()} `));
  if (found) return { tool: 'get_order_items', events: [event('table', itemsTable(found, business))] };
  const kind = business.ownerTypeCode === 'seller' ? 'فروش' : 'خرید';
  // Without a match, up to three orders are offered. Each message contains the order's number, by
  // which the comparison above finds it when it comes back.
  const options = recent.slice(0, 3).map((one) => {
    const number = numberOf(one, business);
    return {
      value: number,
      label: `${number} · ${kind} · ${jalaliDayOf(soldOn(one))} · ${one.lines.length} قلم`,
      message: `اقلام فاکتور ${number}`,
    };
  });
  return {
    tool: 'get_order_items',
    events: [event('choices', { question: 'اقلام کدام را می‌خواهید؟', options })],
  };
}

function showDashboard({ text, books, session: { business } }: Question): Reply {
  const whole = dashboardOf(books, business, { quick: true });
  // The word for dashboard is taken out first, so that it cannot itself be matched by a section's
  // title. What is left may name one section, and then only that one is shown.
  const named = whole.sections?.find(({ title }) => title && text.replace('داشبورد', '').includes(title));
  const dashboard = named ? { ...whole, sections: [named], section_key: named.key } : whole;
  // Sections still marked slow are sent as they are in the first event. Each is then computed by
  // itself and follows in an event of its own, tied to its place by `section_key`.
  const late = (dashboard.sections ?? []).filter(({ status }) => status === 'slow');
  return {
    tool: 'get_sales_performance',
    events: [
      event('dashboard', dashboard),
      ...late.map(({ key }) => {
        const [section] = dashboardOf(books, business, { section: key }).sections ?? [];
        return event('dashboard_section', { section_key: key, section });
      }),
    ],
  };
}

/**
 * Makes an answer out of a function that builds a table. The tool reported is the one named in the
 * table's data, with null turned into undefined.
 */
const table =
  (tableOf: typeof salesTable, text?: string) =>
  ({ books, session: { business } }: Question): Reply => {
    const data = tableOf(books, business);
    return { tool: data.tool ?? undefined, text, events: [event('table', data)] };
  };

/**
 * The same reply object is returned on every call, so whoever receives it must not alter it.
 */
const always = (reply: Reply) => () => reply;

/**
 * The order matters, because a message may match several rows and the first wins. A request for an
 * invoice's items also contains the word for invoice, so the items row has to precede the one
 * listing orders; likewise the sales dashboard has to be caught before plain sales. The cart row
 * needs its noun and one of the verbs, in either order. The sales pattern leaves out فروشنده, the
 * seller. The third entry is the tool a user must have; rows without one are open to all.
 */
const TOPICS: readonly (readonly [words: RegExp, answer: (question: Question) => Reply, tool?: string])[] = [
  [
    /سرجمع/,
    always({ tool: 'prepare_receipt', events: [event('voucher', SUMMARY_READING)] }),
    'prepare_receipt',
  ],
  [/ثبت کن|رسید/, askForReceipt, 'prepare_receipt'],
  [/سفارش بد|بخر/, order, 'prepare_purchase_order'],
  [/^(?=.*سبد).*(اضافه|بگذار|تعداد|حذف|بردار)/, changeCart, 'prepare_purchase_order'],
  [/اقلام/, listItems, 'get_order_items'],
  [/داشبورد/, showDashboard],
  [/راهنما/, always(helpAnswer)],
  [/خلاصه/, summaryAnswer],
  [/سند/, documentAnswer, 'search_shared_documents'],
  [/فاکتور|سفارش/, listOrders],
  [/حواله/, table(collectingTable), 'get_pending_requisitions'],
  [/اعتبار/, table(creditTable), 'get_my_credit_status'],
  [/انبار/, table(stockTable), 'get_warehouse_stock'],
  [/فروش(?!نده)/, table(salesTable), 'get_sales_performance'],
];

/**
 * Tries the most definite signs first: answers from the receipt form, then attachments, then a
 * channel for a waiting purchase, and only then the words of the text. Form answers or a photo
 * therefore decide the reply whatever the text says.
 */
export function answerTo(question: Question, tools: readonly string[]): Reply {
  const { text, conversation, attachments, receiptAnswers } = question;
  if (receiptAnswers) return takeAnswers(question);
  if (attachments.length) return readReceipts(question);
  // These words count as a channel only while a purchase is waiting; otherwise the message is
  // treated like any other. If both occur, the outside source wins.
  if (conversation.purchase.length && /شبکه|بیرونی/.test(text)) {
    return offerPurchase(question, conversation.purchase, text.includes('بیرونی') ? 'external' : 'network');
  }
  // This comes before `TOPICS`, so such a message leads to products even if it contains a topic's
  // word. Without the search tool it goes on to the topics.
  if (isOrdered(text) && tools.includes('search_products')) return findProducts(question);
  const [, answer, tool] = TOPICS.find(([words]) => words.test(text)) ?? [];
  // Checked before the answer is built, so a refused request prepares no action and leaves the
  // conversation as it was.
  if (tool && !tools.includes(tool)) return say('دسترسی این کار را ندارید.');
  if (answer) return answer(question);
  // With no topic matched, products are shown only if the message itself names goods and some are
  // found. A remembered search alone is not enough, or any unrelated remark would bring up the
  // last products again.
  return tools.includes('search_products') && meantGoods(question).length && namesGoods(text)
    ? findProducts(question)
    : say(devAnswer('').text);
}
