import { useRouter } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { AppText } from '@/design/AppText';
import { KeyboardAwareView } from '@/design/layout/KeyboardAwareView';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { useKeyboardHeight } from '@/design/layout/useKeyboardHeight';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { FilterButton } from '@/design/sheets/FilterButton';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import type { BuyingKind } from '@/features/orders/kinds';
import { useBackKey } from '@/frame/navigation/backKey';
import { useBasketCampaign } from '../../campaigns/queries';
import { EditBasketTitleSheet } from '../EditBasketTitleSheet';
import { EMPTY_LINE_QUERY, type LineQuery, lineQueryCount } from '../lineQuery';
import { useBasketLines, useBaskets } from '../queries';
import type { BasketLine } from '../records';
import { canEditBasketTitle } from '../rules';
import { SendBasketSheet } from '../send/SendBasketSheet';
import { BasketCampaignCard } from './BasketCampaignCard';
import { BasketItemList } from './BasketItemList';
import { BasketSearchAdd } from './BasketSearchAdd';
import { BasketSummaryCard } from './BasketSummaryCard';
import { LineCard } from './LineCard';
import { LineDetails } from './LineDetails';
import { LineFilterSheet } from './LineFilterSheet';
import { LineSortSheet, lineSortLabel } from './LineSortSheet';
import { linesOfBasket, loadedLines } from './linesOfBasket';
import { useLineTerms, useSettledEstimate } from './lineTerms';
import { PickFromListSheet } from './PickFromListSheet';

const TEXTS = {
  title: 'اقلام سبد خرید',
  sort: 'چیدمان',
  fromList: 'از لیست',
  fromGallery: 'از گالری',
  emptyHint: 'با جستجوی بالا، «از لیست» یا «از گالری» اضافه کنید.',
} as const;

const BASKETS_ROUTE = '/basket';
const SCROLL_REST_MS = 1500;

type SheetName = 'send' | 'title' | 'list' | 'filter' | 'sort';
type Params = { id?: string; storeId?: string; storeName?: string; title?: string; kind?: string };

export function BasketDetailScreen() {
  const router = useRouter();
  const params = useRouteParams<Params>();
  const { id = '' } = params;
  const kind: BuyingKind = params.kind === 'service' ? 'service' : 'goods';
  const isGoods = kind === 'goods';
  const row = useBaskets(kind).data?.find(({ orderHeaderId }) => orderHeaderId === id);
  // An address may name the basket alone.
  const storeId = params.storeId || row?.storeId || '';
  const storeName = params.storeName || row?.storeName || '';
  const { color, space } = useTheme();

  const [query, setQuery] = useState(EMPTY_LINE_QUERY);
  const [sheet, setSheet] = useState<SheetName | null>(null);
  const [openedLine, setOpenedLine] = useState<BasketLine | null>(null);
  const [isScrolling, noteScroll] = useScrolling();
  // Above the keyboard there is room for the lines or for the figures, not for both.
  const isCollapsed = useKeyboardHeight() > 0 || isScrolling;
  const [figuresHeight, setFiguresHeight] = useState(0);

  const lines = useBasketLines(id, query);
  const loaded = loadedLines(lines);
  const header = lines.data?.pages[0]?.header;
  const itemCount = header?.itemCount ?? loaded.length;
  const title = row ? (row.title ?? '') : (params.title ?? '');
  const isCampaignBasket = !!row?.isCampaignBasket;

  const campaign = useBasketCampaign(isGoods ? id : '').data;
  const isRestricted = !!campaign?.salesCampaignId && !!campaign.itemsRestricted;
  const estimate = useSettledEstimate(isGoods ? { id, storeId } : null, lines.dataUpdatedAt);
  const termsOf = useLineTerms(isGoods ? { id, storeId } : null, isCampaignBasket, estimate);

  // The gallery is one of the tabs under this screen; pushed, it would bring a second set of them.
  const toGallery = () =>
    router.dismissTo({
      pathname: '/seller-catalog',
      params: { seller: storeId, basket: id, basketTitle: title, basketKind: kind, storeName },
    });
  const toBaskets = useCallback(() => router.dismissTo(BASKETS_ROUTE), [router]);
  useBackKey(toBaskets);

  const shownLine = loaded.find(({ orderDetailId }) => orderDetailId === openedLine?.orderDetailId);
  const sortLabel = lineSortLabel(query);
  const closeSheet = () => setSheet(null);
  const applyQuery = (next: LineQuery) => {
    setQuery(next);
    closeSheet();
  };

  const tools = (
    <>
      {isGoods && <BasketCampaignCard orderHeaderId={id} storeId={storeId} />}
      <View style={[styles.tools, { gap: space[2] }]}>
        <FilterButton
          testID="btn-basket-line-filter"
          count={lineQueryCount(query)}
          onPress={() => setSheet('filter')}
        />
        <SmallButton
          testID="btn-basket-sort"
          icon="sort"
          label={sortLabel ? `${TEXTS.sort}: ${sortLabel}` : TEXTS.sort}
          active={!!sortLabel}
          onPress={() => setSheet('sort')}
        />
        {!isRestricted && (
          <>
            <SmallButton
              testID="btn-basket-from-list"
              icon="playlist-plus"
              label={TEXTS.fromList}
              onPress={() => setSheet('list')}
            />
            <SmallButton
              testID="btn-basket-from-gallery"
              icon="shopping-search-outline"
              label={TEXTS.fromGallery}
              onPress={toGallery}
            />
          </>
        )}
      </View>
      <View
        testID="basket-tools-divider"
        style={{ height: 2, marginHorizontal: -space[4], backgroundColor: color.accentDefault }}
      />
    </>
  );
  const shownLines = {
    ...linesOfBasket(lines, {
      query,
      kind,
      emptyHint: isRestricted ? undefined : TEXTS.emptyHint,
      renderLine: (line) => (
        <LineCard
          line={line}
          orderHeaderId={id}
          ownerNetworkId={storeId}
          {...termsOf(line)}
          onInfo={() => setOpenedLine(line)}
        />
      ),
    }),
    onScroll: noteScroll,
    scrollEventThrottle: 100,
  };

  const renderSheet = (open: SheetName) => {
    switch (open) {
      case 'filter':
        return <LineFilterSheet value={query} vehicles={isGoods} onApply={applyQuery} onClose={closeSheet} />;
      case 'sort':
        return <LineSortSheet value={query} onApply={applyQuery} onClose={closeSheet} />;
      case 'list':
        return (
          <PickFromListSheet
            ownerNetworkId={storeId}
            storeName={storeName}
            kind={kind}
            onClose={closeSheet}
            onCreated={toBaskets}
          />
        );
      case 'title':
        return row && <EditBasketTitleSheet basket={row} kind={kind} onClose={closeSheet} />;
      case 'send':
        return (
          <SendBasketSheet
            basket={{ orderHeaderId: id, storeId, storeName, itemCount }}
            kind={kind}
            onClose={closeSheet}
            onSent={() => router.dismissTo({ pathname: BASKETS_ROUTE, params: { tab: 'tracking' } })}
          />
        );
    }
  };

  return (
    <>
      <ScreenHeader
        testID="header-basket-detail"
        title={title || TEXTS.title}
        subtitle={storeName}
        onBack={toBaskets}
      />
      <KeyboardAwareView testID="screen-basket-detail" style={styles.fill}>
        <View style={styles.fill}>
          {isRestricted ? (
            <BasketItemList {...shownLines} header={tools} spaceBelow={figuresHeight} />
          ) : (
            <BasketSearchAdd
              orderHeaderId={id}
              ownerNetworkId={storeId}
              kind={kind}
              query={query}
              tools={tools}
              lines={shownLines}
              spaceBelow={figuresHeight}
            />
          )}
        </View>
        <View
          style={{
            paddingHorizontal: space[4],
            paddingBottom: space[3],
            // The figures open over the list: one that changed its height would scroll again, and close them.
            marginTop: isCollapsed ? 0 : -figuresHeight,
          }}
        >
          <BasketSummaryCard
            header={header}
            itemCount={itemCount}
            title={title}
            isCampaignBasket={isCampaignBasket}
            hasCampaign={!!campaign?.salesCampaignId}
            estimate={estimate}
            collapsed={isCollapsed}
            onDetailsHeight={setFiguresHeight}
            onEditTitle={
              row && !isCampaignBasket && canEditBasketTitle({ isDraft: true, header })
                ? () => setSheet('title')
                : undefined
            }
            onSend={() => setSheet('send')}
          >
            {isGoods && <BasketCampaignCard variant="row" orderHeaderId={id} storeId={storeId} />}
          </BasketSummaryCard>
        </View>
      </KeyboardAwareView>

      <SheetHolder sheet={sheet}>{renderSheet}</SheetHolder>
      <SheetHolder sheet={openedLine}>
        {(line) => (
          <LineDetails
            key={line.orderDetailId}
            opened={line}
            line={shownLine}
            orderHeaderId={id}
            storeId={storeId}
            kind={kind}
            estimate={shownLine && termsOf(shownLine).estimate}
            onClose={() => setOpenedLine(null)}
          />
        )}
      </SheetHolder>
    </>
  );
}

/** True from a scroll until a while after the last one. */
function useScrolling(): [isScrolling: boolean, noteScroll: () => void] {
  const [isScrolling, setIsScrolling] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(
    () => () => {
      clearTimeout(timer.current);
      setIsScrolling(false);
    },
    [],
  );
  const noteScroll = () => {
    setIsScrolling(true);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setIsScrolling(false), SCROLL_REST_MS);
  };
  return [isScrolling, noteScroll];
}

type SmallButtonProps = {
  label: string;
  icon: MdiName;
  onPress: () => void;
  testID: string;
  /** For a button that shows whether something is set. */
  active?: boolean;
};

function SmallButton({ label, icon, onPress, testID, active }: SmallButtonProps) {
  const { color, controlHeight, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={active === undefined ? undefined : { selected: active }}
      onPress={onPress}
      style={({ pressed }) => [
        styles.small,
        {
          gap: space[1],
          minHeight: controlHeight.md,
          paddingHorizontal: space[3],
          borderRadius: radius.full,
          borderColor: color.accentDefault,
          backgroundColor: active ? color.primary100 : color.bgSurface,
          opacity: pressed ? 0.7 : 1,
        },
      ]}
    >
      <MdiIcon name={icon} size={16} color={color.accentDefault} />
      <AppText variant="caption" tone="accent">
        {label}
      </AppText>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1, minHeight: 0 },
  tools: { flexDirection: 'row', flexWrap: 'wrap' },
  small: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
});
