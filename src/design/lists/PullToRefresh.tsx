import { RefreshControl, type RefreshControlProps } from 'react-native';
import { useTheme } from '../theme';

type PullToRefreshProps = Partial<RefreshControlProps> & {
  query: { isRefetching: boolean; refetch: () => unknown };
};

/** The `refreshControl` of a list that shows a query. The list adds properties of its own. */
export function PullToRefresh({ query, ...ofList }: PullToRefreshProps) {
  const { color } = useTheme();
  return (
    <RefreshControl
      {...ofList}
      refreshing={query.isRefetching}
      onRefresh={() => void query.refetch()}
      colors={[color.accentDefault]}
      tintColor={color.accentDefault}
    />
  );
}
