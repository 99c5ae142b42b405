/*
 * Shows the release notes of the version policy as a page, with a header that leads back to the
 * about page whatever route came before. It shares its query with the update sheets, so an answer
 * that is already cached appears at once.
 */
import { useRouter } from 'expo-router';
import { AppText } from '@/design/AppText';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { useAppVersionInfo } from './appVersion';
import { ReleaseNotesList } from './ReleaseNotes';

export const RELEASE_NOTES_TITLE = 'تغییرات نسخه‌ها';

const TEXTS = {
  caption: 'لیست تغییرات و بهبودهای اپلیکیشن',
  empty: 'فهرست تغییرات در دسترس نیست.',
} as const;

export function ReleaseNotesScreen() {
  const router = useRouter();
  // While the first load runs, neither the list nor the empty text shows. The empty text covers
  // both a failed load without data and a policy without notes.
  const { data, isLoading } = useAppVersionInfo();
  return (
    <>
      <ScreenHeader
        testID="header-release-notes"
        title={RELEASE_NOTES_TITLE}
        belowAppHeader
        onBack={() => router.navigate('/about')}
      />
      <Screen testID="screen-release-notes" insetTop={false}>
        <AppText variant="caption" tone="secondary">
          {TEXTS.caption}
        </AppText>
        {data?.releaseNotes.length ? (
          <ReleaseNotesList notes={data.releaseNotes} />
        ) : (
          !isLoading && <AppText tone="muted">{TEXTS.empty}</AppText>
        )}
      </Screen>
    </>
  );
}
