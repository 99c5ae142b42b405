/*
 * Shows the buyer's baskets as drafts or as tracked requests, once access to the menu has been
 * checked. `BasketList` owns the shared state: kind, search text, view and open sheet. The
 * controls that change it are built there and handed as a header to whichever list is shown, so
 * they survive a change of view. Cards do not open sheets themselves; they report a sheet name
 * with their basket, and one holder at the end of the screen renders it. Sending a basket moves
 * the view on to tracking.
 */
import { useRouter } from 'expo-router';
import { type ReactElement, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { normalizeSearchText } from '@/core/text/searchText';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { SearchField } from '@/design/inputs/SearchField';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { backToMore } from '@/frame/navigation/menuRoutes';
import { NoAccess } from '@/frame/navigation/NoAccess';
import type { BuyingKind } from '../../../orders/kinds';
import { useMyCampaigns } from '../../campaigns/queries';
import { OrderCardList } from '../../OrderCardList';
import { useBuyerActionCountState, useBuyerTracking } from '../../tracking/queries';
import { TrackingList } from '../../tracking/TrackingList';
import { EditBasketTitleSheet } from '../EditBasketTitleSheet';
import { useBaskets } from '../queries';
import type { BasketRow } from '../records';
import { basketRoute } from '../rules';
import { SendBasketSheet } from '../send/SendBasketSheet';
import { AddBasketSheet } from './AddBasketSheet';
import { BasketCard } from './BasketCard';
import { useBasketView } from './basketView';
import { DeleteBasketSheet } from './DeleteBasketSheet';
import { SentBackSheet } from './SentBackSheet';

const TEXTS = {
  title: 'سبد خرید',
  add: 'ایجاد سبد',
  kind: 'نوع سبد',
  view: 'وضعیت سبد',
  search: 'جستجوی فروشنده یا عنوان سبد',
  notFound: 'سبدی با این جستجو پیدا نشد.',
  empty: 'هیچ سبد خریدی برای نمایش وجود ندارد.',
  failed: 'دریافت فهرست سبدهای خرید با خطا مواجه شد.',
  // The counts come in as strings because the caller has already turned them into Persian digits.
  campaigns: (count: string) => `${count} طرح فروش فعال`,
  campaignsLabel: (count: string, sellers: string) =>
    `${count} طرح فروش از ${sellers} فروشنده برای شما فعال است.`,
} as const;

/**
 * Used by the refused and the normal branch alike, so the screen is found under the same id in
 * both.
 */
const SCREEN = 'screen-basket';

/**
 * `as const` keeps the values as the literals 'goods' and 'service', while `satisfies` still
 * checks them against `BuyingKind`.
 */
const KINDS = [
  { value: 'goods', label: 'کالا' },
  { value: 'service', label: 'خدمت' },
] as const satisfies { value: BuyingKind; label: string }[];

/**
 * Adding needs no basket, since none exists yet; the other names must carry one, and the compiler
 * refuses them without it. As the screen holds a single value of this type, at most one of these
 * sheets is asked for at a time.
 */
type OpenSheet = { name: 'add' } | { name: 'title' | 'send' | 'delete' | 'reason'; basket: BasketRow };

/**
 * The check sits in a component of its own so that the queries in `BasketList` do not run for a
 * refused user. Hooks may not follow an early return within one component.
 */
export function BasketListScreen() {
  const access = useAccess();
  // Refusal waits for `ready`. Until then the list is rendered, so a buyer with access does not
  // see the refusal flash by first.
  if (access.ready && !access.can({ anyMenuPath: [MENU_PATHS.basket] })) {
    return (
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        <NoAccess menu={TEXTS.title} />
      </Screen>
    );
  }
  return <BasketList hasCampaigns={access.can({ anyMenuPath: [MENU_PATHS.buyerCampaigns] })} />;
}

function BasketList({ hasCampaigns }: { hasCampaigns: boolean }) {
  const { space } = useTheme();
  const router = useRouter();
  const { from } = useRouteParams<{ from?: string }>();
  const [kind, setKind] = useState<BuyingKind>('goods');
  const [search, setSearch] = useState('');
  // Null means that no sheet is open.
  const [sheet, setSheet] = useState<OpenSheet | null>(null);
  const actions = useBuyerActionCountState();
  // The view is null while it is undecided; the controls then stand above two skeletons in place
  // of a list.
  const [view, setView] = useBasketView(actions);

  // Whichever is to be shown, it is being read by then.
  useBuyerTracking(!view);
  // Both kinds are read although one is shown, because the kind switch gives the count of each.
  const drafts = { goods: useBaskets('goods').data, service: useBaskets('service').data };
  const kinds = KINDS.map(({ value, label }) => {
    // Data that has not arrived counts as 0, and 0 leaves the label bare. Three goods baskets give
    // "کالا (۳)".
    const count = drafts[value]?.length ?? 0;
    return { value, label: count > 0 ? `${label} (${toPersianDigits(count)})` : label };
  });
  // The draft count follows the chosen kind and stays undefined until that kind has loaded, so it
  // is not mistaken for a real zero.
  const views = [
    { value: 'draft', label: 'پیش درخواست', count: drafts[kind]?.length },
    { value: 'tracking', label: 'ردیابی درخواست', count: actions.count },
  ] as const;
  // Two origins have a way back; for another value of `from`, or none, this is null.
  const onBack =
    from === 'more' ? backToMore : from === 'assistant' ? () => router.navigate('/assistant') : null;

  // All three branches below draw this same element. Its values live in this component, so the
  // search text and the kind are kept when the view changes.
  const controls = (
    <View style={{ gap: space[3], paddingTop: space[4] }}>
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
    </View>
  );

  // The negative margin pulls the lists up by `space[4]`, and the equal top padding of the
  // controls takes it back, so the controls start where they would have without it. The `key` on
  // `Drafts` remounts the list when the kind changes, so nothing held inside it carries over from
  // goods to service; the search text does, as it is held out here.
  return (
    <MenuScreen
      title={TEXTS.title}
      keepsVisit
      onBack={onBack}
      headerTestID="header-basket-list"
      screenTestID={SCREEN}
      action={
        <AppButton
          testID="btn-basket-add"
          variant="secondary"
          title={TEXTS.add}
          icon={(color) => <MdiIcon name="cart-plus" size={18} color={color} />}
          onPress={() => setSheet({ name: 'add' })}
        />
      }
    >
      <Screen testID={SCREEN} scroll={false} insetTop={false}>
        {/* The lists run up to the title. */}
        <View style={[styles.fill, { marginTop: -space[4] }]}>
          {!view && (
            <View style={{ gap: space[3] }}>
              {controls}
              <Skeleton height={120} />
              <Skeleton height={120} />
            </View>
          )}
          {view === 'tracking' && (
            <TrackingList search={search} actionCount={actions.count} header={controls} />
          )}
          {view === 'draft' && (
            <Drafts key={kind} kind={kind} search={search} header={controls} onSheet={setSheet} />
          )}
        </View>
      </Screen>
      <SheetHolder sheet={sheet}>
        {(open) => (
          <Sheet sheet={open} kind={kind} onClose={() => setSheet(null)} onSent={() => setView('tracking')} />
        )}
      </SheetHolder>
    </MenuScreen>
  );
}

/**
 * Rendered only for buyers with access to the campaign menu, so its query is not started from here
 * for the others.
 */
function CampaignsLink() {
  const router = useRouter();
  const { color, space } = useTheme();
  const sellers = useMyCampaigns().data ?? [];
  // Campaigns are counted across sellers: two sellers with 2 and 1 give 3 campaigns from 2
  // sellers. A total of 0 hides the link, which also covers the time before the data arrives.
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

type DraftsProps = {
  kind: BuyingKind;
  search: string;
  header: ReactElement;
  onSheet: (sheet: OpenSheet) => void;
};

/**
 * Filters on the device: the query depends on the kind alone, so typing does not change what is
 * asked of the server.
 */
function Drafts({ kind, search, header, onSheet }: DraftsProps) {
  const router = useRouter();
  const query = useBaskets(kind);
  const wanted = normalizeSearchText(search);
  // The search text and the basket pass through the same normalisation, so they are compared in
  // one form. Name and title are joined, which lets a search run from the end of one into the
  // start of the other; a missing part counts as blank and not as the word "null".
  const isWanted = ({ storeName, title }: BasketRow) =>
    normalizeSearchText(`${storeName ?? ''} ${title ?? ''}`).includes(wanted);

  // The `empty` text depends on whether something was typed, which tells a search without a match
  // from a buyer without baskets. `renderCard` is where each callback gets its basket.
  return (
    <OrderCardList
      testID="basket-list"
      orders={(query.data ?? []).filter(isWanted)}
      question={wanted}
      query={query}
      failed={TEXTS.failed}
      header={header}
      empty={<EmptyState title={search ? TEXTS.notFound : TEXTS.empty} />}
      renderCard={(basket) => (
        <BasketCard
          basket={basket}
          onOpen={() => router.push(basketRoute(basket, kind))}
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
 * Switching on `name` narrows the union, so `sheet.basket` is available in each case but 'add'.
 * `SentBackSheet` gets no kind because it only displays text from the row.
 */
function Sheet({ sheet, kind, onClose, onSent }: SheetProps) {
  switch (sheet.name) {
    case 'add':
      return <AddBasketSheet kind={kind} onClose={onClose} />;
    case 'title':
      return <EditBasketTitleSheet basket={sheet.basket} kind={kind} onClose={onClose} />;
    case 'send':
      return <SendBasketSheet basket={sheet.basket} kind={kind} onClose={onClose} onSent={onSent} />;
    case 'delete':
      return <DeleteBasketSheet basket={sheet.basket} kind={kind} onClose={onClose} />;
    case 'reason':
      return <SentBackSheet basket={sheet.basket} onClose={onClose} />;
  }
}

/**
 * `alignSelf` keeps the pressable link as wide as its content; otherwise it would stretch across
 * the column.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  link: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start' },
});
