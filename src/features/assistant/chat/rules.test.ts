/*
 * Checks the rules of the chat that need neither a screen nor a service: cart lines, the shared
 * cart, stored conversations, dashboards and sample questions. Most cases build small plain
 * values, pass them through one or two functions and compare a short text or list made from the
 * result. The cart tests lean on `cartOf`, which itself goes through `addAllToCart`, so a fault
 * there shows up in many of them. History entries are turned into messages and cards separately,
 * and the two must meet under the same id.
 */
import type { AssistantHistoryMessage, CartEvent } from '../protocol/records';
import { settledCards, withDashboardSection } from './cards';
import { addAllToCart, addToCart, applyCartEvent, cartNoteFor, countAdded, undoOf } from './cartLines';
import { mergeSlowSections } from './dashboards';
import { cardsOf, entriesBefore, historyToMessages, textOf } from './history';
import type { AssistantCard, CartLine } from './records';
import { cartOfBasket, sharedBasketOf, sharedCartWritesOf, skippedLinesMessage } from './sharedCartRules';
import { starterPrompts } from './texts';

/**
 * The id doubles as the name, and `msbi_id` is derived from it: 'a' gives 'm-a', the key that the
 * undo test passes.
 */
const product = (id: string, min_order_qty?: number) => ({
  product_id: id,
  msbi_id: `m-${id}`,
  name: id,
  min_order_qty,
});
/**
 * Writes a cart as 'a:3 b:1', so a comparison also covers the order of the lines.
 */
const qtys = (lines: readonly CartLine[]) =>
  lines.map(({ product_id, qty }) => `${product_id}:${qty}`).join(' ');
const cartOf = (...items: [string, number][]) =>
  addAllToCart(
    [],
    items.map(([id, qty]) => ({ product: product(id), qty })),
  );

describe('the lines of the cart', () => {
  // Each case starts from a:3 b:1. Adding 2 of a gives 5, and adding 0 counts as 1, which gives 4.
  // A minimum of 6 lifts the 2 of c to 6, while setting a to 0 takes its line out. An unknown
  // action adds, so b goes from 1 to 2.
  test.each<[string, Partial<CartEvent>, string]>([
    ['add', { product: product('a'), qty: 2 }, 'a:5 b:1'],
    ['add', { product: product('a'), qty: 0 }, 'a:4 b:1'],
    ['add', { product: product('c', 6), qty: 2 }, 'a:3 b:1 c:6'],
    ['set', { product: product('a', 4), qty: 2 }, 'a:4 b:1'],
    ['set', { product: product('a'), qty: 0 }, 'b:1'],
    ['set', { product: product('c'), qty: 2 }, 'a:3 b:1 c:2'],
    ['remove', { product: product('a'), qty: 0 }, 'b:1'],
    ['whatever', { product: product('b'), qty: 1 }, 'a:3 b:2'],
  ])('%s %j', (action, event, lines) => {
    expect(qtys(applyCartEvent(cartOf(['a', 3], ['b', 1]), { action, ...event } as CartEvent))).toBe(lines);
  });

  test('what is added together counts each product once, and only what has arrived', () => {
    // A basket may list goods that are not ordered.
    const before = cartOf(['a', 1], ['c', 1]).map((line, index) => (index ? { ...line, qty: 0 } : line));
    // b stands here twice but ends at 1, a stays at 1, and c goes from 0 to 1. So two lines change
    // and `added` is 2. Where the cart has not changed, `added` is 0 while `already` remains 2.
    const items = ['a', 'b', 'b', 'c'].map((id) => ({ product: product(id), qty: 1 }));
    const after = addAllToCart(before, items);
    expect(qtys(after)).toBe('a:1 b:1 c:1');
    expect(countAdded({ before, after }, items)).toEqual({ added: 2, already: 2 });
    expect(countAdded({ before, after: before }, items)).toEqual({ added: 0, already: 2 });
  });

  // The columns are the cart before the change, after it and now, then what undoing leaves. Going
  // from 1 to 3 added 2, so of the present 4 there remain 2. A removed line comes back at the end
  // with its 3, and a line that has gone since does not return.
  test.each<[string, [string, number][], [string, number][], [string, number][], string]>([
    ['an addition', [['a', 1]], [['a', 3]], [['a', 4]], 'a:2'],
    [
      'a new line',
      [],
      [['a', 3]],
      [
        ['a', 3],
        ['b', 1],
      ],
      'b:1',
    ],
    ['a removal', [['a', 3]], [], [['b', 1]], 'b:1 a:3'],
    ['a new line that has gone since', [], [['a', 3]], [], ''],
  ])('undoes %s, and nothing else', (_, before, after, now, lines) => {
    expect(qtys(undoOf({ before: cartOf(...before), after: cartOf(...after) }, 'm-a')(cartOf(...now)))).toBe(
      lines,
    );
  });

  test('the notes write their numbers in Persian', () => {
    // All three get the quantity 12, but the note of a removal leaves it out.
    const notes = ['add', 'set', 'remove'].map((action) =>
      cartNoteFor({ action, product: product('لنت'), qty: 12 }),
    );
    expect(notes).toEqual(['۱۲ عدد لنت به سبد اضافه شد.', 'تعداد لنت در سبد ۱۲ شد.', 'لنت از سبد حذف شد.']);
  });
});

describe('the shared cart', () => {
  // Rows 1 and 3 hold the same goods and become one line of 2 + 3 = 5. The last row has neither id
  // and still gets a line, named by its item number.
  const rows = [
    { orderDetailId: '1', msbiId: 'm-a', baseItemId: 'a', qty: 2 },
    { orderDetailId: '2', msbiId: 'm-b', baseItemId: 'b', qty: 1 },
    { orderDetailId: '3', msbiId: 'm-a', baseItemId: 'a', qty: 3 },
    { orderDetailId: '4', itemNumber: 'no item', qty: 1 },
  ];
  const cart = cartOfBasket(rows);
  const writesOf = (lines: readonly CartLine[]) => {
    const { removed, changed, added, skipped } = sharedCartWritesOf(rows, lines);
    return [
      removed.map((row) => row.orderDetailId),
      changed.map(({ row, qty }) => [row.orderDetailId, qty]),
      added.map(({ msbi_id, qty }) => [msbi_id, qty]),
      skipped.length,
    ];
  };

  test('writes only what a change has touched', () => {
    expect(qtys(cart)).toBe('a:5 b:1 no item:1');
    // A cart without changes must write nothing, also for the row without ids.
    expect(writesOf(cart)).toEqual([[], [], [], 0]);
    // One more makes 6: row 3 takes it and goes from 3 to 4, while row 1 keeps its 2.
    expect(writesOf(addToCart(cart, product('a'), 1))).toEqual([[], [['3', 4]], [], 0]);
    // From 5 down to 1 the later row goes first: row 3 is removed whole, and row 1 drops from 2 to
    // 1.
    expect(writesOf(applyCartEvent(cart, { action: 'set', product: product('a'), qty: 1 }))).toEqual([
      ['3'],
      [['1', 1]],
      [],
      0,
    ]);
    // Sorting makes this ['1', '3'], which is the order expected of the removals.
    expect(writesOf(applyCartEvent(cart, { action: 'remove', product: product('a'), qty: 0 }))).toEqual([
      ['3', '1'].sort(),
      [],
      [],
      0,
    ]);
    // c has an `msbi_id` and can be added to the basket; d has none, so it is counted as skipped.
    const more = addToCart(addToCart(cart, product('c'), 2), { product_id: 'd', name: 'd' }, 1);
    expect(writesOf(more)).toEqual([[], [], [['m-c', 2]], 1]);
  });

  test('mirrors the newest basket that was not sent back', () => {
    // The rejected basket is newer than 'new' but does not count, and neither does the one of
    // another store.
    const baskets = [
      { orderHeaderId: 'old', storeId: 's', insertDate: '2026-01-01' },
      { orderHeaderId: 'new', storeId: 's', insertDate: '2026-02-01' },
      { orderHeaderId: 'rejected', storeId: 's', insertDate: '2026-03-01', isRejected: true },
      { orderHeaderId: 'other', storeId: 'o', insertDate: '2026-03-01' },
    ];
    expect(sharedBasketOf(baskets, 's')?.orderHeaderId).toBe('new');
    expect(sharedBasketOf(baskets, 'x')).toBeUndefined();
  });

  test('names one skipped product and counts several', () => {
    const [first, second] = cartOf(['لنت', 1], ['b', 1]);
    expect(skippedLinesMessage([])).toBeNull();
    expect(skippedLinesMessage([first!])).toContain('«لنت»');
    expect(skippedLinesMessage([first!, second!])).toContain('۲ کالا');
  });
});

describe('a stored conversation', () => {
  // The name of the tool matters: the text stays beside a table only because of the tool given in
  // that case.
  const table = (tool?: string) => ({ type: 'table', data: { columns: [], rows: [], tool } });
  const products = { type: 'products', data: { items: [] } };
  const images = { type: 'doc_images', data: { images: [{ url: 'a' }] } };
  const choices = (count: number) => ({
    type: 'choices',
    data: { options: Array.from({ length: count }, (_, index) => ({ value: String(index), label: 'x' })) },
  });

  // Each case lists what differs from a plain answer, the text expected, and the kinds of its
  // cards. Null stands for no message at all, whereas '' is a message whose text has given way to
  // a card.
  test.each<[string, Partial<AssistantHistoryMessage>, string | null, string[]]>([
    ['gives way to its card', { events: [products] }, '', ['products']],
    [
      'stays beside a picture of its source',
      { events: [products, images] },
      'text',
      ['products', 'docImage'],
    ],
    [
      'stays beside the table of a document',
      { events: [table('search_shared_documents')] },
      'text',
      ['table'],
    ],
    ['stays when its card cannot be drawn', { events: [{ type: 'products', data: {} }] }, 'text', []],
    ['stays when there is nothing to choose', { events: [choices(1)] }, 'text', []],
    ['shows no notes', { events: [{ type: 'cart', data: {} }] }, 'text', []],
    ['is left out when it is blank', { content: ' ', events: [] }, null, []],
    ['is left out when it is a blank question', { role: 'user', content: '', events: [products] }, null, []],
  ])('an answer %s', (_, entry, text, kinds) => {
    const history = [{ index: 7, role: 'assistant', content: 'text', created_at: 'now', ...entry }];
    const [message] = historyToMessages(history);
    expect(message ? textOf(message) : null).toBe(text);
    // The id comes from the index 7 of the entry, and the cards are looked up by the same id
    // below.
    if (message) expect(message).toMatchObject({ id: 'history-7', status: 'complete' });
    expect((cardsOf(history).get('history-7') ?? []).map(({ kind }) => kind)).toEqual(kinds);
  });
});

test.each([
  ['nothing was asked since', [], 'a b'],
  ['all that was asked has arrived', ['b'], 'a'],
  ['some of it has not', ['lost', 'b', 'lost too'], 'a'],
  ['none of it has', ['lost'], 'a b'],
])('of a history read late the earlier part is taken where %s', (_, asked, earlier) => {
  // Two questions, a and b, each followed by an empty answer. The earlier part ends before the
  // first question that was asked since: with 'b' asked, only 'a' is left. Questions the history
  // lacks are passed over, and if none is found all of it is taken.
  const history = ['a', 'b'].flatMap((content, index) => [
    { index: 2 * index, role: 'user', content },
    { index: 2 * index + 1, role: 'assistant', content: '' },
  ]);
  expect(
    entriesBefore(history, asked)
      .flatMap(({ content }) => content || [])
      .join(' '),
  ).toBe(earlier);
});

describe('dashboards', () => {
  const section = (key: string, status = 'ready') => ({ key, status });
  const card = (id: string, ...keys: string[]): AssistantCard => ({
    id,
    kind: 'dashboard',
    dashboard: { sections: keys.map((key) => section(key, 'slow')) },
  });
  const sectionsOf = (cards: readonly AssistantCard[]) =>
    cards.map(
      (each) => each.kind === 'dashboard' && each.dashboard.sections?.map((s) => `${s.key}:${s.status}`),
    );

  test('a section that comes later goes into the last card that has it', () => {
    // Both cards have section a, and only the later one is filled.
    const cards = [card('1', 'a', 'b'), card('2', 'a')];
    expect(sectionsOf(withDashboardSection(cards, { section_key: 'a', section: section('a') }))).toEqual([
      ['a:slow', 'b:slow'],
      ['a:ready'],
    ]);
    // A section that comes without content is taken out of its card.
    expect(sectionsOf(withDashboardSection(cards, { section_key: 'b' }))).toEqual([['a:slow'], ['a:slow']]);
    // An unknown key gives back the very same list, not a copy.
    expect(withDashboardSection(cards, { section_key: 'c' })).toBe(cards);
  });

  test('what has not come when an answer ends never will', () => {
    expect(sectionsOf(settledCards([card('1', 'a')]))).toEqual([['a:timeout']]);
  });

  test('slow sections of the welcome come one by one, or say that they do not', () => {
    const dashboard = {
      sections: ['ready', 'loading', 'failed', 'without', 'done'].map((key) => section(key, 'slow')),
    };
    dashboard.sections[0] = section('ready');
    // 'loading' has no result yet and stays slow. 'failed' and 'without', whose answer lacks the
    // section, both end as timeout. The first section is ready already and needs no result.
    const merged = mergeSlowSections(dashboard, {
      failed: 'failed',
      without: { sections: [] },
      done: { sections: [section('done')] },
    });
    expect(merged?.sections?.map(({ status }) => status)).toEqual([
      'ready',
      'slow',
      'timeout',
      'timeout',
      'ready',
    ]);
  });
});

test('sample questions follow the tools of the account', () => {
  // The order of the tools does not decide that of the questions: the two about parts come first,
  // though `search_products` is named last.
  expect(starterPrompts(['prepare_purchase_order', 'get_order_items', 'search_products'])).toEqual([
    'لنت ترمز پژو ۲۰۶ داری؟',
    'ارزان‌ترین فیلتر روغن',
    'سه فاکتور فروش آخر',
    'اقلام فاکتور اولی چیه؟',
  ]);
});
