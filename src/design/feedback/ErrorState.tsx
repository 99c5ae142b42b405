/*
 * Shows a failure message in a card announced as an alert, with a retry button when the caller can
 * retry. It holds no state: the caller runs the load and reports its progress through `retrying`.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '../AppText';
import { MdiIcon } from '../MdiIcon';
import { useTheme } from '../theme';
import { AppButton } from './AppButton';
import { IconCircle, StateCard } from './StateCard';

/**
 * Without `onRetry` there is no button, and `retrying` has no effect. With it, `retrying` becomes
 * the button's `loading`, so taps during a running retry are ignored.
 */
type ErrorStateProps = { message: string; onRetry?: () => void; retrying?: boolean; testID?: string };

/** A failed load, shown in place of the content. */
export function ErrorState({ message, onRetry, retrying = false, testID }: ErrorStateProps) {
  const theme = useTheme();
  return (
    <StateCard
      testID={testID}
      accessibilityRole="alert"
      accessibilityLiveRegion="polite"
      style={{ gap: theme.space[3], paddingVertical: theme.space[6], paddingHorizontal: theme.space[5] }}
    >
      <IconCircle size={48} color={theme.color.statusDangerBg}>
        <MdiIcon name="alert-circle-outline" size={26} color={theme.color.statusDangerText} />
      </IconCircle>
      <AppText style={styles.message}>{message}</AppText>
      {onRetry && (
        <View style={styles.retry}>
          <AppButton
            testID="btn-retry"
            title="تلاش دوباره"
            variant="secondary"
            loading={retrying}
            onPress={onRetry}
            icon={(color) => <MdiIcon name="refresh" size={18} color={color} />}
          />
        </View>
      )}
    </StateCard>
  );
}

/**
 * `stretch` gives the retry button the width of the card, whatever alignment the card sets for its
 * children.
 */
const styles = StyleSheet.create({ message: { textAlign: 'center' }, retry: { alignSelf: 'stretch' } });
