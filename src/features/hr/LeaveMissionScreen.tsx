/*
 * Shows a fixed notice that leave and mission requests will come to this section later. It reads
 * no data and keeps no state; only the theme's colours and spacing vary.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { MdiIcon } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';

/**
 * Serves twice, as the title of the menu frame and as the heading inside the card.
 */
const TITLE = 'مرخصی و مأموریت';
const SOON = 'ثبت و پیگیری مرخصی و مأموریت پرسنل به‌زودی در این بخش فعال می‌شود.';
/**
 * The menu frame is told the same identifier that the screen inside it carries, so both take it
 * from here.
 */
const SCREEN = 'screen-leave-mission';

export function LeaveMissionScreen() {
  const { color, space } = useTheme();
  return (
    <MenuScreen title={TITLE} headerTestID="header-leave-mission" screenTestID={SCREEN}>
      <Screen testID={SCREEN} insetTop={false}>
        <Card testID="leave-mission-soon">
          <View style={[styles.notice, { gap: space[3], paddingVertical: space[4] }]}>
            <View style={[styles.badge, { backgroundColor: color.accentSubtle }]}>
              <MdiIcon name="calendar-account-outline" size={28} color={color.accentDefault} />
            </View>
            <AppText variant="heading5" accessibilityRole="header">
              {TITLE}
            </AppText>
            <AppText tone="muted" style={styles.text}>
              {SOON}
            </AppText>
          </View>
        </Card>
      </Screen>
    </MenuScreen>
  );
}

/**
 * The badge is a circle because its radius of 28 is half of its side of 56; a change of size must
 * change both.
 */
const styles = StyleSheet.create({
  notice: { alignItems: 'center' },
  badge: { width: 56, height: 56, borderRadius: 28, alignItems: 'center', justifyContent: 'center' },
  text: { textAlign: 'center' },
});
