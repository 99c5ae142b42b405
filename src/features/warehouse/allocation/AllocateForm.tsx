/*
 * Lets the user edit the slots of one item in a warehouse and save or delete its location. The
 * slots, the saving and the deletion live in `useAllocateForm`; this component draws them and
 * passes edits back. It keeps just one state of its own, whether the delete sheet is open. Both
 * the form and the delete sheet are given `leave`, which goes back only while this screen is still
 * in front.
 */
import { useState } from 'react';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { formatCode } from '@/design/format/money';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetActions } from '@/design/sheets/SheetActions';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useIsStillInFront } from '@/frame/navigation/inFront';
import { SummaryCard } from '../SummaryCard';
import { DeleteLocationSheet } from './DeleteLocationSheet';
import { LocationTable } from './LocationTable';
import { hasLocation, statusBadgeOf } from './location';
import type { StoredItem } from './records';
import { SlotRow } from './SlotRow';
import { useAllocateForm } from './useAllocateForm';

const TEXTS = {
  name: 'نام کالا',
  warehouse: 'انبار',
  slots: 'جایگاه‌های کالا در انبار',
  add: 'افزودن جایگاه',
  save: 'ذخیره',
  delete: 'حذف آدرس',
  cancel: 'انصراف',
  changedMeanwhile: 'آدرس این کالا در این فاصله تغییر کرده است. با ذخیره، آدرس شما جای آن را می‌گیرد.',
} as const;

type AllocateFormProps = { item: StoredItem; onBack: () => void };

/**
 * If the location has changed meanwhile, the stored one is shown next to the warning, so the user
 * can compare it with the slots being edited. Rows are keyed by `slot.key` and numbered by
 * position: after the second of three is removed, the third becomes number 2 and keeps its own
 * row. Deletion is offered only when the item has both a `warehouseOmsbiId` and a location.
 */
export function AllocateForm({ item, onBack }: AllocateFormProps) {
  const isStillInFront = useIsStillInFront();
  const leave = () => {
    // A save or deletion may end after the user has moved on. Going back without this check would
    // then close whichever screen is in front by that time. Cancel calls `onBack` directly, since
    // it is pressed on this very screen.
    if (isStillInFront()) onBack();
  };
  const form = useAllocateForm(item, leave);
  // Concerns the sheet alone. The deletion belongs to the form, so closing the sheet does not
  // discard its state.
  const [isDeleting, setDeleting] = useState(false);
  // One flag disables the buttons and is passed to the slot rows, so the slots cannot be edited
  // while the form is busy.
  const { busy } = form;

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
      {form.hasChangedMeanwhile && (
        <>
          <InlineMessage testID="allocate-item-changed" tone="warning" text={TEXTS.changedMeanwhile} />
          <LocationTable location={item.omsbiLocation} />
        </>
      )}
      <AppText variant="label">{TEXTS.slots}</AppText>
      {form.slots.map((slot, index) => (
        <SlotRow
          key={slot.key}
          slot={slot}
          ordinal={index + 1}
          busy={busy}
          removable={form.isRemovable(slot)}
          onChange={(part, text) => form.edit({ ...slot, [part]: text })}
          onRemove={() => form.remove(slot)}
        />
      ))}
      <AppButton
        testID="btn-allocate-add-slot"
        variant="secondary"
        title={TEXTS.add}
        icon={(color) => <MdiIcon name="plus" size={20} color={color} />}
        disabled={busy}
        onPress={form.add}
      />
      {form.problem && <InlineMessage testID="allocate-item-problem" tone="danger" text={form.problem} />}
      <SheetActions
        primary={{
          testID: 'btn-allocate-save',
          title: TEXTS.save,
          loading: form.isSaving,
          disabled: busy,
          // The handler does not wait for the promise; progress is drawn from `form.isSaving`.
          onPress: () => void form.save(),
        }}
        secondary={{
          testID: 'btn-allocate-cancel',
          title: TEXTS.cancel,
          disabled: busy,
          onPress: onBack,
        }}
      />
      {!!item.warehouseOmsbiId && hasLocation(item) && (
        <AppButton
          testID="btn-allocate-delete"
          variant="danger"
          title={TEXTS.delete}
          disabled={busy}
          onPress={() => setDeleting(true)}
        />
      )}
      <SheetHolder sheet={isDeleting}>
        {() => (
          <DeleteLocationSheet
            testID="sheet-allocate-item-delete"
            item={item}
            deletion={form.deletion}
            onClose={() => setDeleting(false)}
            onDone={leave}
          />
        )}
      </SheetHolder>
    </>
  );
}
