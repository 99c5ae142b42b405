import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { useAccess } from '@/core/access';
import { SearchField } from '@/design/inputs/SearchField';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { AccessWait } from '@/frame/navigation/AccessWait';
import { backToMore } from '@/frame/navigation/menuRoutes';
import { NoAccess } from '@/frame/navigation/NoAccess';
import { BUYER_TRACKING_MENU, PURCHASE_TRACKING_MENU } from './rows';
import { TrackingList } from './TrackingList';

const TEXTS = {
  title: 'ردیابی درخواست خرید',
  search: 'فروشنده، شماره درخواست یا شماره فاکتور',
  searchLabel: 'جستجو در ردیابی درخواست خرید',
} as const;

export function PurchaseTrackingScreen() {
  const { from } = useLocalSearchParams<{ from?: string }>();
  const access = useAccess();
  const [search, setSearch] = useState('');
  const purchase = access.can({ anyMenuPath: [PURCHASE_TRACKING_MENU] });
  const buyer = access.can({ anyMenuPath: [BUYER_TRACKING_MENU] });
  return (
    <>
      <ScreenHeader
        testID="header-purchase-tracking"
        title={TEXTS.title}
        belowAppHeader
        onBack={from === 'more' ? backToMore : undefined}
      />
      <Screen testID="screen-purchase-tracking" scroll={false} insetTop={false}>
        {!access.ready ? (
          <AccessWait access={access} />
        ) : purchase || buyer ? (
          <>
            <SearchField
              testID="input-purchase-tracking-search"
              placeholder={TEXTS.search}
              accessibilityLabel={TEXTS.searchLabel}
              value={search}
              onChangeText={setSearch}
            />
            <TrackingList search={search} actionCount={0} access={{ purchase, buyer }} />
          </>
        ) : (
          <NoAccess menu={TEXTS.title} />
        )}
      </Screen>
    </>
  );
}
