/*
 * Draws the one sheet that is open over a group, chosen by the name in the sheet value. The accept
 * and dissolve sheets close first and then start the matching write from the group's state. The
 * origins sheet starts no write here; it is given the merged line that its key finds.
 */
import { ReasonSheet } from '@/design/sheets/ReasonSheet';
import { OriginsSheet } from './OriginsSheet';
import type { GroupPickingState } from './useGroupPicking';

const TEXTS = {
  accept: {
    title: 'تائید جمع‌آوری تجمیعی',
    batch: 'همهٔ درخواست‌های دسته با هم تائید می‌شوند. اگر یکی نشد، هیچ‌کدام تغییر نمی‌کند.',
    each: 'هر درخواست جداگانه تائید می‌شود. اگر یکی نشد، بقیه تائید می‌مانند.',
    confirm: 'تائید',
  },
  dissolve: {
    title: 'جداکردن دسته',
    message: 'درخواست‌ها از دسته جدا می‌شوند و هر کدام جداگانه در «جمع آوری» می‌مانند.',
    confirm: 'جداکردن',
  },
} as const;

/**
 * Only origins carries a key, that of a merged line. The line is looked up again at each render,
 * because the lines are merged anew whenever the group renders.
 */
export type OpenGroupSheet = { name: 'accept' | 'dissolve' } | { name: 'origins'; key: string };

type GroupSheetProps = { sheet: OpenGroupSheet; close: () => void; group: GroupPickingState };

/** The sheet that is open over a group. */
export function GroupSheet({ sheet, close, group }: GroupSheetProps) {
  const { writes, isBusy } = group;
  switch (sheet.name) {
    // The message follows the path that confirm() will take: with a batch and a server that knows
    // batches it is all or nothing, otherwise each requisition stands by itself.
    case 'accept':
      return (
        <ReasonSheet
          testID="sheet-group-accept"
          title={TEXTS.accept.title}
          message={writes.batchId && !writes.hasNoBatches ? TEXTS.accept.batch : TEXTS.accept.each}
          confirmLabel={TEXTS.accept.confirm}
          busy={isBusy}
          onConfirm={() => {
            // Closed before the write starts: the outcome is told by toasts and by the group's
            // problems, not by this sheet.
            close();
            void writes.confirm();
          }}
          onClose={close}
        />
      );
    case 'dissolve':
      return (
        <ReasonSheet
          testID="sheet-group-dissolve"
          title={TEXTS.dissolve.title}
          message={TEXTS.dissolve.message}
          confirmLabel={TEXTS.dissolve.confirm}
          busy={isBusy}
          onConfirm={() => {
            close();
            void writes.dissolve();
          }}
          onClose={close}
        />
      );
    case 'origins': {
      // It goes once nobody asks for these goods any more.
      const line = group.lines.find(({ key }) => key === sheet.key);
      if (!line) return null;
      return (
        <OriginsSheet
          line={line}
          members={group.members}
          quantityOf={group.quantityOf}
          isLocked={group.isRestoring}
          onClose={close}
        />
      );
    }
  }
}
