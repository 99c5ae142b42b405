/*
 * Draws one transfer of a list: its title and status, who created it and when, the way between the
 * warehouses, and its counts. The card and the button for more actions are siblings in one outer
 * view, each with its own press handler. The texts come from the transfer through the helpers of
 * the rules, while the badge follows the status passed in.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { useTheme } from '@/design/theme';
import { CardFigure, CardLead, CardMoment, CardWay, SelectableCard } from '../cards/cardParts';
import { MORE_SIZE, MoreButton } from '../cards/MoreButton';
import type { Transfer, TransferStatus } from './records';
import { countText, receiverTextOf, senderTextOf, TRANSFER_BADGES, transferTitleOf } from './rules';

const TEXTS = {
  createdBy: (user: string) => `ایجاد: ${user}`,
  items: 'تعداد کالا',
  units: 'مجموع کالاها',
  documents: 'حواله / رسید',
  // Read out for the whole card, in place of its separate texts.
  spoken: (title: string, from: string, to: string) => `${title}، از ${from} به ${to}`,
  more: (title: string) => `عملیات ${title}`,
} as const;

type TransferCardProps = {
  transfer: Transfer;
  /** Of the list that it stands in. */
  status: TransferStatus;
  onPress: () => void;
  /**
   * The button lies over the card and not inside it, so the first row of the card keeps MORE_SIZE
   * free at its end.
   */
  onMore: () => void;
  /**
   * The button derives its own from it: "transfer-7" gives "transfer-7-more".
   */
  testID: string;
};

export function TransferCard({ transfer, status, onPress, onMore, testID }: TransferCardProps) {
  const { space } = useTheme();
  const title = transferTitleOf(transfer);
  // A missing name becomes an empty text in the spoken label, whereas the drawn way shows MISSING
  // for the receiver.
  const { senderWarehouseName: from, receiverWarehouseName: to, insertUser } = transfer;
  // Holds none, one or both of the document texts. Null ones are dropped, and with none left the
  // whole figure is left out.
  const documents = [senderTextOf(transfer), receiverTextOf(transfer)].filter((text) => text !== null);
  return (
    <View>
      <SelectableCard
        testID={testID}
        accessibilityLabel={TEXTS.spoken(title, from ?? '', to ?? '')}
        onPress={onPress}
      >
        <View style={[styles.row, { gap: space[3], paddingEnd: MORE_SIZE }]}>
          <CardLead icon="swap-horizontal" size={40} />
          <View style={[styles.fill, { gap: space[1] }]}>
            <View style={[styles.wrap, { gap: space[2] }]}>
              <AppText variant="heading5">{title}</AppText>
              <Badge {...TRANSFER_BADGES[status]} />
            </View>
            {!!insertUser && (
              <AppText variant="caption" tone="muted" numberOfLines={1}>
                {TEXTS.createdBy(insertUser)}
              </AppText>
            )}
          </View>
          <CardMoment at={transfer.insertDate} />
        </View>

        <CardWay from={from} to={to || MISSING} />
        <View style={[styles.row, { gap: space[2] }]}>
          <CardFigure label={TEXTS.items} values={[countText(transfer.itemCount)]} />
          <CardFigure label={TEXTS.units} values={[countText(transfer.totalItems)]} />
          {documents.length > 0 && <CardFigure label={TEXTS.documents} values={documents} />}
        </View>
      </SelectableCard>
      <MoreButton onCard testID={`${testID}-more`} label={TEXTS.more(title)} onPress={onMore} />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
});
