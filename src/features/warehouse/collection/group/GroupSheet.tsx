import { ReasonSheet } from '@/design/sheets/ReasonSheet';
import type { RequisitionHeader } from '../../requisitions/records';
import { OriginsSheet } from './OriginsSheet';
import type { MergedCollectionLine } from './rules';
import type { useGroupWrites } from './useGroupWrites';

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

export type OpenGroupSheet = { name: 'accept' | 'dissolve' } | { name: 'origins'; key: string };

type GroupSheetProps = {
  sheet: OpenGroupSheet;
  close: () => void;
  writes: ReturnType<typeof useGroupWrites>;
  isBusy: boolean;
  lines: readonly MergedCollectionLine[];
  members: readonly RequisitionHeader[];
  quantities: {
    queue: string;
    isBusy: (requisitionDetailId: string) => boolean;
    onEdit: (requisitionDetailId: string, qty: number, seen: number) => Promise<number>;
  };
};

/** The sheet that is open over a group. */
export function GroupSheet({ sheet, close, writes, isBusy, lines, members, quantities }: GroupSheetProps) {
  switch (sheet.name) {
    case 'accept':
      return (
        <ReasonSheet
          testID="sheet-group-accept"
          title={TEXTS.accept.title}
          message={writes.batchId && !writes.hasNoBatches ? TEXTS.accept.batch : TEXTS.accept.each}
          confirmLabel={TEXTS.accept.confirm}
          busy={isBusy}
          onConfirm={() => {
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
      const line = lines.find(({ key }) => key === sheet.key);
      if (!line) return null;
      return (
        <OriginsSheet
          line={line}
          customerOf={(id) => members.find((row) => row.requisitionHeaderId === id)?.detailOwnerBusinessName}
          {...quantities}
          onClose={close}
        />
      );
    }
  }
}
