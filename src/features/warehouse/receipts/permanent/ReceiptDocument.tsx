/*
 * Lists the lines of one receipt page by page, with its summary, actions and item search in the
 * list's header. useReceiptItems reads the pages for the settled search text, and
 * useReceivedQuantities turns each line into an editable field that stores its own count. Typed
 * counts and the action buttons share one record, so an action can wait for the counts. An empty
 * unfiltered receipt makes the waiting lists be read again, which lets the screen notice that the
 * receipt is gone.
 */
import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSettledSearch } from '@/core/debounced';
import { uniqueRows } from '@/core/http/replies';
import { useShopId } from '@/core/queries';
import { toPersianDigits } from '@/core/text/digits';
import { useFinishedTyping } from '@/core/writes/useField';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { CardList } from '@/design/lists/CardList';
import { useTheme } from '@/design/theme';
import { requisitionKeys } from '../../requisitions/keys';
import { ItemCard } from '../../requisitions/lines/ItemCard';
import { useReceiptItems } from '../../requisitions/queries';
import {
  ACTIONS_HIDDEN_FOR,
  type RequisitionDetail,
  type RequisitionHeader,
} from '../../requisitions/records';
import { requisitionRecord } from '../../requisitions/standing';
import { useReceivedQuantities } from '../queries';
import { SEARCH_PAUSE_MS } from '../rules';
import type { ReceiptAction } from './ReceiptActionSheet';
import { ReceiptActions } from './ReceiptActions';
import { ReceiptSummary } from './ReceiptSummary';

const TEXTS = {
  items: (total: number) => `کالاهای بارنامه: ${toPersianDigits(total)} ردیف`,
  search: 'کد یا نام کالا',
  searchLabel: 'جستجوی کالای بارنامه',
  hint: 'تعداد دریافتی هر کالا را پس از شمارش اصلاح کنید؛ تغییر با خروج از کادر ثبت می‌شود.',
  qty: 'تعداد دریافتی',
  // With 30 lines loaded of 65 it reads «نمایش بیشتر (۳۰ از ۶۵)».
  more: (loaded: number, total: number) =>
    `نمایش بیشتر (${toPersianDigits(loaded)} از ${toPersianDigits(total)})`,
  failed: 'دریافت کالاهای بارنامه با خطا مواجه شد.',
  none: 'کالایی در این بارنامه نیست.',
  notFound: 'کالایی با این جست‌وجو پیدا نشد.',
} as const;

const SKELETONS = [140, 140, 140] as const;
/**
 * The identity of a line, used to drop duplicates, to key the list and to key each card. These
 * have to agree, or typed text could end up at another line.
 */
const idOf = ({ requisitionDetailId }: RequisitionDetail) => requisitionDetailId;

type ReceiptDocumentProps = {
  row: RequisitionHeader;
  /** Asks before the receipt is made, sent back or called off. */
  onAction: (kind: ReceiptAction['kind']) => void;
};

/** The lines of a receipt, and how much of each was counted. */
export function ReceiptDocument({ row, onAction }: ReceiptDocumentProps) {
  const { space } = useTheme();
  const { requisitionHeaderId: id, toWarehouseId: warehouseId } = row;
  const search = useSettledSearch(SEARCH_PAUSE_MS);
  // Reads with the settled text, not with each keystroke. The warehouse is the row's own, the same
  // one by which the action sheet later collects the seen lines.
  const query = useReceiptItems(id, { paged: true, warehouseId, searchText: search.text });
  // Called for each line while the receipt is open. After a count is stored, it patches the loaded
  // pages with the accepted quantity.
  const quantityOf = useReceivedQuantities(row);
  // Must name the same record as ReceiptActions, whose buttons wait for what is typed here.
  useFinishedTyping(requisitionRecord(id));
  // False for the one id that is closed to actions: the buttons are left out and quantities cannot
  // be edited, but the lines are still listed.
  const isOpen = id !== ACTIONS_HIDDEN_FOR;

  const pages = query.data?.pages ?? [];
  // Pages are read one after another, so a line that moved in between can come twice. Without
  // this, two cards would carry the same key.
  const lines = uniqueRows(
    pages.flatMap(({ items }) => items),
    idOf,
  );
  // Taken from the first page. It is also 0 before anything has arrived, so the heading and the
  // check below look at query.data too.
  const total = pages[0]?.total ?? 0;
  // All three conditions count. Before the first answer nothing is known, and a search without a
  // match also gives 0 though the receipt still has lines.
  useListOnceEmpty(!!query.data && !total && !search.text.trim());

  return (
    <Screen testID="screen-permanent-receipt" scroll={false} insetTop={false}>
      <View style={styles.list}>
        <CardList
          testID="permanent-items"
          rows={lines}
          keyOf={idOf}
          // The search stands below the document: its answer must not scroll it away.
          question=""
          query={query}
          ListHeaderComponent={
            <View style={{ gap: space[3], paddingBottom: space[3] }}>
              <ReceiptSummary row={row} />
              {isOpen && <ReceiptActions row={row} onAction={onAction} />}
              {query.data && <AppText variant="heading5">{TEXTS.items(total)}</AppText>}
              <SearchField
                testID="input-permanent-items-search"
                placeholder={TEXTS.search}
                accessibilityLabel={TEXTS.searchLabel}
                value={search.input}
                onChangeText={search.type}
                busy={query.isLoading}
              />
              <AppText variant="caption" tone="muted">
                {TEXTS.hint}
              </AppText>
            </View>
          }
          listState={{ failed: TEXTS.failed, skeletons: SKELETONS }}
          empty={
            <EmptyState
              testID="permanent-items-empty"
              title={search.text.trim() ? TEXTS.notFound : TEXTS.none}
            />
          }
          renderCard={(line, index) => (
            <ItemCard
              // The list gives the place of one line to another, which must not take over what is typed there.
              key={idOf(line)}
              testID={`permanent-item-${idOf(line)}`}
              index={index}
              partNumber={line.partNumber}
              itemName={line.itemName}
              qty={line.qty ?? 0}
              qtyLabel={TEXTS.qty}
              location={line.omsbiLocation}
              edit={isOpen ? quantityOf(line) : undefined}
            />
          )}
          ListFooterComponent={
            query.hasNextPage ? (
              <View style={{ paddingBottom: space[4] }}>
                <AppButton
                  testID="btn-permanent-items-more"
                  variant="secondary"
                  title={TEXTS.more(lines.length, total)}
                  loading={query.isFetchingNextPage}
                  onPress={() => void query.fetchNextPage()}
                />
              </View>
            ) : undefined
          }
        />
      </View>
    </Screen>
  );
}

/** A receipt that somebody else has registered has no lines here any more: its list tells whether it still waits. */
function useListOnceEmpty(isEmpty: boolean) {
  const client = useQueryClient();
  const shop = useShopId();
  // Runs after a render in which isEmpty, the client or the shop changed, so a receipt that stays
  // empty does not ask for the lists at each render.
  useEffect(() => {
    if (isEmpty) void client.invalidateQueries({ queryKey: requisitionKeys.permanentLists(shop) });
  }, [isEmpty, client, shop]);
}

/**
 * minHeight 0 lets this box shrink below the height of its content, so the list scrolls inside it
 * and does not stretch the page.
 */
const styles = StyleSheet.create({ list: { flex: 1, minHeight: 0 } });
