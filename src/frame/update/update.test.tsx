/*
 * Checks the update rules first as plain functions and then through the rendered sheets and the
 * notes page. The component tests set the service's answer with policy before they render, because
 * the query runs on mount. To change the answer later they call policy again and refetch. Waiting
 * for the query or for a text comes before the checks, since the answers arrive asynchronously.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { appConfig } from '@/core/config';
import { api } from '@/core/http/services';
import { preferences } from '@/core/preferences';
import { links } from '@/platform/links';
import { showInApp } from '@/testing/render';
import { answerClient } from '@/testing/server';
import { AppUpdateSheet } from './AppUpdateSheet';
import { compareSemver, decideUpdate, readAppVersionInfo, whatsNewFor } from './appVersion';
import { ReleaseNotesScreen } from './ReleaseNotesScreen';
import { WHATS_NEW_KEY, WhatsNewSheet } from './WhatsNewSheet';

// Keeps the tests from opening a real address, and resolves, so the error toast stays out of the
// way.
jest.mock('@/platform/links', () => ({ links: { open: jest.fn(async () => {}) } }));

const installed = appConfig.version;
const policy = (fields: object) => answerClient(api.public, { 'app/version': () => fields });
const press = (testID: string) => fireEvent.press(screen.getByTestId(testID));

// In the first row minor 2 is below 3, which forces. The second forces through the list although
// 1.2.3 is also the latest. In the fifth, v2.0.0 and 2.0 are not three plain numbers, so the
// comparison gives null and nothing is asked. The last two show that wrong types and a missing
// policy do not force either.
test.each([
  [{ minSupportedVersion: '1.3.0', latestVersion: '1.3.0' }, 'forced'],
  [{ minSupportedVersion: '1.0.0', latestVersion: '1.2.3', forceUpdateVersions: ['1.2.3'] }, 'forced'],
  [{ minSupportedVersion: '1.0.0', latestVersion: '1.2.4' }, 'optional'],
  [{ minSupportedVersion: '1.0.0', latestVersion: '1.2.3' }, 'none'],
  [{ minSupportedVersion: 'v2.0.0', latestVersion: '2.0' }, 'none'],
  [{ minSupportedVersion: 2, latestVersion: null, forceUpdateVersions: '1.2.3', releaseNotes: {} }, 'none'],
  [null, 'none'],
])('of version 1.2.3 the policy %j asks: %s', (fields, kind) =>
  expect(decideUpdate('1.2.3', readAppVersionInfo(fields)).kind).toBe(kind),
);

// Parts compare as numbers: 10 is above 9, while as text it would sort below. Outer spaces are
// trimmed; a missing part or a suffix makes the order unknown.
test.each([
  [' 1.2.3 ', '1.2.3', 0],
  ['1.10.0', '1.9.9', 1],
  ['1.9.0', '1.10.0', -1],
  ['1.2', '1.2.3', null],
  ['1.2.3-beta', '1.2.3', null],
])('%s against %s is %s', (a, b, order) => expect(compareSemver(a, b)).toBe(order));

test('the notes of the installed version are news until they were seen', () => {
  const { releaseNotes } = readAppVersionInfo({
    releaseNotes: [{ version: '1.1.0', items: ['a', { kind: 'magic' }, null] }, { version: '1.2.0' }],
  });
  // Three entries give two items: the plain string becomes an "other" item, the unknown kind
  // becomes "other" with empty text, and the null entry is dropped.
  const items = [
    { kind: 'other', text: 'a' },
    { kind: 'other', text: '' },
  ];
  const news = (seen: string | null | undefined, version = '1.1.0') =>
    whatsNewFor(seen, version, releaseNotes);
  // Null means that no version was seen, and 1.0.9 is older than 1.1.0, so both give news.
  expect([news(null), news('1.0.9')]).toEqual([
    { version: '1.1.0', items },
    { version: '1.1.0', items },
  ]);
  // In turn: the seen version is not known yet, it equals the installed one, it cannot be
  // compared, and the note for 1.2.0 has no items.
  expect([news(undefined), news('1.1.0'), news('x'), news(null, '1.2.0')]).toEqual([null, null, null, null]);
});

test('a forced update can only be fetched', async () => {
  // The installed version lies below the minimum, which forces. There is no downloadUrl, so the
  // store address is the one to open.
  policy({ latestVersion: '9.0.0', minSupportedVersion: '9.0.0', storeUrl: 'market://x' });
  await showInApp(<AppUpdateSheet />);
  await waitFor(() => screen.getByText('به‌روزرسانی لازم است'));
  expect(screen.queryByTestId('btn-app-update-later')).toBeNull();
  // Closing must have no effect here; the last check finds the sheet still in place.
  await press('sheet-app-update-close');
  await press('btn-app-update-download');
  expect(links.open).toHaveBeenCalledWith('market://x');
  expect(screen.getByTestId('sheet-app-update')).toBeTruthy();
});

test('an update that was put off comes back with a newer version only', async () => {
  // Without a minimum version the update cannot be forced, so it stays optional.
  policy({ latestVersion: '9.0.0' });
  const { queryClient: client } = await showInApp(<AppUpdateSheet />);
  await waitFor(() => screen.getByText('نسخهٔ جدید اپ'));
  // The policy gives neither a download nor a store address.
  expect(screen.getByTestId('btn-app-update-download')).toBeDisabled();
  await press('btn-app-update-later');
  await waitFor(() => expect(screen.queryByTestId('sheet-app-update')).toBeNull());
  // 9.0.1 differs from the 9.0.0 that was put off. The text is matched in Persian digits, as the
  // sheet shows it.
  policy({ latestVersion: '9.0.1' });
  await client.refetchQueries();
  await waitFor(() => screen.getByText(/۹\.۰\.۱/));
});

test("what's new waits for a pending update, shows once and is then remembered", async () => {
  const releaseNotes = [{ version: installed, items: ['تازه'] }];
  policy({ latestVersion: '9.0.0', releaseNotes });
  const { queryClient: client } = await showInApp(<WhatsNewSheet />);
  // Until the query has settled the sheet is absent anyway, so the next check would prove nothing.
  await waitFor(() => expect(client.isFetching()).toBe(0));
  expect(screen.queryByTestId('sheet-whats-new')).toBeNull();
  // The latest version now equals the installed one, so no update is pending and the news may
  // show.
  policy({ latestVersion: installed, releaseNotes });
  await client.refetchQueries();
  await waitFor(() => screen.getByText('• تازه'));
  await press('btn-whats-new-close');
  await waitFor(() => expect(screen.queryByTestId('sheet-whats-new')).toBeNull());
  expect(await preferences.get(WHATS_NEW_KEY)).toBe(installed);
});

test('a release opens, and one kind of its changes can be picked out', async () => {
  const items = [
    { kind: 'feature', text: 'امکان' },
    { kind: 'bugfix', text: 'رفع' },
  ];
  policy({
    releaseNotes: [
      { version: '1.1.0', items },
      { version: '1.0.0', items },
    ],
  });
  await showInApp(<ReleaseNotesScreen />);
  await waitFor(() => screen.getByTestId('release-head-1.0.0'));
  // The first row starts open and lists both items; the closed second row previews just its first
  // item, which is the feature.
  expect(screen.getAllByText('رفع')).toHaveLength(1);
  await press('release-badge-1.0.0-bugfix');
  // The badge opened the second row and filtered it, so the bugfix shows twice. The feature is
  // left in the first row alone, since an open row has no preview.
  expect(screen.getAllByText('رفع')).toHaveLength(2);
  expect(screen.getAllByText('امکان')).toHaveLength(1);
  await press('release-badge-1.0.0-bugfix');
  // The second press cleared the filter but left the row open.
  expect(screen.getAllByText('امکان')).toHaveLength(2);
  await press('release-head-1.0.0');
  expect(screen.getAllByText('رفع')).toHaveLength(1);
});
