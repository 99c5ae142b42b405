/*
 * Checks the reading ahead of the home dashboard together with the screen that later uses it. One
 * query client is shared by both, so an answer fetched before drawing is found in its cache. A
 * fake server counts the requests by path, and these counts tell whether the screen asked again.
 */
import { screen, waitFor } from '@testing-library/react-native';
import { api, setApiHandlers } from '@/core/http/services';
import { type ActiveProfile, sessionStore } from '@/core/session/session';
import { saleManagerReply } from '@/fixtures/home';
import { createTestClient, showInApp } from '@/testing/render';
import { answerClient } from '@/testing/server';
import { HomeScreen } from './HomeScreen';
import { readHomeAhead } from './readAhead';

const RESOLVE = 'home/dashboard/resolve';
const MANAGER = 'home/dashboard/saleManager';
const PERIOD = { fromDate: '2026-10-01', toDate: '2026-10-02' };
const profileOf = (ownerTypeCode: string | null): ActiveProfile => ({
  shopId: 's1',
  ownerUserInfoId: 'o1',
  title: '',
  logoUrl: null,
  ownerTypeCode,
});

// The numbers are the failures to come and the dashboard requests expected in all: with 1 failure,
// the first request comes from reading ahead and the second from the screen.
test.each([
  ['uses what was read ahead', 0, 1],
  ['asks again for what failed, which nobody was told of', 1, 2],
])('the home screen %s', async (_what, failures, requests) => {
  const onRequestError = jest.fn();
  setApiHandlers({ onRequestError });
  const profile = profileOf('seller');
  sessionStore.set({
    status: 'signedIn',
    tokens: { accessToken: 'a', refreshToken: 'r', expiresAt: 9e15 },
    profile,
  });
  let failuresLeft = failures;
  const sent = answerClient(api.sal, {
    [RESOLVE]: () => ({ kind: 2, allowed: [2], available: [2] }),
    [MANAGER]() {
      // Counts down as it compares: from 1 the first call throws and leaves 0, so the second call
      // replies.
      if (failuresLeft-- > 0) throw new Error('خطا');
      return saleManagerReply(PERIOD);
    },
  });
  const client = createTestClient();
  await readHomeAhead(client, profile);
  expect(sent[MANAGER]).toHaveLength(1);
  await showInApp(<HomeScreen />, client);
  await waitFor(() => screen.getByText('خلاصه فروش'));
  // The resolve answer is asked for once in both cases, as it succeeded and is still within its
  // stale time when the screen mounts.
  expect([sent[RESOLVE]?.length, sent[MANAGER]?.length]).toEqual([1, requests]);
  expect(onRequestError).not.toHaveBeenCalled();
});

// The buyer is turned away by the account check, null already by the lack of a type; both return
// before the first request.
test.each(['buyer', null])('nothing is read ahead for an account of type %s', async (type) => {
  const sent = answerClient(api.sal, {});
  await readHomeAhead(createTestClient(), profileOf(type));
  expect(sent).toEqual({});
});
