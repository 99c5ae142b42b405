/*
 * Collects ranges of invoice row numbers, each with a warehouse, and sends them as one bulk
 * allocation. The ranges live in the sheet's state as typed; each render derives from them the
 * rows that are drawn, checked and sent. Submitting checks every range first, then waits for the
 * mutation and closes the sheet on success. `RangeForm` holds no state and reports partial changes
 * upward.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useWarehouses } from '@/core/lookups/warehouses';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { digitsOnly } from '@/design/format/money';
import { showMistake } from '@/design/inputs/FieldError';
import { TextField } from '@/design/inputs/TextField';
import { FieldArea } from '@/design/layout/typedField';
import { MdiIcon } from '@/design/MdiIcon';
import { onlyOr, SelectField, type SelectFieldProps, type SelectOption } from '@/design/pickers/SelectField';
import { useTheme } from '@/design/theme';
import { InvoiceFormSheet } from './InvoiceFormSheet';
import { useBulkAllocate, useInvoiceLines } from './queries';
import type { BulkRow } from './records';
import { bulkAllocationBody, bulkRowErrors, EMPTY_BULK_ROW, warehouseOptionsOf } from './rules';

const TEXTS = {
  title: 'تخصیص گروهی کالا',
  hint: 'ردیف‌های هر بازه از انبار انتخاب‌شده تخصیص می‌گیرند.',
  from: 'از ردیف',
  to: 'تا ردیف',
  warehouse: 'انبار',
  chooseWarehouse: 'انتخاب انبار',
  addRange: 'افزودن بازه',
  submit: 'تخصیص',
} as const;

type BulkAllocationSheetProps = { orderHeaderId: string; onClose: () => void };

/** Allocates ranges of invoice rows, each from one warehouse. */
export function BulkAllocationSheet({ orderHeaderId, onClose }: BulkAllocationSheetProps) {
  // Starts with one blank range. The first range has no remove button, so the list cannot become
  // empty.
  const [typed, setTyped] = useState<readonly BulkRow[]>([EMPTY_BULK_ROW]);
  // Holds back the error texts until the first submit. It is not reset, so from then on the errors
  // follow the typing, and a newly added range shows its own at once.
  const [tried, setTried] = useState(false);
  const warehouses = useWarehouses({});
  const allocate = useBulkAllocate(orderHeaderId);
  const lines = useInvoiceLines(orderHeaderId).data?.rows ?? [];
  // Keeps the lines of the first render. Later loads change `lines` but not this state, and it is
  // this state that goes along with the mutation.
  const [seen] = useState(lines);

  const options = warehouseOptionsOf(warehouses.data);
  // The warehouse is resolved against the options at render time and not written back to `typed`.
  // Drawing, checking and sending must all use `rows`; edits and the `form` prop use `typed`.
  const rows = typed.map((row) => ({ ...row, warehouseId: onlyOr(row.warehouseId, options) }));

  // `tried` is set before anything can return, so a refused submit still reveals the errors.
  const submit = async () => {
    setTried(true);
    // Stops a second press from sending the same ranges again while the first request is running.
    if (allocate.isPending) return;
    // One faulty range holds back the whole submit: with three ranges and an error in the second,
    // nothing is sent.
    if (rows.some((row) => Object.keys(bulkRowErrors(row)).length)) return showMistake();
    try {
      // `mutateAsync` rejects on failure, which skips `onClose` and leaves the ranges in place for
      // another try.
      await allocate.mutateAsync({
        allocation: bulkAllocationBody(orderHeaderId, rows),
        lines: seen,
        warehouseNames: new Map(options.map(({ value, label }) => [value, label])),
      });
      onClose();
    } catch {
      // The sheet shows it, and keeps what was typed.
    }
  };

  // Ranges have no id, so place in the list is their identity. Removing the second of three moves
  // the third to index 1, and its heading changes from 3 to 2. A change is merged over the old
  // range, leaving its other fields alone.
  return (
    <InvoiceFormSheet
      testID="sheet-bulk-allocation"
      title={TEXTS.title}
      busy={allocate.isPending}
      form={typed}
      error={allocate.error}
      onClose={onClose}
      cancelTestID="btn-bulk-cancel"
      submit={{ testID: 'btn-bulk-allocate', title: TEXTS.submit, onPress: submit }}
    >
      <AppText variant="caption">{TEXTS.hint}</AppText>
      {rows.map((row, index) => (
        <RangeForm
          key={index}
          index={index}
          row={row}
          errors={tried ? bulkRowErrors(row) : {}}
          disabled={allocate.isPending}
          onChange={(change) =>
            setTyped(typed.map((old, place) => (place === index ? { ...old, ...change } : old)))
          }
          onRemove={() => setTyped(typed.filter((_, place) => place !== index))}
          warehouses={{ options, query: warehouses }}
        />
      ))}
      <AppButton
        testID="btn-bulk-add-range"
        variant="secondary"
        title={TEXTS.addRange}
        disabled={allocate.isPending}
        onPress={() => setTyped([...typed, EMPTY_BULK_ROW])}
      />
    </InvoiceFormSheet>
  );
}

type RangeFormProps = {
  index: number;
  row: BulkRow;
  /**
   * An empty object until the first submit, so each lookup by field name simply finds no error.
   */
  errors: ReturnType<typeof bulkRowErrors>;
  disabled: boolean;
  /**
   * Carries just the fields that changed; the parent merges them by index.
   */
  onChange: (change: Partial<BulkRow>) => void;
  onRemove: () => void;
  /**
   * The added type makes `options` a required array here, whatever `SelectFieldProps` allows.
   */
  warehouses: Pick<SelectFieldProps, 'options' | 'query'> & { options: SelectOption[] };
};

function RangeForm({ index, row, errors, disabled, onChange, onRemove, warehouses }: RangeFormProps) {
  const { color, radius, space } = useTheme();
  // People count from 1, the code from 0: index 1 is headed as range 2, while its test ids end in
  // 1.
  const place = toPersianDigits(index + 1);
  // A plain function, not a component: a component defined inside the render would be a new type
  // each time, and the input would remount and lose focus on every keystroke. The stored text
  // passes through `digitsOnly`, and Persian digits are put on for display.
  const rowNumberField = (field: 'fromRowNumber' | 'toRowNumber', label: string, testID: string) => (
    <View style={styles.half}>
      <TextField
        testID={`${testID}-${index}`}
        label={label}
        required
        keyboardType="number-pad"
        ltr
        editable={!disabled}
        value={toPersianDigits(row[field])}
        onChangeText={(text) => onChange({ [field]: digitsOnly(text) })}
        error={errors[field]}
      />
    </View>
  );
  return (
    <View
      style={{
        gap: space[3],
        padding: space[3],
        borderWidth: 1,
        borderRadius: radius.md,
        borderColor: color.borderSubtle,
      }}
    >
      <View style={styles.head}>
        <AppText variant="label">{`بازهٔ ${place}`}</AppText>
        {index > 0 && (
          <Pressable
            testID={`btn-bulk-remove-${index}`}
            accessibilityRole="button"
            accessibilityLabel={`حذف بازهٔ ${place}`}
            accessibilityState={{ disabled }}
            disabled={disabled}
            hitSlop={8}
            onPress={onRemove}
          >
            <MdiIcon name="trash-can-outline" size={20} color={color.statusDangerText} />
          </Pressable>
        )}
      </View>
      <FieldArea style={[styles.numbers, { gap: space[3] }]}>
        {rowNumberField('fromRowNumber', TEXTS.from, 'input-bulk-from')}
        {rowNumberField('toRowNumber', TEXTS.to, 'input-bulk-to')}
      </FieldArea>
      <SelectField
        {...warehouses}
        testID={`select-bulk-warehouse-${index}`}
        label={TEXTS.warehouse}
        required
        placeholder={TEXTS.chooseWarehouse}
        value={row.warehouseId}
        disabled={disabled}
        onChange={(warehouseId) => onChange({ warehouseId })}
        error={errors.warehouseId}
      />
    </View>
  );
}

/**
 * Top alignment keeps the two number inputs level when an error appears under one of them; equal
 * `flex` gives each half the width.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  numbers: { flexDirection: 'row', alignItems: 'flex-start' },
  half: { flex: 1, minWidth: 0 },
});
