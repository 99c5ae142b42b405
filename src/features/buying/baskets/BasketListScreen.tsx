/*
 * The buyer's basket screen: checks menu access, then switches between draft baskets and the
 * tracking of sent requests. BasketList holds the kind, the search text and the open sheet, and
 * hands them to whichever list is showing. Cards in the drafts don't open sheets themselves; they
 * report a name and a basket through onSheet, and Sheet turns that single state into the matching
 * dialog. Sending a basket closes its sheet and moves the buyer on to tracking.
 */
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { Pressable, StyleSheet } from 'react-native';
import { useAccess } from '@/core/access';
import { toPersianDigits } from '@/core/digits';
import { failureText } from '@/core/envelope';
import {
  AppButton,
  AppText,
  ChipGroup,
  EmptyState,
  ErrorState,
  Screen,
  ScreenHeader,
  SearchField,
  SegmentedControl,
  Skeleton,
  useTheme,
} from '@/design';
import { MdiIcon } from '@/design/MdiIcon';
import { backToMore } from '@/frame/navigation/menuRoutes';
import { NoAccess } from '@/frame/navigation/NoAccess';
import { useMyCampaigns } from '../campaigns/queries';
import { OrderCardList } from '../OrderCardList';
import { useBaskets } from '../queries';
import type { BasketRow, BuyingKind } from '../records';
import { BASKET_MENU_PATH, normalizeSearch } from '../rules';
import { useBuyerActionCountState } from '../tracking/queries';
import { TrackingList } from '../tracking/TrackingList';
import { AddBasketSheet } from './AddBasketSheet';
import { BasketCard } from './BasketCard';
import { useBasketView } from './basketView';
import { DeleteBasketSheet } from './DeleteBasketSheet';
import { EditBasketTitleSheet } from './EditBasketTitleSheet';
import { ReasonSheet } from './ReasonSheet';
import { SendBasketSheet } from './SendBasketSheet';

const TEXTS = {
  title: 'سبد خرید',
  add: 'ایجاد سبد',
  kind: 'نوع سبد',
  view: 'وضعیت سبد',
  search: 'جستجوی فروشنده یا عنوان سبد',
  notFound: 'سبدی با این جستجو پیدا نشد.',
  empty: 'هیچ سبد خریدی برای نمایش وجود ندارد.',
  failed: 'دریافت فهرست سبدهای خرید با خطا مواجه شد.',
  campaigns: (count: string) => `${count} طرح فروش فعال`,
  campaignsLabel: (count: string, sellers: string) =>
    `${count} طرح فروش از ${sellers} فروشنده برای شما فعال است.`,
} as const;

/**
 * The order here is the order of the segments. With satisfies, the values are checked against
 * BuyingKind yet keep their literal types, which lets them index the drafts.
 */
const KINDS = [
  { value: 'goods', label: 'کالا' },
  { value: 'service', label: 'خدمت' },
] as const satisfies { value: BuyingKind; label: string }[];

/**
 * Serves the access check alone; the link itself leads to another route.
 */
const CAMPAIGNS_MENU_PATH = '/buyer/sales-campaigns';

/**
 * One value describes the open sheet, so two can't be open at once. Except for 'add', a sheet
 * can't be named without the basket it acts on.
 */
type OpenSheet = { name: 'add' } | { name: 'title' | 'send' | 'delete' | 'reason'; basket: BasketRow };

export function BasketListScreen() {
  const access = useAccess();
  // Refuses only once the access rights are known. Until then the list is shown, so permitted
  // buyers don't see a refusal flash by.
  if (access.ready && !access.can({ anyMenuPath: [BASKET_MENU_PATH] })) {
    return (
      <Screen testID="screen-basket" scroll={false} insetTop={false}>
        <NoAccess menu="سبد خرید" />
      </Screen>
    );
  }
  return <BasketList hasCampaigns={access.can({ anyMenuPath: [CAMPAIGNS_MENU_PATH] })} />;
}

function BasketList({ hasCampaigns }: { hasCampaigns: boolean }) {
  const router = useRouter();
  const { from } = useLocalSearchParams<{ from?: string }>();
  const [kind, setKind] = useState<BuyingKind>('goods');
  const [search, setSearch] = useState('');
  const [sheet, setSheet] = useState<OpenSheet | null>(null);
  const actions = useBuyerActionCountState();
  const [view, setView] = useBasketView(actions);

  // Reads both kinds whichever is selected, because the segments show a count for each.
  const drafts = { goods: useBaskets('goods').data, service: useBaskets('service').data };
  // A count of 0, or one not loaded yet, leaves the bare label; 3 goods baskets add (۳) to it.
  const kinds = KINDS.map(({ value, label }) => {
    const count = drafts[value]?.length ?? 0;
    return { value, label: count > 0 ? `${label} (${toPersianDigits(count)})` : label };
  });
  // The draft count follows the selected kind, the tracking count doesn't. Before the drafts
  // arrive their count is undefined, not 0.
  const views = [
    { value: 'draft', label: 'پیش درخواست', count: drafts[kind]?.length },
    { value: 'tracking', label: 'ردیابی درخواست', count: actions.count },
  ] as const;
  // The way back depends on where the buyer came from. With no known origin onBack is undefined.
  const onBack =
    from === 'more' ? backToMore : from === 'assistant' ? () => router.navigate('/assistant') : undefined;

  // The search text sits above both views, so it survives a change of view or kind. Keying the
  // drafts by kind gives each kind a fresh list instead of one carried over from the other.
  return (
    <>
      <ScreenHeader
        testID="header-basket-list"
        title={TEXTS.title}
        belowAppHeader
        onBack={onBack}
        action={
          <AppButton
            testID="btn-basket-add"
            variant="secondary"
            title={TEXTS.add}
            icon={(color) => <MdiIcon name="cart-plus" size={18} color={color} />}
            onPress={() => setSheet({ name: 'add' })}
          />
        }
      />
      <Screen testID="screen-basket" scroll={false} insetTop={false}>
        {hasCampaigns && <CampaignsLink />}
        <SegmentedControl
          testID="basket-kind"
          accessibilityLabel={TEXTS.kind}
          options={kinds}
          value={kind}
          onChange={setKind}
        />
        <ChipGroup
          testID="basket-view"
          accessibilityLabel={TEXTS.view}
          options={views}
          value={view}
          onChange={setView}
        />
        <SearchField
          testID="input-basket-search"
          placeholder={TEXTS.search}
          accessibilityLabel={TEXTS.search}
          value={search}
          onChangeText={setSearch}
        />
        {view === 'tracking' ? (
          <TrackingList search={search} actionCount={actions.count} />
        ) : (
          <Drafts key={kind} kind={kind} search={search} onSheet={setSheet} />
        )}
      </Screen>
      {sheet && (
        <Sheet
          sheet={sheet}
          kind={kind}
          onClose={() => setSheet(null)}
          onSent={() => {
            // Closes first, as the sheet's basket has just been sent, then shows the view where
            // requests are followed.
            setSheet(null);
            setView('tracking');
          }}
        />
      )}
    </>
  );
}

/**
 * Stays away while the campaigns load, when they can't be read and when there are none, so it
 * never shows a count of 0.
 */
function CampaignsLink() {
  const router = useRouter();
  const { color, space } = useTheme();
  const sellers = useMyCampaigns().data ?? [];
  // Counts campaigns, not sellers: two sellers with 2 and 3 campaigns give 5. The spoken label
  // names both numbers.
  const count = sellers.reduce((sum, { campaigns }) => sum + campaigns.length, 0);
  if (!count) return null;
  return (
    <Pressable
      testID="btn-basket-my-campaigns"
      accessibilityRole="button"
      accessibilityLabel={TEXTS.campaignsLabel(toPersianDigits(count), toPersianDigits(sellers.length))}
      hitSlop={8}
      onPress={() => router.push('/buyer-campaigns')}
      style={[styles.link, { gap: space[1] }]}
    >
      <MdiIcon name="star-circle" size={20} color={color.statusSuccessText} />
      <AppText variant="label" style={{ color: color.statusSuccessText }}>
        {TEXTS.campaigns(toPersianDigits(count))}
      </AppText>
    </Pressable>
  );
}

type DraftsProps = { kind: BuyingKind; search: string; onSheet: (sheet: OpenSheet) => void };

/**
 * Shows the baskets of one kind, narrowed by the search on the device; typing sends no request.
 */
function Drafts({ kind, search, onSheet }: DraftsProps) {
  const router = useRouter();
  const query = useBaskets(kind);
  const { data: baskets, error, isError, isFetching, refetch } = query;

  if (isError) {
    return (
      <ErrorState
        message={failureText(error, TEXTS.failed)}
        retrying={isFetching}
        onRetry={() => refetch()}
      />
    );
  }
  // Only missing data counts as loading. An empty list goes on to the empty message below.
  if (!baskets) {
    return (
      <>
        <Skeleton height={120} />
        <Skeleton height={120} />
      </>
    );
  }

  // Both sides go through the same normalisation; without it on either one, equal words in
  // different spellings could miss each other. An empty search is contained in every text and so
  // keeps the whole list.
  const wanted = normalizeSearch(search);
  // Seller and title are joined by a space, so a search may match either of them or run from the
  // end of one into the start of the other. Null names count as empty.
  const shown = baskets.filter(({ storeName, title }) =>
    normalizeSearch(`${storeName ?? ''} ${title ?? ''}`).includes(wanted),
  );
  // Route parameters are text, hence empty strings in place of null names.
  const open = ({ orderHeaderId, storeId, storeName, title }: BasketRow) =>
    router.push({
      pathname: '/basket/[id]',
      params: { id: orderHeaderId, storeId, storeName: storeName ?? '', title: title ?? '', kind },
    });

  // A list emptied by the search gets a different message from one that has no baskets.
  return (
    <OrderCardList
      testID="basket-list"
      orders={shown}
      query={query}
      empty={<EmptyState title={search ? TEXTS.notFound : TEXTS.empty} />}
      renderCard={(basket) => (
        <BasketCard
          basket={basket}
          onOpen={() => open(basket)}
          onSend={() => onSheet({ name: 'send', basket })}
          onDelete={() => onSheet({ name: 'delete', basket })}
          onReason={() => onSheet({ name: 'reason', basket })}
          onEditTitle={() => onSheet({ name: 'title', basket })}
        />
      )}
    />
  );
}

type SheetProps = { sheet: OpenSheet; kind: BuyingKind; onClose: () => void; onSent: () => void };

/**
 * Maps the open state to its dialog. The switch narrows the type, which is what makes sheet.basket
 * available in the cases after 'add'. Only sending has a follow-up beyond closing.
 */
function Sheet({ sheet, kind, onClose, onSent }: SheetProps) {
  switch (sheet.name) {
    case 'add':
      return <AddBasketSheet kind={kind} onClose={onClose} />;
    case 'title':
      return <EditBasketTitleSheet basket={sheet.basket} onClose={onClose} />;
    case 'send':
      return <SendBasketSheet basket={sheet.basket} kind={kind} onClose={onClose} onSent={onSent} />;
    case 'delete':
      return <DeleteBasketSheet basket={sheet.basket} onClose={onClose} />;
    case 'reason':
      return <ReasonSheet basket={sheet.basket} onClose={onClose} />;
  }
}

/**
 * Aligning the link to the start keeps it as wide as its content instead of the full row.
 */
const styles = StyleSheet.create({
  link: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start' },
});
