import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { sayDone } from '@/design/feedback/sayDone';
import { formatCode } from '@/design/format/money';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { SummaryCard } from '../SummaryCard';
import { DeleteLocationSheet } from './DeleteLocationSheet';
import { LocationTable } from './LocationTable';
import {
  canAddSlot,
  checkSave,
  emptySlot,
  hasLocation,
  isFilledSlot,
  parseLocation,
  plainLocation,
  statusBadgeOf,
  withoutSlot,
} from './location';
import { useDeleteAllocate, useSaveAllocate } from './queries';
import type { StorageSlot, StoredItem } from './records';
import { SlotRow } from './SlotRow';

const TEXTS = {
  name: 'نام کالا',
  warehouse: 'انبار',
  slots: 'جایگاه‌های کالا در انبار',
  add: 'افزودن جایگاه',
  fillFirst: 'ابتدا جایگاه‌های خالی را پر کنید.',
  save: 'ذخیره',
  saved: 'آدرس کالا ذخیره شد.',
  delete: 'حذف آدرس',
  cancel: 'انصراف',
  changedMeanwhile: 'آدرس این کالا در این فاصله تغییر کرده است. با ذخیره، آدرس شما جای آن را می‌گیرد.',
} as const;

type Form = { stored: string; slots: StorageSlot[]; isTouched: boolean };
const storedOf = ({ omsbiLocation }: StoredItem) => omsbiLocation ?? '';
const formOf = (item: StoredItem): Form => ({
  stored: storedOf(item),
  slots: parseLocation(item.omsbiLocation),
  isTouched: false,
});

type LocationFormProps = { item: StoredItem; onBack: () => void };

export function AllocateForm({ item, onBack }: LocationFormProps) {
  const [form, setForm] = useState(() => formOf(item));
  const [message, setMessage] = useState<string | null>(null);
  const [isDeleting, setDeleting] = useState(false);
  const saving = useSaveAllocate();
  const deletion = useDeleteAllocate();
  const isStillInFront = useIsStillInFront();
  const busy = saving.isPending || deletion.isPending;

  const isOutdated = form.stored !== storedOf(item);
  // What was typed stays, whatever the server holds by now.
  if (isOutdated && !form.isTouched) setForm(formOf(item));
  const { slots } = form;

  function change(next: StorageSlot[]) {
    setForm({ ...form, slots: next, isTouched: true });
    setMessage(null);
  }

  const leave = () => {
    if (isStillInFront()) onBack();
  };

  async function save() {
    if (busy) return;
    // A try that failed may have arrived: then even the address that is shown has to be saved again.
    const check = checkSave(slots, saving.isError ? null : item.omsbiLocation);
    if ('problem' in check) return setMessage(check.problem);
    setMessage(null);
    // The reason of a failure is told by a toast, and the form stays for another try.
    const result = await saving
      .mutateAsync({
        ...item,
        seen: { address: plainLocation(item.omsbiLocation) },
        typed: check,
      })
      .catch(() => null);
    if (!result) return;
    sayDone(result, TEXTS.saved);
    leave();
  }

  return (
    <>
      <SummaryCard
        testID="allocate-item-summary"
        title={formatCode(item.partNumber)}
        badges={[statusBadgeOf(item)]}
        rows={[
          { label: TEXTS.name, value: item.ownerMarketSourceBaseItemName },
          { label: TEXTS.warehouse, value: item.warehouseName },
        ]}
      />
      {isOutdated && form.isTouched && !busy && !saving.isSuccess && !deletion.isSuccess && (
        <>
          <InlineMessage testID="allocate-item-changed" tone="warning" text={TEXTS.changedMeanwhile} />
          <LocationTable location={item.omsbiLocation} />
        </>
      )}
      <AppText variant="label">{TEXTS.slots}</AppText>
      {slots.map((slot, index) => (
        <SlotRow
          key={slot.key}
          slot={slot}
          ordinal={index + 1}
          busy={busy}
          removable={slots.length > 1 || isFilledSlot(slot)}
          onChange={(part, text) =>
            change(slots.map((other) => (other.key === slot.key ? { ...other, [part]: text } : other)))
          }
          onRemove={() => change(withoutSlot(slots, slot.key))}
        />
      ))}
      <AppButton
        testID="btn-allocate-add-slot"
        variant="secondary"
        title={TEXTS.add}
        icon={(color) => <MdiIcon name="plus" size={20} color={color} />}
        disabled={busy}
        onPress={() => {
          if (canAddSlot(slots)) change([...slots, emptySlot()]);
          else setMessage(TEXTS.fillFirst);
        }}
      />
      {message && <InlineMessage testID="allocate-item-problem" tone="danger" text={message} />}
      <AppButton
        testID="btn-allocate-save"
        title={TEXTS.save}
        loading={saving.isPending}
        disabled={busy}
        onPress={() => void save()}
      />
      {!!item.warehouseOmsbiId && hasLocation(item) && (
        <AppButton
          testID="btn-allocate-delete"
          variant="secondary"
          title={TEXTS.delete}
          disabled={busy}
          onPress={() => setDeleting(true)}
        />
      )}
      <AppButton
        testID="btn-allocate-cancel"
        variant="secondary"
        title={TEXTS.cancel}
        disabled={busy}
        onPress={onBack}
      />
      <SheetHolder sheet={isDeleting}>
        {() => (
          <DeleteLocationSheet
            testID="sheet-allocate-item-delete"
            item={item}
            deletion={deletion}
            onClose={() => setDeleting(false)}
            onDone={leave}
          />
        )}
      </SheetHolder>
    </>
  );
}
