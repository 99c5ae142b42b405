/*
 * Lists the bills that wait for a permanent receipt, with a search by item and a mode for choosing
 * several to print. The settled search text drives the query, the rows feed both the list and the
 * group selection, and the selection in turn marks the cards. Whether choosing is on belongs to
 * the parent, which passes `selecting` and is told through `onEndSelection` when the user cancels.
 * Outside that mode a press opens the receipt.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useSettledSearch } from '@/core/debounced';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { CardList } from '@/design/lists/CardList';
import { ListCaption } from '@/design/lists/ListCaption';
import { RECEIPTS_REPORT } from '../requisitions/documents';
import { receiptGroupKey } from '../requisitions/groups';
import { usePermanentList, usePrintRequisitions } from '../requisitions/queries';
import type { RequisitionHeader } from '../requisitions/records';
import { useGroupSelection } from '../requisitions/useGroupSelection';
import { SelectionBar } from '../SelectionBar';
import { useAboveRows } from '../useAboveRows';
import { receiptRoute } from './paths';
import { ReceiptCard } from './ReceiptCard';
import { SEARCH_PAUSE_MS } from './rules';

const TEXTS = {
  search: 'بخشی از کد یا نام کالا',
  searchLabel: 'جستجوی کد یا نام کالا',
  // Counts the rows of the current answer, so during a search it is the number of bills found.
  waiting: (count: number) => `${toPersianDigits(count)} بارنامه در انتظار رسید دائم`,
  otherGroup: 'فقط بارنامه‌های هم‌مبدا و هم‌مقصد با هم انتخاب می‌شوند.',
  failed: 'دریافت بارنامه‌های در انتظار رسید دائم با خطا مواجه شد.',
  none: 'بارنامه‌ای در انتظار رسید دائم نیست.',
  notFound: 'حواله‌ای با این کالا یافت نشد.',
} as const;

const SKELETONS = [128, 128, 128] as const;
/**
 * Shared by all renders without data, so the selection hook and the list are not handed a new
 * array each time.
 */
const NO_ROWS: RequisitionHeader[] = [];

type PermanentReceiptTabProps = {
  /** Several are being chosen. */
  selecting: boolean;
  /**
   * Called on cancel. Printing does not call it, so the selection mode stays on afterwards.
   */
  onEndSelection: () => void;
};

/** What was received for the time being and waits to be counted. */
export function PermanentReceiptTab({ selecting, onEndSelection }: PermanentReceiptTabProps) {
  // `search.input` follows every keystroke and fills the field, while `search.text` settles after
  // the pause and is what the query gets. Swapping them would either ask the server on each key or
  // make the field lag behind the typing.
  const search = useSettledSearch(SEARCH_PAUSE_MS);
  const query = usePermanentList(search.text);
  const { isPrinting, print } = usePrintRequisitions(RECEIPTS_REPORT);
  // Errors are not looked at here, so any rows the query still holds after a failed refetch remain
  // in the list.
  const rows = query.data ?? NO_ROWS;
  // Rows are grouped by `receiptGroupKey`, and those of another group than the chosen ones are
  // reported by `isOutside`, which fades their cards. `otherGroup` is the text that explains the
  // restriction.
  const selection = useGroupSelection({
    rows,
    keyOf: receiptGroupKey,
    isSelecting: selecting,
    otherGroup: TEXTS.otherGroup,
  });
  // Gives two parts that belong together: `above` is drawn before the list and `inList` is spread
  // into it. The caption is an empty text until there is data, so no count of zero shows during
  // loading.
  const { above, inList } = useAboveRows(
    <>
      <SearchField
        testID="input-permanent-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search.input}
        onChangeText={search.type}
        busy={query.isLoading}
      />
      <ListCaption text={query.data ? TEXTS.waiting(rows.length) : ''} />
    </>,
  );

  // A search of nothing but spaces counts as no search, both for `question` and for the empty
  // text. Cards get a `selection` only while choosing, and the same flag decides whether a press
  // toggles the row or opens its route. A single chosen bill is enough to print.
  return (
    <>
      {above}
      {selecting && (
        <SelectionBar
          count={selection.ids.length}
          minToPrint={1}
          printing={isPrinting}
          onPrint={() => print(selection.ids)}
          onCancel={onEndSelection}
        />
      )}
      <View style={styles.fill}>
        <CardList
          testID="permanent-list"
          rows={rows}
          keyOf={(row) => row.requisitionHeaderId}
          question={search.text.trim()}
          query={query}
          listState={{
            testID: 'permanent-error',
            failed: TEXTS.failed,
            tellsReason: true,
            skeletons: SKELETONS,
          }}
          empty={
            <EmptyState testID="permanent-empty" title={search.text.trim() ? TEXTS.notFound : TEXTS.none} />
          }
          renderCard={(row) => (
            <ReceiptCard
              testID={`permanent-${row.requisitionHeaderId}`}
              row={row}
              selection={
                selecting ? { selected: selection.isChosen(row), faded: selection.isOutside(row) } : undefined
              }
              onPress={() => (selecting ? selection.toggle(row) : router.push(receiptRoute(row)))}
            />
          )}
          {...inList}
        />
      </View>
    </>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1, minHeight: 0 } });
