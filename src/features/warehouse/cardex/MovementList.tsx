/*
 * Shows the movements that one request asks for. Until the query has data, ListState stands for
 * loading and failure; from then on CardList draws the rows below a caption with their count and a
 * way to clear the dates. Both get the same query and the same empty view. The request written as
 * JSON tells one question from the next.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { CardList } from '@/design/lists/CardList';
import { ListCaption } from '@/design/lists/ListCaption';
import { ListState } from '@/design/lists/ListState';
import { useTheme } from '@/design/theme';
import { CardexRowCard } from './CardexRowCard';
import { useCardexRows } from './queries';
import type { CardexRequest } from './records';

const TEXTS = {
  count: (count: number) => `${toPersianDigits(count)} عملیات`,
  failed: 'دریافت کاردکس با خطا مواجه شد.',
  none: 'عملیاتی ثبت نشده است',
  noneHere: 'برای این کالا در این انبار و بازه عملیاتی ثبت نشده است.',
} as const;

const SKELETONS = [104, 104, 104, 104] as const;

type MovementListProps = {
  request: CardexRequest;
  title: string;
  /** Given while dates narrow the list. */
  onClearDates: (() => void) | undefined;
};

export function MovementList({ request, title, onClearDates }: MovementListProps) {
  const { space } = useTheme();
  const query = useCardexRows(request);
  const { data: movements } = query;
  const empty = <EmptyState testID="cardex-empty" title={TEXTS.none} description={TEXTS.noneHere} />;
  // Asks for data, not for success: React Query keeps the last rows when a refetch fails, so the
  // list stays on screen. An empty array passes as data and reaches CardList, which gets the empty
  // view.
  if (!movements) {
    // Another request changes the key and mounts a new ListState, so nothing it held for the
    // previous question carries over.
    return (
      <ListState
        key={JSON.stringify(request)}
        testID="cardex-error"
        loadingTestID="cardex-loading"
        query={query}
        failed={TEXTS.failed}
        tellsReason
        skeletons={SKELETONS}
        empty={empty}
      />
    );
  }
  // A row brings no id of its own, so its index serves as the key. With no rows the caption has no
  // count, but the clear button is still passed on, which lets a range without movements be lifted
  // from here.
  return (
    <View style={styles.fill}>
      <CardList
        testID="cardex-list"
        topTestID="cardex-scroll-top"
        rows={movements}
        keyOf={(_, index) => String(index)}
        renderCard={(movement) => <CardexRowCard movement={movement} />}
        question={JSON.stringify(request)}
        query={query}
        empty={empty}
        ListHeaderComponent={
          <View style={{ gap: space[1], paddingBottom: space[3] }}>
            <AppText variant="caption" tone="secondary" numberOfLines={2}>
              {title}
            </AppText>
            <ListCaption
              text={movements.length ? TEXTS.count(movements.length) : ''}
              clearTestID="btn-cardex-clear-dates"
              onClear={onClearDates}
            />
          </View>
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
