import type { NativeScrollEvent, NativeSyntheticEvent } from 'react-native';

/** What a failure does to the length of the list scrolls it too; nobody has reached the end by that. */
const SETTLING_MS = 1500;

type Pages = {
  isFetchNextPageError: boolean;
  isFetching: boolean;
  errorUpdatedAt: number;
  fetchNextPage: () => unknown;
};

/**
 * The `onScroll` of a list that asks again for a page that failed whenever somebody reaches its end. The list's own
 * `onEndReached` comes without anybody scrolling too, and would ask for ever.
 */
export const askAgainAtEnd =
  ({ isFetchNextPageError, isFetching, errorUpdatedAt, fetchNextPage }: Pages) =>
  ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    if (!isFetchNextPageError || isFetching || Date.now() - errorUpdatedAt < SETTLING_MS) return;
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    if (contentOffset.y + layoutMeasurement.height >= contentSize.height - 1) fetchNextPage();
  };
