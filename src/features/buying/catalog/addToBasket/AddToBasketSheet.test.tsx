/*
 * Tests the sheet that puts an item into a basket, from the buttons down to the requests. `serve`
 * plays the service from a list of drafts that the handlers read at each request, so a test can
 * change a draft while the sheet is open. `open` renders the sheet and returns its `onClose` mock,
 * which stands for a finished save. The helpers then type, save and filter the requests, and most
 * cases are decided by which writes were sent.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { lateTriesFor } from '@/core/writes/late';
import { showInApp, signInBuyer } from '@/testing/render';
import { answerRequests, linesOf, type SentRequest } from '@/testing/server';
import type { GalleryItem } from '../records';
import { AddToBasketSheet } from './AddToBasketSheet';

type Line = { orderDetailId: string; msbiId: string; qty: number };
/**
 * A basket as the service keeps it; the summary answer sends the number of its lines instead of
 * the lines.
 */
type Draft = { orderHeaderId: string; storeId: string; title?: string; lines: Line[] };

const ITEM: GalleryItem = {
  itemId: 'i',
  marketSourceBaseItemId: 'filter',
  title: 'فیلتر روغن',
  batchSize: 2,
};
/**
 * Its condition names the base id of `ITEM`, which makes that item part of the campaign.
 */
const yalda = {
  salesCampaignId: 'yalda',
  title: 'یلدا',
  itemConditions: [{ conditionType: 4, refId: 'filter', isMandatory: false }],
};

type Server = {
  drafts?: Draft[];
  campaigns?: object[];
  /**
   * The campaign that basket `old` belongs to; left out, the basket has none.
   */
  campaignOfOld?: string;
  /**
   * So many additions fail, counted from the first; later ones succeed.
   */
  failedAdditions?: number;
  /**
   * Called with the quantity of each PUT. It may throw to let the write fail; unless it changes
   * the draft itself, the line stays as it was.
   */
  write?: (qty: number) => void;
};

function serve({
  drafts = [],
  campaigns = [],
  campaignOfOld,
  failedAdditions = 0,
  write = () => {},
}: Server) {
  let failures = failedAdditions;
  // Looks the draft up when the request comes, not when the handler is made, so a basket created
  // during the test is found too.
  const linesAnswer = (id: string) => () => ({
    list: drafts.find(({ orderHeaderId }) => orderHeaderId === id)?.lines ?? [],
  });
  const sent = answerRequests({
    'GET order/orderHeaderSummery': () =>
      drafts.map(({ lines, ...draft }) => ({ ...draft, itemCount: lines.length })),
    'GET order/orderHeaderListSummery/old': linesAnswer('old'),
    'GET order/orderHeaderListSummery/new0': linesAnswer('new0'),
    'GET ownerNetwork': () => [{ ownerNetworkId: 'store', masterOwnerId: 'seller' }],
    'POST salesCampaign/buyer/available': () => campaigns,
    'GET salesCampaign/buyer/order/old': () => ({ salesCampaignId: campaignOfOld ?? null }),
    'GET salesCampaign/buyer/order/new0': () => null,
    'POST salesCampaign/buyer/order': () => null,
    'POST order': ({ body }) => {
      const { title } = body as { title?: string };
      // The id comes from the length before the push: an empty list gives `new0`, the one new
      // basket whose lines and campaign are answered here.
      drafts.push({ orderHeaderId: `new${drafts.length}`, storeId: 'store', title, lines: [] });
    },
    'POST order/selectedItems/add': () => {
      // Counts down before it compares. With 1 failure the first addition reaches 0 and throws,
      // the second reaches -1 and passes; with 0 the first one passes.
      failures -= 1;
      if (failures >= 0) throw new Error('lost');
    },
    'PUT order/orderDetail': ({ body }) => write((body as { orderQty: number }).orderQty),
    'DELETE order/orderDetail': () => null,
  });
  return sent;
}

/**
 * Asking for the available campaigns is a POST that changes nothing, so it is left out along with
 * the GETs.
 */
const writesOf = (sent: readonly SentRequest[]) =>
  linesOf(sent).filter((line) => !line.startsWith('GET') && !line.includes('buyer/available'));
const additionsOf = (sent: readonly SentRequest[]) =>
  sent.filter(({ url }) => url === 'order/selectedItems/add').map(({ body }) => body);

/**
 * The mock does not unmount the sheet, so a test can go on using it after it was closed.
 */
async function open(initialQty?: number) {
  const onClose = jest.fn();
  await showInApp(
    <AddToBasketSheet
      kind="goods"
      ownerNetworkId="store"
      storeName="پخش البرز"
      item={ITEM}
      initialQty={initialQty}
      onClose={onClose}
    />,
  );
  return onClose;
}

const save = () => fireEvent.press(screen.getByTestId('btn-add-to-basket-save'));
const shownQty = () => screen.getByTestId('add-to-basket-qty-input').props.value;
const type = (qty: string) => fireEvent.changeText(screen.getByTestId('add-to-basket-qty-input'), qty);

beforeEach(() => signInBuyer());

test('without any basket it makes one and puts the item in, as many as were typed', async () => {
  const sent = serve({});
  const onClose = await open();
  await screen.findByText('ساخت سبد و افزودن');
  await screen.findByTestId('add-to-basket-new');
  await type('3');
  await save();
  // Too late for this save: it would seem to be stored.
  await type('30');
  // The quantity cannot be changed while a save runs, so the field still shows 3.
  expect(shownQty()).toBe('۳');
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // The basket has to exist before the item can go into it.
  expect(writesOf(sent)).toEqual(['POST order', 'POST order/selectedItems/add']);
  // The typed 3 is sent as it is, although a batch of the item holds 2.
  expect(additionsOf(sent).at(-1)).toMatchObject({ stores: [{ items: [{ orderQty: 3 }] }] });
  // The new basket is there before the sheet has gone, and nobody is to choose it any more.
  expect(screen.queryByTestId('add-to-basket-error')).toBeNull();
});

describe('with an open basket that holds the item', () => {
  // Builds a new draft per call, because tests change the quantity of its line.
  const old = () => ({
    orderHeaderId: 'old',
    storeId: 'store',
    lines: [{ orderDetailId: 'line', msbiId: 'filter', qty: 4 }],
  });

  // Waits until the line of the basket is shown. The quantity is reset when the lines arrive, so
  // anything typed earlier would be overwritten.
  const chooseOld = async () => {
    await fireEvent.press(await screen.findByTestId('add-to-basket-option-old'));
    await screen.findByTestId('add-to-basket-existing');
  };

  test('asks for the basket, then edits the line', async () => {
    const sent = serve({ drafts: [old()] });
    const onClose = await open();
    await screen.findByText('افزودن به سبد');
    await save();
    // At its field and by the button.
    const unchosen = 'سبد مقصد را انتخاب کنید، یا «ایجاد سبد جدید» را بزنید.';
    expect(await screen.findAllByText(unchosen)).toHaveLength(2);
    await chooseOld();
    expect(screen.queryByText(unchosen)).toBeNull();
    // Choosing the basket replaces the starting quantity with the 4 its line holds.
    expect(shownQty()).toBe('۴');
    await type('0');
    // Zero for an item the basket holds means removal, and the button says so; typing 6 turns it
    // back into a save.
    await screen.findByText('حذف از سبد');
    await type('6');
    await fireEvent.press(screen.getByText('ذخیرهٔ تعداد'));
    await waitFor(() => expect(onClose).toHaveBeenCalled());
    expect(writesOf(sent)).toEqual(['PUT order/orderDetail']);
  });

  test('closes without a write when nothing changed; a quantity chosen before stays', async () => {
    const sent = serve({ drafts: [old()] });
    // The quantity given is the same 4 that the line holds, so there is nothing to send.
    const onClose = await open(4);
    await chooseOld();
    await save();
    await waitFor(() => expect(onClose).toHaveBeenCalled());
    expect(writesOf(sent)).toEqual([]);
  });

  test('while the new quantity is late, it can be closed, and the first one typed back is written too', async () => {
    const draft = old();
    const [line] = draft.lines as [Line];
    let arrive: (() => void) | undefined;
    serve({
      drafts: [draft],
      write(qty) {
        const isFirst = !arrive;
        // `??=` keeps the function of the first write, so a later call still delivers 60 even
        // after another quantity was sent.
        arrive ??= () => {
          line.qty = qty;
        };
        // The first write times out without touching the line: for the sheet it is open whether 60
        // will still be stored.
        if (isFirst) throw new ApiError('timeout', 'دیر');
        line.qty = qty;
      },
    });
    const onClose = await open();
    await chooseOld();
    await type('60');
    await save();
    await screen.findByText(/خودبه‌خود ثبت می‌شود/);
    await fireEvent.press(screen.getByTestId('sheet-add-to-basket-close'));
    expect(onClose).toHaveBeenCalledTimes(1);
    // The line still reads 4, so typing 4 looks like no change. It must be written all the same,
    // since the 60 on its way would otherwise win.
    await type('4');
    await save();
    // The late 60 lands after the second save was pressed, and the line must still end at 4.
    arrive?.();
    // The later tries take real time, so the wait is longer than usual, and the limit of the whole
    // test is longer still.
    await waitFor(() => expect(line.qty).toBe(4), { timeout: 8_000 });
  }, 15_000);

  test.each([
    ['stored', 60, null],
    ['outdone by a colleague', 8, /به «۸» تغییر کرده است/],
  ])('it says that a quantity is still to be stored only until that is %s', async (_, qty, said) => {
    const draft = old();
    const [line] = draft.lines as [Line];
    serve({
      drafts: [draft],
      write() {
        // No write ever gets through, so the line changes only where the test sets it.
        throw new ApiError('timeout', 'دیر');
      },
    });
    await open();
    await chooseOld();
    await type('60');
    await save();
    await screen.findByText(/خودبه‌خود ثبت می‌شود/);
    // Changes the stored line directly: 60 as if the late write had arrived, 8 as if somebody else
    // had written.
    line.qty = qty;
    // Ends the late tries of this basket by hand, inside `act` because the sheet renders anew in
    // response.
    await act(async () => {
      for (const late of lateTriesFor(['basket', 'old'])) late.end();
    });
    await waitFor(() => expect(screen.queryByText(/خودبه‌خود ثبت می‌شود/)).toBeNull());
    const error = screen.queryByTestId('add-to-basket-error');
    // With 60 stored the message goes away entirely; with 8 it is replaced by one that names the
    // other quantity.
    if (said) expect(error).toHaveTextContent(said);
    else expect(error).toBeNull();
  });

  test.each([
    ['an item of the campaign keeps its line', false, 'PUT order/orderDetail'],
    ['a mandatory item cannot be zeroed', true, null],
  ])('%s', async (_, isMandatory, write) => {
    const campaign = { ...yalda, itemConditions: [{ conditionType: 4, refId: 'filter', isMandatory }] };
    const sent = serve({ drafts: [old()], campaigns: [campaign], campaignOfOld: 'yalda' });
    const onClose = await open();
    await chooseOld();
    // The sheet learns from this request that the item belongs to a campaign. Before that a zero
    // would count as a plain removal and send a DELETE.
    await waitFor(() => expect(linesOf(sent)).toContain('GET salesCampaign/buyer/order/old'));
    await type('0');
    await save();
    if (write) await waitFor(() => expect(onClose).toHaveBeenCalled());
    else await screen.findByText('کالای اجباری طرح است؛ برای حذفش طرح را از سبد بردارید.');
    // The optional item is written as zero with a PUT, which keeps its line; the mandatory one is
    // stopped before any request.
    expect(writesOf(sent)).toEqual(write ? [write] : []);
  });
});

// The first save makes the basket but fails to add the item. The second must use that basket, or
// the buyer would end up with two.
test('a retry goes on with the campaign basket that was made', async () => {
  const sent = serve({ campaigns: [yalda], failedAdditions: 1 });
  const onClose = await open();
  await fireEvent.press(await screen.findByTestId('add-to-basket-option-campaign-yalda'));
  await save();
  await screen.findByTestId('add-to-basket-error');
  await save();
  await waitFor(() => expect(onClose).toHaveBeenCalled());
  // Compares the whole text, so the additions, which begin with the same words, are not counted.
  expect(writesOf(sent).filter((line) => line === 'POST order')).toHaveLength(1);
  // Nothing was typed, so the 2 is the quantity the sheet started with.
  expect(additionsOf(sent).at(-1)).toMatchObject({
    stores: [{ orderHeaderId: 'new0', items: [{ orderQty: 2 }] }],
  });
});
