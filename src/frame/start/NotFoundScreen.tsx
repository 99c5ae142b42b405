import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { useTheme } from '@/design/theme';
import { fa } from './texts';

export function NotFoundScreen() {
  const theme = useTheme();
  return (
    <View
      testID="screen-not-found"
      style={[
        styles.screen,
        { gap: theme.space[4], padding: theme.space[6], backgroundColor: theme.color.bgCanvas },
      ]}
    >
      <AppText variant="heading2" accessibilityRole="header" style={styles.title}>
        {fa.notFound.title}
      </AppText>
      <AppButton testID="btn-not-found-home" title={fa.notFound.back} onPress={() => router.dismissTo('/')} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center' },
  title: { textAlign: 'center' },
});
