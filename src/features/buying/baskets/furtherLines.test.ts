/*
 * Plays two lines of the same item, `early` and `late`, against a small in-memory service and
 * checks that what is typed for one doesn't reach the other. The handlers in `beforeEach` replace
 * `lines`, the state that the tests compare at the end; `inBasket` and `inGallery` give the
 * quantity field as either screen would ask for it. Signing in and out around each test matters
 * because the known lines are held through `ofSession`.
 */
import { sessionStore } from '@/core/session/session';
import { fieldOf, settleFields, writeField } from '@/core/writes/fields';
import { answerRequests, writesOf } from '@/testing/server';
import { fetchAllLines, fetchBasketLines } from './api';
import { basketQty, itemOfLine, itemWrites, shownInLine } from './itemWrites';
import { EMPTY_LINE_QUERY } from './lineQuery';
import type { BasketLine } from './records';
import { linesByItem } from './rules';

let lines: BasketLine[];
let sent: ReturnType<typeof answerRequests>;
const padsIn = (orderDetailId: string) => ({ orderDetailId, msbiId: 'pad', qty: 5 });

beforeEach(() => {
  sessionStore.set({ status: 'signedIn' });
  lines = [padsIn('early'), padsIn('late')];
  sent = answerRequests({
    'GET order/orderHeaderListSummery/o': ({ params }) => {
      const { pageNumber, pageSize, hasQty } = params as Record<string, number>;
      const list = hasQty ? lines.filter(({ qty }) => qty) : lines;
      // Pages count from 1 and are cut after the filter: page 2 of size 1 is `slice(1, 2)`.
      return { list: list.slice((pageNumber! - 1) * pageSize!, pageNumber! * pageSize!) };
    },
    'PUT order/orderDetail': ({ body }) => {
      const { orderDetailId, orderQty: qty } = body as { orderDetailId: string; orderQty: number };
      lines = lines.map((line) => (line.orderDetailId === orderDetailId ? { ...line, qty } : line));
    },
    'DELETE order/orderDetail': ({ body }) => {
      lines = lines.filter((line) => line.orderDetailId !== (body as BasketLine).orderDetailId);
    },
  });
});
afterEach(() => sessionStore.set({ status: 'signedOut' }));

const read = async () => (await fetchAllLines('o')).lines;
const inBasket = (line: BasketLine | undefined) => fieldOf(basketQty, itemOfLine('o', line!));
const inGallery = (shown: BasketLine[]) =>
  fieldOf(basketQty, {
    kind: 'goods',
    orderHeaderId: 'o',
    itemId: 'pad',
    ...shownInLine(linesByItem(shown).get('pad')),
  });

test('each line of an item gets what is typed in it, and the gallery shares the field of the later one', async () => {
  const shown = await read();
  inBasket(shown[0]).change({ value: 6 }, { seen: 5 });
  inGallery(shown).change({ value: 9 }, { seen: 5 });
  // `early` was read first, so its field is named after `pad` and that of `late` after itself; the
  // gallery's 9 therefore shows up in the second line.
  expect(inBasket(shown[1]).get().draft?.value).toBe(9);
  await settleFields(['basket', 'o']);
  expect(lines.map(({ qty }) => qty)).toEqual([6, 9]);
});

test('a line is removed without what was typed in the other, which keeps its field', async () => {
  const [early, late] = await read();
  inBasket(late).change({ value: 9 }, { seen: 5 });
  await itemWrites.removeLine({ ...itemOfLine('o', early!), seenQty: 5 });
  expect(inBasket((await read())[0]).get().draft?.value).toBe(9);
  await settleFields(['basket', 'o']);
  expect(lines).toEqual([{ ...padsIn('late'), qty: 9 }]);
});

test('what the gallery still wants of a line that it has taken out goes to no other', async () => {
  const field = inGallery(await read());
  await writeField(field, 0, { seen: 5 });
  // The field still carries `late` as its `furtherLineId`. No line has that id any more, so `send`
  // stops instead of adding `pad` anew or writing 7 to `early`; the DELETE stays the one write.
  await expect(writeField(field, 7, { seen: 0 })).rejects.toThrow('حذف شده است');
  expect([lines, writesOf(sent).length]).toEqual([[padsIn('early')], 1]);
});

test('they are told apart though no reading shows both', async () => {
  lines[0]!.qty = 0;
  // This page holds `early` alone, the next reading `late` alone. The second one still gets its
  // own name, since `early` is already remembered as the first line of `pad`.
  const [early] = (await fetchBasketLines('o', 1, 1)).lines;
  const [late] = (await fetchBasketLines('o', 1, 50, { ...EMPTY_LINE_QUERY, hasQty: true })).lines;
  expect(inBasket(late).record).not.toEqual(inBasket(early).record);
});

test('an item that is taken out and added again stays one field, also while it has no line', async () => {
  const { record } = inGallery([]);
  // A whole reading without the line `first` frees the name of the item, so `again` takes it over
  // instead of becoming a further line.
  for (const id of ['first', 'again']) {
    lines = [padsIn(id)];
    const shown = await read();
    expect([inBasket(shown[0]).record, inGallery(shown).record]).toEqual([record, record]);
  }
});
