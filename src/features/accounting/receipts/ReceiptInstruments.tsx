/*
 * Shows how a receipt was paid, one section for each kind of instrument that has rows. Two reads
 * run side by side: the lists, which the view waits for, and the pictures, which join when they
 * arrive. Each row becomes a card whose fields come from the columns of its list and whose
 * pictures are found through the row, the list and the receipt id.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { useTheme } from '@/design/theme';
import { columnText } from '@/frame/tables/columns';
import { BankAccounts } from './BankAccounts';
import { KeyValues } from './KeyValues';
import { useReceiptInstruments, useReceiptPictures } from './queries';
import type { AccountingReceipt } from './records';
import {
  hasTransferAccounts,
  type InstrumentList,
  instrumentPicturesOf,
  type ReceiptPictures,
} from './rules';
import { Thumbnails } from './Thumbnails';

const TEXTS = {
  failed: 'ابزارهای پرداخت این رسید خوانده نشد. دوباره تلاش کنید.',
  none: 'رسید ثبت شده است، ولی هنوز چک، حواله یا کارتخوانی برای آن ثبت نشده است.',
  transferAccounts: 'حساب‌های حواله',
  count: (rows: number) => `${toPersianDigits(rows)} ردیف`,
} as const;

/** The cheques, transfers and card payments of a receipt with their pictures, read once this is on screen. */
export function ReceiptInstruments({ receiptId, row }: { receiptId: string; row: AccountingReceipt }) {
  // Stands for several requests joined into one query: the lists come together or not at all, so a
  // single failed kind shows the failure text in place of all sections.
  const query = useReceiptInstruments(receiptId);
  // Only the data is taken. While the pictures load, or if they fail, this is undefined and the
  // instruments are still shown.
  const { data: pictures } = useReceiptPictures(receiptId);
  return (
    <QueryView query={query} failed={TEXTS.failed} tellsReason={false} skeletons={[160]} hidesOldData>
      {(lists) => {
        // Kinds without rows are dropped here, so a section never has a count of zero. If none is
        // left, the text for no instruments appears, even below a card of transfer accounts, which
        // comes from the receipt row and not from these lists.
        const filled = lists.filter(({ rows }) => rows.length);
        return (
          <>
            {hasTransferAccounts(row) && (
              <Card testID="receipt-transfer-accounts">
                <BankAccounts label={TEXTS.transferAccounts} row={row} />
              </Card>
            )}
            {filled.map((list) => (
              <InstrumentSection key={list.key} list={list} receiptId={receiptId} pictures={pictures} />
            ))}
            {!filled.length && <AppText tone="muted">{TEXTS.none}</AppText>}
          </>
        );
      }}
    </QueryView>
  );
}

type InstrumentSectionProps = { list: InstrumentList; receiptId: string; pictures?: ReceiptPictures };

/**
 * Expects a list with at least one row. It gets the whole list as well as the pictures, because
 * the kind of instrument is needed to find the pictures of a row.
 */
function InstrumentSection({ list, receiptId, pictures }: InstrumentSectionProps) {
  const { space } = useTheme();
  // Rows of the various kinds share no id field, so the index is their key, and a column without a
  // value in a row loses its line in KeyValues.
  const { key, title, columns, rows } = list;
  return (
    <View testID={`receipt-instrument-${key}`} accessibilityLabel={title} style={{ gap: space[2] }}>
      <View style={styles.title}>
        <AppText variant="label">{title}</AppText>
        <AppText variant="caption" tone="muted">
          {TEXTS.count(rows.length)}
        </AppText>
      </View>
      {rows.map((row, index) => (
        <Card key={index}>
          <KeyValues rows={columns.map((column) => [column.header, columnText(row, column)])} />
          <Thumbnails paths={instrumentPicturesOf(row, list, receiptId, pictures)} />
        </Card>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  title: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
});
