/*
 * Lets a person with several businesses move the session to another one, through a row that opens
 * a bottom sheet. The sheet has two steps held in one piece of state: with nothing chosen it lists
 * the profiles, and with a profile chosen it asks for confirmation and warns about unsaved work.
 * Confirming hands the profile to the switch hook, whose switchingTo value locks the sheet until
 * the attempt ends.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MdiIcon } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import { ProfileCard } from '../signIn/ProfileCard';
import { IconTile } from './IconTile';
import {
  profileKey,
  type ShopProfile,
  switchQuestion,
  useSessionProfiles,
  useSwitchAccount,
} from './profile';

export const SWITCH_ACCOUNT_LABEL = 'ورود به عنوان';
export const SWITCH_UNSAVED_WARNING = 'فرم‌ها و سبدهای ذخیره‌نشدهٔ این حساب از بین می‌روند.';

const TEXTS = {
  hint: 'حساب دیگری را انتخاب کنید',
  choose: 'انتخاب حساب کاربری',
  confirm: 'تغییر حساب',
  cancel: 'انصراف',
  go: 'ادامه',
} as const;

/** The way to another business of the same person; nothing for those who have one only. */
export function SwitchAccountSection({ testID = 'row-switch-account' }: { testID?: string }) {
  const { color, component, space } = useTheme();
  // Until the profiles have arrived the list is empty, so the row stays hidden rather than showing
  // a loading state.
  const { data: profiles = [] } = useSessionProfiles();
  const { switchTo, switchingTo } = useSwitchAccount();
  const [isOpen, setIsOpen] = useState(false);
  // Null means the list step, a profile means the question step; title, footer and content of the
  // sheet all follow from it.
  const [chosen, setChosen] = useState<ShopProfile | null>(null);
  const isSwitching = switchingTo !== null;

  // Stands after all hooks on purpose: the count can change from 0 to 2 between renders, and React
  // requires the same hooks in the same order each time.
  if (profiles.length < 2) return null;
  const current = profiles.find(({ isCurrent }) => isCurrent);
  const position = current?.shopTypeDesc;

  // Ignored while a switch is running, so the sheet cannot be dismissed before the outcome is
  // known. Clearing the choice makes the next opening start at the list.
  const close = () => {
    if (isSwitching) return;
    setChosen(null);
    setIsOpen(false);
  };

  // The early return keeps a second press from sending a second request. Afterwards the choice is
  // cleared in both cases: true also closes the sheet, while false leaves it open on the list,
  // ready for another attempt.
  async function confirm() {
    if (isSwitching || !chosen) return;
    const isDone = await switchTo(chosen);
    setChosen(null);
    if (isDone) setIsOpen(false);
  }

  return (
    <>
      <Pressable
        testID={testID}
        accessibilityRole="button"
        accessibilityLabel={[SWITCH_ACCOUNT_LABEL, position].filter(Boolean).join('، ')}
        accessibilityHint={TEXTS.hint}
        onPress={() => setIsOpen(true)}
        style={({ pressed }) => [
          styles.row,
          {
            gap: space[3],
            paddingHorizontal: space[4],
            borderRadius: component.cardRadius,
            borderColor: color.borderSubtle,
            backgroundColor: pressed ? color.accentSubtle : color.bgSurface,
          },
        ]}
      >
        <IconTile icon="account-switch-outline" />
        <AppText variant="label" numberOfLines={1} style={styles.text}>
          {position || current?.title}
        </AppText>
        <MdiIcon name="chevron-left" size={22} color={color.textMuted} />
      </Pressable>
      <BottomSheet
        testID="sheet-switch-account"
        visible={isOpen}
        title={chosen ? TEXTS.confirm : TEXTS.choose}
        onClose={close}
        footer={
          chosen && (
            <SheetActions
              equal
              primary={{
                testID: 'sheet-switch-account-confirm',
                title: TEXTS.go,
                loading: isSwitching,
                onPress: confirm,
              }}
              secondary={{
                testID: 'sheet-switch-account-cancel',
                title: TEXTS.cancel,
                disabled: isSwitching,
                // Goes one step back to the list; it does not close the sheet. In the list,
                // pressing the current business is what closes it, since there is nothing to
                // switch.
                onPress: () => setChosen(null),
              }}
            />
          )
        }
      >
        {chosen ? (
          <View style={{ gap: space[2] }}>
            <AppText>{switchQuestion(chosen)}</AppText>
            <AppText variant="label" tone="muted">
              {SWITCH_UNSAVED_WARNING}
            </AppText>
          </View>
        ) : (
          <View style={{ gap: space[3] }}>
            {profiles.map((profile) => (
              <ProfileCard
                key={profileKey(profile)}
                testID={`switch-profile-${profile.ownerUserInfoId}`}
                profile={profile}
                selected={profile.isCurrent === true}
                loading={profile.ownerUserInfoId === switchingTo}
                disabled={isSwitching}
                onPress={() => (profile.isCurrent ? close() : setChosen(profile))}
              />
            ))}
          </View>
        )}
      </BottomSheet>
    </>
  );
}

const styles = StyleSheet.create({
  row: { height: 56, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  text: { flex: 1 },
});
