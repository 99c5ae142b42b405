/*
 * Reads the lines of one requisition by its id and shows them as cards in a single scrolling list,
 * with the caller's `top` and a count of the lines as its header and `bottom` as its footer. The
 * cards get no `edit`, so no quantity can be changed here. The query goes to the list along with
 * the rows, as do the texts and skeletons for the time when there is nothing to show.
 */
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Screen } from '@/design/layout/Screen';
import { CardList } from '@/design/lists/CardList';
import { useTheme } from '@/design/theme';
import { useRequisitionItems } from '../queries';
import type { RequisitionDetail } from '../records';
import { ItemCard } from './ItemCard';

const TEXTS = {
  items: (count: number) => `اقلام (${toPersianDigits(count)})`,
  none: 'کالایی در این درخواست نیست.',
} as const;

/**
 * One shared array, so that the list does not get new rows at each drawing while there are none.
 */
const NO_LINES: RequisitionDetail[] = [];
const idOf = ({ requisitionDetailId }: RequisitionDetail) => requisitionDetailId;

type RequisitionDocumentProps = {
  /**
   * While it is empty, the query stays off and nothing is read.
   */
  requisitionHeaderId: string;
  /** Stands above the lines, and scrolls with them. */
  top: ReactElement;
  bottom?: ReactElement;
  qtyLabel: string;
  failed: string;
  skeletons: readonly number[];
  /** The test ids of the parts contain this name. */
  name: string;
  testID: string;
};

/** A requisition that can be read: what is known of it, and its lines. */
export function RequisitionDocument({
  requisitionHeaderId,
  top,
  bottom,
  qtyLabel,
  failed,
  skeletons,
  name,
  testID,
}: RequisitionDocumentProps) {
  const { space } = useTheme();
  // No warehouse is named, so the lines are looked up under a null warehouse, the default of the
  // hook.
  const query = useRequisitionItems(requisitionHeaderId);
  // The heading waits for `query.data` and not for this fallback, so it does not claim 0 lines
  // before an answer has come. An error empties the rows even where older lines are still held.
  const lines = query.data ?? NO_LINES;
  // A missing `assignmentQty` is passed to the card as null, because undefined would make it drop
  // the requested column.
  return (
    <Screen testID={testID} scroll={false} insetTop={false}>
      <View style={styles.list}>
        <CardList
          testID={`${name}-items`}
          rows={query.isError ? NO_LINES : lines}
          keyOf={idOf}
          question=""
          query={query}
          ListHeaderComponent={
            <View style={{ gap: space[3], paddingBottom: space[3] }}>
              {top}
              {query.data && (
                <AppText variant="heading5" accessibilityRole="header">
                  {TEXTS.items(lines.length)}
                </AppText>
              )}
            </View>
          }
          listState={{ failed, skeletons }}
          empty={<EmptyState testID={`${name}-items-empty`} title={TEXTS.none} />}
          renderCard={(line, index) => (
            <ItemCard
              testID={`${name}-item-${idOf(line)}`}
              index={index}
              partNumber={line.partNumber}
              itemName={line.itemName}
              vehicles={line.vehicles}
              sourceName={line.sourceName}
              requestedQty={line.assignmentQty ?? null}
              qty={line.qty ?? 0}
              qtyLabel={qtyLabel}
              location={line.omsbiLocation}
            />
          )}
          ListFooterComponent={bottom && <View style={{ paddingBottom: space[4] }}>{bottom}</View>}
        />
      </View>
    </Screen>
  );
}

/**
 * The screen is told not to scroll, so this frame must fill it and be able to shrink for the list
 * to scroll inside.
 */
const styles = StyleSheet.create({ list: { flex: 1, minHeight: 0 } });
