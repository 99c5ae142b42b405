/*
 * Shows a single dot under the testID `blank`, for which measureReload watches.
 */
import { Text } from 'react-native';

export default function BlankPage() {
  return <Text testID="blank">.</Text>;
}
