/*
 * Lets the user pick a product from the sending warehouse, see its stock and add a quantity of it
 * to a draft. The choice, the typed quantity, the errors and the adding itself live in
 * useItemAddition; this component draws them and passes the input back. The options are worked out
 * again from the stock and the present items on each render, so they follow the draft as it grows.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { TextField } from '@/design/inputs/TextField';
import { SelectField } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useTheme } from '@/design/theme';
import type { StockRow, Transfer, TransferItem } from '../records';
import { countText, productOptionsOf } from '../rules';
import { useItemAddition } from './useItemAddition';

const TEXTS = {
  title: 'افزودن کالا',
  add: 'افزودن',
  close: 'بستن',
  noFiscalYear: 'سال مالی پیش‌فرض تعریف نشده است؛ موجودی انبار خوانده نمی‌شود.',
  emptyWarehouse: 'کالای قابل انتقالی در این انبار موجود نیست.',
  // Takes the name of the sending warehouse, or the general word for the sender if the transfer
  // has none.
  item: (warehouse: string) => `کالاهای موجود در ${warehouse}`,
  sender: 'انبار مبدا',
  choose: 'انتخاب کالا',
  stock: 'موجودی انبار',
  onHand: 'موجودی در دست',
  qty: 'تعداد انتقال',
} as const;

/**
 * Stands in both stock figures until a product is chosen, so that "nothing chosen" can't be
 * mistaken for a count of zero.
 */
const NOTHING_CHOSEN = '--';
/**
 * Stands in for rows that are not there yet. The warning about an empty warehouse tests stock.rows
 * itself, so it doesn't appear during loading.
 */
const NO_STOCK: StockRow[] = [];

type AddItemSheetProps = {
  transfer: Transfer;
  /** Those that it holds already. */
  items: readonly TransferItem[];
  /**
   * Called by the user's closing only: a successful addition doesn't call it here, which leaves
   * the sheet open for the next item.
   */
  onClose: () => void;
};

/** Adds items to a draft, one after another. Mounted while it is open. */
export function AddItemSheet({ transfer, items, onClose }: AddItemSheetProps) {
  const { space } = useTheme();
  // Gets the present items too, so the hook and the options below work from the same list.
  const addition = useItemAddition(transfer, items);
  // While `busy`, the select, the quantity field and the close button are all disabled, so the
  // input can't change under a running addition.
  const { stock, chosen, errors, busy } = addition;
  // Can be empty for a warehouse that has stock, once the transfer holds all of its products; the
  // same warning is then shown.
  const options = productOptionsOf(stock.rows ?? NO_STOCK, items);

  return (
    <BottomSheet
      visible
      testID="sheet-transfer-add-item"
      title={TEXTS.title}
      busy={busy}
      onClose={onClose}
      footer={
        <SheetActions
          primary={{
            testID: 'btn-transfer-add-item-submit',
            title: TEXTS.add,
            loading: busy,
            // The keyboard's done key calls the same function, so checks on the input belong in
            // add() and not in this button. The promise is dropped on purpose, as a press handler
            // returns nothing.
            onPress: () => void addition.add(),
          }}
          secondary={{
            testID: 'btn-transfer-add-item-close',
            title: TEXTS.close,
            disabled: busy,
            onPress: onClose,
          }}
        />
      }
    >
      {stock.hasNoFiscalYear && <InlineMessage tone="danger" text={TEXTS.noFiscalYear} />}
      {stock.rows && options.length === 0 && <InlineMessage tone="warning" text={TEXTS.emptyWarehouse} />}
      <SelectField
        testID="select-transfer-item"
        label={TEXTS.item(transfer.senderWarehouseName || TEXTS.sender)}
        required
        placeholder={TEXTS.choose}
        query={stock.query}
        options={options}
        value={addition.chosenId}
        // It leaves the options as soon as the transfer holds it.
        valueLabel={chosen && (chosen.display || chosen.baseItemName || chosen.partNumber || undefined)}
        onChange={addition.choose}
        disabled={busy}
        error={errors.item}
      />
      <View style={[styles.row, { gap: space[3] }]}>
        <Figure label={TEXTS.stock} value={chosen ? countText(chosen.invQty) : NOTHING_CHOSEN} />
        <Figure label={TEXTS.onHand} value={chosen ? countText(chosen.onHandOty) : NOTHING_CHOSEN} />
      </View>
      <TextField
        testID="input-transfer-item-qty"
        label={TEXTS.qty}
        required
        ltr
        keyboardType="number-pad"
        returnKeyType="done"
        editable={!busy}
        value={addition.qtyText}
        error={errors.qty}
        onChangeText={addition.typeQty}
        onSubmitEditing={() => void addition.add()}
      />
    </BottomSheet>
  );
}

/**
 * A caption over a value that is already text; the two share the row equally.
 */
const Figure = ({ label, value }: { label: string; value: string }) => (
  <View style={styles.fill}>
    <AppText variant="caption" tone="muted">
      {label}
    </AppText>
    <AppText variant="heading5">{value}</AppText>
  </View>
);

const styles = StyleSheet.create({ row: { flexDirection: 'row' }, fill: { flex: 1, minWidth: 0 } });
