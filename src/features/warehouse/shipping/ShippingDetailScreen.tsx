/*
 * Shows a single requisition by the id in the route, with its summary, its items and the buttons
 * for shipping it. The row is not read on its own but looked up in the shipping lists, and the
 * list it was found in decides which buttons it gets. Without a row, the state of the list being
 * asked is shown in its place. Sheets and printing are held above both cases, so they last when
 * the row changes lists or is gone for a while.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useShopId } from '@/core/queries';
import { useRouteParams } from '@/core/routeParams';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { formatCode } from '@/design/format/money';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { backOr } from '@/frame/navigation/menuRoutes';
import { MissingRequisition } from '../requisitions/lines/MissingRequisition';
import { RequisitionDocument } from '../requisitions/lines/RequisitionDocument';
import { type ShippingListKind, useShippingList } from '../requisitions/queries';
import type { RequisitionHeader } from '../requisitions/records';
import { hasPrintableDocument, isAwaitingInvoice } from '../requisitions/rules';
import { SHIPPING_ROUTE } from './paths';
import {
  documentLabelOf,
  documentSheetOf,
  type OpenShippingSheet,
  SHIPPING_TEXTS,
  transportLabelOf,
  transportSheetOf,
} from './rules';
import { ShippingSheet } from './ShippingSheet';
import { ShippingSummary } from './ShippingSummary';
import { type ShippingWork, useShippingWork } from './useShippingWork';

const TEXTS = {
  title: 'اقلام درخواست',
  request: (number: string) => `درخواست ${number}`,
  failed: 'دریافت درخواست با خطا مواجه شد.',
  missing: 'این درخواست دیگر در انتظار ثبت بارنامه نیست.',
  awaitsInvoice:
    'فاکتور این درخواست هنوز صادر نشده است؛ ثبت بارنامه و چاپ فاکتور پس از صدور فاکتور ممکن است.',
  qty: 'تعداد جمع‌آوری شده',
  itemsFailed: 'دریافت اقلام درخواست با خطا مواجه شد.',
} as const;

const SKELETONS = [140, 140] as const;
/**
 * Goes through `backOr` with the list's route, for a screen that was opened without the list
 * behind it.
 */
const goBack = () => backOr(SHIPPING_ROUTE);

/** One requisition that waits for its bill of lading, or was sent. */
export function ShippingDetailScreen() {
  // A route without an id gives '', which stops the lookup after the first list.
  const { id = '' } = useRouteParams<{ id: string }>();
  const shop = useShopId();
  // Another shop or another requisition mounts everything anew, so no sheet stays open over the
  // wrong row. Shop 5 with id 12 gives the key '5 12'.
  return <ShippingDetail key={`${shop} ${id}`} id={id} />;
}

/** Looks among those that wait first, then among those that were sent. */
function useShippingRow(id: string) {
  const withId = ({ requisitionHeaderId }: RequisitionHeader) => requisitionHeaderId === id;
  const register = useShippingList('register');
  const waiting = register.data?.find(withId);
  // Asked for only once the first list has arrived without the row. Until then a missing row means
  // nothing, and for a waiting one the history isn't needed. After a bill is saved, a row that
  // leaves the first list is looked for here.
  const history = useShippingList('history', !!id && !!register.data && !waiting);
  // Also 'history' while nothing has been found. That does no harm, as the list is used only
  // together with a row.
  const list: ShippingListKind = waiting ? 'register' : 'history';
  // `query` is for the case without a row: it is the first list until that has data, so its
  // loading or failure is shown, and then the history. If the row is waiting, `query` names the
  // history too, but nobody looks at it then.
  return {
    row: waiting ?? history.data?.find(withId),
    list,
    query: id && register.data ? history : register,
  };
}

function ShippingDetail({ id }: { id: string }) {
  const { row, list, query } = useShippingRow(id);
  // Keeps the row along with the sheet's name. An open sheet therefore goes on with the row it was
  // opened for, even when the lookup above gives another or none.
  const [sheet, show] = useState<OpenShippingSheet | null>(null);
  const close = () => show(null);
  // One work object for buttons and sheets alike, so a print started from either shows as busy in
  // both.
  const work = useShippingWork(close);
  return (
    <>
      <ScreenHeader
        testID={row && 'shipping-detail-header'}
        title={row ? TEXTS.request(formatCode(row.factorId)) : TEXTS.title}
        subtitle={row?.detailOwnerBusinessName ?? undefined}
        belowAppHeader
        onBack={goBack}
      />
      {row ? (
        <RequisitionDocument
          name="shipping"
          testID="screen-shipping-detail"
          requisitionHeaderId={id}
          qtyLabel={TEXTS.qty}
          failed={TEXTS.itemsFailed}
          skeletons={SKELETONS}
          top={
            <>
              <ShippingSummary row={row} />
              {isAwaitingInvoice(row) && <InlineMessage tone="warning" text={TEXTS.awaitsInvoice} />}
              <ShippingButtons row={row} list={list} work={work} show={show} />
            </>
          }
        />
      ) : (
        <MissingRequisition
          testID="shipping-detail-missing"
          query={query}
          failed={TEXTS.failed}
          missing={TEXTS.missing}
        />
      )}
      <SheetHolder sheet={sheet}>
        {(open) => <ShippingSheet sheet={open} work={work} onClose={close} />}
      </SheetHolder>
    </>
  );
}

type ShippingButtonsProps = {
  row: RequisitionHeader;
  list: ShippingListKind;
  work: ShippingWork;
  show: (sheet: OpenShippingSheet) => void;
};

/**
 * What was sent can only have its waybill printed again. What waits gets the transport sheet, the
 * parcel label and the packing list. The document button stands outside that choice and depends on
 * the row alone. Waybill and packing list print directly, while the others first open a sheet
 * through `show`.
 */
function ShippingButtons({ row, list, work, show }: ShippingButtonsProps) {
  const { space } = useTheme();
  return (
    <View style={{ gap: space[2] }}>
      {list === 'history' ? (
        <AppButton
          testID="btn-shipping-waybill"
          variant="secondary"
          title={SHIPPING_TEXTS.waybill}
          loading={work.isPrintingShipping}
          onPress={() => void work.printWaybill(row)}
        />
      ) : (
        <>
          <AppButton
            testID="btn-shipping-transport"
            title={transportLabelOf(row)}
            onPress={() => show(transportSheetOf(row))}
          />
          <View style={[styles.pair, { gap: space[2] }]}>
            <View style={styles.half}>
              <AppButton
                testID="btn-shipping-parcel-label"
                variant="secondary"
                title={SHIPPING_TEXTS.parcelLabel}
                onPress={() => show({ name: 'parcelLabel', row })}
              />
            </View>
            <View style={styles.half}>
              <AppButton
                testID="btn-shipping-packing-list"
                variant="secondary"
                title={SHIPPING_TEXTS.packingList}
                loading={work.isPrintingShipping}
                onPress={() => void work.printPackingList(row)}
              />
            </View>
          </View>
        </>
      )}
      {hasPrintableDocument(row) && (
        <AppButton
          testID="btn-shipping-document"
          variant="secondary"
          title={documentLabelOf(row)}
          onPress={() => show(documentSheetOf(row))}
        />
      )}
    </View>
  );
}

/**
 * Each button of the pair sits in a view with `flex: 1`, so both get the same width however long
 * their titles are.
 */
const styles = StyleSheet.create({ pair: { flexDirection: 'row' }, half: { flex: 1 } });
