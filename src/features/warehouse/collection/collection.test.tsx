import '@shopify/flash-list/jestSetup';
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { preferences } from '@/core/preferences';
import { setFailureTeller } from '@/core/writes/failures';
import { fieldOf } from '@/core/writes/fields';
import { ONE_PRESS_MS } from '@/core/writes/press';
import { currentToast, expireToast, showToast } from '@/design/feedback/toastStore';
import { showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests } from '@/testing/server';
import {
  REQUISITION_KIND,
  type RequisitionDetail,
  type RequisitionHeader,
  STATE_COLLECTION,
} from '../requisitions/records';
import { CollectionGroupScreen } from './group/CollectionGroupScreen';
import { CollectionDetailScreen } from './picking/CollectionDetailScreen';
import {
  forgetTicks,
  forgetTicksOfGone,
  groupPickedKey,
  pickedKey,
  readPickedLines,
  storeTicks,
} from './picking/storedTicks';
import { ReadyForCollectionScreen } from './ReadyForCollectionScreen';
import { collectedQuantity } from './writes';

jest.mock('@/platform/printing', () => ({ printing: { printHtml: jest.fn() } }));

const row = (id: string, fields: Partial<RequisitionHeader> = {}): RequisitionHeader => ({
  requisitionHeaderId: id,
  factorId: id.toUpperCase(),
  requisitionKind: REQUISITION_KIND.warehouseTransfer,
  fromWarehouseId: 'from',
  toWarehouseId: 'to',
  ...fields,
});
const line = (id: string, fields: Partial<RequisitionDetail> = {}): RequisitionDetail => ({
  requisitionDetailId: id,
  partNumber: id,
  assignmentQty: 5,
  qty: 5,
  ...fields,
});

const OTHERS_SHARE = [{ fromState: 'جمع آوری', toState: 'ارسال' }];
const TAKEN_UP_AGAIN = [
  ...OTHERS_SHARE,
  { fromState: 'جمع آوری', toState: 'برگشت' },
  { fromState: 'برگشت', toState: 'جمع آوری' },
];

type Answers = Parameters<typeof answerRequests>[0];

/** The lists as the service keeps them: what is confirmed leaves the first for the next. */
function serve(rows: RequisitionHeader[], answers: Answers = {}) {
  const waiting = new Map(rows.map((each) => [each.requisitionHeaderId, each]));
  const collected = () => rows.filter((each) => !waiting.has(each.requisitionHeaderId));
  const historyOf = (id: string) => (waiting.has(id) ? [] : [{ stage: 'حواله', toState: 'ارسال' }]);
  const sent = answerRequests({
    'GET sellerRequisition': ({ params }) => ({
      list:
        (params as { rStateId?: string }).rStateId === STATE_COLLECTION ? [...waiting.values()] : collected(),
    }),
    ...Object.fromEntries(
      rows.flatMap(({ requisitionHeaderId: id }) => [
        [`GET requisitionDetail/${id}`, () => [line(`${id}1`)]],
        [`GET requisition/stateHistory/${id}`, () => historyOf(id)],
      ]),
    ),
    'PUT requisition/stateChange': ({ body }) =>
      void waiting.delete((body as { requisitionHeaderId: string }).requisitionHeaderId),
    ...answers,
  });
  /** Rights are asked for by POST too. */
  const writes = () =>
    sent
      .filter(({ method, url }) => method !== 'GET' && url !== 'check')
      .map(({ url, body }) => [url, body] as const);
  return { waiting, writes };
}

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const isOff = (testID: string) => expect(screen.getByTestId(testID)).toBeDisabled();

beforeEach(async () => {
  setFailureTeller(({ message }) => showToast(message, 'danger'));
  expireToast(currentToast()?.id ?? 0);
  await forgetTicks('shop', pickedKey('a'));
  await signInBuyer();
});

describe('picking', () => {
  const show = async (rows: RequisitionHeader[], answers?: Answers) => {
    await standAt({ params: { id: 'a' } });
    const service = serve(rows, answers);
    const { unmount } = await showInApp(<CollectionDetailScreen />);
    return { ...service, unmount };
  };

  test('a requisition is accepted once, though the answer is lost, and its ticks are forgotten', async () => {
    await storeTicks('shop', pickedKey('a'), ['gone', 'a2']);
    const { waiting, writes } = await show([row('a', { requisitionKind: null }), row('b')], {
      'GET requisitionDetail/a': () => [line('a1'), line('a2')],
      'PUT requisition/stateChange': () => {
        waiting.delete('a');
        throw new ApiError('timeout', 'دیر شد');
      },
    });
    await waitFor(() => expect(screen.getByTestId('collection-item-a2-pick')).toBeChecked());
    isOff('btn-collection-accept');
    await press('collection-item-a1-pick');
    await waitFor(async () => expect(await preferences.get(pickedKey('a'))).toBe('["a2","a1"]'));
    await press('btn-collection-accept');
    await press('sheet-collection-accept-confirm');
    await waitFor(() => expect(router.replace).toHaveBeenCalledWith('/warehouse/ready-for-collection'));
    expect(writes()).toEqual([['requisition/stateChange', { requisitionHeaderId: 'a', stateForward: true }]]);
    expect(currentToast()?.text).toBe('جمع‌آوری درخواست A تائید شد.');
    await waitFor(async () => expect(await preferences.get(pickedKey('a'))).toBeNull());
  });

  test('a tick made before the stored ones are read is added to them', async () => {
    await storeTicks('shop', pickedKey('a'), ['a2']);
    let read = () => {};
    jest.spyOn(preferences, 'get').mockImplementation(async (key) => {
      if (key !== pickedKey('a')) return null;
      await new Promise<void>((done) => (read = done));
      return '["a2"]';
    });
    await show([row('a')], { 'GET requisitionDetail/a': () => [line('a1'), line('a2')] });
    await press('collection-item-a1-pick');
    await act(async () => read());
    jest.restoreAllMocks();
    expect(screen.getByTestId('collection-item-a1-pick')).toBeChecked();
    expect(screen.getByTestId('collection-item-a2-pick')).toBeChecked();
  });

  test('what was typed is stored before anything is accepted, and a refusal stops it', async () => {
    let accepted: number | null = null;
    const { writes } = await show([row('a')], {
      'PUT requisitionDetail': () => {
        if (accepted === null) throw new ApiError('business', 'نشد');
        return { qty: accepted };
      },
    });
    await press('collection-item-a1-pick');
    const type = (text: string) => fireEvent.changeText(screen.getByTestId('collection-item-a1-qty'), text);
    await type('۳');
    await press('btn-collection-accept');
    await waitFor(() => expect(writes()).toHaveLength(1));
    await waitFor(() => expect(screen.getByTestId('btn-collection-accept')).not.toBeBusy());
    expect(screen.queryByTestId('sheet-collection-accept')).toBeNull();
    expect(screen.getByTestId('collection-item-a1-qty').props.value).toBe('۵');
    // Three were gathered, not five.
    expect(screen.getByTestId('collection-item-a1-pick')).not.toBeChecked();

    await type('3.5');
    await press('collection-item-a1-pick');
    expect(screen.getByTestId('collection-item-a1-pick')).not.toBeChecked();

    accepted = 2;
    await type('۳');
    await press('collection-item-a1-pick');
    await press('btn-collection-accept');
    expect(await screen.findByTestId('sheet-collection-accept')).toBeTruthy();
    expect(currentToast()?.text).toBe('موجودی آزاد کافی نیست؛ تعداد به ۲ محدود شد.');
    expect(screen.getByTestId('collection-item-a1-qty').props.value).toBe('۲');
  });

  test('a line can be ticked whose count was refused while nobody looked at it', async () => {
    let refuse = () => {};
    const answers: Answers = {
      'PUT requisitionDetail': () =>
        new Promise((_, reject) => {
          refuse = () => reject(new ApiError('business', 'نشد'));
        }),
    };
    const { writes } = await show([row('a')], answers);
    await fireEvent.changeText(await screen.findByTestId('collection-item-a1-qty'), '۳');
    await screen.unmount();
    await waitFor(() => expect(writes()).toHaveLength(1));
    await act(async () => refuse());

    await show([row('a')], answers);
    await act(() => new Promise((resolve) => setTimeout(resolve, ONE_PRESS_MS)));
    await press('collection-item-a1-pick');
    expect(screen.getByTestId('collection-item-a1-pick')).toBeChecked();
  });

  async function askToReturn() {
    await press('btn-collection-return');
    await fireEvent.changeText(await screen.findByTestId('sheet-collection-return-description'), 'اشتباه');
  }

  test('one that has been moved is not moved a stage too far, and nothing else is said to have happened', async () => {
    let isReadable = true;
    const unlessCut = (data: unknown) => {
      if (!isReadable) throw new ApiError('server', 'خطا');
      return data;
    };
    let list = [row('a')];
    const { writes } = await show(list, {
      'GET sellerRequisition': () => unlessCut({ list }),
      'GET requisition/stateHistory/a': () =>
        unlessCut(list.length ? [] : [{ stage: 'حواله', toState: 'ارسال' }]),
      'PUT requisition/stateChange': () => {
        list = [];
        isReadable = false;
        throw new ApiError('timeout', 'دیر شد');
      },
    });
    await press('collection-item-a1-pick');
    await press('btn-collection-accept');
    await press('sheet-collection-accept-confirm');
    await waitFor(() => expect(isReadable).toBe(false));
    await press('sheet-collection-accept-cancel');
    isReadable = true;
    await askToReturn();
    await press('sheet-collection-return-confirm');
    await waitFor(() => expect(currentToast()?.text).toMatch('اکنون «ارسال» است؛ کاری انجام نشد'));
    expect(writes()).toHaveLength(1);
  });

  test('one that somebody else has moved meanwhile is left alone', async () => {
    const { waiting, writes } = await show([row('a')]);
    await askToReturn();
    waiting.delete('a');
    await press('sheet-collection-return-confirm');
    await waitFor(() => expect(currentToast()?.text).toMatch('اکنون «ارسال» است؛ کاری انجام نشد'));
    expect(writes()).toEqual([]);
  });

  test('a tick belongs to the quantity and the round that it was made for', async () => {
    let lines = [line('a1'), line('a2')];
    let history: object[] = [];
    const answers: Answers = {
      'GET requisitionDetail/a': () => lines,
      'GET requisition/stateHistory/a': () => history,
      'PUT requisitionDetail': ({ body }) => ({ qty: (body as { qty: number }).qty }),
    };
    const reopened = async () => {
      const { unmount } = await show([row('a')], answers);
      await screen.findByTestId('collection-item-a1-pick');
      return unmount;
    };
    const isTicked = (id: string) =>
      screen.getByTestId(`collection-item-${id}-pick`).props.accessibilityState.checked;

    let leave = await reopened();
    await press('collection-item-a1-pick');
    await press('collection-item-a2-pick');
    // Whoever has the goods in hand may correct their number.
    await fireEvent.changeText(screen.getByTestId('collection-item-a1-qty'), '۳');
    await fireEvent(screen.getByTestId('collection-item-a1-qty'), 'blur');
    await waitFor(() => expect(screen.getByTestId('collection-progress-done')).toHaveTextContent('۸'));
    await leave();

    lines = [line('a1', { qty: 3 }), line('a2', { qty: 7, assignmentQty: 7 })];
    leave = await reopened();
    await waitFor(() => expect([isTicked('a1'), isTicked('a2')]).toEqual([true, false]));
    await leave();

    history = OTHERS_SHARE;
    leave = await reopened();
    await waitFor(() => expect(isTicked('a1')).toBe(true));
    await leave();

    history = TAKEN_UP_AGAIN;
    await reopened();
    await waitFor(() => expect(isTicked('a1')).toBe(false));
  });

  test('a tick stays with a number that is stored after its screen was left and opened again', async () => {
    let answer = () => {};
    await standAt({ params: { id: 'a' } });
    serve([row('a')], {
      'PUT requisitionDetail': async () => {
        await new Promise<void>((resolve) => (answer = resolve));
        return { qty: 3 };
      },
    });
    const { queryClient, unmount } = await showInApp(<CollectionDetailScreen />);
    await press('collection-item-a1-pick');
    await fireEvent.changeText(screen.getByTestId('collection-item-a1-qty'), '۳');
    await unmount();
    await showInApp(<CollectionDetailScreen />, queryClient);
    expect((await screen.findByTestId('collection-item-a1-qty')).props.value).toBe('۳');
    // After a restart the line isn't ticked with the five that nobody has gathered.
    const kept = async () => (await readPickedLines('shop', pickedKey('a'))).a1?.a1?.qty;
    await waitFor(async () => expect(await kept()).toBe(3));
    await act(async () => answer());
    await waitFor(() => expect(screen.getByTestId('collection-progress-done')).toHaveTextContent('۳'));
    expect(screen.getByTestId('collection-item-a1-pick')).toBeChecked();
  });

  test('what somebody else has lowered unseen is not raised again with the rest', async () => {
    let lines = [line('a1', { qty: 3 }), line('a2', { qty: 4 }), line('a3')];
    const { writes } = await show([row('a')], {
      'GET requisitionDetail/a': () => lines,
      'PUT requisitionDetail': ({ body }) => {
        const { requisitionDetailId: id, qty } = body as RequisitionDetail;
        lines = lines.map((each) => (each.requisitionDetailId === id ? { ...each, qty } : each));
        return { qty };
      },
    });
    await waitFor(() => expect(screen.getByTestId('btn-collection-restore')).toBeEnabled());
    lines = [line('a1', { qty: 3 }), line('a2', { qty: 1 }), line('a3', { qty: 2 })];
    await press('btn-collection-restore');
    await waitFor(() => expect(currentToast()?.text).toMatch('«a۲» در این فاصله به «۱» تغییر کرده است'));
    expect(lines.map(({ qty }) => qty)).toEqual([5, 1, 2]);

    // By now they are seen.
    await waitFor(() => expect(screen.getByTestId('collection-item-a3-qty').props.value).toBe('۲'));
    await waitFor(() => expect(screen.getByTestId('btn-collection-restore')).toBeEnabled());
    await press('btn-collection-restore');
    await waitFor(() => expect(lines.map(({ qty }) => qty)).toEqual([5, 5, 5]));
    expect(writes()).toHaveLength(3);
  });

  test('who leaves has finished typing and stepping', async () => {
    const { unmount, writes } = await show([row('a')], {
      'GET requisitionDetail/a': () => [line('a1'), line('a2')],
    });
    await press('collection-item-a1-qty-minus');
    await fireEvent.changeText(screen.getByTestId('collection-item-a2-qty'), '۳');
    await unmount();
    await waitFor(() =>
      expect(writes()).toEqual([
        ['requisitionDetail', { requisitionDetailId: 'a1', qty: 4 }],
        ['requisitionDetail', { requisitionDetailId: 'a2', qty: 3 }],
      ]),
    );
  });

  test('is returned without a question about what its own user has counted', async () => {
    let qty = 5;
    const { writes } = await show([], {
      // This service sums up what was collected, others what was asked for.
      'GET sellerRequisition': () => [row('a', { rdCountRows: 1, rdSumQty: qty })],
      'PUT requisitionDetail': ({ body }) => {
        qty = (body as { qty: number }).qty;
      },
      'GET requisitionDetail/a': () => [line('a1', { qty })],
      'GET requisition/stateHistory/a': () => [],
    });
    await screen.findByTestId('collection-item-a1-qty');
    await fireEvent.changeText(screen.getByTestId('collection-item-a1-qty'), '۳');
    await askToReturn();
    await press('sheet-collection-return-confirm');
    await waitFor(() => expect(writes().at(-1)?.[0]).toBe('requisition/stateChange'));
  });

  test('nobody is told that one was or was not returned where the service does not tell', async () => {
    let list = [row('a')];
    const { writes } = await show(list, {
      'GET sellerRequisition': () => list,
      'GET requisition/stateHistory/a': () => {
        throw new ApiError('forbidden', 'نمی‌گوید', { status: 403 });
      },
      'PUT requisition/stateChange': () => {
        list = [];
        throw new ApiError('network', 'قطع شد');
      },
    });
    await askToReturn();
    await press('sheet-collection-return-confirm');
    await waitFor(() => expect(currentToast()?.text).toMatch('هنوز معلوم نیست که ثبت شد یا نه'));
    expect(writes()).toHaveLength(1);
  });
});

describe('a group', () => {
  const show = async (rows: RequisitionHeader[], answers?: Answers) => {
    await standAt({ params: { ids: rows.map((each) => each.requisitionHeaderId).join() } });
    const service = serve(rows, answers);
    await showInApp(<CollectionGroupScreen />);
    for (const index of rows.keys()) await press(`group-line-${index}-pick`);
    return service;
  };
  const accept = async () => {
    await press('btn-group-accept');
    await press('sheet-group-accept-confirm');
  };

  test('is confirmed one by one where there are no batches; what is refused stays', async () => {
    const batch = { collectionBatchId: 'batch' };
    const { waiting, writes } = await show([row('a', batch), row('b', batch), row('c', batch)], {
      'PUT collectionBatch/stateChange': () => {
        // Somebody else was faster.
        waiting.delete('a');
        throw new ApiError('notFound', 'نیست', { status: 404 });
      },
      'PUT requisition/stateChange': ({ body }) => {
        const { requisitionHeaderId: id } = body as RequisitionHeader;
        if (id === 'c') throw new ApiError('business', 'کسری دارد');
        waiting.delete(id);
      },
    });
    await accept();
    expect(await screen.findByText(/C: کسری دارد/)).toBeTruthy();
    expect(writes().map(([url, body]) => [url, (body as RequisitionHeader).requisitionHeaderId])).toEqual([
      ['collectionBatch/stateChange', undefined],
      ['requisition/stateChange', 'b'],
      ['requisition/stateChange', 'c'],
    ]);
    expect(currentToast()?.text).toBe('۲ درخواست تائید شد؛ ۱ درخواست نشد.');
    expect(screen.getByText('تائید جمع‌آوری (۱)')).toBeTruthy();
    expect(router.replace).not.toHaveBeenCalled();
  });

  test('keeps the ticks of what is refused, though they were made for the others too', async () => {
    const shared = (id: string) => () => [line(`${id}1`, { partNumber: 'P' })];
    await standAt({ params: { ids: 'a,b' } });
    const { waiting } = serve([row('a'), row('b')], {
      'GET requisitionDetail/a': shared('a'),
      'GET requisitionDetail/b': shared('b'),
      'PUT requisition/stateChange': ({ body }) => {
        const { requisitionHeaderId: id } = body as RequisitionHeader;
        if (id === 'b') throw new ApiError('business', 'کسری دارد');
        waiting.delete(id);
      },
    });
    await showInApp(<CollectionGroupScreen />);
    await press('group-line-0-pick');
    await accept();
    expect(await screen.findByText('تائید جمع‌آوری (۱)')).toBeTruthy();
    await waitFor(() => expect(screen.getByTestId('group-line-0-pick')).toBeChecked());
    expect(await preferences.get(groupPickedKey(['a', 'b']))).not.toBeNull();
    await forgetTicksOfGone('shop', new Set());
    expect(await preferences.get(groupPickedKey(['a', 'b']))).toBeNull();
  });

  test('says why its batch was refused, though none of it is left in the list', async () => {
    const batch = { collectionBatchId: 'batch' };
    const { waiting } = await show([row('a', batch), row('b', batch)], {
      'PUT collectionBatch/stateChange': () => {
        waiting.clear();
        throw new ApiError('business', 'دسته برگشت خورده است');
      },
    });
    await accept();
    expect(await screen.findByTestId('group-empty')).toBeTruthy();
    expect(screen.getByText('دسته برگشت خورده است')).toBeTruthy();
  });

  test('says which was not confirmed and why, though none of it is left in the list', async () => {
    const { waiting } = await show([row('a'), row('b')], {
      'PUT requisition/stateChange': ({ body }) => {
        const { requisitionHeaderId: id } = body as RequisitionHeader;
        waiting.delete(id);
        if (id === 'b') throw new ApiError('business', 'برگشت خورده است');
      },
    });
    await accept();
    expect(await screen.findByTestId('group-empty')).toBeTruthy();
    expect(screen.getByText(/B: برگشت خورده است/)).toBeTruthy();
  });

  test('says that all were confirmed once a late one is seen to have been', async () => {
    const { waiting } = await show([row('a'), row('b')], {
      'PUT requisition/stateChange': ({ body }) => {
        const { requisitionHeaderId: id } = body as RequisitionHeader;
        if (id === 'b') throw new ApiError('timeout', 'دیر شد');
        waiting.delete(id);
      },
    });
    await accept();
    expect(await screen.findByText(/B: پاسخ سرور طول کشید/)).toBeTruthy();
    waiting.delete('b');
    expect(
      await screen.findByText(/همهٔ درخواست‌های این گروه تائید شده/, undefined, { timeout: 4_000 }),
    ).toBeTruthy();
    expect(screen.queryByTestId('group-failures')).toBeNull();
  });

  test('that was sent back by somebody else is not said to be confirmed', async () => {
    await standAt({ params: { ids: 'a,b' } });
    serve([], {
      'GET sellerRequisition': ({ params }) => ({
        list: 'showHistory' in (params as object) ? [row('a')] : [],
      }),
    });
    await showInApp(<CollectionGroupScreen />);
    expect(await screen.findByText(/دیگر در فهرست جمع‌آوری نیستند/)).toBeTruthy();
  });

  test('that is a batch is confirmed whole or not at all', async () => {
    let isRefused = true;
    const batch = { collectionBatchId: 'batch' };
    const { waiting, writes } = await show([row('a', batch), row('b', batch)], {
      'PUT collectionBatch/stateChange': () => {
        if (isRefused) throw new ApiError('business', 'دسته تائید نشد.\nA: خالی است');
        waiting.clear();
      },
    });
    await accept();
    expect(await screen.findByText(/A: خالی است/)).toBeTruthy();
    isRefused = false;
    await waitFor(() => expect(screen.getByTestId('btn-group-accept')).toBeEnabled());
    await waitFor(() => expect(screen.queryByTestId('sheet-group-accept')).toBeNull());
    await accept();
    await waitFor(() => expect(router.replace).toHaveBeenCalled());
    expect(writes()).toHaveLength(2);
    expect(currentToast()?.text).toBe('جمع‌آوری ۲ درخواست تائید شد.');
    await waitFor(async () => expect(await preferences.get(groupPickedKey(['b', 'a']))).toBeNull());
  });
});

test.each([
  ['another warehouse has done its share', OTHERS_SHARE, 'تائید شد', 1],
  ['it went back and came again', TAKEN_UP_AGAIN, 'اکنون «جمع آوری» است؛ کاری انجام نشد', 0],
])('what is accepted once %s while the question stood open', async (_, changes, told, count) => {
  let history: object[] = [];
  const { writes } = serve([row('a')], { 'GET requisition/stateHistory/a': () => history });
  await showInApp(<ReadyForCollectionScreen />);
  await press('collection-a-more');
  await press('sheet-collection-actions-accept');
  await screen.findByTestId('sheet-collection-accept');
  history = changes;
  await press('sheet-collection-accept-confirm');
  await waitFor(() => expect(currentToast()?.text).toMatch(told));
  expect(writes()).toHaveLength(count);
});

test('a question from the list waits for a count that is being stored, and goes where that is refused', async () => {
  const answers: ((isStored: boolean) => void)[] = [];
  serve([row('a')], {
    'PUT requisitionDetail': () =>
      new Promise((resolve, reject) =>
        answers.push((isStored) =>
          isStored ? resolve({ qty: 4 }) : reject(new ApiError('business', 'موجودی نیست')),
        ),
      ),
  });
  await showInApp(<ReadyForCollectionScreen />);
  for (const isStored of [false, true]) {
    const field = fieldOf(collectedQuantity, { row: row('a'), line: line('a1') });
    await act(async () => field.change({ value: 4 }, { seen: 5 }));
    await press('collection-a-more');
    await press('sheet-collection-actions-accept');
    expect(await screen.findByTestId('sheet-collection-accept-confirm')).toBeBusy();
    await waitFor(() => expect(answers).toHaveLength(1));
    await act(async () => answers.pop()?.(isStored));
    if (isStored) {
      await waitFor(() => expect(screen.getByTestId('sheet-collection-accept-confirm')).not.toBeBusy());
    } else {
      await waitFor(() => expect(screen.queryByTestId('sheet-collection-accept')).toBeNull());
      expect(currentToast()?.text).toMatch('موجودی نیست');
    }
  }
});

test('only what goes together can be chosen together; a search hides no choice', async () => {
  const rows = [row('a'), row('b', { toWarehouseId: 'else' }), row('c')];
  const { waiting } = serve(rows);
  const { queryClient } = await showInApp(<ReadyForCollectionScreen />);
  expect(await screen.findByText('۳ درخواست در انتظار جمع‌آوری')).toBeTruthy();
  expect(screen.getByTestId('collection-a-batchable')).toBeTruthy();
  expect(screen.queryByTestId('collection-b-batchable')).toBeNull();

  await press('btn-collection-filter');
  await press('filter-batchableOnly');
  await press('btn-filters-apply');
  expect(screen.getByText('۲ از ۳ درخواست')).toBeTruthy();
  await press('collection-c');
  isOff('btn-selection-group-form');
  await press('collection-a');
  await fireEvent.changeText(screen.getByTestId('input-collection-search'), 'هیچ');
  expect(screen.getByTestId('collection-empty')).toBeTruthy();
  await press('btn-selection-group-form');
  expect(router.push).toHaveBeenCalledWith({
    pathname: '/warehouse/ready-for-collection/group',
    params: { ids: 'c,a' },
  });

  // One that somebody else has moved on is no longer chosen.
  await fireEvent.changeText(screen.getByTestId('input-collection-search'), '');
  await press('btn-collection-select');
  await press('collection-a');
  expect(screen.queryByTestId('collection-b')).toBeNull();
  waiting.delete('a');
  await act(() => queryClient.invalidateQueries());
  expect(await screen.findByText('لغو انتخاب')).toBeTruthy();
});
