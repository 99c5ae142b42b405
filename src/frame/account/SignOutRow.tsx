/*
 * Draws the sign-out button and asks for confirmation in a sheet before the session is ended. A
 * press only opens the sheet; the session's signOut runs from the confirm button, and closing the
 * sheet leaves the session untouched. The test id can be set because the row stands on several
 * screens.
 */
import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { useSession } from '@/core/session/SessionProvider';
import { AppText } from '@/design/AppText';
import { MdiIcon } from '@/design/MdiIcon';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { fa } from '../start/texts';

export const SIGN_OUT_TITLE = 'خروج از حساب کاربری';
export const SIGN_OUT_QUESTION = 'آیا می‌خواهید از حساب کاربری خود خارج شوید؟';

export function SignOutRow({ testID = 'more-item-signOut' }: { testID?: string }) {
  const { color, component, space } = useTheme();
  const { signOut } = useSession();
  // Belongs to this one row, so two mounted rows open their sheets independently.
  const [isAsking, setIsAsking] = useState(false);
  const close = () => setIsAsking(false);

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
      <SheetHolder sheet={isAsking}>
        {() => (
          <ConfirmSheet
            testID="sheet-sign-out"
            title={SIGN_OUT_TITLE}
            message={SIGN_OUT_QUESTION}
            confirmLabel={fa.more.signOut}
            onConfirm={async () => {
              // The sheet closes only after signing out has finished. If signOut rejects, close is
              // not reached and the sheet stays open, so the person can try again or dismiss it.
              await signOut();
              close();
            }}
            onClose={close}
          />
        )}
      </SheetHolder>
    </>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 52, flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
});
