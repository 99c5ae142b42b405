/*
 * Shows the shipping list in two tabs and opens sheets over its cards. The chosen tab decides
 * which list is read, and the search works on what that list gave. One state holds the open sheet,
 * be it the actions of a card or a shipping sheet, so opening one replaces the other. Printing
 * goes through one shared work object, which outlives the sheets because the list holds it and not
 * they.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { formatCode } from '@/design/format/money';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Screen } from '@/design/layout/Screen';
import { StepsAside } from '@/design/layout/StepsAside';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { MenuScreen } from '@/frame/navigation/MenuScreen';
import { CollectionLegend } from '../requisitions/lines/CollectionWarehouses';
import { RequisitionRows } from '../requisitions/list/RequisitionRows';
import { RequisitionSearch, useRequisitionSearch } from '../requisitions/list/RequisitionSearch';
import { type ShippingListKind, useShippingList } from '../requisitions/queries';
import { RequisitionCard } from '../requisitions/RequisitionCard';
import type { RequisitionHeader } from '../requisitions/records';
import { ActionSheet } from '../sheets/ActionSheet';
import { shippingRoute } from './paths';
import { type OpenShippingSheet, shippingActionsOf } from './rules';
import { ShippingSheet } from './ShippingSheet';
import { useShippingWork } from './useShippingWork';

const TEXTS = {
  title: 'ارسال و بارنامه',
  tabs: 'زبانه‌های ارسال',
  search: 'شماره درخواست، مشتری یا شماره بارنامه',
  failed: 'دریافت فهرست ارسال‌ها با خطا مواجه شد.',
  none: {
    register: 'درخواستی در انتظار ثبت بارنامه نیست.',
    history: 'ارسالی در تاریخچه نیست.',
  },
} as const;

const TABS = [
  { value: 'register', label: 'ثبت بارنامه ارسالی' },
  { value: 'history', label: 'تاریخچه ارسال‌ها' },
] as const;

/**
 * Names both the menu screen and the screen inside it, so the two test ids can't drift apart.
 */
const SCREEN = 'screen-bill-of-lading';
const CARD_HEIGHT = 196;

/** What waits for its bill of lading, and what was sent. */
export const BillOfLadingScreen = () => (
  <MenuScreen title={TEXTS.title} headerTestID="shipping-header" screenTestID={SCREEN}>
    <Screen testID={SCREEN} scroll={false} insetTop={false}>
      <ShippingList />
    </Screen>
  </MenuScreen>
);

/**
 * The sheets of this list: those shared with the detail screen, and the actions, which only the
 * list has. Narrowing on `name` is what lets the rest go to ShippingSheet, which has no case for
 * 'actions'.
 */
type OpenSheet = OpenShippingSheet | { name: 'actions'; row: RequisitionHeader };

function ShippingList() {
  const [tab, setTab] = useState<ShippingListKind>('register');
  // Null when no sheet is open. Picking an action that opens a sheet sets null and then the new
  // sheet in one press. React batches the two, so the state goes from 'actions' straight to, say,
  // 'parcelLabel'.
  const [sheet, show] = useState<OpenSheet | null>(null);
  // Follows the tab: another tab asks for another list. The rows below are keyed by the tab as
  // well, so they mount anew and carry no state of their own from one list to the other.
  const query = useShippingList(tab);
  const search = useRequisitionSearch(query.data);
  const close = () => show(null);
  // Gets `close` as well, since the work is started from sheets but lives here, above them.
  const work = useShippingWork(close);
  // Tells the tabs apart in three places: the legend and the 'shipping' card belong to the
  // register, and only there does a press on the card open the requisition. A card of the history
  // has just its actions.
  const isRegister = tab === 'register';

  return (
    <>
      <StepsAside>
        <SegmentedControl
          testID="shipping-tabs"
          accessibilityLabel={TEXTS.tabs}
          options={TABS}
          value={tab}
          onChange={setTab}
        />
      </StepsAside>
      <RequisitionRows
        key={tab}
        name="shipping"
        testID={`shipping-list-${tab}`}
        query={query}
        search={search}
        failed={TEXTS.failed}
        none={TEXTS.none[tab]}
        head={
          <>
            <RequisitionSearch
              name="shipping"
              search={search}
              placeholder={TEXTS.search}
              busy={query.isLoading}
            />
            {isRegister && (
              <StepsAside>
                <CollectionLegend />
              </StepsAside>
            )}
          </>
        }
        height={CARD_HEIGHT}
        renderCard={(row) => (
          <RequisitionCard
            testID={`shipping-${row.requisitionHeaderId}`}
            variant={isRegister ? 'shipping' : 'history'}
            row={row}
            onPress={isRegister ? () => router.push(shippingRoute(row)) : undefined}
            onMore={() => show({ name: 'actions', row })}
          />
        )}
      />
      <SheetHolder sheet={sheet}>
        {(open) =>
          open.name === 'actions' ? (
            <ActionSheet
              testID="sheet-shipping-actions"
              title={`درخواست ${formatCode(open.row.factorId)}`}
              groups={shippingActionsOf(open.row, tab, {
                show,
                // Uses the row kept in the sheet's state, not one looked up again, so the actions
                // still work if the list is read anew and the row has left it.
                onViewItems: () => router.push(shippingRoute(open.row)),
                onWaybill: () => void work.printWaybill(open.row),
                onPackingList: () => void work.printPackingList(open.row),
              })}
              onClose={close}
            />
          ) : (
            <ShippingSheet sheet={open} work={work} onClose={close} />
          )
        }
      </SheetHolder>
    </>
  );
}
