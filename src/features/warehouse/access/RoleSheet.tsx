import { useState } from 'react';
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
  const [seen] = useState({ isSupervisor: !!member.isSupervisor });
  const [isSupervisor, setSupervisor] = useState(seen.isSupervisor);
  const busy = change.isPending;

  async function save() {
    const { warehouseId, warehouseOwnerUserId } = member;
    const input = { warehouseId, warehouseOwnerUserId, seen, typed: { isSupervisor } };
    // A toast tells of a failure, and the sheet stays for another try.
    if (await change.mutateAsync(input).catch(() => null)) onClose();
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
          if (!busy) setSupervisor(checked);
        }}
      />
    </BottomSheet>
  );
}
