/*
 * Shows the buyer's proformas in two tabs, those under review and those sent back, and the sheet
 * opened from a card. Pressing a card opens the summary sheet for its row; that sheet can hand
 * over the payments it has and be replaced by the one that edits them. Proformas holds the tab and
 * the open sheet, and the components under it get what they need as props and report back through
 * callbacks.
 */
import { useState } from 'react';
import { EmptyState } from '@/design/feedback/EmptyState';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { CardList } from '@/design/lists/CardList';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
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

/**
 * One value for whichever sheet is open, so two cannot be open at once. The payments variant
 * carries the rows handed over by the summary sheet, so the edit sheet is given them without a
 * request made here.
 */
type OpenSheet =
  | { name: 'summary'; row: ConfirmedOrderRow; returned: boolean }
  | { name: 'payments'; row: ConfirmedOrderRow; payments: LegacyPaymentRow[] };

export const BuyerProformaScreen = () => (
  <MenuScreen
    title={TEXTS.title}
    headerTestID="header-buyer-proforma"
    screenTestID="screen-buyer-proforma"
    keepsVisit
  >
    <Proformas />
  </MenuScreen>
);

/**
 * The list is keyed by the tab, so a change of tab mounts it afresh and no state inside it passes
 * from one tab to the other.
 */
function Proformas() {
  const [tab, setTab] = useState<(typeof PROFORMA_TABS)[number]['value']>('underReview');
  const [sheet, show] = useState<OpenSheet | null>(null);
  const returned = tab === 'rejected';
  const close = () => show(null);
  return (
    <>
      <Screen testID="screen-buyer-proforma" scroll={false} insetTop={false}>
        <SegmentedControl
          testID="proforma-tabs"
          accessibilityLabel={TEXTS.tabs}
          options={PROFORMA_TABS}
          value={tab}
          onChange={(chosen) => {
            // An open summary remembers the tab it came from in returned, so it is closed before
            // the tab changes.
            close();
            setTab(chosen);
          }}
        />
        <ProformaList
          key={tab}
          returned={returned}
          onOpen={(row) => show({ name: 'summary', row, returned })}
        />
      </Screen>
      <SheetHolder sheet={sheet}>{(open) => <ProformaSheet sheet={open} show={show} />}</SheetHolder>
    </>
  );
}

type ProformaSheetProps = { sheet: OpenSheet; show: (sheet: OpenSheet | null) => void };

/** The sheet that is open for a proforma. */
function ProformaSheet({ sheet, show }: ProformaSheetProps) {
  const { row } = sheet;
  const close = () => show(null);
  switch (sheet.name) {
    case 'summary':
      return (
        <ProformaSummarySheet
          row={row}
          returned={sheet.returned}
          onEditPayments={(payments) => show({ name: 'payments', row, payments })}
          onClose={close}
        />
      );
    case 'payments':
      return (
        <EditPaymentsSheet
          orderHeaderId={row.orderHeaderId}
          returnNote={row.editStateBackDesc}
          payments={sheet.payments}
          onClose={close}
        />
      );
  }
}

type ProformaListProps = { returned: boolean; onOpen: (row: ConfirmedOrderRow) => void };

function ProformaList({ returned, onOpen }: ProformaListProps) {
  // data is undefined before the first answer, so the list gets an empty array, together with the
  // query that tells loading and failure apart from a truly empty tab.
  const query = useProformaList(returned);
  return (
    <CardList
      testID="proforma-list"
      rows={query.data ?? []}
      keyOf={({ orderHeaderId }) => orderHeaderId}
      renderCard={(row) => <ProformaCard row={row} returned={returned} onOpen={() => onOpen(row)} />}
      question=""
      query={query}
      listState={{
        failed: TEXTS.failed,
        tellsReason: true,
        skeletons: [96, 96],
        testID: 'proforma-error',
        loadingTestID: 'proforma-loading',
      }}
      empty={
        <EmptyState testID="proforma-empty" title={returned ? TEXTS.noneReturned : TEXTS.noneUnderReview} />
      }
    />
  );
}
