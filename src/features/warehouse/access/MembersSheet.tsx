/*
 * Chooses which sheet stands over the member list from a single value held by the caller. Moving
 * on from the actions to the role or removal sheet replaces that value through show, so two of
 * them are never open together, and closing sets it to null. The removal sheet at the end does its
 * own write, reports it and then closes.
 */
import { sayDone } from '@/design/feedback/sayDone';
import { ConfirmSheet } from '@/design/sheets/ConfirmSheet';
import { ActionSheet } from '../sheets/ActionSheet';
import { AddMembersSheet } from './AddMembersSheet';
import { useRemoveMember } from './queries';
import { RoleSheet } from './RoleSheet';
import type { WarehouseMember } from './records';

const TEXTS = {
  member: 'عضو انبار',
  removeTitle: 'هشدار',
  removeMessage: 'آیا از حذف عنوان انتخاب شده اطمینان دارید؟',
  confirm: 'تایید',
  removed: 'عضو از انبار حذف شد.',
} as const;

/**
 * Adding concerns nobody in particular, so only the other sheets carry a member.
 */
export type OpenMembersSheet =
  { name: 'add' } | { name: 'actions' | 'role' | 'remove'; member: WarehouseMember };

type MembersSheetProps = {
  sheet: OpenMembersSheet;
  show: (sheet: OpenMembersSheet | null) => void;
  warehouseId: string;
  warehouseName: string;
};

/** The sheet that is open over the members of a warehouse. A failed write leaves it open. */
export function MembersSheet({ sheet, show, warehouseId, warehouseName }: MembersSheetProps) {
  const close = () => show(null);
  if (sheet.name === 'add') {
    return <AddMembersSheet warehouseId={warehouseId} warehouseName={warehouseName} onClose={close} />;
  }

  // Reading the member is possible only after the add case has returned, because that narrows the
  // union to the variants that have one.
  const { member } = sheet;
  if (sheet.name === 'role') {
    return <RoleSheet member={member} warehouseName={warehouseName} onClose={close} />;
  }
  if (sheet.name === 'actions') {
    return (
      <ActionSheet
        testID="sheet-member-actions"
        title={member.ownerUserName || TEXTS.member}
        groups={[
          {
            title: 'عملیات',
            actions: [
              {
                key: 'edit',
                label: 'ویرایش نقش',
                icon: 'account-edit-outline',
                // Replaces the actions sheet and passes the same member on, with no closing step
                // in between.
                onPress: () => show({ name: 'role', member }),
              },
            ],
          },
          {
            title: 'حذف',
            actions: [
              {
                key: 'remove',
                label: 'حذف',
                icon: 'trash-can-outline',
                danger: true,
                onPress: () => show({ name: 'remove', member }),
              },
            ],
          },
        ]}
        onClose={close}
      />
    );
  }

  // Only the remove case is left here; a new name in the union needs its own branch above, or it
  // would end in the removal question.
  return <RemoveMemberSheet member={member} onClose={close} />;
}

function RemoveMemberSheet({ member, onClose }: { member: WarehouseMember; onClose: () => void }) {
  const removal = useRemoveMember(member.warehouseId);

  async function remove() {
    // A rejection leaves the function here, so neither the message nor the closing below runs, and
    // it passes on to whoever awaits onConfirm.
    const result = await removal.mutateAsync(member);
    sayDone(result, TEXTS.removed);
    onClose();
  }

  return (
    <ConfirmSheet
      testID="sheet-member-remove"
      title={TEXTS.removeTitle}
      message={TEXTS.removeMessage}
      confirmLabel={TEXTS.confirm}
      onConfirm={remove}
      onClose={onClose}
    />
  );
}
