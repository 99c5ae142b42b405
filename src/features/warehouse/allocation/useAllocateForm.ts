import { useState } from 'react';
import { sayDone } from '@/design/feedback/sayDone';
import { showMistake } from '@/design/inputs/FieldError';
import {
  canAddSlot,
  checkSave,
  emptySlot,
  formatLocation,
  isFilledSlot,
  parseLocation,
  plainLocation,
  withoutSlot,
} from './location';
import { useDeleteAllocate, useSaveAllocate } from './queries';
import type { StorageSlot, StoredItem } from './records';

const TEXTS = {
  fillFirst: 'ابتدا جایگاه‌های خالی را پر کنید.',
  saved: 'آدرس کالا ذخیره شد.',
} as const;

/** Touched once its address was another than the stored one, also when that is typed back. */
type Form = { stored: string; slots: StorageSlot[]; isTouched: boolean };

const storedOf = ({ omsbiLocation }: StoredItem) => omsbiLocation ?? '';

const formOf = (item: StoredItem): Form => ({
  stored: storedOf(item),
  slots: parseLocation(item.omsbiLocation),
  isTouched: false,
});

/** The places of an item as they are being edited, and the ways to store them. */
export function useAllocateForm(item: StoredItem, onSaved: () => void) {
  const [form, setForm] = useState(() => formOf(item));
  const [problem, setProblem] = useState<string | null>(null);
  const saving = useSaveAllocate();
  const deletion = useDeleteAllocate();
  const busy = saving.isPending || deletion.isPending;
  const isOutdated = form.stored !== storedOf(item);
  // What was typed stays, whatever the server holds by now.
  if (isOutdated && !form.isTouched) setForm(formOf(item));
  const { slots } = form;

  function change(next: StorageSlot[]) {
    const isTouched = form.isTouched || formatLocation(next) !== plainLocation(form.stored);
    setForm({ ...form, slots: next, isTouched });
    setProblem(null);
  }

  return {
    slots,
    problem,
    busy,
    isSaving: saving.isPending,
    deletion,
    /** Somebody else has stored other places since. */
    hasChangedMeanwhile: isOutdated && form.isTouched && !busy && !saving.isSuccess && !deletion.isSuccess,
    isRemovable: (slot: StorageSlot) => slots.length > 1 || isFilledSlot(slot),
    edit: (slot: StorageSlot) => change(slots.map((other) => (other.key === slot.key ? slot : other))),
    remove: ({ key }: StorageSlot) => change(withoutSlot(slots, key)),
    add() {
      if (canAddSlot(slots)) change([...slots, emptySlot()]);
      else setProblem(TEXTS.fillFirst);
    },
    async save() {
      if (busy) return;
      const check = checkSave(slots, form.isTouched ? null : form.stored);
      if ('problem' in check) {
        setProblem(check.problem);
        return showMistake();
      }
      setProblem(null);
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
      onSaved();
    },
  };
}
