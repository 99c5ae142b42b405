import { useState } from 'react';
import { View } from 'react-native';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { QueryView } from '@/design/lists/QueryView';
import { useTheme } from '@/design/theme';
import { backToMore } from '@/frame/navigation/menuRoutes';
import type { ConfirmedOrderRow } from '../records';
import { EditPaymentsSheet } from './EditPaymentsSheet';
import { ProformaCard } from './ProformaCard';
import { ProformaSummarySheet } from './ProformaSummarySheet';
import { useProformaList } from './queries';
import type { LegacyPaymentRow } from './records';
import { PROFORMA_TABS } from './rules';

const TEXTS = {
  title: 'پیش فاکتور',
  tabs: 'فهرست پیش فاکتور مشتری',
  failed: 'دریافت پیش فاکتورها انجام نشد.',
  noneReturned: 'پیش فاکتور بازگشت خورده‌ای ندارید.',
  noneUnderReview: 'پیش فاکتوری در انتظار بررسی ندارید.',
} as const;

type OpenSheet =
  | { name: 'summary'; row: ConfirmedOrderRow }
  | { name: 'payments'; row: ConfirmedOrderRow; payments: LegacyPaymentRow[] };

export function BuyerProformaScreen() {
  const [tab, setTab] = useState<(typeof PROFORMA_TABS)[number]['value']>('underReview');
  const [sheet, show] = useState<OpenSheet | null>(null);
  const returned = tab === 'rejected';
  const close = () => show(null);
  return (
    <>
      <ScreenHeader testID="header-buyer-proforma" title={TEXTS.title} belowAppHeader onBack={backToMore} />
      <Screen testID="screen-buyer-proforma" scroll={false} insetTop={false}>
        <SegmentedControl
          testID="proforma-tabs"
          accessibilityLabel={TEXTS.tabs}
          options={PROFORMA_TABS}
          value={tab}
          onChange={(chosen) => {
            close();
            setTab(chosen);
          }}
        />
        <ProformaList key={tab} returned={returned} onOpen={(row) => show({ name: 'summary', row })} />
      </Screen>
      {sheet?.name === 'summary' && (
        <ProformaSummarySheet
          row={sheet.row}
          returned={returned}
          onEditPayments={(payments) => show({ name: 'payments', row: sheet.row, payments })}
          onClose={close}
        />
      )}
      {sheet?.name === 'payments' && (
        <EditPaymentsSheet
          orderHeaderId={sheet.row.orderHeaderId}
          returnNote={sheet.row.editStateBackDesc}
          payments={sheet.payments}
          onClose={close}
        />
      )}
    </>
  );
}

type ProformaListProps = { returned: boolean; onOpen: (row: ConfirmedOrderRow) => void };

function ProformaList({ returned, onOpen }: ProformaListProps) {
  const { space } = useTheme();
  const query = useProformaList(returned);
  return (
    <QueryView
      query={query}
      failed={TEXTS.failed}
      hidesOldData={!query.data?.length}
      skeletons={[96, 96]}
      testID="proforma-error"
    >
      {(rows) => (
        <FlashList
          testID="proforma-list"
          data={rows}
          keyExtractor={({ orderHeaderId }) => orderHeaderId}
          renderItem={({ item }) => (
            <View style={{ paddingBottom: space[3] }}>
              <ProformaCard row={item} returned={returned} onOpen={() => onOpen(item)} />
            </View>
          )}
          // What has just come in stands on top, and must show.
          maintainVisibleContentPosition={{ disabled: true }}
          ListEmptyComponent={
            <EmptyState
              testID="proforma-empty"
              title={returned ? TEXTS.noneReturned : TEXTS.noneUnderReview}
            />
          }
          refreshControl={<PullToRefresh query={query} />}
          showsVerticalScrollIndicator={false}
        />
      )}
    </QueryView>
  );
}
