/*
 * Draws the card above the tabs: number, state, party, date, net amount and origin. The badges
 * take their label from the row's text and their tone from the numeric code beside it. For a sale
 * a print button is added, and the state of the order decides through printDocumentOf which
 * document it prints. A press stores that document, SheetHolder opens the sheet for it, and
 * closing the sheet sets the stored value back to null.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { OrderPrintSheet } from '@/frame/printing/OrderPrintSheet';
import { DIRECTION } from '@/platform/direction';
import { type OrderPrintDocument, originTone, printDocumentOf, stateTone } from '../orderState';
import { type OrderKind, type OrderStateRow, PARTY_LABEL } from '../records';
import { momentText, textOrMissing } from '../texts';

const TEXTS = {
  date: 'تاریخ درخواست',
  netAmount: 'ریال (ارزش خالص)',
  print: { proforma: 'چاپ پیش فاکتور', invoice: 'چاپ فاکتور' } satisfies Record<OrderPrintDocument, string>,
  // The trim removes the space left at the end when the number is an empty string.
  printLabel: (title: string, number: string) => `${title} درخواست ${number}`.trim(),
} as const;

/**
 * The `!!` before each badge matters: an empty text would otherwise be rendered itself, and React
 * Native does not accept a bare string outside a Text.
 */
export function HeaderCard({ row, kind }: { row: OrderStateRow; kind: OrderKind }) {
  const { color, space } = useTheme();
  const { poNoStr, orderState, orderStateStr, orderOriginType, orderOriginTypeDesc } = row;
  return (
    <Card testID="card-order-header">
      <View style={[styles.head, { gap: space[2] }]}>
        <AppText {...DIRECTION.ltr} variant="heading4">
          {textOrMissing(poNoStr)}
        </AppText>
        {!!orderStateStr && <Badge label={orderStateStr} tone={stateTone(orderState)} />}
      </View>
      <View style={{ gap: space[1] }}>
        <AppText>{`${PARTY_LABEL[kind]}: ${textOrMissing(row.sellerBusinessName)}`}</AppText>
        <AppText variant="caption" tone="secondary">
          {`${TEXTS.date}: ${momentText(row.insertDate)}`}
        </AppText>
      </View>
      <View style={[styles.amount, { columnGap: space[1] }]}>
        <FigureText variant="heading4" style={{ color: color.accentDefault }}>
          {formatMoney(row.netAmount)}
        </FigureText>
        <AppText variant="caption" tone="secondary">
          {TEXTS.netAmount}
        </AppText>
      </View>
      {!!orderOriginTypeDesc && <Badge label={orderOriginTypeDesc} tone={originTone(orderOriginType)} />}
      {kind === 'sale' && <PrintButton row={row} />}
    </Card>
  );
}

/**
 * The sheet stands outside the condition on the button, so a refresh that changes the order's
 * state can remove the button without closing an open sheet. The number follows the document: an
 * invoice with invoiceNoStr 'IN-9' and poNoStr 'SO-1' is headed IN-9, while a proforma, or an
 * invoice without a number, falls back to SO-1.
 */
function PrintButton({ row }: { row: OrderStateRow }) {
  // Holds the document chosen at the press rather than a flag, so the sheet keeps printing that
  // one even if the row changes meanwhile. Null means that no sheet is asked for.
  const [printed, setPrinted] = useState<OrderPrintDocument | null>(null);
  const { orderHeaderId, orderState, poNoStr, invoiceNoStr } = row;
  // Falsy for a state that has nothing to print; the button is then left out.
  const document = printDocumentOf(orderState);
  return (
    <>
      {document && (
        <AppButton
          testID={`btn-order-print-${document}`}
          variant="secondary"
          title={TEXTS.print[document]}
          accessibilityLabel={TEXTS.printLabel(TEXTS.print[document], poNoStr ?? '')}
          onPress={() => setPrinted(document)}
        />
      )}
      <SheetHolder sheet={printed}>
        {(shown) => (
          <OrderPrintSheet
            orderHeaderId={orderHeaderId}
            document={shown}
            number={(shown === 'invoice' && invoiceNoStr) || poNoStr}
            onClose={() => setPrinted(null)}
          />
        )}
      </SheetHolder>
    </>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between' },
  amount: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline' },
});
