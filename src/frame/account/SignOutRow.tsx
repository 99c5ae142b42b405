import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { useSession } from '@/core/session/SessionProvider';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { MdiIcon } from '@/design/MdiIcon';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { fa } from '../start/texts';

export const SIGN_OUT_TITLE = 'خروج از حساب کاربری';
export const SIGN_OUT_QUESTION = 'آیا می‌خواهید از حساب کاربری خود خارج شوید؟';
const CANCEL = 'انصراف';

export function SignOutRow({ testID = 'more-item-signOut' }: { testID?: string }) {
  const { color, component, space } = useTheme();
  const { signOut } = useSession();
  const [isAsking, setIsAsking] = useState(false);
  const [isLeaving, setIsLeaving] = useState(false);

  const close = () => {
    if (!isLeaving) setIsAsking(false);
  };

  async function leave() {
    if (isLeaving) return;
    setIsLeaving(true);
    await signOut();
    setIsLeaving(false);
    setIsAsking(false);
  }

  return (
    <>
      <Pressable
        testID={testID}
        accessibilityRole="button"
        accessibilityLabel={fa.more.signOut}
        onPress={() => setIsAsking(true)}
        style={({ pressed }) => [
          styles.row,
          {
            gap: space[3],
            paddingHorizontal: space[4],
            borderRadius: component.cardRadius,
            borderColor: color.borderSubtle,
            backgroundColor: pressed ? color.statusDangerBg : color.bgSurface,
          },
        ]}
      >
        <MdiIcon name="logout" size={22} color={color.statusDangerText} />
        <AppText variant="label" tone="danger">
          {fa.more.signOut}
        </AppText>
      </Pressable>
      <BottomSheet
        testID="sheet-sign-out"
        visible={isAsking}
        title={SIGN_OUT_TITLE}
        onClose={close}
        footer={
          <>
            <AppButton
              testID="sheet-sign-out-cancel"
              title={CANCEL}
              variant="secondary"
              disabled={isLeaving}
              onPress={close}
            />
            <AppButton
              testID="sheet-sign-out-confirm"
              title={fa.more.signOut}
              variant="danger"
              loading={isLeaving}
              onPress={leave}
            />
          </>
        }
      >
        <AppText>{SIGN_OUT_QUESTION}</AppText>
      </BottomSheet>
    </>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 52, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
});
