/*
 * Measures the assistant's conversation under load in one signed-in page. A first question gives
 * the app a conversation, whose history is then replaced by 1000 generated messages. While a long
 * answer streams in, the page notes its long tasks and the changes in other messages. After a
 * reload the history is scrolled from its end to its start, and two prepared event streams add a
 * card of products and a table, which are scrolled as well. The steps share the page and its
 * routes, so their order matters.
 */
import type { Page } from 'playwright-core';
import { SELLER } from '../../service/accounts';
import { toPersianDigits } from '../../src/core/text/digits';
import type {
  AssistantHistoryMessage,
  DataOf,
  ProductsResult,
  SseEvent,
  SseEventName,
  StructuredTableData,
} from '../../src/features/assistant/protocol/records';
import { frameOf } from '../../src/fixtures/assistant';
import {
  type Bench,
  byId,
  control,
  longestTask,
  type Measure,
  scrollTo,
  signIn,
  watchLongTasks,
  withPage,
} from '../measure';

const MESSAGES = 1000;
const PIECES = 4000;
const ROWS = 10_000;
const PRODUCTS = 500;
const MOST_ALIVE = 60;
/** These are low, and fill the whole screen. */
const MOST_ROWS_ALIVE = 100;

/**
 * Even indexes are short questions, odd ones are answers with the sentence repeated six times, so
 * the messages differ in length. The full stop after the number keeps a search exact: `m1.` fits
 * the first message alone, while `m1` would also fit `m10` and `m1000`.
 */
const HISTORY: AssistantHistoryMessage[] = Array.from({ length: MESSAGES }, (_, i) => ({
  index: i + 1,
  role: i % 2 ? 'assistant' : 'user',
  content: `پیام شمارهٔ m${i + 1}. ${'متن پاسخ که چند خط می‌شود. '.repeat(i % 2 ? 6 : 1)}`,
  created_at: '2026-12-01T10:00:00Z',
}));
const TABLE: StructuredTableData = {
  title: 'جدول بلند',
  columns: [
    { key: 'name', label: 'کالا', type: 'text' },
    { key: 'amount', label: 'مبلغ', type: 'money' },
  ],
  rows: Array.from({ length: ROWS }, (_, i) => ({
    name: `کالای r${i + 1}.`,
    amount: 1000 * i,
    _links: { name: { entity: 'invoice', reference_id: `long-${i + 1}` } },
  })),
};
const FOUND: ProductsResult = {
  items: Array.from({ length: PRODUCTS }, (_, i) => ({
    product_id: `long-${i + 1}`,
    name: `کالای p${i + 1}.`,
    unit_price_rial: 1000 * (i + 1),
  })),
};

/** Answers the next question with one card. */
async function askForCard<Name extends SseEventName>(page: Page, event: Name, data: DataOf<Name>) {
  // The card and the closing event go out in one body, so the card arrives whole and without any
  // pace.
  const events: SseEvent[] = [
    { event, data },
    { event: 'done', data: {} },
  ];
  // This route serves one request and then lapses, so the next card can set its own. It has to
  // stand before the question is sent.
  await page.route(
    '**/chat/messages',
    (route) => route.fulfill({ contentType: 'text/event-stream', body: events.map(frameOf).join('') }),
    { times: 1 },
  );
  await ask(page, 'نشان بده');
}

async function ask(page: Page, text: string) {
  await byId(page, 'input-assistant-question').fill(text);
  await byId(page, 'btn-assistant-send').click();
}

/** From now on the page counts the texts that change in other messages than the last. */
const watchOtherMessages = (page: Page) =>
  page.evaluate(() => {
    // A set of testIDs counts a message once, however often it changes.
    const redrawn = new Set<string>();
    const observer = new MutationObserver((changes) => {
      // The list reuses its elements, so their order tells nothing; all earlier answers come from the history.
      const last = document.querySelector('[data-testid^="assistant-message-assistant-"]');
      for (const { target } of changes) {
        // When text changes in place, the target is a text node, which has no `closest`; the
        // search then starts from its parent element.
        const element = target instanceof Element ? target : target.parentElement;
        const message = element?.closest('[data-testid^="assistant-message-"]');
        if (message && message !== last) redrawn.add(message.getAttribute('data-testid') ?? '');
      }
    });
    observer.observe(document.body, { subtree: true, childList: true, characterData: true });
    Object.assign(window, { redrawn });
  });

export const measureAssistant = (bench: Bench): Promise<Measure[]> =>
  withPage(bench.browser, async (page) => {
    await control(bench, 'assistant', { pace: { wordMs: 1, eventMs: 0 } });
    await signIn(page, bench, SELLER);
    await page.goto(`${bench.app}/assistant`);
    // What the app has kept of the conversation makes it ask for the long history.
    await ask(page, 'سلام');
    // The send button is taken as the sign that no answer is running, the stop button further down
    // as the sign that one is.
    await byId(page, 'btn-assistant-send').waitFor();
    // The route is set before the reload, which makes the app ask for the history again. Waiting
    // for the last message then shows that the long history has been drawn.
    await page.route('**/chat/sessions/*/messages', (route) => route.fulfill({ json: HISTORY }));
    await page.reload();
    await page.getByText(`m${MESSAGES}.`).waitFor();

    await ask(page, `${PIECES} تکه`);
    await byId(page, 'btn-assistant-stop').waitFor();
    // What happens in the first second after sending, such as adding the new question to the list,
    // stays out of both figures.
    await page.waitForTimeout(1000);
    await watchLongTasks(page);
    await watchOtherMessages(page);
    await byId(page, 'btn-assistant-send').waitFor({ timeout: 120_000 });
    // Both results live on the page's `window`, which the reload below throws away, so they are
    // read first.
    const task = await longestTask(page);
    const redrawn = await page.evaluate(() => (window as unknown as { redrawn: Set<string> }).redrawn.size);

    await page.reload();
    await page.getByText(`m${MESSAGES}.`).waitFor();
    // scrollTo only moves down, whereas the conversation opens at its newest message, so this loop
    // goes upwards until the first message is there. It moves the first element that hides more
    // than 1000 px of content.
    const messages = await page.evaluate(async () => {
      const list = [
        ...document.querySelectorAll(
          '[data-testid="assistant-messages"], [data-testid="assistant-messages"] *',
        ),
      ].find((element) => element.scrollHeight > element.clientHeight + 1000 && element.clientHeight > 0);
      if (!list) throw new Error('The conversation does not scroll.');
      let mostAlive = 0;
      while (!list.textContent.includes('m1.')) {
        list.scrollTop -= 1500;
        await new Promise(requestAnimationFrame);
        mostAlive = Math.max(
          mostAlive,
          document.querySelectorAll('[data-testid^="assistant-message-"]').length,
        );
      }
      return mostAlive;
    });

    await askForCard(page, 'products', FOUND);
    // The middle part of the testID is not known beforehand. The last match is taken, and its full
    // testID is read back because scrollTo needs it.
    const list = page.locator('[data-testid^="assistant-products-"][data-testid$="-list"]').last();
    await list.waitFor();
    const products = await scrollTo(
      page,
      (await list.getAttribute('data-testid')) ?? '',
      '[data-testid^="product-card-"]',
      `p${PRODUCTS}.`,
    );

    await askForCard(page, 'table', TABLE);
    const expand = page.locator('[data-testid^="assistant-table-card-"][data-testid$="-expand"]').last();
    // The testID of the full-screen table comes from that of its button by a change of ending:
    // `assistant-table-card-7-expand` gives `assistant-table-card-7-modal`.
    const tableId = ((await expand.getAttribute('data-testid')) ?? '').replace(/expand$/, 'modal');
    await expand.click();
    await byId(page, tableId).waitFor();
    // Each generated row links its name alone, so the links inside the modal are counted as rows.
    // The last row is looked for with Persian digits, although TABLE holds Latin ones.
    const rows = await scrollTo(
      page,
      tableId,
      `[data-testid="${tableId}"] [role="link"]`,
      `r${toPersianDigits(ROWS)}.`,
    );

    const alive = (what: string, value: number, limit = MOST_ALIVE) => ({
      name: `${what} alive at most, scrolled end to end`,
      value,
      unit: '',
      limit,
    });
    return [
      {
        name: `longest task during an answer of ${PIECES} pieces (0: under 50)`,
        value: task,
        unit: 'ms',
        limit: 50,
      },
      { name: 'other messages redrawn meanwhile', value: redrawn, unit: '', limit: 0 },
      alive(`messages of ${MESSAGES}`, messages),
      alive(`cards of ${PRODUCTS} products`, products),
      alive(`rows of a full-screen table of ${ROWS}`, rows, MOST_ROWS_ALIVE),
    ];
  });
