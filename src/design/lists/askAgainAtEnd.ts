import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/** After a failure the list changes its length, and so scrolls without its user: that isn't counted. */
const SETTLING_MS = 1500;

type Pages = {
  isFetchNextPageError: boolean;
  isFetching: boolean;
  errorUpdatedAt: number;
  fetchNextPage: () => unknown;
};

/**
 * The `onScroll` of a list that asks again for a failed page when its user scrolls to the end. `onEndReached` wouldn't
 * do: it is also called when nobody scrolls, and would ask for ever.
 */
export const askAgainAtEnd =
  ({ isFetchNextPageError, isFetching, errorUpdatedAt, fetchNextPage }: Pages) =>
  ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    if (!isFetchNextPageError || isFetching || Date.now() - errorUpdatedAt < SETTLING_MS) return;
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    if (contentOffset.y + layoutMeasurement.height >= contentSize.height - 1) fetchNextPage();
  };
