/*
 * Opens a bottom sheet that tells how an order is to be paid. PaymentSheet reads the history by
 * the order and grade ids of the receipt and hands it to Payments. Payments splits it into what is
 * paid at once and what falls into credit periods, and both parts end in the same PaymentRow. The
 * request starts when the sheet is mounted, so its parent should mount it only when it is opened.
 */
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { isolated } from '@/design/format/texts';
import { QueryView } from '@/design/lists/QueryView';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { usePaymentHistory } from './queries';
import type { AccountingReceipt, OrderPaymentHistory, PaymentHistoryItem } from './records';
import { cashRows, creditGroups, hasAnyPayment } from './rules';
import { Thumbnails } from './Thumbnails';

const TEXTS = {
  title: 'تاریخچه ثبت رسید',
  failed: 'اطلاعات پرداخت خوانده نشد. دوباره تلاش کنید.',
  none: 'اطلاعات پرداختی یافت نشد.',
  chosen: 'روش پرداختی که از سمت مشتری انتخاب شده است، به شرح زیر است:',
  cash: 'پرداخت نقدی',
  credit: 'پرداخت اعتباری',
  payment: 'پرداخت',
  // These two take text that is ready to show; the caller decides whether a date may appear and
  // what stands in for an empty description.
  date: (date: string) => `تاریخ: ${date}`,
  description: (text: string) => `شرح: ${text}`,
} as const;

type PaymentSheetProps = { row: AccountingReceipt; onClose: () => void };

/** How the customer has chosen to pay the order of a receipt. */
export function PaymentSheet({ row, onClose }: PaymentSheetProps) {
  const { poNoStr, receiptNoStr, orderHeaderId, ownerGradeId } = row;
  // The query is disabled unless both ids are there, and a disabled query without data would stay
  // pending. That is why the sheet looks at isEnabled first and gives Payments an empty history
  // instead of waiting in QueryView.
  const history = usePaymentHistory(orderHeaderId, ownerGradeId);
  // The order number goes before the receipt number; with neither, the title stands without a
  // number.
  const number = poNoStr ?? receiptNoStr;
  return (
    <BottomSheet
      visible
      testID="sheet-payment-history"
      title={number ? `${TEXTS.title} ${isolated(toPersianDigits(number))}` : TEXTS.title}
      onClose={onClose}
    >
      {history.isEnabled ? (
        <QueryView query={history} failed={TEXTS.failed} tellsReason={false} skeletons={[160]} hidesOldData>
          {(found) => <Payments history={found} />}
        </QueryView>
      ) : (
        <Payments history={{}} />
      )}
    </BottomSheet>
  );
}

/**
 * Takes any history, even an empty object, since each part is optional. A section appears only
 * when its list has entries, and the server's own title and description go before the fixed texts.
 */
function Payments({ history }: { history: OrderPaymentHistory }) {
  const { space } = useTheme();
  const { description, cash, credit } = history;
  const atOnce = cashRows(cash);
  const later = creditGroups(history);
  // This check covers both kinds of payment and comes before the introduction, so that sentence
  // never stands above nothing.
  if (!hasAnyPayment(history)) return <AppText tone="muted">{TEXTS.none}</AppText>;
  return (
    <>
      <AppText tone="secondary">{description ?? TEXTS.chosen}</AppText>
      {!!atOnce.length && (
        <View testID="payment-cash" style={{ gap: space[2] }}>
          <AppText variant="label">{cash?.title ?? TEXTS.cash}</AppText>
          <PaymentRows items={atOnce} />
        </View>
      )}
      {!!later.length && (
        <View testID="payment-credit" style={{ gap: space[2] }}>
          <AppText variant="label">{credit?.title ?? TEXTS.credit}</AppText>
          {later.map(({ title, list }, index) => (
            <View key={index} style={{ gap: space[2] }}>
              <AppText variant="label" tone="secondary">
                {title}
              </AppText>
              <PaymentRows items={list ?? []} />
            </View>
          ))}
        </View>
      )}
    </>
  );
}

/**
 * The items have no id that is used here, so their position serves as the key.
 */
const PaymentRows = ({ items }: { items: readonly PaymentHistoryItem[] }) =>
  items.map((item, index) => <PaymentRow key={index} item={item} />);

function PaymentRow({ item }: { item: PaymentHistoryItem }) {
  const { color, radius, space } = useTheme();
  // The imageNames list wins when it has entries; otherwise a single imageName is wrapped in a
  // list. With imageNames [] and imageName 'a.jpg', Thumbnails gets ['a.jpg'].
  const { title, amount, showDate, paymentDate, description, imageNames, imageName } = item;
  // The card is one accessible element. Its label leaves out a missing amount and says a general
  // word for a missing title, while the visible row shows the MISSING mark for either. The date
  // needs showDate to be exactly true as well as a date.
  return (
    <View
      accessible
      accessibilityLabel={[title ?? TEXTS.payment, amount].filter(Boolean).join('، ')}
      style={{
        gap: space[1],
        padding: space[3],
        borderRadius: radius.md,
        backgroundColor: color.bgSurfaceSunken,
      }}
    >
      <FactRow label={title ?? MISSING} value={toPersianDigits(amount ?? MISSING)} variant="heading4" />
      {showDate === true && !!paymentDate && (
        <AppText variant="caption" tone="secondary">
          {TEXTS.date(paymentDate)}
        </AppText>
      )}
      <AppText variant="caption" tone="secondary">
        {TEXTS.description(description || MISSING)}
      </AppText>
      <Thumbnails paths={imageNames?.length ? imageNames : imageName ? [imageName] : []} />
    </View>
  );
}
