/*
 * Shows the pending sales of one kind under a search field and campaign chips, with a button that
 * starts a new sale. The two filters work differently: a chosen campaign goes into the query and
 * makes a new request, while the search runs over the rows already read. `SaleListScreen` gives
 * the frame and `SaleList` holds both filters; each reads the kind, its noun and its paths from
 * `useSaleKind`.
 */
import { useRouter } from 'expo-router';
import { useDeferredValue, useEffect, useState } from 'react';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { CardList } from '@/design/lists/CardList';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { useSellerCampaigns } from '../campaigns/queries';
import { campaignFilterChoices, NO_CAMPAIGN_ID } from '../campaigns/texts';
import { useSaleKind } from '../kinds';
import type { ConfirmedOrderRow } from '../records';
import { PendingInvoiceCard } from './PendingInvoiceCard';
import { usePendingInvoices } from './queries';
import { prepareSearch, searchSales } from './search';

const TEXTS = {
  search: 'جستجوی شماره، مشتری یا درخواست خرید',
  searchLabel: 'جستجوی پیش فاکتورهای فروش',
  campaigns: 'فیلتر طرح فروش',
  allCampaigns: 'همه طرح‌ها',
  failed: 'دریافت فهرست پیش فاکتورهای فروش انجام نشد.',
  notFound: 'فاکتوری با این مشخصات پیدا نشد.',
  empty: 'فاکتور در انتظاری نیست.',
} as const;

/**
 * Used only while there are no rows at all, whether the request is under way, has failed or came
 * back empty.
 */
const LIST_STATE = {
  failed: TEXTS.failed,
  skeletons: [96, 96],
  testID: 'sale-error',
  loadingTestID: 'sale-loading',
} as const;

/**
 * The chip for no filter. It is never sent: the query gets `undefined` in its place.
 */
const ALL = 'all';
/**
 * One array for all renders. A new `[]` each time would count as changed rows and run the effect
 * below again after every render without data.
 */
const NO_ROWS: readonly ConfirmedOrderRow[] = [];

/** The sales of one kind that are still being written. */
export function SaleListScreen() {
  const router = useRouter();
  const { noun, path } = useSaleKind();
  return (
    <MenuScreen
      title={`فروش ${noun}`}
      headerTestID="header-sale"
      screenTestID="screen-sale"
      action={
        <AppButton
          testID="btn-sale-start"
          title={`فروش جدید ${noun}`}
          onPress={() => router.push(path('new'))}
        />
      }
    >
      <SaleList />
    </MenuScreen>
  );
}

function SaleList() {
  const router = useRouter();
  const { kind, noun, path } = useSaleKind();
  const [search, setSearch] = useState('');
  const [campaign, setCampaign] = useState<string>(ALL);

  // One campaign at most is chosen, but the request takes a list: the choice `s` is passed as
  // `['s']`.
  const query = usePendingInvoices(kind, campaign === ALL ? undefined : [campaign]);
  const rows = query.data ?? NO_ROWS;
  const campaigns = useSellerCampaigns();
  // Until the campaigns are known, the chip for all of them stands alone.
  const choices = campaigns.isLoading ? [] : campaignFilterChoices(campaigns.data, rows);
  // A chosen campaign keeps the chips in place whatever the choices become, so the filter can be
  // taken back. Sales without a campaign are no choice by themselves, as there is nothing to tell
  // them apart from.
  const hasChoice = campaign !== ALL || choices.some(({ value }) => value !== NO_CAMPAIGN_ID);
  // Sales that stand under the chips stay where they are, even where there turns out to be no campaign.
  const [keepsChips, setKeepsChips] = useState(false);
  // State set while rendering makes React render again before anything is shown, so the chips do
  // not vanish for a moment. `!keepsChips` ends that loop after one turn. Nothing sets it back
  // while the list is mounted.
  if (campaigns.isLoading && rows.length > 0 && !keepsChips) setKeepsChips(true);

  // The field answers each key at once; the rows follow at a lower priority.
  const settledSearch = useDeferredValue(search);
  const shown = searchSales(rows, settledSearch);
  // The timer moves the slow preparation out of the current pass, and clearing it drops the work
  // for rows that were replaced before it began.
  useEffect(() => {
    const timer = setTimeout(() => prepareSearch(rows));
    return () => clearTimeout(timer);
  }, [rows]);

  // The count and the cards both use the settled search, so they agree with each other while the
  // field may be a few keys ahead. The count waits for data: a list that is loading or has failed
  // is not reported as zero sales.
  return (
    <Screen testID="screen-sale" scroll={false} insetTop={false}>
      <SearchField
        testID="input-sale-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
      />
      {(hasChoice || campaigns.isLoading || keepsChips) && (
        <StepsAside>
          <ChipGroup
            testID="chips-sale-campaign"
            accessibilityLabel={TEXTS.campaigns}
            options={[{ value: ALL, label: TEXTS.allCampaigns }, ...choices]}
            value={campaign}
            onChange={setCampaign}
          />
        </StepsAside>
      )}
      {query.data && (
        <AppText variant="caption" tone="muted" accessibilityLiveRegion="polite">
          {settledSearch.trim()
            ? `${shown.length} فاکتور از ${rows.length}`
            : `${rows.length} فاکتور در انتظار`}
        </AppText>
      )}
      <CardList
        testID="sale-list"
        rows={shown}
        keyOf={({ orderHeaderId }) => orderHeaderId}
        renderCard={(row) => (
          <PendingInvoiceCard row={row} noun={noun} onPress={() => router.push(path(row.orderHeaderId))} />
        )}
        question={`${campaign} ${settledSearch}`}
        query={query}
        // Where a search finds none of the sales, that is what is said.
        listState={rows.length ? undefined : LIST_STATE}
        empty={
          <EmptyState
            testID="sale-empty"
            title={search.trim() || campaign !== ALL ? TEXTS.notFound : TEXTS.empty}
          />
        }
      />
    </Screen>
  );
}
