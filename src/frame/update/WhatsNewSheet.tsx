/*
 * Shows the changes of the installed version once, then remembers that version as seen. Three
 * things must come together: the policy has arrived, no update is pending, and the stored choice
 * is loaded. Closing stores the installed version, which makes whatsNewFor return null and so
 * hides the sheet.
 */
import { appConfig } from '@/core/config';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { createStoredChoice } from '../start/storedChoice';
import { useAppUpdate, useAppVersionInfo, whatsNewFor } from './appVersion';
import { useSheetTurn } from './sheetTurn';

const TEXTS = {
  title: 'تغییرات این نسخه',
  installed: (version: string) => `نسخهٔ ${toPersianDigits(version)} نصب شد`,
  close: 'متوجه شدم',
} as const;

export const WHATS_NEW_KEY = 'whatsNew.seenVersion';

const seenVersion = createStoredChoice<string | null>({
  key: WHATS_NEW_KEY,
  // The version is plain text already, so it is stored and read back unchanged.
  parse: (text) => text,
  format: (version) => version,
});

/** Tells once, after an install or an update, what the version brought. */
export function WhatsNewSheet() {
  const { value: seen, loaded } = seenVersion.useChoice();
  const { data: info } = useAppVersionInfo();
  const isCurrent = useAppUpdate().kind === 'none';
  // Until the stored choice is loaded, undefined is passed instead of its value. A null would mean
  // that nothing was seen yet, and the sheet could flash up for a user who had closed it before.
  const news =
    info && isCurrent ? whatsNewFor(loaded ? seen : undefined, appConfig.version, info.releaseNotes) : null;
  const close = () => seenVersion.choose(appConfig.version);
  return (
    <BottomSheet
      visible={useSheetTurn(news !== null)}
      testID="sheet-whats-new"
      title={TEXTS.title}
      onClose={close}
      footer={<AppButton testID="btn-whats-new-close" title={TEXTS.close} onPress={close} />}
    >
      {news && <AppText variant="label">{TEXTS.installed(news.version)}</AppText>}
      {news?.items.map(({ text }, index) => (
        <AppText key={index} variant="label" tone="secondary">
          {`• ${text}`}
        </AppText>
      ))}
    </BottomSheet>
  );
}
