/*
 * Shows one basket as a list of lines with a summary card at the bottom and sheets over both. The
 * route parameters are resolved to a basket, whose id and the chosen query drive the paged lines;
 * the first page also supplies the header for the summary. A single state value names the open
 * sheet, so opening one replaces another, while the details of a line have a state of their own.
 * Typing and scrolling fold the summary figures away to leave room for the list.
 */
import { useRouter } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { useFinishedTyping } from '@/core/writes/useField';
import { KeyboardAwareView } from '@/design/layout/KeyboardAwareView';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { StepsAside } from '@/design/layout/StepsAside';
import { useTypedField } from '@/design/layout/typedField';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { useBackKey } from '@/frame/navigation/backKey';
import { EditBasketTitleSheet } from '../EditBasketTitleSheet';
import { EMPTY_LINE_QUERY, type LineQuery } from '../lineQuery';
import { useBasketLines } from '../queries';
import type { BasketLine } from '../records';
import { canEditBasketTitle } from '../rules';
import { SendBasketSheet } from '../send/SendBasketSheet';
import { type ShownBasket, useShownBasket } from '../shownBasket';
import { BasketCampaignCard } from './BasketCampaignCard';
import { BasketCampaignSheet } from './BasketCampaignSheet';
import { BasketLines, loadedLines } from './BasketLines';
import { BasketSummaryCard } from './BasketSummaryCard';
import { BasketTools } from './BasketTools';
import { useBasketTerms } from './basketTerms';
import { LineDetails } from './LineDetails';
import { LineFilterSheet } from './LineFilterSheet';
import { LineSortSheet } from './LineSortSheet';
import { PickFromListSheet } from './PickFromListSheet';

const TITLE = 'اقلام سبد خرید';
const BASKETS_ROUTE = '/basket';
/**
 * The list reports scrolling about every 100 ms, far below this pause, so the figures stay folded
 * throughout a continuous scroll.
 */
const SCROLL_REST_MS = 1500;

type SheetName = 'send' | 'title' | 'list' | 'filter' | 'sort' | 'campaign';

export function BasketDetailScreen() {
  const router = useRouter();
  const { space } = useTheme();
  const basket = useShownBasket(useRouteParams());
  const { id, kind, storeId, storeName, title, row } = basket;
  const isGoods = kind === 'goods';
  const isCampaignBasket = !!row?.isCampaignBasket;

  const [query, setQuery] = useState(EMPTY_LINE_QUERY);
  const [sheet, setSheet] = useState<SheetName | null>(null);
  // The line as it was when pressed. Its current state is looked up separately, so the details
  // still have something to show if it leaves the list.
  const [openedLine, setOpenedLine] = useState<BasketLine | null>(null);
  const [isScrolling, noteScroll] = useScrolling();
  // Serves twice. With 120 measured, the open card is pulled 120 up over the list by a negative
  // margin, and the list gets 120 of free space at its end, so the last line can still be scrolled
  // clear of the card. When the figures fold, the margin becomes 0 and the list keeps its height.
  const [figuresHeight, setFiguresHeight] = useState(0);
  // They would lie over the field.
  const hidesFigures = !!useTypedField() || isScrolling;

  const lines = useBasketLines(id, query);
  const loaded = loadedLines(lines);
  const header = lines.data?.pages[0]?.header;
  // Before a header arrives the loaded lines are counted instead. A count of 0 in the header is
  // kept, since ?? replaces only null and undefined.
  const itemCount = header?.itemCount ?? loaded.length;
  // Null stands for a basket of services, which has no such terms. The time of the last read
  // changes whenever the lines are read again, which lets the terms follow them.
  const terms = useBasketTerms(isGoods ? { id, storeId } : null, isCampaignBasket, lines.dataUpdatedAt);
  // Found again by id on each render, so open details follow a changed line. Undefined once the
  // line is removed or no longer matches the query.
  const shownLine = loaded.find(({ orderDetailId }) => orderDetailId === openedLine?.orderDetailId);

  useFinishedTyping(['basket', id]);
  // The header arrow and the back key share this one way out. It is memoized so that the back key
  // hook gets the same function on each render.
  const toBaskets = useCallback(() => router.dismissTo(BASKETS_ROUTE), [router]);
  useBackKey(toBaskets);

  // The campaign sheet stands outside the common holder and stays mounted for goods, because it
  // keeps its typed code across closings; the holder is therefore given false for that name. The
  // title can be edited only when the basket's row is known and it is no campaign basket. The key
  // on the line details gives each line a fresh state.
  return (
    <>
      <ScreenHeader
        testID="header-basket-detail"
        title={title || TITLE}
        subtitle={storeName}
        onBack={toBaskets}
      />
      <KeyboardAwareView testID="screen-basket-detail" style={styles.fill}>
        <View style={styles.fill}>
          <BasketLines
            basket={basket}
            terms={terms}
            lines={lines}
            query={query}
            tools={
              <BasketTools basket={basket} query={query} takesItems={!terms.isRestricted} onOpen={setSheet} />
            }
            spaceBelow={figuresHeight}
            onScroll={noteScroll}
            onInfo={setOpenedLine}
          />
        </View>
        <StepsAside
          style={{
            paddingHorizontal: space[4],
            paddingBottom: space[3],
            // The figures open over the list: one that changed its height would scroll again, and close them.
            marginTop: hidesFigures ? 0 : -figuresHeight,
          }}
        >
          <BasketSummaryCard
            header={header}
            itemCount={itemCount}
            title={title}
            isCampaignBasket={isCampaignBasket}
            hasCampaign={terms.hasCampaign}
            estimate={terms.estimate}
            collapsed={hidesFigures}
            onDetailsHeight={setFiguresHeight}
            onEditTitle={
              row && !isCampaignBasket && canEditBasketTitle({ isDraft: true, header })
                ? () => setSheet('title')
                : undefined
            }
            onSend={() => setSheet('send')}
          >
            {isGoods && (
              <BasketCampaignCard
                variant="row"
                orderHeaderId={id}
                storeId={storeId}
                onOpen={() => setSheet('campaign')}
              />
            )}
          </BasketSummaryCard>
        </StepsAside>
      </KeyboardAwareView>

      {isGoods && (
        <BasketCampaignSheet
          orderHeaderId={id}
          storeId={storeId}
          isOpen={sheet === 'campaign'}
          onClose={() => setSheet(null)}
        />
      )}
      <SheetHolder sheet={sheet !== 'campaign' && sheet}>
        {(name) => (
          <BasketSheet
            name={name}
            basket={basket}
            itemCount={itemCount}
            query={query}
            onQuery={setQuery}
            onClose={() => setSheet(null)}
          />
        )}
      </SheetHolder>
      <SheetHolder sheet={openedLine}>
        {(line) => (
          <LineDetails
            key={line.orderDetailId}
            opened={line}
            line={shownLine}
            orderHeaderId={id}
            storeId={storeId}
            kind={kind}
            estimate={shownLine && terms.termsOf(shownLine).estimate}
            onClose={() => setOpenedLine(null)}
          />
        )}
      </SheetHolder>
    </>
  );
}

type BasketSheetProps = {
  name: Exclude<SheetName, 'campaign'>;
  basket: ShownBasket;
  itemCount: number;
  query: LineQuery;
  onQuery: (query: LineQuery) => void;
  onClose: () => void;
};

function BasketSheet({ name, basket, itemCount, query, onQuery, onClose }: BasketSheetProps) {
  const router = useRouter();
  const { id, kind, storeId } = basket;
  // One that was sent leaves the list, though nobody may know it yet: what is being confirmed keeps its name.
  const [row, setRow] = useState(basket.row);
  // Setting state during render makes React render again at once, before the children. The
  // comparison stops that from repeating, and a row that has become undefined is passed over, so
  // the last known one remains.
  if (basket.row && basket.row !== row) setRow(basket.row);
  // Filter and sort each hand back a whole query, not just their own part of it.
  const applyQuery = (next: LineQuery) => {
    onQuery(next);
    onClose();
  };
  switch (name) {
    case 'filter':
      return (
        <LineFilterSheet value={query} vehicles={kind === 'goods'} onApply={applyQuery} onClose={onClose} />
      );
    case 'sort':
      return <LineSortSheet value={query} onApply={applyQuery} onClose={onClose} />;
    case 'list':
      return (
        <PickFromListSheet
          ownerNetworkId={storeId}
          storeName={row?.storeName}
          kind={kind}
          onClose={onClose}
          onCreated={() => router.dismissTo({ pathname: BASKETS_ROUTE, params: { tab: 'draft' } })}
        />
      );
    case 'title':
      // Without a row there is no title to edit, so nothing is rendered.
      return row && <EditBasketTitleSheet basket={row} kind={kind} onClose={onClose} />;
    case 'send':
      // The order of the spread matters: id and storeId are fallbacks that the row overrides, and
      // itemCount comes last so that the count on the screen wins over one in the row.
      return (
        <SendBasketSheet
          basket={{ orderHeaderId: id, storeId, ...row, itemCount }}
          kind={kind}
          onClose={onClose}
          onSent={() => router.dismissTo({ pathname: BASKETS_ROUTE, params: { tab: 'tracking' } })}
        />
      );
  }
}

/** True from a scroll until a while after the last one. */
function useScrolling(): [isScrolling: boolean, noteScroll: () => void] {
  const [isScrolling, setIsScrolling] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The flag is lowered too, because React can clean up effects and still keep the state; with its
  // timer gone, it would otherwise stay true until the next scroll.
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
    // Each scroll restarts the wait: events at 0 and 1000 ms lower the flag at 2500 ms, not at
    // 1500.
    timer.current = setTimeout(() => setIsScrolling(false), SCROLL_REST_MS);
  };
  return [isScrolling, noteScroll];
}

const styles = StyleSheet.create({ fill: { flex: 1, minHeight: 0 } });
