/*
 * Builds the row of buttons below the lines of a group from the state of useGroupPicking.
 * Accepting and dissolving only open a sheet through show, while printing and saving a batch act
 * at once. All the buttons are disabled while the group is busy, and accepting also needs a
 * complete picking.
 */
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppButton } from '@/design/feedback/AppButton';
import { PickActions } from '../picking/PickActions';
import type { OpenGroupSheet } from './GroupSheet';
import type { GroupPickingState } from './useGroupPicking';

/**
 * The number on the accept button counts requisitions, not merged lines: 3 requisitions sharing 10
 * lines show ۳.
 */
const TEXTS = {
  accept: (count: number) => `تائید جمع‌آوری (${toPersianDigits(count)})`,
  print: 'چاپ',
  save: 'ثبت دسته',
  dissolve: 'جداکردن دسته',
} as const;

type GroupActionsProps = { group: GroupPickingState; show: (sheet: OpenGroupSheet) => void };

/** Confirms and prints the requisitions of a group together, and makes a batch of them or takes it apart. */
export function GroupActions({ group, show }: GroupActionsProps) {
  // The accept sheet is opened from the callback handed to onceWritten, and the button shows its
  // spinner during isWaiting as well as during the confirmation itself. Of the two batch buttons
  // at most one appears: with a batchId it is dissolve, even for a single member, and without one
  // it is save, which needs at least two members. With hasNoBatches set, neither is drawn.
  const { members, picking, writes, isBusy, isWaiting, onceWritten } = group;
  return (
    <PickActions
      testID="group-actions"
      picking={picking}
      accept={
        <AppButton
          testID="btn-group-accept"
          title={TEXTS.accept(members.length)}
          loading={writes.isConfirming || isWaiting}
          disabled={isBusy || !picking.isComplete}
          onPress={() => onceWritten(() => show({ name: 'accept' }))}
        />
      }
    >
      <View style={{ flex: 1 }}>
        <AppButton
          testID="btn-group-print"
          variant="secondary"
          title={TEXTS.print}
          loading={group.isPrinting}
          disabled={isBusy}
          onPress={group.print}
        />
      </View>
      {!writes.hasNoBatches && (writes.batchId || members.length > 1) && (
        <View style={{ flex: 1 }}>
          {writes.batchId ? (
            <AppButton
              testID="btn-group-dissolve"
              variant="secondary"
              title={TEXTS.dissolve}
              loading={writes.isDissolving}
              disabled={isBusy}
              onPress={() => show({ name: 'dissolve' })}
            />
          ) : (
            <AppButton
              testID="btn-group-save"
              variant="secondary"
              title={TEXTS.save}
              loading={writes.isSaving}
              disabled={isBusy}
              onPress={() => void writes.save()}
            />
          )}
        </View>
      )}
    </PickActions>
  );
}
