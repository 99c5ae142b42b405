/*
 * Draws one line of a transfer with its number, part number, name and quantity. `draftId` decides
 * what can be done with it: without one the card only shows, with one it gets a delete button. In
 * a draft the first line of an item also gets an editor, which `ItemQty` connects to
 * `useTransferQty`. Further lines of the same item show their quantity as text, with a hint on how
 * to change it.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { IconButton } from '@/design/feedback/IconButton';
import { MISSING } from '@/design/format/money';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { LineNumber } from '../../cards/cardParts';
import { Panel } from '../../cards/Panel';
import { QtyEditor } from '../../requisitions/lines/QtyEditor';
import type { TransferItem } from '../records';
import { countText, itemLabelOf } from '../rules';
import { useTransferQty } from './useTransferQty';

const TEXTS = {
  qty: 'تعداد انتقال',
  another: 'ردیف دیگری از همین کالا. برای تغییر تعداد آن، کالا را حذف کنید و دوباره بیفزایید.',
  // Names the item, as the icon alone is the same on each card and would not tell which line it
  // deletes.
  delete: (label: string) => `حذف ${label} از حواله`,
} as const;

type TransferItemCardProps = {
  index: number;
  item: TransferItem;
  /** Which line of its item it is, from 0. Only the first can get another quantity. */
  place?: number;
  /** The transfer, while it is a draft. */
  draftId: string | undefined;
  /**
   * Receives the item, so one function can serve the whole list. Pass the same function on each
   * render: a new one counts as a changed prop and defeats `memo`.
   */
  onDelete: (item: TransferItem) => void;
};

// Remembered, as a step on one line must not draw all others again.
export const TransferItemCard = memo(function TransferItemCard({
  index,
  item,
  place = 0,
  draftId,
  onDelete,
}: TransferItemCardProps) {
  const { color, space } = useTheme();
  // Keeps the ids of two lines of one item apart. For an item with id 7, place 0 gives
  // `transfer-item-7` and place 1 gives `transfer-item-7-2`; the delete button and the editor
  // build their ids on it.
  const testID = `transfer-item-${item.ownerMarketSourceBaseItemId}${place ? `-${place + 1}` : ''}`;
  const label = itemLabelOf(item);
  return (
    <Panel testID={testID}>
      <View style={[styles.row, { gap: space[3] }]}>
        <LineNumber index={index} />
        <View style={[styles.texts, { gap: space[1] }]}>
          <AppText {...DIRECTION.ltr} variant="label" selectable side="start" style={styles.partNumber}>
            {item.partNumber || MISSING}
          </AppText>
          <AppText numberOfLines={2}>{item.baseItemName || MISSING}</AppText>
        </View>
        {draftId !== undefined && (
          <IconButton
            testID={`${testID}-delete`}
            icon="trash-can-outline"
            label={TEXTS.delete(label)}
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
        {draftId === undefined || place > 0 ? (
          <AppText variant="heading5">{countText(item.qty)}</AppText>
        ) : (
          <ItemQty testID={`${testID}-qty`} draftId={draftId} item={item} />
        )}
      </View>
      {draftId !== undefined && place > 0 && (
        <AppText variant="caption" tone="muted">
          {TEXTS.another}
        </AppText>
      )}
    </Panel>
  );
});

type ItemQtyProps = { draftId: string; item: TransferItem; testID: string };

/**
 * A component of its own because hooks cannot be called conditionally: this way `useTransferQty`
 * runs only for a line that can be edited, and always with a draft id.
 */
function ItemQty({ draftId, item, testID }: ItemQtyProps) {
  const qty = useTransferQty(draftId, item);
  return <QtyEditor {...qty} testID={testID} label={`${TEXTS.qty} ${itemLabelOf(item)}`} />;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-start' },
  texts: { flex: 1, minWidth: 0 },
  // Written left to right, but at the start of its line like all the rest.
  partNumber: { alignSelf: 'flex-start' },
  quantity: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderTopWidth: 1,
  },
});
