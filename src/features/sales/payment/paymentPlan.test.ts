/*
 * Checks how `usePaymentPlan` deals with overlapping reads and with a term that can't be used. The
 * tests start requests with `run`, release their answers with `answer` in the order they need, and
 * look at the hook's result in between.
 */
import { act, renderHook } from '@testing-library/react-native';
import { ApiError } from '@/core/http/envelope';
import { createTestClient, queryFrame } from '@/testing/render';
import { answerRequests } from '@/testing/server';
import { usePaymentPlan } from './paymentPlan';

const planOf = (remain: number) => ({ paymentTermId: 'now', cash: { remain } });

/** Holds the answers back; `answer` gives them by the number of the request, counted from 0. */
async function show() {
  const answers: ((plan: unknown) => void)[] = [];
  const sent = answerRequests({
    'POST orderPayment/faceToFace/createHeader': () => new Promise((resolve) => answers.push(resolve)),
  });
  const { result } = await renderHook(() => usePaymentPlan('o', null), {
    wrapper: queryFrame(createTestClient()),
  });
  // Doesn't wait for the request: its answer is still held back, so waiting would never end.
  const run = (request: () => unknown) => act(async () => void request());
  const answer = (index: number, plan: unknown) => act(async () => answers[index]?.(plan));
  return { sent, result, run, answer };
}

test('an earlier request never replaces what a later one gave', async () => {
  const { result, run, answer } = await show();
  await run(() => result.current.read(null));
  await run(() => result.current.reload());
  await answer(1, planOf(0));
  // The later plan is shown, but the first request is still running: the count went from 2 to 1.
  expect(result.current.reading).toBe(true);
  await answer(0, planOf(900));
  expect(result.current).toMatchObject({ plan: planOf(0), reading: false });

  await run(() => result.current.reload());
  // `show` marks all 3 sent requests as answered, so the third one's answer, at index 2, is
  // dropped.
  await run(() => result.current.show(null));
  await answer(2, planOf(900));
  expect(result.current).toMatchObject({ plan: null, termId: null });
});

test('goes back to the former term when there is no plan under the chosen one', async () => {
  const { sent, result, run, answer } = await show();
  await run(() => result.current.read(null));
  await answer(0, planOf(900));
  await run(() => result.current.choose('month'));
  expect(result.current.termId).toBe('month');
  // Resolving with a rejected promise makes the request fail.
  await answer(1, Promise.reject(new ApiError('server', 'نشد')));
  expect(result.current).toMatchObject({ plan: planOf(900), termId: 'now' });

  // What a colleague has chosen meanwhile is shown, and not undone.
  await run(() => result.current.choose('month'));
  await answer(2, { paymentTermId: 'week' });
  await answer(3, { paymentTermId: 'week' });
  expect(result.current.termId).toBe('week');
  // No body names a term, so neither attempt went as far as asking for a plan under `month`.
  expect(sent.map(({ body }) => body)).toEqual(Array(4).fill({ orderHeaderId: 'o', paymentTermId: null }));
});
