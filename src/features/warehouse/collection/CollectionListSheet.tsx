import { router } from 'expo-router';
import { formatCode } from '@/design/format/money';
import { batchMemberIds } from '../requisitions/groups';
import type { RequisitionHeader } from '../requisitions/records';
import { type ActionGroup, ActionSheet } from '../sheets/ActionSheet';
import { type CollectionAction, CollectionSheets } from './CollectionSheets';
import { groupRoute, pickingRoute } from './paths';
import { useSettleRow, useShownRow } from './queries';

export type OpenCollectionSheet =
  { name: 'actions'; row: RequisitionHeader } | { name: 'change'; action: CollectionAction };

type CollectionListSheetProps = {
  sheet: OpenCollectionSheet;
  show: (sheet: OpenCollectionSheet | null) => void;
  /** All that waits to be collected. */
  rows: readonly RequisitionHeader[];
  onPrint: (ids: readonly string[]) => void;
};

/** The sheet that is open over the requisitions to collect. */
export function CollectionListSheet({ sheet, show, rows, onPrint }: CollectionListSheetProps) {
  const close = () => show(null);
  const settling = useSettleRow();
  const shownRow = useShownRow();
  if (sheet.name === 'change') return <CollectionSheets action={sheet.action} onClose={close} />;
  const { row } = sheet;

  async function ask(kind: CollectionAction['kind']) {
    show({ name: 'change', action: { kind, row, isWaiting: true } });
    // A toast tells what couldn't be stored.
    const isSettled = await settling.mutateAsync(row).then(
      () => true,
      () => false,
    );
    show(isSettled ? { name: 'change', action: { kind, row: shownRow(row) } } : null);
  }

  return (
    <ActionSheet
      testID="sheet-collection-actions"
      title={`درخواست ${formatCode(row.factorId)}`}
      groups={actionsOf(row, {
        rows,
        onPrint,
        onChange: (kind) => void ask(kind),
      })}
      onClose={close}
    />
  );
}

type Handlers = Pick<CollectionListSheetProps, 'rows' | 'onPrint'> & {
  onChange: (kind: CollectionAction['kind']) => void;
};

function actionsOf(row: RequisitionHeader, { rows, onPrint, onChange }: Handlers): ActionGroup[] {
  const batchId = row.collectionBatchId;
  return [
    {
      title: 'مشاهده',
      actions: [
        {
          key: 'items',
          label: 'اقلام درخواست',
          icon: 'format-list-bulleted',
          onPress: () => router.push(pickingRoute(row)),
        },
        ...(batchId
          ? [
              {
                key: 'batch',
                label: 'فرم جمع‌آوری تجمیعی',
                icon: 'layers-outline',
                onPress: () => router.push(groupRoute(batchMemberIds(rows, batchId))),
              } as const,
            ]
          : []),
      ],
    },
    {
      title: 'خروجی',
      actions: [
        {
          key: 'print',
          label: 'چاپ',
          icon: 'printer-outline',
          onPress: () => onPrint([row.requisitionHeaderId]),
        },
      ],
    },
    {
      title: 'عملیات',
      actions: [
        {
          key: 'accept',
          label: 'تائید جمع‌آوری',
          icon: 'check-decagram-outline',
          onPress: () => onChange('accept'),
        },
        {
          key: 'return',
          label: 'برگشت از جمع‌آوری',
          icon: 'undo-variant',
          danger: true,
          onPress: () => onChange('return'),
        },
      ],
    },
  ];
}
