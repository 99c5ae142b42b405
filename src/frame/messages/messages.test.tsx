/*
 * Checks the message list from reply to cache: how messages are counted, sorted and filtered,
 * which reply shapes can be read, and what happens when one of two overlapping marks is refused.
 * Replies come from an adapter put on api.user, so the code under test runs as usual above it. The
 * last test holds each reply back until it calls for it, which fixes the order in which the marks
 * end.
 */
import { act } from '@testing-library/react-native';
import { api } from '@/core/http/services';
import { sessionStore } from '@/core/session/session';
import { showInApp } from '@/testing/render';
import {
  fetchMessages,
  filterMessages,
  messageCounts,
  notificationKeys,
  sortNewestFirst,
  type UserMessage,
  useMarkMessageSeen,
} from './messages';

/**
 * Unseen, and without isImportant, unless a test says otherwise.
 */
const message = (userMessageId: string, more: Partial<UserMessage> = {}): UserMessage => ({
  userMessageId,
  sendDateTime: '2026-10-14T10:00:00',
  isSeen: false,
  ...more,
});

it('counts, sorts and filters by the same rules', () => {
  const list = [
    message('a', { isSeen: true }),
    message('b', { isImportant: 'yes' as unknown as boolean }),
    message('c', { sendDateTime: '2026-10-15T10:00:00', isImportant: true }),
  ];
  // c is a day later; a and b share one time and keep the order they came in.
  expect(sortNewestFirst(list).map(({ userMessageId }) => userMessageId)).toEqual(['c', 'a', 'b']);
  // b carries the text 'yes', which is not true itself, so c alone counts as important.
  expect(messageCounts(list)).toEqual({ all: 3, unread: 2, read: 1, important: 1 });
  expect(filterMessages(list, 'important')).toEqual([list[2]]);
});

it.each([
  [[message('a')], 1],
  [{ list: [null, message('a')] }, 1],
  [{ total: 0 }, 0],
  [null, 0],
])('reads the reply %j', async (data, length) => {
  api.user.defaults.adapter = async (config) => ({
    config,
    status: 200,
    statusText: '',
    headers: {},
    data: { success: true, data },
  });
  expect(await fetchMessages()).toHaveLength(length);
});

let mark: (id: string) => void;

function Marker() {
  mark = useMarkMessageSeen().mutate;
  return null;
}

/** Does it, and lets the cache tell its followers. */
const settle = (work: () => void) =>
  act(async () => {
    work();
    // Real time has to pass inside act, so that cache updates delivered by a timer are rendered
    // before the next check.
    await new Promise((resolve) => setTimeout(resolve, 5));
  });

it('takes back the mark of the refused message alone', async () => {
  sessionStore.set({
    status: 'signedIn',
    tokens: { accessToken: 'a', refreshToken: 'r', expiresAt: 9e15 },
    profile: { shopId: 's', ownerUserInfoId: 'o', title: '', logoUrl: null, ownerTypeCode: null },
  });
  const answers: Record<string, (success: boolean) => void> = {};
  api.user.defaults.adapter = (config) =>
    new Promise((resolve) => {
      // Kept by address, so the test can answer the marks in an order of its own.
      answers[config.url ?? ''] = (success) =>
        resolve({ config, status: 200, statusText: '', headers: {}, data: { success, data: null } });
    });
  const { queryClient } = await showInApp(<Marker />);
  // Has to be built from the shopId of the session above, or the hook would write to another list.
  const key = notificationKeys.list('s');
  queryClient.setQueryData(key, [message('a/1'), message('b')]);
  const seen = () => queryClient.getQueryData<UserMessage[]>(key)?.map(({ isSeen }) => isSeen);

  await settle(() => mark('a/1'));
  await settle(() => mark('b'));
  expect(seen()).toEqual([true, true]);
  // The slash of a/1 travels as %2F.
  await settle(() => answers['message/seen/a%2F1']?.(false));
  expect(seen()).toEqual([false, true]);
  // The server's list is read again only when it can know of every mark.
  expect(queryClient.getQueryState(key)?.isInvalidated).toBe(false);
  await settle(() => answers['message/seen/b']?.(true));
  expect(seen()).toEqual([false, true]);
  expect(queryClient.getQueryState(key)?.isInvalidated).toBe(true);
});
