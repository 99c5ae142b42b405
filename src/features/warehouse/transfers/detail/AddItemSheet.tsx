import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { sayDone } from '@/design/feedback/sayDone';
import { showToast } from '@/design/feedback/toast';
import { TextField } from '@/design/inputs/TextField';
import { SelectField } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { parseQtyText } from '../../requisitions/quantities';
import { useAddTransferItem, useWarehouseProducts } from '../queries';
import type { StockRow, Transfer, TransferItem } from '../records';
import { cappedNoticeOf, countText, lineOfItem, productOptionsOf, validateTransferQty } from '../rules';

const TEXTS = {
  title: 'افزودن کالا',
  add: 'افزودن',
  close: 'بستن',
  noFiscalYear: 'سال مالی پیش‌فرض تعریف نشده است؛ موجودی انبار خوانده نمی‌شود.',
  emptyWarehouse: 'کالای قابل انتقالی در این انبار موجود نیست.',
  nothingLeft: 'برای این کالا موجودی قابل استفاده‌ای در انبار مبدأ باقی نمانده است.',
  item: (warehouse: string) => `کالاهای موجود در ${warehouse}`,
  sender: 'انبار مبدا',
  choose: 'انتخاب کالا',
  noItem: 'کالا را انتخاب کنید.',
  stock: 'موجودی انبار',
  onHand: 'موجودی در دست',
  qty: 'تعداد انتقال *',
  done: 'کالا به حواله افزوده شد.',
} as const;

const NOTHING_CHOSEN = '--';
const NO_ERRORS: { item?: string; qty?: string } = {};
const NO_STOCK: StockRow[] = [];

type AddItemSheetProps = {
  transfer: Transfer;
  /** Those that it holds already. */
  items: readonly TransferItem[];
  onClose: () => void;
};

/** Adds items to a draft, one after another. Mounted while it is open. */
export function AddItemSheet({ transfer, items, onClose }: AddItemSheetProps) {
  const { space } = useTheme();
  const stock = useWarehouseProducts(transfer.senderWarehouseId);
  const addition = useAddTransferItem();
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [qtyText, setQtyText] = useState('');
  const [errors, setErrors] = useState(NO_ERRORS);

  const options = productOptionsOf(stock.rows ?? NO_STOCK, items);
  const chosen = stock.rows?.find((row) => row.ownerMarketSourceBaseItemId === chosenId);
  const busy = addition.isPending;

  function choose(id: string | null) {
    setChosenId(id);
    setErrors(NO_ERRORS);
  }

  async function add() {
    if (busy) return;
    if (!chosen) {
      setErrors({ item: TEXTS.noItem });
      return;
    }
    const qty = parseQtyText(qtyText);
    // What the transfer holds of it by now no longer counts as usable.
    const held = lineOfItem(items, chosen)?.qty ?? 0;
    const problem = validateTransferQty(qty, held + (chosen.onHandOty ?? 0));
    setErrors(problem ? { qty: problem } : NO_ERRORS);
    if (problem || qty === null) return;
    const result = await addition
      .mutateAsync({
        transferBetweenWarehouseId: transfer.transferBetweenWarehouseId,
        ownerMarketSourceBaseItemId: chosen.ownerMarketSourceBaseItemId,
        partNumber: chosen.partNumber,
        seen: { qty: 0 },
        typed: { qty },
      })
      // The reason is told by a toast, and what was entered stays for another try.
      .catch(() => null);
    if (!result) return;
    if (result.accepted === 0) {
      showToast(TEXTS.nothingLeft, 'danger');
      return;
    }
    const notice = cappedNoticeOf(qty, result.accepted);
    if (notice) showToast(notice, 'warning');
    else sayDone(result, TEXTS.done);
    choose(null);
    setQtyText('');
  }

  return (
    <BottomSheet
      visible
      testID="sheet-transfer-add-item"
      title={TEXTS.title}
      busy={busy}
      onClose={onClose}
      footer={
        <>
          <AppButton
            testID="btn-transfer-add-item-submit"
            title={TEXTS.add}
            loading={busy}
            onPress={() => void add()}
          />
          <AppButton
            testID="btn-transfer-add-item-close"
            variant="secondary"
            title={TEXTS.close}
            disabled={busy}
            onPress={onClose}
          />
        </>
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
        value={chosenId}
        // It leaves the options as soon as the transfer holds it.
        valueLabel={chosen && (chosen.display || chosen.baseItemName || chosen.partNumber || undefined)}
        onChange={choose}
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
        ltr
        keyboardType="number-pad"
        returnKeyType="done"
        editable={!busy}
        value={qtyText}
        error={errors.qty}
        onChangeText={(text) => {
          // Separators and points stay, so that "12.5" is refused and never becomes 125.
          setQtyText(text.replace(/[^0-9۰-۹٠-٩.,٫٬/]/g, ''));
          setErrors({ item: errors.item });
        }}
        onSubmitEditing={() => void add()}
      />
    </BottomSheet>
  );
}

const Figure = ({ label, value }: { label: string; value: string }) => (
  <View style={styles.fill}>
    <AppText variant="caption" tone="muted">
      {label}
    </AppText>
    <AppText variant="heading5">{value}</AppText>
  </View>
);

const styles = StyleSheet.create({ row: { flexDirection: 'row' }, fill: { flex: 1, minWidth: 0 } });
