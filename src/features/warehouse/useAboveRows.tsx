import type { ReactElement } from 'react';
import { View } from 'react-native';
import { useTheme } from '@/design/theme';
import { useIsRoomy } from './useIsRoomy';

/** For what stands above the rows of a list: where room lacks, it scrolls with them. */
export function useAboveRows(head: ReactElement | null) {
  const { space } = useTheme();
  if (useIsRoomy()) return { above: head, inList: {} };
  return {
    above: null,
    inList: {
      ListHeaderComponent: head ? (
        <View style={{ gap: space[3], paddingBottom: space[3] }}>{head}</View>
      ) : undefined,
    },
  };
}
