/*
 * Draws one receipt as a card: heading, picture, amount, read fields, transactions, notes and the
 * caller's footer. `receiptViewOf` turns the raw reading into titles and rows, and the components
 * here only lay them out. Parts without content are left out. `ReadRows` draws both the receipt's
 * own rows and those of each transaction, so doubtful values look the same in both.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { appConfig } from '@/core/config';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { isolated } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { MdiIcon } from '@/design/MdiIcon';
import { FactRow } from '@/design/text/FactRow';
import { toneColors, useTheme } from '@/design/theme';
import { ChatImage } from '../cards/images/ChatImage';
import type { ReceiptReading } from '../protocol/records';
import { type ReceiptRow, receiptViewOf } from './receiptView';

/**
 * Stands before each doubtful value and before the note that explains it, so the two must stay the
 * same sign.
 */
const PENCIL = '✏️';
const TEXTS = {
  picture: 'تصویر رسید؛ برای اندازهٔ کامل بزنید',
  amount: 'مبلغ',
  skipped: 'وضوح این رسید کم بود و خوانده نشد؛ نزدیک‌تر عکس بگیرید.',
  missing: 'خوانده نشد: ',
  review: 'یعنی مدل در آن مورد مطمئن نبود، نه اینکه حتماً غلط است.',
} as const;
const PICTURE_HEIGHT = 220;

/**
 * `testID` is also the prefix for the parts inside: `r` gives `r-image` and `r-amount`.
 */
type ReceiptCardProps = { receipt: ReceiptReading; footer?: ReactNode; testID: string };

/** What was read from one receipt of a photo. */
export function ReceiptCard({ receipt, footer, testID }: ReceiptCardProps) {
  const { color, space } = useTheme();
  const { title, kindLabel, amount, rows, missing, skipped, transactions } = receiptViewOf(receipt);
  // Read from the raw receipt because they form the picture's address: index 2 asks for `crop=2`.
  // The id is escaped there, and an empty one shows no picture.
  const { attachment_id: attachmentId, index } = receipt;
  // One doubtful row is enough, whether it belongs to the receipt or to a transaction. With clean
  // rows above and one marked row in the second transaction, the note still shows.
  const hasDoubts = [rows, ...transactions.map((transaction) => transaction.rows)].some((shown) =>
    shown.some(({ review }) => review),
  );
  // Conditions are made boolean first, as in `!!attachmentId`, since React Native does not allow
  // bare text outside a text component. Transactions are keyed by title, so titles must differ
  // within a receipt.
  return (
    <Card testID={testID}>
      <View style={[styles.row, { gap: space[2] }]}>
        <MdiIcon name="receipt-text-outline" size={20} color={color.accentDefault} />
        <AppText variant="label" style={styles.fill}>
          {title}
        </AppText>
        <Badge label={kindLabel} />
      </View>
      {!!attachmentId && (
        <ChatImage
          testID={`${testID}-image`}
          // The service cuts this receipt out of the photo.
          url={`${appConfig.services.chat}attachments/${encodeURIComponent(attachmentId)}/image?crop=${index}`}
          height={PICTURE_HEIGHT}
          label={TEXTS.picture}
        />
      )}
      {amount !== null && (
        <View testID={`${testID}-amount`}>
          <AppText variant="caption" tone="secondary">
            {TEXTS.amount}
          </AppText>
          <FigureText variant="heading4">{amount}</FigureText>
        </View>
      )}
      <ReadRows rows={rows} />
      {transactions.map((transaction) => (
        <View
          key={transaction.title}
          style={[styles.lineAbove, { paddingTop: space[2], borderColor: color.borderSubtle }]}
        >
          <AppText variant="label">{transaction.title}</AppText>
          <ReadRows rows={transaction.rows} />
        </View>
      ))}
      {skipped && <AppText variant="caption">{TEXTS.skipped}</AppText>}
      {missing.length > 0 && (
        <AppText variant="caption" tone="secondary">
          {TEXTS.missing + missing.join('، ')}
        </AppText>
      )}
      {hasDoubts && (
        <AppText variant="caption" tone="muted">
          {`${PENCIL} ${TEXTS.review}`}
        </AppText>
      )}
      {footer}
    </Card>
  );
}

/** Numbers with signs between them, such as a masked card. */
const shown = (value: string) => (/[آ-ی]/.test(value) ? value : isolated(value));

/**
 * Values with Persian letters are shown as they are; others, such as a masked card number, are
 * isolated so that the right-to-left text around them does not reorder their parts. The pencil
 * stays outside the isolated part.
 */
function ReadRows({ rows }: { rows: readonly ReceiptRow[] }) {
  // The hook stands before the early return because React needs the same hooks on each render,
  // with or without rows.
  const theme = useTheme();
  if (!rows.length) return null;
  return (
    <View>
      {rows.map(({ key, label, value, review }) => (
        <View
          key={key}
          style={
            review && {
              paddingHorizontal: theme.space[1],
              borderRadius: theme.radius.sm,
              backgroundColor: toneColors(theme, 'warning').bg,
            }
          }
        >
          <FactRow label={label} value={review ? `${PENCIL} ${shown(value)}` : shown(value)} />
        </View>
      ))}
    </View>
  );
}

/**
 * Created once when the module loads, so it holds only what does not depend on the theme; spacing
 * and colours are added while drawing.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1 },
  lineAbove: { borderTopWidth: 1 },
});
