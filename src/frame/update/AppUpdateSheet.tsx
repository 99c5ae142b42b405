/*
 * Shows a bottom sheet about a newer version, driven by the decision that useAppUpdate derives
 * from the version policy. That decision says whether the sheet wants to show; useSheetTurn then
 * says whether it may, so it waits while another sheet holds the turn. Putting an update off lives
 * in component state, so it is forgotten on unmount.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { appConfig } from '@/core/config';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { showToast } from '@/design/feedback/toast';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { links } from '@/platform/links';
import { useAppUpdate } from './appVersion';
import { ReleaseNoteBody } from './ReleaseNotes';
import { useSheetTurn } from './sheetTurn';

const TEXTS = {
  forced: 'به‌روزرسانی لازم است',
  optional: 'نسخهٔ جدید اپ',
  later: 'بعداً',
  download: 'دریافت نسخه جدید',
  notOpened: 'نشانی دریافت نسخهٔ جدید باز نشد.',
  versions: (installed: string, latest: string) =>
    toPersianDigits(`نسخهٔ نصب‌شده ${installed} — نسخهٔ جدید ${latest}`),
} as const;

/** Offers the newest version, or insists on it: a forced update leaves nothing else to do. */
export function AppUpdateSheet() {
  const theme = useTheme();
  const decision = useAppUpdate();
  // Holds the version that was put off rather than a flag: after 9.0.0 is put off, an offer of
  // 9.0.1 differs from it and shows again.
  const [putOff, setPutOff] = useState<string | null>(null);
  const isForced = decision.kind === 'forced';
  // Has to stay above the early return, because React needs the same hooks in the same order on
  // each render.
  const isVisible = useSheetTurn(
    isForced || (decision.kind === 'optional' && decision.info.latestVersion !== putOff),
  );
  if (decision.kind === 'none') return null;

  const { info } = decision;
  // The direct download wins over the store. With neither, the address is null and the download
  // button is disabled.
  const address = info.downloadUrl ?? info.storeUrl;
  const note = info.releaseNotes.find(({ version }) => version === info.latestVersion);
  const putOffUpdate = () => {
    // The sheet's own close action ends here too, so a forced sheet stays visible when it is
    // closed.
    if (!isForced) setPutOff(info.latestVersion);
  };

  return (
    <BottomSheet
      visible={isVisible}
      testID="sheet-app-update"
      title={isForced ? TEXTS.forced : TEXTS.optional}
      onClose={putOffUpdate}
      footer={
        <View style={[styles.footer, { gap: theme.space[2] }]}>
          {!isForced && (
            <AppButton
              testID="btn-app-update-later"
              title={TEXTS.later}
              variant="secondary"
              onPress={putOffUpdate}
            />
          )}
          <AppButton
            testID="btn-app-update-download"
            title={TEXTS.download}
            disabled={!address}
            onPress={() => {
              if (address) links.open(address).catch(() => showToast(TEXTS.notOpened, 'danger'));
            }}
          />
        </View>
      }
    >
      <AppText variant="label">{TEXTS.versions(appConfig.version, info.latestVersion)}</AppText>
      {note && <ReleaseNoteBody note={note} />}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ footer: { flexDirection: 'row', justifyContent: 'flex-end' } });
