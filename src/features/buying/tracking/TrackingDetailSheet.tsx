/*
 * Draws the bottom sheet for one tracking request: print and warehouse buttons in the footer, and
 * a body that switches between the request's items and its status history. The footer is decided
 * from the row that was passed in plus one query about the receiving warehouse, while items,
 * history and totals come from hooks keyed by the order header id and called whichever tab is
 * open. Tab, chosen cities and search text are held in the sheet itself, so they outlast a switch
 * of tabs. Loaded items pass the city filter first and the text search second. Printing, choosing
 * a warehouse and closing are handed to the parent through callbacks.
 */
import { Children, type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { Skeleton } from '@/design/feedback/Skeleton';
import { StatusHistory } from '@/design/figures/StatusHistory';
import { spokenLabel } from '@/design/figures/spoken';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { SheetList } from '@/design/lists/SheetList';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { filterRowsBySearch } from '@/frame/tables/columns';
import { metaValueText } from '../campaigns/MetaRows';
import {
  canPrintBuyerProforma,
  canPrintPurchaseInvoice,
  canPrintSalesInvoice,
  MIRROR_WAREHOUSE_WARNING,
  matchesShipCity,
  mayNeedMirrorWarehouse,
  shipCityEntriesOf,
  trackingTotalLines,
} from './actions';
import { useNeedsMirrorWarehouse, useTrackingHistory, useTrackingItems, useTrackingTotals } from './queries';
import type { TrackingItems, TrackingRow } from './records';
import { requestNumberOf } from './rows';
import { ToneChip } from './ToneChip';

const TEXTS = {
  request: 'درخواست',
  printProforma: 'چاپ پیش فاکتور',
  printPurchase: 'چاپ فاکتور خرید',
  warehouse: 'تعیین انبار دریافت',
  printSale: 'چاپ فاکتور فروش',
  close: 'بستن',
  tab: 'بخش جزئیات',
  revisionNote: 'توضیحات درخواست اصلاح',
  totals: 'جمع مبلغ',
  itemsFailed: 'دریافت اقلام با خطا مواجه شد.',
  noItems: 'قلمی ثبت نشده است.',
  search: 'جستجو در اقلام (کد، نام یا برند)',
  searchLabel: 'جستجو در اقلام درخواست',
  shipCity: 'شهر ارسال',
  // The count arrives as text because the caller has already turned it into Persian digits.
  city: (label: string, count: string) => `${label}: ${count} قلم`,
  allCities: 'همه شهرها',
  notFound: 'قلمی با این جستجو پیدا نشد.',
  noneInCity: 'قلمی با این شهر ارسال نیست.',
} as const;

/**
 * The literal values give the tab state its type, so a tab added here is accepted by the state at
 * once. The body, however, tests for 'history' alone and draws the items for any other value, so a
 * new tab also needs its own branch there.
 */
const TABS = [
  { value: 'items', label: 'اقلام' },
  { value: 'history', label: 'تاریخچه وضعیت' },
] as const;

type TrackingDetailSheetProps = {
  row: TrackingRow;
  /** The receiving warehouse of this request is being checked before a print. */
  checking: boolean;
  /**
   * Called both by the sheet's own close and by the last footer button.
   */
  onClose: () => void;
  /**
   * The kind tells the parent which of the three papers was asked for. Proforma and purchase show
   * a loading state while `checking` is true; sale does not take part in that check.
   */
  onPrint: (kind: 'proforma' | 'purchase' | 'sale') => void;
  onWarehouse: () => void;
};

/**
 * Mounted means open: `visible` is fixed to true, so the parent shows and hides the sheet by
 * rendering it or not. Each footer button has its own condition and several can appear together;
 * the proforma steps down to the secondary look when the purchase invoice is offered too, which
 * leaves one primary print button.
 */
export function TrackingDetailSheet({
  row,
  checking,
  onClose,
  onPrint,
  onWarehouse,
}: TrackingDetailSheetProps) {
  // The type is spelled out because a bare 'items' would be inferred as string, which is wider
  // than the values in TABS.
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('items');
  // Cities and search are kept here and not in Items, since Items is unmounted while the history
  // tab is open and would lose them. An empty list is what the chip for all cities sets.
  const [cities, setCities] = useState<string[]>([]);
  const [search, setSearch] = useState('');

  const { orderHeaderId } = row;
  // Both answers depend on the row alone. They are kept apart because each has its own button, and
  // joined in `printsGoods` because either of them makes the receiving warehouse matter.
  const printsPurchase = canPrintPurchaseInvoice(row);
  const printsProforma = canPrintBuyerProforma(row);
  const printsGoods = printsPurchase || printsProforma;
  // React needs this hook called on every render, so the condition goes in as an argument and does
  // not wrap the call.
  const needsWarehouse = useNeedsMirrorWarehouse(orderHeaderId, printsGoods && mayNeedMirrorWarehouse(row));
  // The strict comparison keeps the warning and the warehouse button hidden while the answer is
  // still undefined. `printsGoods` is tested again so that an answer the query already holds
  // cannot bring them up when neither paper is on offer.
  const lacksWarehouse = printsGoods && needsWarehouse.data === true;

  const items = useTrackingItems(orderHeaderId);
  const history = useTrackingHistory(orderHeaderId);
  const totals = useTrackingTotals(orderHeaderId, row.orderState);
  // A note is taken only from a rejected row. A missing note gives undefined and one made of
  // blanks is trimmed to '', and both are falsy, so the box is left out in either case.
  const revisionNote = row.isRejected ? row.editStateBackDesc?.trim() : '';

  return (
    <BottomSheet
      visible
      testID="sheet-tracking-detail"
      title={`${TEXTS.request} ${requestNumberOf(row)}`}
      onClose={onClose}
      footer={
        <Actions>
          {printsProforma && (
            <AppButton
              testID="btn-tracking-print-proforma"
              variant={printsPurchase ? 'secondary' : 'primary'}
              title={TEXTS.printProforma}
              loading={checking}
              onPress={() => onPrint('proforma')}
            />
          )}
          {printsPurchase && (
            <AppButton
              testID="btn-tracking-print-purchase"
              title={TEXTS.printPurchase}
              loading={checking}
              onPress={() => onPrint('purchase')}
            />
          )}
          {lacksWarehouse && (
            <AppButton
              testID="btn-tracking-mirror-warehouse"
              variant="secondary"
              title={TEXTS.warehouse}
              onPress={onWarehouse}
            />
          )}
          {canPrintSalesInvoice(row) && (
            <AppButton
              testID="btn-tracking-print-sale-open"
              variant="secondary"
              title={TEXTS.printSale}
              onPress={() => onPrint('sale')}
            />
          )}
          <AppButton testID="btn-tracking-close" variant="secondary" title={TEXTS.close} onPress={onClose} />
        </Actions>
      }
    >
      {lacksWarehouse && (
        <InlineMessage testID="tracking-mirror-warning" tone="warning" text={MIRROR_WAREHOUSE_WARNING} />
      )}
      <ChipGroup
        testID="tracking-detail-tab"
        accessibilityLabel={TEXTS.tab}
        options={TABS}
        value={tab}
        onChange={setTab}
      />
      {!!revisionNote && <RevisionNote text={revisionNote} />}
      {tab === 'history' ? (
        <History history={history} />
      ) : (
        <>
          {totals.data && <Totals lines={trackingTotalLines(totals.data)} />}
          <QueryView
            query={items}
            failed={TEXTS.itemsFailed}
            tellsReason={false}
            skeletons={[160]}
            hidesOldData
          >
            {(loaded) =>
              loaded.list.length === 0 ? (
                <EmptyState title={TEXTS.noItems} />
              ) : (
                <>
                  <SearchField
                    testID="tracking-items-search"
                    placeholder={TEXTS.search}
                    accessibilityLabel={TEXTS.searchLabel}
                    value={search}
                    onChangeText={setSearch}
                  />
                  <Items items={loaded} search={search} cities={cities} onCities={setCities} />
                </>
              )
            }
          </QueryView>
        </>
      )}
    </BottomSheet>
  );
}

/**
 * Each entry needs an id of its own. Where the row number is missing, the place with a leading
 * dash is used: the third entry becomes "-2", which cannot equal a row number of zero or more. A
 * row number of 0 is kept, because `??` replaces just null and undefined.
 */
function History({ history }: { history: ReturnType<typeof useTrackingHistory> }) {
  if (history.isPending) return <Skeleton height={160} />;
  return (
    <StatusHistory
      testID="tracking-history"
      entries={(history.data ?? []).map((entry, place) => ({
        id: String(entry.rowNumber ?? `-${place}`),
        stage: entry.stage,
        fromState: entry.fromState,
        toState: entry.toState,
        date: entry.changeDateStr,
        time: entry.changeTimeStr,
        user: entry.changeUserName,
        reason: entry.reason,
      }))}
    />
  );
}

/** Buttons that share the width and go on in a further row where it is too narrow. */
function Actions({ children }: { children: ReactNode }) {
  const { space } = useTheme();
  // toArray drops the `false` that a hidden button leaves behind. Without it every hidden button
  // would still get a growing wrapper and take up width: with just the proforma and close on
  // offer, the five children become two wrappers and not five.
  return (
    <View style={[styles.wrap, { gap: space[2] }]}>
      {Children.toArray(children).map((action, place) => (
        <View key={place} style={styles.action}>
          {action}
        </View>
      ))}
    </View>
  );
}

/**
 * `accessible` joins heading and text into one element for a screen reader, which then reads the
 * combined label. The coloured edge comes from two places, its width from `styles.note` and its
 * colour from the theme here, and it sits on the start side, so it follows the layout direction.
 */
function RevisionNote({ text }: { text: string }) {
  const { color, radius, space } = useTheme();
  return (
    <View
      testID="tracking-revision-note"
      accessible
      accessibilityLabel={spokenLabel(TEXTS.revisionNote, text)}
      style={[
        styles.note,
        {
          gap: space[1],
          padding: space[3],
          borderRadius: radius.md,
          borderStartColor: color.statusDangerText,
          backgroundColor: color.bgSurfaceSunken,
        },
      ]}
    >
      <AppText variant="label">{TEXTS.revisionNote}</AppText>
      <AppText>{text}</AppText>
    </View>
  );
}

/**
 * The label doubles as the React key, so two lines with the same label must not be passed in.
 */
function Totals({ lines }: { lines: ReturnType<typeof trackingTotalLines> }) {
  const { color, radius, space } = useTheme();
  // Hooks have to run before this return. With no lines the whole box is left out, as its padding
  // and background would otherwise show as an empty coloured strip.
  if (!lines.length) return null;
  return (
    <View
      testID="tracking-totals"
      accessibilityLabel={TEXTS.totals}
      style={{
        gap: space[1],
        padding: space[3],
        borderRadius: radius.lg,
        backgroundColor: color.accentSubtle,
      }}
    >
      {lines.map(({ label, value, strong }) => (
        <FactRow
          key={label}
          label={label}
          value={toPersianDigits(value)}
          variant={strong ? 'heading4' : undefined}
        />
      ))}
    </View>
  );
}

/**
 * `items` carries the rows together with the description of their columns and the city data, all
 * from the same load, so the three belong to one another.
 */
type ItemsProps = {
  items: TrackingItems;
  search: string;
  cities: string[];
  /**
   * Receives the complete new choice, not the one city that was tapped.
   */
  onCities: (cities: string[]) => void;
};

/**
 * The city chips are built from the loaded `shipCities`, not from the rows left after filtering,
 * so their counts stay put while the user types or picks cities.
 */
function Items({ items: { list, meta, shipCities }, search, cities, onCities }: ItemsProps) {
  const { space } = useTheme();
  // One column list feeds both the search and the fact rows of each card, so a field added to
  // `meta` reaches both without further work here.
  const columns = meta.map(({ field, headerName }) => ({ field, header: headerName }));
  const shown = filterRowsBySearch(
    list.filter((item) => matchesShipCity(item, cities)),
    columns,
    search,
  );
  // An empty load is dealt with by the caller, so an empty result here comes from the filters. Any
  // text left after trimming blames the search, even if a city is chosen as well; a search of
  // blanks alone falls through to the city message. Keys are places in the filtered list, so the
  // row at place 5 may hold key 0 after a search, and cards should hold no state of their own.
  return (
    <SheetList
      data={shown}
      keyExtractor={(_, place) => String(place)}
      ListHeaderComponent={
        <ShipCities entries={shipCityEntriesOf(shipCities)} chosen={cities} onChange={onCities} />
      }
      ListEmptyComponent={<EmptyState title={search.trim() ? TEXTS.notFound : TEXTS.noneInCity} />}
      renderItem={({ item }) => (
        <View style={{ paddingBottom: space[3] }}>
          <Card>
            <View style={{ gap: space[1] }}>
              {columns.map(({ field, header }) => (
                <FactRow key={field} label={header} value={metaValueText(item[field])} />
              ))}
            </View>
          </Card>
        </View>
      )}
    />
  );
}

/**
 * `chosen` holds the `value` of the entries, not their labels.
 */
type ShipCitiesProps = {
  entries: ReturnType<typeof shipCityEntriesOf>;
  chosen: string[];
  onChange: (chosen: string[]) => void;
};

/**
 * A tap toggles one city and hands up a new array: with A and B chosen, tapping A gives [B] and
 * tapping C gives [A, B, C]. The chip for all cities appears once something is chosen and hands up
 * an empty list.
 */
function ShipCities({ entries, chosen, onChange }: ShipCitiesProps) {
  const { space } = useTheme();
  if (!entries.length) return null;
  return (
    <View testID="tracking-ship-cities" style={{ gap: space[2], paddingBottom: space[3] }}>
      <AppText variant="label">{TEXTS.shipCity}</AppText>
      <View style={[styles.wrap, { gap: space[2] }]}>
        {entries.map(({ value, label, count }) => {
          const selected = chosen.includes(value);
          return (
            <ToneChip
              key={value}
              testID={`tracking-ship-city-${value}`}
              label={TEXTS.city(label, toPersianDigits(count))}
              selected={selected}
              onPress={() =>
                onChange(selected ? chosen.filter((city) => city !== value) : [...chosen, value])
              }
            />
          );
        })}
        {chosen.length > 0 && (
          <ToneChip testID="tracking-ship-city-all" label={TEXTS.allCities} onPress={() => onChange([])} />
        )}
      </View>
    </View>
  );
}

/**
 * `wrap` is shared by the footer buttons and the city chips, so a change to it moves both.
 * `flexGrow` on `action` lets a button that is alone in its row fill the width.
 */
const styles = StyleSheet.create({
  wrap: { flexDirection: 'row', flexWrap: 'wrap' },
  action: { flexGrow: 1 },
  note: { borderStartWidth: 3 },
});
