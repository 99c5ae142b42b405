/*
 * Changes whether a member is a supervisor of the warehouse. The checkbox edits a local copy, and
 * saving merges the edit into the whole member and sends it. The sheet closes only when the write
 * gives back a result.
 */
import { useState } from 'react';
import { useEdit } from '@/core/writes/useEdit';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { CheckRow } from '@/design/sheets/CheckRow';
import { SheetActions } from '@/design/sheets/SheetActions';
import { useUpdateMemberRole } from './queries';
import type { WarehouseMember } from './records';

const TEXTS = {
  title: (user: string, warehouse: string) => `ویرایش نقش کاربر ${user} از ${warehouse}`,
  isSupervisor: 'آیا کاربر سرپرست انبار می‌باشد؟',
  save: 'ویرایش',
  cancel: 'انصراف',
} as const;

type RoleSheetProps = {
  member: WarehouseMember;
  /** Stands in where the member does not name the warehouse. */
  warehouseName: string;
  onClose: () => void;
};

export function RoleSheet({ member, warehouseName, onClose }: RoleSheetProps) {
  const change = useUpdateMemberRole(member.warehouseId);
  // Seeded from the member once, when the sheet mounts; a missing flag counts as not a supervisor.
  const [isSupervisor, setSupervisor] = useState(!!member.isSupervisor);
  // Gets the stored value first and the current one second, both under the field name of the
  // member, so that the result can be spread over it in save.
  const edit = useEdit({ isSupervisor: !!member.isSupervisor }, { isSupervisor });
  const busy = change.isPending;

  async function save() {
    // A toast tells of a failure, and the sheet stays for another try.
    if (await change.mutateAsync({ ...member, ...edit }).catch(() => null)) onClose();
  }

  return (
    <BottomSheet
      visible
      testID="sheet-member-role"
      title={TEXTS.title(member.ownerUserName ?? '', member.warehouseName || warehouseName)}
      busy={busy}
      onClose={onClose}
      footer={
        <SheetActions
          primary={{
            testID: 'btn-member-role-save',
            title: TEXTS.save,
            loading: busy,
            onPress: () => void save(),
          }}
          secondary={{
            testID: 'btn-member-role-cancel',
            title: TEXTS.cancel,
            disabled: busy,
            onPress: onClose,
          }}
        />
      }
    >
      <CheckRow
        testID="check-member-supervisor"
        label={TEXTS.isSupervisor}
        checked={isSupervisor}
        onChange={(checked) => {
          // The row is not told that a write is running, so the check here keeps the box from
          // changing under it.
          if (!busy) setSupervisor(checked);
        }}
      />
    </BottomSheet>
  );
}
