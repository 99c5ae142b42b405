/*
 * Lays out server pictures in a row that wraps, and draws nothing for an empty list. A null path
 * is passed on to ServerThumbnail and not filtered out.
 */
import { StyleSheet, View } from 'react-native';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { useTheme } from '@/design/theme';

export function Thumbnails({ paths }: { paths: readonly (string | null)[] }) {
  const { space } = useTheme();
  if (!paths.length) return null;
  return (
    <View style={[styles.line, { gap: space[2] }]}>
      {paths.map((path, index) => (
        <ServerThumbnail key={index} path={path} radius="md" />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ line: { flexDirection: 'row', flexWrap: 'wrap' } });
