/*
 * Shows one receipt with its header, the buttons that lead on from it, and two tabs. The id in the
 * route feeds useReceipt, and the one query result serves both the frame (title, refresh) and the
 * view (row, columns). What the summary contains is driven by the columns the server sends with
 * the row. The tab and the open state of the payment sheet live in the screen, while the
 * instruments and the payment history are read by the parts that show them.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { isolated } from '@/design/format/texts';
import { SegmentedControl } from '@/design/inputs/SegmentedControl';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { columnText, type FlatColumn, jalaliText } from '@/frame/tables/columns';
import { RecordHeading } from '../RecordHeading';
import { AmountsCard } from './AmountsCard';
import { BankAccounts } from './BankAccounts';
import { KeyValues } from './KeyValues';
import { PaymentSheet } from './PaymentSheet';
import { useReceipt } from './queries';
import { ReceiptFrame, ReceiptView } from './ReceiptFrame';
import { ReceiptInstruments } from './ReceiptInstruments';
import type { AccountingReceipt } from './records';
import {
  FULL_VIEW_RULE,
  flagColumns,
  isConfirmedReceipt,
  ORDER_ITEMS_RULE,
  summaryColumns,
  VOUCHER_BANKS_FIELD,
} from './rules';

const TEXTS = {
  // Isolating the number keeps its characters in order inside the right-to-left title. Without a
  // number, as during loading, a general title is used.
  title: (number: string | null | undefined) =>
    number ? `رسید دریافت ${isolated(toPersianDigits(number))}` : 'جزئیات رسید دریافت',
  date: 'تاریخ رسید دریافت',
  author: 'ایجادکننده',
  document: 'مشاهده سند',
  payment: 'اطلاعات پرداخت',
  items: 'لیست اقلام',
  full: 'نمایش کامل',
  tabs: 'بخش‌های رسید',
  noColumns: 'فهرست فیلدهای رسید از سرور نیامد.',
  flags: 'ابزارهای پرداخت',
} as const;

const TABS = [
  { value: 'summary', label: 'خلاصه' },
  { value: 'instruments', label: 'ابزارهای دریافت' },
] as const;
/**
 * Derived from TABS, so a new tab value widens this type by itself; the screen's choice between
 * the tabs must then be extended too.
 */
type Tab = (typeof TABS)[number]['value'];

/** A receipt of money that came in. */
export function ReceiptDetailScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  // The full view uses the same hook with the same id, so moving there within the stale time
  // reuses this reply.
  const query = useReceipt(id);
  // Only the chosen tab is mounted. Since ReceiptInstruments starts its own requests, they wait
  // until its tab is picked.
  const [tab, setTab] = useState<Tab>('summary');
  // PaymentSheet is built inside a function given to SheetHolder, so its history is requested on
  // opening and not along with the receipt.
  const [isPaymentOpen, setIsPaymentOpen] = useState(false);
  // Undefined until the reply is there and null when no receipt was found; the title and subtitle
  // must cope with both.
  const receipt = query.data?.row;
  return (
    <ReceiptFrame
      testID="screen-receipt-detail"
      title={TEXTS.title(receipt?.receiptNoStr)}
      subtitle={receipt?.receiptDetailDesc ?? undefined}
      query={query}
    >
      <ReceiptView query={query} skeletons={[120, 220]}>
        {(row, columns) => (
          <>
            <HeaderCard row={row} />
            <ReceiptActions row={row} id={id} onPayment={() => setIsPaymentOpen(true)} />
            <SegmentedControl
              testID="receipt-tabs"
              accessibilityLabel={TEXTS.tabs}
              options={TABS}
              value={tab}
              onChange={setTab}
            />
            {tab === 'summary' ? (
              <SummaryTab row={row} columns={columns} />
            ) : (
              <ReceiptInstruments receiptId={id} row={row} />
            )}
            <SheetHolder sheet={isPaymentOpen}>
              {() => <PaymentSheet row={row} onClose={() => setIsPaymentOpen(false)} />}
            </SheetHolder>
          </>
        )}
      </ReceiptView>
    </ReceiptFrame>
  );
}

/**
 * A confirmed receipt gets the success tone, any other the neutral one. KeyValues drops a pair
 * without a value, so a missing date or author leaves no bare label.
 */
function HeaderCard({ row }: { row: AccountingReceipt }) {
  // An empty receiptDate is passed on as it is and never reaches jalaliText, so KeyValues can
  // leave its line out.
  const { receiptNoStr, receiptStateDesc, creationTypeDesc, receiptDate, insertUserName } = row;
  return (
    <Card testID="card-receipt-header">
      <RecordHeading
        number={receiptNoStr}
        state={receiptStateDesc}
        tone={isConfirmedReceipt(row) ? 'success' : 'neutral'}
      />
      {!!creationTypeDesc && <Badge label={creationTypeDesc} />}
      <KeyValues
        rows={[
          [TEXTS.date, receiptDate && jalaliText(receiptDate)],
          [TEXTS.author, insertUserName],
        ]}
      />
    </Card>
  );
}

type ReceiptActionsProps = { row: AccountingReceipt; id: string; onPayment: () => void };

/**
 * Chooses buttons by the data in the row and the rights of the user. The document, payment and
 * items buttons all need an order id; the full view needs only its right.
 */
function ReceiptActions({ row, id, onPayment }: ReceiptActionsProps) {
  const { space } = useTheme();
  const router = useRouter();
  const { can } = useAccess();
  // A regNumber of 0 is a number like any other, so it is compared with null and not tested for
  // truth. The row may lack its own receiptId, in which case the full view is opened with the id
  // from the route.
  const { orderHeaderId, regNumber, documentId, receiptId } = row;
  // This right decides between two buttons that never appear together: with it the user goes to
  // the items of the order, without it the payment sheet is offered.
  const seesItems = can(ORDER_ITEMS_RULE);
  // The full screen tests the same rule itself, so a user who reaches that address directly gets
  // no further than the button would allow.
  const seesAll = can(FULL_VIEW_RULE);
  // Without an order and without the full view right no button could show, so the row, which would
  // still take up a gap, is left out.
  if (!orderHeaderId && !seesAll) return null;
  return (
    <View style={[styles.line, { gap: space[2] }]}>
      {!!orderHeaderId && regNumber != null && !!documentId && (
        <AppButton
          testID="btn-receipt-document"
          variant="secondary"
          title={TEXTS.document}
          onPress={() => router.push({ pathname: '/documents/[id]', params: { id: documentId } })}
        />
      )}
      {!!orderHeaderId && !seesItems && (
        <AppButton
          testID="btn-receipt-payment"
          variant="secondary"
          title={TEXTS.payment}
          onPress={onPayment}
        />
      )}
      {!!orderHeaderId && seesItems && (
        <AppButton
          testID="btn-receipt-items"
          variant="secondary"
          title={TEXTS.items}
          onPress={() =>
            router.push({ pathname: '/orders/[id]', params: { id: orderHeaderId, kind: 'sale' } })
          }
        />
      )}
      {seesAll && (
        <AppButton
          testID="btn-receipt-full"
          variant="secondary"
          title={TEXTS.full}
          onPress={() => router.push({ pathname: '/receipts/[id]/full', params: { id: receiptId || id } })}
        />
      )}
    </View>
  );
}

/**
 * Walks the summary columns in the order that summaryColumns gives. The voucher banks field holds
 * several accounts and goes to BankAccounts; every other column becomes a KeyValues with a single
 * pair. As each of those starts at index 0, no borders appear between them. AmountsCard gets the
 * full column list and picks its own.
 */
function SummaryTab({ row, columns }: { row: AccountingReceipt; columns: readonly FlatColumn[] }) {
  const { space } = useTheme();
  // Each flag column gets a badge whether it is set or not. Only a value of exactly true turns it
  // to the success tone; false, null or a missing field stays neutral.
  const flags = flagColumns(columns);
  return (
    <Card testID="receipt-summary">
      {!columns.length && <AppText tone="muted">{TEXTS.noColumns}</AppText>}
      {summaryColumns(columns).map((column) =>
        column.field === VOUCHER_BANKS_FIELD ? (
          <BankAccounts key={column.field} label={column.header} row={row} />
        ) : (
          <KeyValues key={column.field} rows={[[column.header, columnText(row, column)]]} />
        ),
      )}
      {!!flags.length && (
        <>
          <AppText variant="caption" tone="secondary">
            {TEXTS.flags}
          </AppText>
          <View style={[styles.line, { gap: space[2] }]}>
            {flags.map(({ field, header }) => (
              <Badge key={field} label={header} tone={row[field] === true ? 'success' : 'neutral'} />
            ))}
          </View>
        </>
      )}
      <AmountsCard row={row} columns={columns} />
    </Card>
  );
}

const styles = StyleSheet.create({ line: { flexDirection: 'row', flexWrap: 'wrap' } });
