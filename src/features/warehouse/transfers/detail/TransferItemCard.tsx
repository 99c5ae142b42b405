import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { IconButton } from '@/design/feedback/IconButton';
import { MISSING } from '@/design/format/money';
import { useTheme } from '@/design/theme';
import { LineNumber } from '../../cards/cardParts';
import { Panel } from '../../cards/Panel';
import { QtyEditor } from '../../requisitions/lines/QtyEditor';
import type { TransferItem } from '../records';
import { countText, itemLabelOf, lineKeyOf } from '../rules';

const TEXTS = {
  qty: 'تعداد انتقال',
  delete: (label: string) => `حذف ${label} از حواله`,
} as const;

type TransferItemCardProps = {
  index: number;
  item: TransferItem;
  /** The queue of the quantities, while the transfer is a draft. */
  queue: string | undefined;
  busy: boolean;
  onCommit: (lineKey: string, qty: number, seen: number) => Promise<number>;
  onDelete: (item: TransferItem) => void;
};

// Remembered, as a step on one line must not draw all others again.
export const TransferItemCard = memo(function TransferItemCard({
  index,
  item,
  queue,
  busy,
  onCommit,
  onDelete,
}: TransferItemCardProps) {
  const { color, space } = useTheme();
  const testID = `transfer-item-${item.ownerMarketSourceBaseItemId}`;
  const label = itemLabelOf(item);
  const lineKey = lineKeyOf(item);
  return (
    <Panel testID={testID}>
      <View style={[styles.row, { gap: space[3] }]}>
        <LineNumber index={index} />
        <View style={[styles.texts, { gap: space[1] }]}>
          <AppText variant="label" selectable style={styles.partNumber}>
            {item.partNumber || MISSING}
          </AppText>
          <AppText numberOfLines={2}>{item.baseItemName || MISSING}</AppText>
        </View>
        {queue !== undefined && (
          <IconButton
            testID={`${testID}-delete`}
            icon="trash-can-outline"
            label={TEXTS.delete(label)}
            disabled={busy}
            onPress={() => onDelete(item)}
          />
        )}
      </View>
      <View
        style={[styles.quantity, { gap: space[3], paddingTop: space[3], borderTopColor: color.borderSubtle }]}
      >
        <AppText variant="caption" tone="muted">
          {TEXTS.qty}
        </AppText>
        {queue === undefined ? (
          <AppText variant="heading5">{countText(item.qty)}</AppText>
        ) : (
          <QtyEditor
            testID={`${testID}-qty`}
            label={`${TEXTS.qty} ${label}`}
            value={item.qty}
            busy={busy}
            line={{ recordId: queue, lineId: lineKey }}
            onCommit={(qty, seen) => onCommit(lineKey, qty, seen)}
          />
        )}
      </View>
    </Panel>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-start' },
  texts: { flex: 1, minWidth: 0 },
  // Written left to right, but at the start of its line like all the rest.
  partNumber: { writingDirection: 'ltr', alignSelf: 'flex-start' },
  quantity: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderTopWidth: 1,
  },
});
