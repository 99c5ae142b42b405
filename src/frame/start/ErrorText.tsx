import { StyleSheet } from 'react-native';
import { AppText } from '@/design/AppText';
import { DIRECTION } from '@/platform/direction';

/** The words of an error, for the support to read: Latin, and free to copy. */
export function ErrorText({ children, testID }: { children: string; testID: string }) {
  return (
    <AppText testID={testID} variant="caption" selectable {...DIRECTION.ltr} style={styles.text}>
      {children}
    </AppText>
  );
}

// The text lays itself out left to right.
const styles = StyleSheet.create({ text: { textAlign: 'left', writingDirection: 'ltr' } });
