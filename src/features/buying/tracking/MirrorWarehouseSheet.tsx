/*
 * Lets the buyer choose a receiving warehouse for a request that has none, and saves it. The
 * choices come from one query and the save runs through one mutation, whose pending and error
 * states drive the buttons, the field and the message. A failed save leaves the sheet open with
 * its error; a successful one shows a toast and hands over to onDone.
 */
import { useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { shownText } from '@/core/writes/failures';
import { AppText } from '@/design/AppText';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toast';
import { onlyOr, SelectField } from '@/design/pickers/SelectField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { SheetActions } from '@/design/sheets/SheetActions';
import { MIRROR_WAREHOUSE_FALLBACK_ERROR } from './actions';
import { useMirrorWarehouseChoices, useSetMirrorWarehouse } from './queries';

const TEXTS = {
  title: 'انتخاب انبار دریافت',
  // Without a number the sentence speaks of "this request" instead.
  intro: (number: string) =>
    `${number ? `درخواست ${number}` : 'این درخواست'} انبار دریافت ندارد؛ تا انتخاب انبار، اقلام چاپ نمی‌شوند.`,
  warehouse: 'انبار دریافت',
  choose: 'انتخاب انبار',
  required: 'انبار دریافت را انتخاب کنید.',
  done: 'انبار دریافت ثبت شد.',
  save: 'ثبت',
  cancel: 'انصراف',
} as const;

type MirrorWarehouseSheetProps = {
  orderHeaderId: string;
  poNo?: string | number | null;
  confirmLabel?: string;
  onClose: () => void;
  /**
   * Called only after a successful save. onClose isn't called then, so the parent has to take the
   * sheet away here too.
   */
  onDone: () => void;
};

/** Asks for the buyer's warehouse that takes in the goods of a request. */
export function MirrorWarehouseSheet({
  orderHeaderId,
  poNo,
  confirmLabel = TEXTS.save,
  onClose,
  onDone,
}: MirrorWarehouseSheetProps) {
  const [picked, setPicked] = useState<string | null>(null);
  // Holds back the "required" error until the buyer has picked something or tried to save.
  const [touched, setTouched] = useState(false);
  const choices = useMirrorWarehouseChoices();
  const save = useSetMirrorWarehouse();

  const options = choices.data ?? [];
  // Worked out again at each render from the pick and the choices loaded so far. The field, the
  // required check and submit use this value, not the raw pick.
  const warehouseId = onlyOr(picked, options);

  const submit = async () => {
    // Set before the check, so that a press without a warehouse shows the error instead of doing
    // nothing.
    setTouched(true);
    if (!warehouseId) return;
    try {
      // mutateAsync rejects when the save fails, and the return in the catch then keeps the toast
      // and onDone from running. The null in seen states that the buyer saw a request without a
      // warehouse.
      await save.mutateAsync({
        orderHeaderId,
        choices: options,
        seen: { warehouseId: null },
        typed: { warehouseId },
      });
    } catch {
      // The sheet shows the mutation's error.
      return;
    }
    showToast(TEXTS.done, 'success');
    onDone();
  };

  return (
    <BottomSheet
      visible
      testID="sheet-mirror-warehouse"
      title={TEXTS.title}
      busy={save.isPending}
      onClose={onClose}
      footer={
        <SheetActions
          secondary={{
            testID: 'btn-mirror-warehouse-cancel',
            title: TEXTS.cancel,
            disabled: save.isPending,
            onPress: onClose,
          }}
          primary={{
            testID: 'btn-mirror-warehouse-save',
            title: confirmLabel,
            loading: save.isPending,
            onPress: submit,
          }}
        />
      }
    >
      <AppText tone="secondary">{TEXTS.intro(toPersianDigits(poNo ?? ''))}</AppText>
      <SelectField
        testID="mirror-warehouse-select"
        label={TEXTS.warehouse}
        placeholder={TEXTS.choose}
        required
        options={options}
        value={warehouseId}
        loading={choices.isFetching && !choices.data}
        failed={choices.isError}
        onRetry={() => choices.refetch()}
        error={touched && !warehouseId ? TEXTS.required : undefined}
        // Another choice forgets the state of the last save, which must not happen while one runs.
        disabled={save.isPending}
        onChange={(value) => {
          setPicked(value);
          setTouched(true);
          // Clears the error of the last save, which belonged to the earlier choice.
          save.reset();
        }}
      />
      {save.isError && (
        <InlineMessage
          tone="danger"
          text={shownText(save.error, MIRROR_WAREHOUSE_FALLBACK_ERROR) || MIRROR_WAREHOUSE_FALLBACK_ERROR}
        />
      )}
    </BottomSheet>
  );
}
