/*
 * Drives the review and follow-up screens, and the decision write on its own, against answers
 * given by answerRequests. The handlers read variables of the test when a request comes in, so
 * changing a variable changes what the next read tells, just as if another user had acted. The
 * requests sent are kept, and the tests filter them for PUTs to prove which writes went out and
 * how often. The rule behind most of these checks is that a write whose answer was lost is settled
 * by reading again, not by sending it twice.
 */
import '@shopify/flash-list/jestSetup';
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { setFailureTeller } from '@/core/writes/failures';
import { showToast } from '@/design/feedback/toast';
import { currentToast, expireToast } from '@/design/feedback/toastStore';
import { comeToRest, showInApp, signInBuyer } from '@/testing/render';
import { router, standAt } from '@/testing/router';
import { answerRequests, linesOf } from '@/testing/server';
import { DiscrepancyFollowUpScreen } from './followUp/DiscrepancyFollowUpScreen';
import type { DiscrepancyLine } from './records';
import { DiscrepancyDetailScreen } from './review/DiscrepancyDetailScreen';
import { DiscrepancyListScreen } from './review/DiscrepancyListScreen';
import { PENDING_DISCREPANCY_STATE, REASON_OPTIONS } from './rules';
import { discrepancyWrites } from './writes';

const REASON = REASON_OPTIONS[0].value;
const NO_MENUS = { 'POST check': () => ({}), 'GET menus': () => [] };

/**
 * Called after a handler has made its change, so the server has done the work while the caller
 * sees a timeout. The return type never lets it stand in a handler that gives no answer.
 */
const lose = (): never => {
  throw new ApiError('timeout', 'دیر شد');
};

const press = async (testID: string) => fireEvent.press(await screen.findByTestId(testID));
const says = (text: string) => waitFor(() => expect(currentToast()?.text).toBe(text));

beforeEach(async () => {
  setFailureTeller(({ message }) => showToast(message, 'danger'));
  // The toast store is shared by the tests, so a toast left by the one before is expired first.
  // Otherwise says() could match an old message.
  expireToast(currentToast()?.id ?? 0);
  await signInBuyer();
});

test('a discrepancy is decided line by line and as a whole, each once though answers are lost', async () => {
  const line: DiscrepancyLine = { discrepancyDetailId: 'l', partNumber: '71068', difference: -1 };
  const summary = { discrepancyId: 'd', discrepancyKindDesc: 'رسید خرید', detailCount: 1 };
  // The handlers below flip or read these two: isPending ends once the whole is approved, and
  // isRefused makes the line's approval fail until the test clears it.
  let isPending = true;
  let isRefused = true;
  const sent = answerRequests({
    'GET discrepancy/pending': () =>
      isPending ? [{ ...summary, pendingDetailCount: line.isDecided ? 0 : 1 }] : [],
    'GET discrepancy/d': () => ({
      ...summary,
      discrepancyStatusDesc: isPending ? 'در انتظار بررسی' : 'تایید شده',
      rows: [line],
    }),
    'PUT discrepancy/detail/l/reason': ({ body }) => {
      // The reason is kept on the line before the answer is lost, so the next read of the
      // discrepancy shows that the write did arrive.
      const { reason, description } = body as { reason: string; description: string };
      Object.assign(line, { reason, reasonDescription: description });
      lose();
    },
    'PUT discrepancy/detail/l/approve': () => {
      // A refusal throws before the line is changed, unlike a lost answer, so the line is still
      // undecided and the approval has to be sent again.
      if (isRefused) throw new ApiError('business', 'نشد');
      Object.assign(line, { isDecided: true, detailStatusDesc: 'تایید شده' });
      lose();
    },
    'PUT discrepancy/d/approve': () => {
      isPending = false;
      lose();
    },
  });
  await standAt({ params: { id: 'd' } });
  await showInApp(<DiscrepancyDetailScreen />);
  // Line l is undecided here, so approving the whole brings up the notice to decide the lines
  // first.
  await press('btn-discrepancy-approve');
  expect(await screen.findByText('ابتدا همه ردیف‌های این مغایرت را تایید یا رد کنید.')).toBeTruthy();

  await press('discrepancy-row-l');
  // No reason has been chosen yet, so the first press on approve asks for one. The second, after
  // the choice, leads to the confirmation.
  await press('btn-review-approve');
  expect(await screen.findByText('دلیل مغایرت را انتخاب کنید.')).toBeTruthy();
  await press('select-review-reason');
  await press(`select-review-reason-picker-option-${REASON}`);
  await press('btn-review-approve');
  await press('sheet-discrepancy-decision-confirm');
  // The refused decision stays open for another try.
  await waitFor(() =>
    expect(linesOf(sent).filter((sentLine) => sentLine.includes('l/approve'))).toHaveLength(1),
  );
  // Cleared only after the refused approval has been seen among the requests, so that the first
  // try is sure to meet the refusal.
  isRefused = false;
  // The second confirmation must wait until the button is no longer busy, which shows that the
  // refused try has ended.
  await waitFor(() =>
    expect(screen.getByTestId('sheet-discrepancy-decision-confirm').props.accessibilityState.busy).toBe(
      false,
    ),
  );
  await press('sheet-discrepancy-decision-confirm');
  await says('ردیف مغایرت تایید شد.');
  await waitFor(() =>
    expect(screen.queryByText('ابتدا همه ردیف‌های این مغایرت را تایید یا رد کنید.')).toBeNull(),
  );

  await press('btn-discrepancy-approve');
  await press('sheet-discrepancy-decision-confirm');
  await says('مغایرت به‌طور نهایی تایید شد.');
  await waitFor(() => expect(router.replace).toHaveBeenCalledWith('/warehouse/discrepancy'));
  const state = `?currentState=${PENDING_DISCREPANCY_STATE}`;
  // The reason goes out once although its answer was lost, and the second try does not repeat it.
  // The two line approvals are the refused one and the one that worked, whose lost answer causes
  // no third. The whole is approved once, with its state in the body and so not in this line.
  expect(linesOf(sent).filter((sentLine) => sentLine.startsWith('PUT'))).toEqual([
    'PUT discrepancy/detail/l/reason',
    `PUT discrepancy/detail/l/approve${state}`,
    `PUT discrepancy/detail/l/approve${state}`,
    'PUT discrepancy/d/approve',
  ]);
});

test('a line that somebody else has decided keeps the whole from its decision for one press at most', async () => {
  // Both reads take their counts from this flag when they are asked: false gives one pending line
  // of one, true gives none.
  let isDecided = false;
  const counts = () => ({ detailCount: 1, pendingDetailCount: isDecided ? 0 : 1 });
  answerRequests({
    'GET discrepancy/pending': () => [{ discrepancyId: 'd', ...counts() }],
    'GET discrepancy/d': () => ({ ...counts(), rows: [{ discrepancyDetailId: 'l', isDecided }] }),
  });
  await standAt({ params: { id: 'd' } });
  const { queryClient } = await showInApp(<DiscrepancyDetailScreen />);
  await screen.findByTestId('discrepancy-row-l');
  // Changed after the row is on screen, so the screen still holds the older answer in which the
  // line waits.
  isDecided = true;
  // The first press may still be held back by the older data. Once the queries have come to rest
  // the new state is known, and the second press must open the decision sheet.
  await press('btn-discrepancy-reject');
  await comeToRest(queryClient);
  await press('btn-discrepancy-reject');
  expect(await screen.findByTestId('sheet-discrepancy-decision')).toBeTruthy();
});

test('whoever gives a reason for a line that somebody else has decided is told so, and not asked again', async () => {
  const line: DiscrepancyLine = { discrepancyDetailId: 'l' };
  // The row is copied for each answer, so changing the line later does not reach into data the
  // screen already holds. The screen learns of it only by asking again.
  const sent = answerRequests({
    'GET discrepancy/pending': () => [{ discrepancyId: 'd', detailCount: 1 }],
    'GET discrepancy/d': () => ({ rows: [{ ...line }] }),
  });
  await standAt({ params: { id: 'd' } });
  await showInApp(<DiscrepancyDetailScreen />);
  await press('discrepancy-row-l');
  await press('select-review-reason');
  await press(`select-review-reason-picker-option-${REASON}`);
  // A different reason from the one picked above, so the stored reason cannot be mistaken for this
  // user's own write that got through.
  const reason = REASON_OPTIONS[1].value;
  Object.assign(line, { isDecided: true, detailStatusDesc: 'رد شده', reason });
  await press('btn-review-approve');
  await says('وضعیت آن اکنون «رد شده» است.');
  expect(await screen.findByTestId('btn-review-close')).toBeTruthy();
  // Nothing may be written at all: not the decision, and not the reason either, which would
  // replace the one given by the other person.
  expect(linesOf(sent).filter((one) => one.startsWith('PUT'))).toEqual([]);
});

test('the list offers a whole decision only where no line waits, and keeps a search in sight', async () => {
  // Row 0 is the odd one out: it has no pending line and a kind of its own. Rows 1 to 5 share
  // another kind and have one pending line each.
  const rows = Array.from({ length: 6 }, (_, n) => ({
    discrepancyId: `${n}`,
    discrepancyKindDesc: n ? 'رسید خرید' : 'کسري ارسال',
    detailCount: 1,
    pendingDetailCount: n ? 1 : 0,
  }));
  // The reject handler takes the first row out of the same array that the pending list answers
  // with, so the next read gives five rows, and void makes the answer empty.
  answerRequests({
    ...NO_MENUS,
    'GET discrepancy/pending': () => rows,
    'GET discrepancy/0': () => rows[0],
    'PUT discrepancy/0/reject': () => void rows.shift(),
  });
  await showInApp(<DiscrepancyListScreen />);
  await press('discrepancy-1-more');
  expect(await screen.findByTestId('sheet-discrepancy-actions-details')).toBeTruthy();
  // Row 1 still has a pending line, so its menu offers the details but no rejection of the whole.
  expect(screen.queryByTestId('sheet-discrepancy-actions-reject')).toBeNull();
  await press('sheet-discrepancy-actions-close');

  // The search is typed with the Persian yeh while the row's kind is stored with the Arabic one,
  // so a match proves that the two letters are treated alike. One of the six rows fits.
  await fireEvent.changeText(await screen.findByTestId('input-discrepancy-search'), 'کسری');
  expect(await screen.findByText('۱ از ۶ مغایرت')).toBeTruthy();
  await press('discrepancy-0-more');
  await press('sheet-discrepancy-actions-reject');
  await press('sheet-discrepancy-decision-confirm');
  // The rejected row was the only match, so the filtered list is now empty although five rows
  // remain. The search field has to stay, or the user could not undo the search.
  expect(await screen.findByText('هیچ مغایرتی با این فیلترها یافت نشد.')).toBeTruthy();
  expect(screen.getByTestId('input-discrepancy-search')).toBeTruthy();
});

describe('a whole discrepancy', () => {
  const decision = { kind: 'approveMaster', masterId: 'd', label: '' } as const;

  /** `after`: what the service tells of it once it is decided. */
  function serve(status: string, after: object | null, loses = false) {
    // An object rather than a plain variable, so that a test can close the discrepancy from
    // outside after serve has returned.
    const state = { isOpen: true };
    // The discrepancy is closed before the error is thrown, which makes it a write that succeeded
    // with its answer lost.
    const approve = () => {
      state.isOpen = false;
      if (loses) throw new ApiError('network', 'قطع');
    };
    const sent = answerRequests({
      'GET discrepancy/pending': () => (state.isOpen ? [{ discrepancyId: 'd' }] : []),
      'GET discrepancy/d': () =>
        state.isOpen ? { discrepancyStatusDesc: status, rows: [{ discrepancyDetailId: 'l' }] } : after,
      'PUT discrepancy/d/approve': approve,
    });
    // writes is a function because the requests are still to come when serve returns; they are
    // filtered at the time of asking.
    return { state, writes: () => linesOf(sent).filter((line) => line.startsWith('PUT')) };
  }

  test('is approved while it waits, whatever its status tells', async () => {
    // The status text speaks of an approval, yet the discrepancy is still in the pending list. One
    // PUT must go out, so the list counts and not the wording.
    const { writes } = serve('تایید شده در انبار', null);
    await discrepancyWrites.decide(decision);
    expect(writes()).toHaveLength(1);
  });

  test.each([
    ['is gone', null],
    [
      'tells no more than that it is over',
      { discrepancyStatusDesc: 'حل شده', rows: [{ discrepancyDetailId: 'l' }] },
    ],
  ])(
    'was decided by the try whose answer was lost where it %s, and by nobody knows whom else',
    async (_, after) => {
      // The write closes the discrepancy and then fails with a network error. The later read shows
      // it over without saying how, and since this call had sent its own try, decide resolves
      // after one PUT.
      const lost = serve('در انتظار بررسی', after, true);
      await discrepancyWrites.decide({ ...decision, lines: [{ discrepancyDetailId: 'l' }] });
      expect(lost.writes()).toHaveLength(1);

      // The same end state, but closed before any try. Nothing was sent by this call, so it cannot
      // claim the decision: it has to reject and send no PUT.
      const decided = serve('در انتظار بررسی', after);
      decided.state.isOpen = false;
      await expect(discrepancyWrites.decide(decision)).rejects.toThrow();
      expect(decided.writes()).toEqual([]);
    },
  );
});

test('the follow-up leads to the review only those who have its menu', async () => {
  const row = { discrepancyId: 'd', discrepancyNo: 7, pendingDetailCount: 1, detailCount: 1 };
  // Shared by both halves of the test. The second half spreads these and then gives its own 'GET
  // menus', which wins because it comes later in the object.
  const answers = {
    ...NO_MENUS,
    'POST report/discrepancyFollowUp': () => ({ list: [row], totalCount: 1, byStatus: [{ count: 1 }] }),
    'GET discrepancy/d': () => ({ rows: [] }),
    'GET warehouse': () => [],
    'GET domain': () => [],
  };
  answerRequests(answers);
  const { unmount } = await showInApp(<DiscrepancyFollowUpScreen />);
  // The status group has a count but no description, so the summary falls back to the wording for
  // no status, followed by the count in Persian digits.
  expect(await screen.findByText('بدون وضعیت: ۱')).toBeTruthy();
  await press('followup-d');
  expect(await screen.findByText('این مغایرت ردیفی ندارد.')).toBeTruthy();
  expect(screen.queryByTestId('btn-followup-review')).toBeNull();
  // The first screen is taken down so that the second is the only one answering to these test ids.
  await unmount();

  answerRequests({ ...answers, 'GET menus': () => [{ path: '/warehouse/discrepancy' }] });
  await showInApp(<DiscrepancyFollowUpScreen />);
  await press('followup-d');
  await press('btn-followup-review');
  expect(router.push).toHaveBeenCalledWith({ pathname: '/warehouse/discrepancy/[id]', params: { id: 'd' } });
});
