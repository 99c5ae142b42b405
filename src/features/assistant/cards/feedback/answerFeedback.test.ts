/*
 * Checks the ratings of one conversation without any component: what shows at once, what is sent
 * and in which order, and what is undone. Each test rates first and then waits, because showing is
 * immediate while sending is queued.
 */
import { signInBuyer } from '@/testing/render';
import { answerStreams } from '@/testing/stream';
import { createAnswerFeedback } from './answerFeedback';

jest.mock('@/platform/streamingFetch', () => ({ streamingFetch: jest.fn() }));

/**
 * Sending runs through chained promises that `rate` does not return, so a short real pause lets
 * the queue empty.
 */
const rest = () => new Promise((resolve) => setTimeout(resolve, 10));
/**
 * An id without a place can be sent only if it equals `latest`.
 */
const open = (sessionId: string | null = 's', latest = 'fresh') => {
  const { shown, rate } = createAnswerFeedback(
    () => sessionId,
    (id) => id === latest,
  );
  return { rate, ratingOf: (id: string) => shown.get().get(id)?.rating ?? null };
};

beforeEach(() => signInBuyer());

test('the place of an answer is sent where it is known, and kept where it is told', async () => {
  const sent = answerStreams(() => ({ json: { message_index: 6 } }));
  const { rate, ratingOf } = open();
  rate('history-4', 'like');
  // Goes out without a place, as an id like `history-4` is the only kind that carries one. The
  // answer names 6, which the two later changes then use.
  rate('fresh', 'dislike');
  rate('fresh', 'dislike', ['slow', 'wrong'], 'دیر');
  rate('fresh', null);
  expect(ratingOf('fresh')).toBeNull();
  await rest();
  expect(sent.map(({ method, path, body }) => [method, path, body])).toEqual([
    ['POST', 'sessions/s/feedback', { rating: 'like', message_index: 4 }],
    ['POST', 'sessions/s/feedback', { rating: 'dislike' }],
    [
      'POST',
      'sessions/s/feedback',
      { rating: 'dislike', message_index: 6, reasons: ['slow', 'wrong'], comment: 'دیر' },
    ],
    ['DELETE', 'sessions/s/feedback?messageIndex=6', undefined],
  ]);
});

test('a refused rating is undone, and no later one with it', async () => {
  answerStreams(({ body }) => ({
    status: (body as { rating: string }).rating === 'like' ? 500 : 200,
    json: {},
  }));
  const { rate, ratingOf } = open();
  rate('history-2', 'like');
  rate('fresh', 'like');
  rate('fresh', 'dislike');
  expect(ratingOf('history-2')).toBe('like');
  await rest();
  // Its only change was refused, so nothing is left to show. For `fresh` just the refused like is
  // removed, and the later dislike stays.
  expect(ratingOf('history-2')).toBeNull();
  expect(ratingOf('fresh')).toBe('dislike');
});

test('an answer whose place is unknown is not rated in place of the latest', async () => {
  const sent = answerStreams(() => ({ json: {} }));
  const { rate, ratingOf } = open('s', 'later');
  rate('fresh', 'like');
  await rest();
  expect([sent, ratingOf('fresh')]).toEqual([[], null]);
});

test('before the service has named the conversation nothing is sent', async () => {
  const sent = answerStreams(() => ({}));
  const { rate, ratingOf } = open(null);
  rate('a', 'like');
  await rest();
  expect(ratingOf('a')).toBe('like');
  expect(sent).toEqual([]);
});
