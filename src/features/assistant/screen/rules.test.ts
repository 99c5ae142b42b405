import { act, renderHook } from '@testing-library/react-native';
import { decidingOf } from '../cards/confirm/deciding';
import { confirmsIn } from '../chat/cards';
import type { AssistantCard, CardsByMessage } from '../chat/records';
import type { ActionStatus, ConfirmRequest } from '../protocol/records';
import { documentPanelPath, panelUrl } from './barcode/panelLinks';
import { correctableQuestions, holderIn, pinnedConfirm, supersededRequests } from './confirms';
import { createFollower } from './follower';
import { receiptStageText } from './receipt/receiptStage';
import { useConfirms } from './useConfirms';

describe('what waits for a confirmation', () => {
  const request = (action_id: string, kind = 'purchase_order', status?: ActionStatus): ConfirmRequest => ({
    action_id,
    preview: { kind },
    ...(status && { state: { status } }),
  });

  it('is found in the order of the conversation', () => {
    const confirm = (id: string) => ({ id, kind: 'confirm' as const, confirm: request(id) });
    const cards: CardsByMessage = new Map([
      ['m1', [{ id: 'n', kind: 'note', text: '' }, confirm('a')]],
      ['m2', [confirm('b'), confirm('c')]],
    ]);
    expect(confirmsIn(cards).map(({ action_id }) => action_id)).toEqual(['a', 'b', 'c']);
  });

  it('leaves only the newest of each kind, and pins the newest that is open', () => {
    const requests = [
      request('r1', 'receipt'),
      request('p1'),
      // Confirmed, and then the earlier one must not be offered again.
      request('p2', 'purchase_order', 'done'),
      request('r2', 'receipt', 'pending'),
      request('other', 'other'),
    ];
    const superseded = supersededRequests(requests);
    expect([...superseded]).toEqual(['r1', 'p1']);
    const pin = (...settled: string[]) =>
      pinnedConfirm(requests, (id) => superseded.has(id) || settled.includes(id))?.action_id;
    expect([pin(), pin('other'), pin('other', 'r2')]).toEqual(['other', 'r2', undefined]);
  });
});

it('says on an open request that another like it was carried out', async () => {
  const request = (action_id: string, ...names: string[]): ConfirmRequest => ({
    action_id,
    preview: { kind: 'purchase_order', stores: [{ lines: names.map((name) => ({ name, qty: 1 })) }] },
  });
  const requests = [
    request('old', 'لنت'),
    request('late', 'لنت'),
    request('again', 'لنت'),
    request('other', 'تسمه'),
  ];
  const cards: CardsByMessage = new Map([
    ['m', requests.map((confirm) => ({ id: confirm.action_id, kind: 'confirm' as const, confirm }))],
  ]);
  const { result } = await renderHook(() => useConfirms(cards));
  await act(async () => result.current.noteDecision('late', { status: 'done' }));
  expect(requests.map((confirm) => !!decidingOf(confirm).get().notice)).toEqual([false, false, true, false]);
});

describe('purchases', () => {
  type Good = string | { name: string; part_number?: string };
  const purchase = (action_id: string, ...goods: Good[]): ConfirmRequest => ({
    action_id,
    preview: {
      kind: 'purchase_order',
      stores: goods.map((good) => ({
        lines: [{ qty: action_id.length, ...(typeof good === 'string' ? { name: good } : good) }],
      })),
    },
  });
  const pad = { name: 'لنت', part_number: '1' };

  it.each<[string, Good[], Good[], boolean, boolean]>([
    ['other goods', ['لنت'], ['فیلتر'], false, false],
    ['the same goods', ['لنت'], ['لنت'], true, true],
    ['the same and more', ['لنت'], ['فیلتر', 'لنت'], true, true],
    ['a part of them', ['لنت', 'فیلتر'], ['لنت'], false, true],
    ['the same part of another name', [pad], [{ ...pad, name: 'فیلتر' }], false, false],
    ['the same name with another number', [pad], [{ ...pad, part_number: '2' }], false, false],
    ['the same name without a number', [pad], ['لنت'], true, true],
    ['goods that nobody names', ['لنت'], [], false, true],
  ])('a later one of %s', (_, earlier, later, isReplaced, isHeld) => {
    const [first, second] = [purchase('a', ...earlier), purchase('bb', ...later)];
    expect(supersededRequests([first, second]).has('a')).toBe(isReplaced);
    expect(holderIn([first], second)).toBe(isHeld ? first : undefined);
  });
});

test('answers can be corrected until something comes of them, or the next receipt', () => {
  const questions = { id: 'q', kind: 'questions' as const, questions: { title: 'رسید' } };
  const confirm = {
    id: 'c',
    kind: 'confirm' as const,
    confirm: { action_id: 'a', preview: { kind: 'receipt' } },
  };
  const receipt = { id: 'r', kind: 'receipt' as const, receipt: { index: 1 } };
  const isFound = (cards: AssistantCard[], isOpen = true) =>
    correctableQuestions(new Map([['m', cards]]), () => isOpen) === questions.questions;
  expect(isFound([receipt, questions])).toBe(true);
  expect(isFound([receipt, questions, confirm])).toBe(true);
  expect(isFound([receipt, questions, confirm], false)).toBe(false);
  expect(isFound([receipt, questions, receipt])).toBe(false);
});

describe('following the answer', () => {
  const scrollToEnd = jest.fn();
  const follow = () => {
    const follower = createFollower(1);
    follower.attach({ scrollToEnd });
    return follower;
  };
  beforeEach(() => {
    jest.useFakeTimers();
    scrollToEnd.mockClear();
  });
  afterEach(() => jest.useRealTimers());

  const at = (offset: number, content = 2000) => ({ offset, viewport: 500, content });

  it('ends when the user scrolls away, even while the answer holds the list, and begins again with a message', () => {
    const follower = follow();
    follower.resized(1);
    follower.scrolled(at(1500));
    follower.resized(1);
    // The user's finger, in the middle of the hold: not far yet, but away.
    follower.scrolled(at(1490, 2010));
    follower.scrolled(at(1480, 2010));
    scrollToEnd.mockClear();
    follower.resized(1);
    follower.grown();
    jest.runAllTimers();
    expect(scrollToEnd).not.toHaveBeenCalled();
    follower.resized(2);
    expect(scrollToEnd).toHaveBeenCalledTimes(1);
  });

  it('is not ended by its own jumps, nor by the last few lines', () => {
    const follower = follow();
    follower.resized(1);
    follower.scrolled(at(200));
    follower.scrolled(at(900));
    scrollToEnd.mockClear();
    follower.resized(1);
    expect(scrollToEnd).toHaveBeenCalled();
    jest.advanceTimersByTime(700);
    follower.scrolled(at(1421));
    scrollToEnd.mockClear();
    follower.resized(1);
    expect(scrollToEnd).toHaveBeenCalled();
  });

  it('leaves a form that grows under a finger where it is, until there is another message', () => {
    const follower = follow();
    follower.touched();
    follower.resized(1);
    follower.reshaped();
    // The service takes its time.
    jest.advanceTimersByTime(20_000);
    follower.resized(1);
    expect(scrollToEnd).not.toHaveBeenCalled();
    follower.grown()();
    follower.resized(2);
    follower.resized(2);
    expect(scrollToEnd).toHaveBeenCalledTimes(2);
  });

  it('looks again once the list has been measured, and only for the last change', () => {
    const follower = follow();
    follower.grown()();
    follower.grown();
    jest.advanceTimersByTime(800);
    expect(scrollToEnd.mock.calls).toEqual([
      [{ animated: false }],
      [{ animated: false }],
      [{ animated: false }],
    ]);
    scrollToEnd.mockClear();
    follower.focused();
    follower.resized(1);
    expect(scrollToEnd).toHaveBeenLastCalledWith({ animated: false });
    jest.advanceTimersByTime(1500);
    follower.resized(1);
    expect(scrollToEnd).toHaveBeenLastCalledWith({ animated: true });
  });
});

test.each([
  [{ can_navigate: true, page_path: '/a', document_id: 'x/ y' }, '/a?referenceId=x%2F%20y'],
  [{ can_navigate: true, page_path: '/a?b=1', document_id: '5' }, '/a?b=1&referenceId=5'],
  [{ can_navigate: true, page_path: '/a' }, '/a'],
  [{ can_navigate: true, page_path: '' }, null],
  [{ page_path: '/a', document_id: '5' }, null],
])('the page of the document %j', (document, path) => {
  expect(documentPanelPath(document)).toBe(path);
});

test.each([
  ['https://panel.test//', '/a?b=1', 'https://panel.test/a?b=1'],
  ['', '/a', null],
  ['https://panel.test', null, null],
  // These would lead to another host.
  ['https://panel.test', '.evil.test/a', null],
  ['https://panel.test', '@evil.test/a', null],
  ['https://panel.test', '//evil.test/a', null],
])('the address of %s and %s', (root, path, url) => {
  expect(panelUrl(root, path)).toBe(url);
});

test('tells how much of a photo has gone out', () => {
  const textAt = (sent: number) => receiptStageText({ step: 'sending', sent });
  expect(textAt(0.374)).toContain('۳۷٪');
  expect(textAt(1.2)).toContain('۱۰۰٪');
});
