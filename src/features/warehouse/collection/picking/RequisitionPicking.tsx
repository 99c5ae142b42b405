import { memo } from 'react';
import { View } from 'react-native';
import type { ShownField } from '@/core/writes/useField';
import { AppButton } from '@/design/feedback/AppButton';
import { formatCode } from '@/design/format/money';
import { isolated } from '@/design/format/texts';
import { factsOf } from '../../requisitions/facts';
import { CollectionWarehouseChips } from '../../requisitions/lines/CollectionWarehouses';
import type { CountedLine } from '../../requisitions/lines/lineQuantity';
import { reducedItemRows } from '../../requisitions/quantities';
import { useRequisitionItems, useRounds } from '../../requisitions/queries';
import type { RequisitionDetail, RequisitionHeader } from '../../requisitions/records';
import { isWarehouseTransfer, placeNameOf } from '../../requisitions/rules';
import { type Fold, SummaryCard } from '../../SummaryCard';
import type { CollectionAction } from '../CollectionSheets';
import { PickActions } from './PickActions';
import { PickFilter } from './PickFilter';
import { PickItemCard } from './PickItemCard';
import { PickingLayout } from './PickingLayout';
import { RestoreRow } from './RestoreRow';
import { pickedQuantityOf } from './rules';
import { pickedKey } from './storedTicks';
import { useCollecting } from './useCollecting';

const TEXTS = {
  heading: 'اقلام سفارش',
  editable: 'در انتقال بین انبار، تعداد جمع‌آوری‌شده تا سقف تعداد درخواست قابل تغییر است.',
  failed: 'دریافت اقلام درخواست با خطا مواجه شد.',
  none: 'کالایی برای جمع‌آوری در این درخواست نیست.',
  accept: 'تائید جمع‌آوری',
  print: 'چاپ',
  return: 'برگشت از جمع‌آوری',
} as const;

const NO_LINES: RequisitionDetail[] = [];

type RequisitionPickingProps = {
  row: RequisitionHeader;
  /** Asks before the requisition moves on or back. */
  onChange: (kind: CollectionAction['kind'], picked: CollectionAction['picked']) => void;
};

/** The goods of one requisition, line by line. */
export function RequisitionPicking({ row, onChange }: RequisitionPickingProps) {
  const { requisitionHeaderId: id } = row;
  const items = useRequisitionItems(id, row.fromWarehouseId ?? null);
  const lines = items.data ?? NO_LINES;
  const [round] = useRounds([row]);
  const collecting = useCollecting({
    requisitions: [row],
    lines: items.data?.map((line) => ({
      ...line,
      parts: { [line.requisitionDetailId]: pickedQuantityOf(line, round) },
    })),
    storageKey: pickedKey(id),
  });
  const { picking, isTransfer } = collecting;
  return (
    <PickingLayout
      name="collection"
      testID="screen-collection-detail"
      picking={picking}
      query={items}
      summary={(fold) => <RequisitionSummary row={row} fold={fold} />}
      heading={TEXTS.heading}
      top={
        <>
          {lines.length > 0 && <PickFilter name="collection" picking={picking} />}
          {isTransfer && (
            <RestoreRow
              testID="btn-collection-restore"
              note={TEXTS.editable}
              restoring={collecting.isRestoring}
              disabled={collecting.isBusy || !reducedItemRows(lines).length}
              onPress={collecting.restore}
            />
          )}
        </>
      }
      lines={lines}
      keyOf={(line) => line.requisitionDetailId}
      renderLine={(line) => (
        <RequisitionLine
          key={line.requisitionDetailId}
          row={row}
          line={line}
          index={lines.indexOf(line)}
          picked={picking.ticked.has(line.requisitionDetailId)}
          onToggle={picking.toggle}
          quantityOf={isTransfer ? collecting.quantityOf : undefined}
          isLocked={collecting.isRestoring}
        />
      )}
      failed={TEXTS.failed}
      none={TEXTS.none}
      footer={<RequisitionActions collecting={collecting} onChange={onChange} />}
    />
  );
}

type RequisitionActionsProps = Pick<RequisitionPickingProps, 'onChange'> & {
  collecting: ReturnType<typeof useCollecting>;
};

function RequisitionActions({ collecting, onChange }: RequisitionActionsProps) {
  const { picking, isRestoring, isWaiting, isBusy, onceWritten } = collecting;
  return (
    <PickActions
      testID="collection-actions"
      picking={picking}
      accept={
        <AppButton
          testID="btn-collection-accept"
          title={TEXTS.accept}
          loading={isWaiting}
          disabled={isRestoring || !picking.isComplete}
          onPress={() => onceWritten(() => onChange('accept', picking.gathered))}
        />
      }
    >
      <View style={{ flex: 1 }}>
        <AppButton
          testID="btn-collection-print"
          variant="secondary"
          title={TEXTS.print}
          loading={collecting.isPrinting}
          onPress={collecting.print}
        />
      </View>
      <View style={{ flex: 1 }}>
        <AppButton
          testID="btn-collection-return"
          variant="secondary"
          title={TEXTS.return}
          disabled={isBusy}
          onPress={() => onceWritten(() => onChange('return', undefined))}
        />
      </View>
    </PickActions>
  );
}

type RequisitionLineProps = CountedLine & {
  line: RequisitionDetail;
  index: number;
  picked: boolean;
  onToggle: (lineId: string) => void;
  /** Where it can be changed. */
  quantityOf: ((counted: CountedLine) => ShownField<number>) | undefined;
  isLocked: boolean;
};

// Remembered, as a tick must not draw all other lines again.
const RequisitionLine = memo(function RequisitionLine({
  row,
  line,
  quantityOf,
  isLocked,
  onToggle,
  ...card
}: RequisitionLineProps) {
  const { requisitionDetailId: id, assignmentQty = null } = line;
  return (
    <PickItemCard
      {...card}
      testID={`collection-item-${id}`}
      partNumber={line.partNumber}
      itemName={line.itemName}
      sourceName={line.sourceName}
      requestedQty={assignmentQty}
      location={line.omsbiLocation}
      onTogglePicked={() => onToggle(id)}
      edit={quantityOf && { ...quantityOf({ row, line }), max: assignmentQty ?? line.qty, isLocked }}
    />
  );
});

function RequisitionSummary({ row, fold }: { row: RequisitionHeader; fold: Fold }) {
  const title = formatCode(row.referenceId ?? row.factorId);
  const facts = factsOf(row);
  return (
    <SummaryCard
      testID="collection-summary"
      title={isolated(title)}
      badges={
        row.requisitionKindDesc
          ? [{ label: row.requisitionKindDesc, tone: isWarehouseTransfer(row) ? 'info' : 'neutral' }]
          : undefined
      }
      collapse={{
        ...fold,
        end: row.fromWarehouseName ?? undefined,
        accessibilityLabel: `${fold.open ? 'بستن' : 'باز کردن'} اطلاعات سفارش ${title}`,
      }}
      rows={[
        facts.customer,
        facts.from,
        facts.to,
        facts.date,
        facts.size,
        facts.mobile,
        { label: 'مقصد', value: placeNameOf(row) },
        facts.registeredBy,
        { label: 'توضیحات انبار', value: row.warehouseDesc },
      ]}
    >
      <CollectionWarehouseChips value={row.collectionWarehouses} />
    </SummaryCard>
  );
}
