/*
 * Lists tracked purchase requests as cards and narrows them by search text, a filter sheet and a
 * switch for requests that need action. Narrowing happens in two stages: the chosen goods, and for
 * a user with access the period, go into the read itself, then `filterTracking` applies the
 * criteria to the rows that came back. The action count and the choices in the filter sheet are
 * taken from the rows before that second stage, so they do not shrink as filters are set. Cards
 * open their sheets through one shared sheet state, which is rendered apart from the list's own
 * success or failure.
 */
import { useFocusEffect } from 'expo-router';
import { type ReactNode, useCallback, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { StepsAside } from '@/design/layout/StepsAside';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { OrderCardList } from '../OrderCardList';
import { ALL_FILTER, emptyTrackingFilters, type TrackingFilters, trackingFilterCount } from './filters';
import { useBuyerTracking, usePurchaseTracking } from './queries';
import type { TrackingRange, TrackingRow } from './records';
import {
  ACTION_NEEDED_LABEL,
  DEFAULT_TRACKING_RANGE,
  filterTracking,
  needsTrackingAction,
  trackingCampaignChoices,
  trackingOriginChoices,
  trackingPeriodRange,
  trackingSellerChoices,
  trackingStateChoices,
} from './rows';
import { TrackingCard } from './TrackingCard';
import { TrackingFilterSheet } from './TrackingFilterSheet';
import { TrackingSheet, useTrackingSheet } from './TrackingSheet';

const TEXTS = {
  failed: 'دریافت فهرست ردیابی درخواست با خطا مواجه شد.',
  all: 'همه',
  count: (count: string) => `${count} درخواست`,
  clear: 'پاک کردن فیلترها',
  seller: 'فروشنده',
  sellerOrSupplier: 'فروشنده / تامین‌کننده',
  notFound: 'درخواستی با این فیلترها پیدا نشد.',
  emptyPurchase: 'در این بازه درخواست خریدی نیست.',
  emptyBuyer: 'هنوز درخواست خریدی ثبت نکرده‌اید.',
  emptyBasketTab: 'هنوز درخواستی از سبد برای فروشنده نفرستاده‌اید.',
} as const;

/** Which of the two tracking menus the user holds. */
type TrackingAccess = { purchase: boolean; buyer: boolean };

/**
 * Given to the purchase hook when the list has no access, as that hook is called all the same.
 */
const NO_ACCESS: TrackingAccess = { purchase: false, buyer: false };
/**
 * Takes the place of a null range, because the purchase hook expects a range object.
 */
const ALL_TIME: TrackingRange = { fromDate: '', toDate: '' };
/**
 * One shared constant, so `rows` keeps the same identity from render to render while there is no
 * data.
 */
const NO_ROWS: readonly TrackingRow[] = [];

type TrackingListProps = {
  search: string;
  /** How many requests wait for the buyer, as far as is known before they are read. */
  actionCount: number;
  /** Without it the list shows what the buyer's own baskets became. */
  access?: TrackingAccess;
  /** Scrolls away with the requests. */
  header?: ReactNode;
};

/**
 * Without `access` the list reads the buyer's own requests; with it, the purchase tracking.
 */
export function TrackingList({ search, actionCount: expectedCount, access, header }: TrackingListProps) {
  const { space } = useTheme();
  // Serves three ends: the filters at the start, the target of clearing, and the baseline for
  // counting active filters. That is why the default period of the purchase list does not count as
  // a filter the user has set.
  const empty = emptyTrackingFilters(access?.purchase ? DEFAULT_TRACKING_RANGE : 'all');
  const [filters, setFilters] = useState(empty);
  const [isFiltering, setIsFiltering] = useState(false);
  const [actionOnly, setActionOnly] = useState(false);
  const sheet = useTrackingSheet();

  // Null when the period sets no bounds; both uses below have to cope with that.
  const range = trackingPeriodRange(filters.period, filters.custom);
  const query = useTrackingRows(access, range, filters.items);
  const { data, isError, refetch } = query;
  const rows = data ?? NO_ROWS;
  // A refresh that fails can leave older data in place, so the error is tested as well. The count
  // bar and the filter sheet go away in that case.
  const isShown = !!data && !isError;

  // Counted over the rows before search and sheet criteria. Until the first data arrives, the
  // number handed in by the parent stands in.
  const actionCount = data ? rows.filter(needsTrackingAction).length : expectedCount;
  const criteria = criteriaOf(filters, range, actionOnly, search);
  const shown = filterTracking(rows, criteria);
  // True just for a user who holds both menus. It turns on the source on the cards and the source
  // section of the filter sheet together.
  const showSource = !!access?.purchase && access.buyer;

  // The goods are listed by key in `question` because they are not part of the criteria and a Map
  // would serialise to {}. The action switch stays while it is on even if the count drops to 0, or
  // the user could not turn it off. The text for an empty list needs no rows and no goods filter,
  // since goods narrow the read itself and may be the reason why nothing came back.
  return (
    <>
      <OrderCardList
        testID="tracking-list"
        orders={shown}
        question={JSON.stringify([criteria, [...filters.items.keys()]])}
        query={query}
        failed={TEXTS.failed}
        header={
          <>
            {header}
            <StepsAside style={{ gap: space[3] }}>
              {!isError && (actionCount > 0 || actionOnly) && (
                <ActionFilter count={actionCount} isOn={actionOnly} onChange={setActionOnly} />
              )}
              {isShown && (
                <ShownBar
                  count={shown.length}
                  filterCount={trackingFilterCount(filters, empty)}
                  onClear={() => setFilters(empty)}
                  onFilter={() => setIsFiltering(true)}
                />
              )}
            </StepsAside>
          </>
        }
        empty={
          <EmptyState
            title={rows.length === 0 && filters.items.size === 0 ? emptyTextOf(access) : TEXTS.notFound}
          />
        }
        renderCard={(row) => (
          <TrackingCard
            row={row}
            showSource={showSource}
            onOpen={() => sheet.show({ name: 'detail', row })}
            onRevise={() => sheet.show({ name: 'revision', row })}
            onNotice={() => sheet.show({ name: 'notice', row })}
          />
        )}
      />
      {isShown && (
        <SheetHolder sheet={isFiltering}>
          {() => (
            <TrackingFilterSheet
              value={filters}
              empty={empty}
              purchaseRange={!!access?.purchase}
              showSource={showSource}
              partyLabel={access?.purchase ? TEXTS.sellerOrSupplier : TEXTS.seller}
              choices={{
                campaigns: trackingCampaignChoices(rows),
                states: trackingStateChoices(rows),
                sellers: trackingSellerChoices(rows),
                origins: trackingOriginChoices(rows),
              }}
              onApply={(next) => {
                // Clearing in the sheet arrives here too, with the empty filters, so it also
                // closes the sheet.
                setFilters(next);
                setIsFiltering(false);
              }}
              onClose={() => setIsFiltering(false)}
            />
          )}
        </SheetHolder>
      )}
      {/* A lost network fails the list too, and must not take away what was typed for a request. */}
      <TrackingSheet {...sheet} onUnavailable={() => refetch()} />
    </>
  );
}

type ActionFilterProps = { count: number; isOn: boolean; onChange: (isOn: boolean) => void };

/** Leaves only the requests that wait for the buyer. */
const ActionFilter = ({ count, isOn, onChange }: ActionFilterProps) => (
  <ChipGroup
    testID="tracking-action-filter"
    accessibilityLabel={ACTION_NEEDED_LABEL}
    options={[
      { value: 'all', label: TEXTS.all },
      { value: 'action', label: `${ACTION_NEEDED_LABEL} (${toPersianDigits(count)})` },
    ]}
    value={isOn ? 'action' : 'all'}
    onChange={(value) => onChange(value === 'action')}
  />
);

/**
 * `filterCount` feeds both the button's number and the clear link, which is hidden at 0.
 */
type ShownBarProps = { count: number; filterCount: number; onClear: () => void; onFilter: () => void };

/** How many requests are shown, and the filters that they passed. */
function ShownBar({ count, filterCount, onClear, onFilter }: ShownBarProps) {
  const { space } = useTheme();
  // The polite live region has the new count read out after a filter changes, without breaking off
  // other speech.
  return (
    <View style={[styles.bar, { gap: space[3] }]}>
      <AppText variant="label" accessibilityLiveRegion="polite">
        {TEXTS.count(toPersianDigits(count))}
      </AppText>
      {filterCount > 0 && (
        <Pressable
          testID="btn-tracking-clear-filters"
          accessibilityRole="button"
          accessibilityLabel={TEXTS.clear}
          hitSlop={12}
          onPress={onClear}
        >
          <AppText variant="label" tone="accent">
            {TEXTS.clear}
          </AppText>
        </Pressable>
      )}
      <View style={styles.filter}>
        <FilterButton testID="btn-tracking-filter" count={filterCount} onPress={onFilter} />
      </View>
    </View>
  );
}

/** The requests of the list that the access calls for, read anew whenever the screen comes to the front. */
function useTrackingRows(
  access: TrackingAccess | undefined,
  range: TrackingRange | null,
  items: TrackingFilters['items'],
) {
  // Just the ids go into the reads; the labels in the Map are for display.
  const itemIds = [...items.keys()];
  // Both hooks run on every render, as React requires a fixed order of calls. The one that is not
  // wanted gets NO_ACCESS or false, and its result is ignored.
  const purchaseTracking = usePurchaseTracking(access ?? NO_ACCESS, range ?? ALL_TIME, itemIds);
  const buyerTracking = useBuyerTracking(!access, itemIds);
  const query = access ? purchaseTracking : buyerTracking;
  // Taken out of the query so that the callback depends on this function alone. The query result
  // is a new object whenever its state changes, and depending on it would run the focus effect
  // again after each read and so start another.
  const { refetch } = query;
  useFocusEffect(
    useCallback(() => {
      // The list's own first read may be under way.
      refetch({ cancelRefetch: false });
    }, [refetch]),
  );
  return query;
}

/**
 * Turns the form of the filters into that of the row filter. The value for "all" becomes an empty
 * list for the campaign and null for the source, while a chosen campaign X becomes [X]. A null
 * range gives two null dates. Goods are left out, as the read has already applied them.
 */
const criteriaOf = (
  { campaign, source, states, sellers, origins, rejectedOnly }: TrackingFilters,
  range: TrackingRange | null,
  actionNeeded: boolean,
  search: string,
) => ({
  actionNeeded,
  search,
  campaigns: campaign === ALL_FILTER ? [] : [campaign],
  states,
  sellers,
  origins,
  source: source === ALL_FILTER ? null : source,
  rejectedOnly,
  fromDate: range?.fromDate ?? null,
  toDate: range?.toDate ?? null,
});

/**
 * The missing access is tested first. With both menus held, the purchase text wins, and it speaks
 * of the chosen period because that list is read by period.
 */
function emptyTextOf(access: TrackingAccess | undefined): string {
  if (!access) return TEXTS.emptyBasketTab;
  return access.purchase ? TEXTS.emptyPurchase : TEXTS.emptyBuyer;
}

/**
 * The automatic start margin pushes the filter button to the far end of the bar, whether or not
 * the clear link stands between it and the count.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center' },
  filter: { marginStart: 'auto' },
});
