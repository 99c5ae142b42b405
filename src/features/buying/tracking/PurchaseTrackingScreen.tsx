/*
 * Shows the purchase tracking list under a search field, within a menu screen tied to two menu
 * paths. The outer component sets up the frame and the way back; the inner one holds the search
 * text and finds out which of the two paths the user may use. Both go down to TrackingList as
 * props.
 */
import { useState } from 'react';
import { useRouteParams } from '@/core/routeParams';
import { useAccess } from '@/core/session/access';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { MENU_PATHS } from '@/frame/navigation/menuPaths';
import { backToMore } from '@/frame/navigation/menuRoutes';
import { TrackingList } from './TrackingList';

const TEXTS = {
  title: 'ردیابی درخواست خرید',
  search: 'فروشنده، شماره درخواست یا شماره فاکتور',
  searchLabel: 'جستجو در ردیابی درخواست خرید',
} as const;

const SCREEN = 'screen-purchase-tracking';
/**
 * The order matters: PurchaseTracking reads its two answers by position, purchase first and buyer
 * second.
 */
const MENUS = [MENU_PATHS.purchaseTracking, MENU_PATHS.buyerTracking] as const;

export function PurchaseTrackingScreen() {
  // Only a visit that came with from=more gets a back action; any other passes null.
  const { from } = useRouteParams<{ from?: string }>();
  return (
    <MenuScreen
      title={TEXTS.title}
      menuPaths={MENUS}
      onBack={from === 'more' ? backToMore : null}
      headerTestID="header-purchase-tracking"
      screenTestID={SCREEN}
      skeletons={[120]}
    >
      <PurchaseTracking />
    </MenuScreen>
  );
}

function PurchaseTracking() {
  const { can } = useAccess();
  const [search, setSearch] = useState('');
  // Asks for each path by itself, so the list learns which one is open and not just that one is.
  // With only the second allowed, this gives purchase false and buyer true. The cast is needed
  // because map forgets the length of the tuple.
  const [purchase, buyer] = MENUS.map((path) => can({ anyMenuPath: [path] })) as [boolean, boolean];
  return (
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <SearchField
        testID="input-purchase-tracking-search"
        placeholder={TEXTS.search}
        accessibilityLabel={TEXTS.searchLabel}
        value={search}
        onChangeText={setSearch}
      />
      <TrackingList search={search} actionCount={0} access={{ purchase, buyer }} />
    </Screen>
  );
}
