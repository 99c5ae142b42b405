import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { type QueuedLine, useWaitingEdit } from '@/core/writes/debouncedQty';
import { isUnknown } from '@/core/writes/write';
import { writeQueueOf } from '@/core/writes/writeQueue';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { UnsavedHint } from '@/design/feedback/UnsavedHint';
import { MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { AllocationStepper } from './AllocationStepper';
import { useAllocate, useLineWarehouses } from './queries';
import type { LineWarehouse } from './records';
import { allocationMaxOf, isUnavailableWarehouse } from './rules';

const TEXTS = {
  title: 'تخصیص کالا',
  close: 'بستن',
  requested: 'درخواست:',
  inStock: 'موجودی فیزیکی:',
  allocated: 'تخصیص‌یافته:',
  remaining: 'باقی‌مانده:',
  complete: 'تخصیص کامل شد',
  failed: 'دریافت انبارها انجام نشد.',
  none: 'انباری یافت نشد.',
  retry: 'تلاش مجدد',
  list: 'انبارها',
  unavailable: 'ناموجود',
  notAccepted: 'تعداد تخصیص مورد قبول سیستم نمی‌باشد.',
} as const;

const COMMIT_DELAY_MS = 500;

export type AllocationTarget = {
  orderDetailId: string;
  partNumber?: string | null;
  itemDesc?: string | null;
  /** Requested. */
  qty: number;
  /** Allocated so far. */
  assignmentQty: number;
};

type AllocationSheetProps = { target: AllocationTarget; orderHeaderId: string; onClose: () => void };

/** Takes the quantity of one goods line from the seller's warehouses. */
export function AllocationSheet({ target, orderHeaderId, onClose }: AllocationSheetProps) {
  return (
    <BottomSheet
      visible
      testID="sheet-allocation"
      title={TEXTS.title}
      onClose={onClose}
      footer={
        <AppButton testID="btn-allocation-close" variant="secondary" title={TEXTS.close} onPress={onClose} />
      }
    >
      <Allocation target={target} orderHeaderId={orderHeaderId} />
    </BottomSheet>
  );
}

type AllocationProps = { target: AllocationTarget; orderHeaderId: string };

function Allocation({ target, orderHeaderId }: AllocationProps) {
  const { space } = useTheme();
  const { orderDetailId, partNumber, itemDesc, qty, assignmentQty } = target;
  const warehouses = useLineWarehouses(orderDetailId);
  const [underway, setUnderway] = useState(0);
  const allocate = useAllocation(orderHeaderId, orderDetailId, (difference) =>
    setUnderway((sum) => sum + difference),
  );

  const rows = warehouses.data ?? [];
  const stored = rows.length ? rows.reduce((sum, row) => sum + (row.assignmentQty ?? 0), 0) : assignmentQty;
  const allocated = stored + underway;
  const remaining = Math.max(0, qty - allocated);
  const inStock = rows.reduce((sum, row) => sum + (row.qty ?? 0), 0);
  return (
    <>
      <AppText variant="caption">{`${toPersianDigits(partNumber ?? '')} · ${itemDesc ?? ''}`}</AppText>
      <View style={[styles.inline, { columnGap: space[4], rowGap: space[2] }]}>
        <Fact label={TEXTS.requested} value={qty} />
        <Fact label={TEXTS.inStock} value={rows.length ? inStock : MISSING} />
        <Fact label={TEXTS.allocated} value={allocated} />
        {remaining ? (
          <Fact label={TEXTS.remaining} value={remaining} />
        ) : (
          <Badge tone="success" label={TEXTS.complete} />
        )}
      </View>
      {warehouses.isPending ? (
        <>
          <Skeleton height={64} />
          <Skeleton height={64} />
        </>
      ) : rows.length ? (
        <View accessibilityLabel={TEXTS.list} role="list" style={{ gap: space[2] }}>
          {rows.map((row) => (
            <WarehouseRow
              key={row.warehouseId}
              row={row}
              line={{ recordId: orderHeaderId, lineId: writeKeyOf(orderDetailId, row.warehouseId) }}
              onAllocate={(value, seen) => allocate(row, value, seen)}
            />
          ))}
        </View>
      ) : (
        <>
          <EmptyState testID="allocation-empty" title={warehouses.isError ? TEXTS.failed : TEXTS.none} />
          <AppButton
            testID="btn-allocation-retry"
            variant="secondary"
            title={TEXTS.retry}
            loading={warehouses.isFetching}
            onPress={() => void warehouses.refetch()}
          />
        </>
      )}
    </>
  );
}

const Fact = ({ label, value }: { label: string; value: string | number }) => (
  <AppText variant="label">
    <AppText variant="caption" tone="muted">
      {label}
    </AppText>{' '}
    {toPersianDigits(value)}
  </AppText>
);

/** Names a warehouse's share of a line in the queue of the order's writes. */
const writeKeyOf = (orderDetailId: string, warehouseId: string) => `${orderDetailId}:${warehouseId}`;

/**
 * Writes what a line is to hold in a warehouse. The changes to one warehouse go out one after another. `move` hears of
 * every difference to the allocated quantity until the warehouses are read again.
 */
function useAllocation(orderHeaderId: string, orderDetailId: string, move: (difference: number) => void) {
  const { mutateAsync } = useAllocate(orderHeaderId, orderDetailId);
  /** Warehouses of which nobody knows whether the last write arrived: the stepper shows it all the same. */
  const unsure = useRef(new Set<string>());

  return async ({ warehouseId, assignmentQty }: LineWarehouse, qty: number, shown: number) => {
    const isUnsure = unsure.current.has(warehouseId);
    const seen = isUnsure ? (assignmentQty ?? 0) : shown;
    if (qty === seen && !isUnsure) return 'unchanged';
    move(qty - seen);
    try {
      const accepted = await writeQueueOf(orderHeaderId).write(writeKeyOf(orderDetailId, warehouseId), () =>
        mutateAsync({ orderHeaderId, orderDetailId, warehouseId, qty, seen: { qty: seen }, typed: { qty } }),
      );
      unsure.current.delete(warehouseId);
      if ((accepted ?? qty) !== qty) showToast(TEXTS.notAccepted, 'warning');
    } catch (error) {
      if (isUnknown(error)) unsure.current.add(warehouseId);
      throw error;
    } finally {
      move(seen - qty);
    }
    return 'unchanged';
  };
}

type WarehouseRowProps = {
  row: LineWarehouse;
  line: QueuedLine;
  onAllocate: (qty: number, seen: number) => Promise<unknown>;
};

function WarehouseRow({ row, line, onAllocate }: WarehouseRowProps) {
  const { color, radius, space } = useTheme();
  const edit = useWaitingEdit(row.assignmentQty ?? 0, onAllocate, line);
  const max = allocationMaxOf(row);
  const isUnavailable = isUnavailableWarehouse(row);
  const name = row.warehouseName ?? '';
  return (
    <View
      testID={`allocation-warehouse-${row.warehouseId}`}
      role="listitem"
      style={[
        styles.row,
        {
          gap: space[2],
          padding: space[3],
          borderRadius: radius.md,
          borderColor: isUnavailable ? color.statusDangerBorder : color.borderSubtle,
          backgroundColor: isUnavailable ? color.statusDangerBg : color.bgSurface,
        },
      ]}
    >
      <View style={[styles.names, { gap: space[1] }]}>
        <View style={[styles.inline, { gap: space[2] }]}>
          <AppText variant="label">{name}</AppText>
          {isUnavailable && <Badge tone="danger" label={TEXTS.unavailable} />}
        </View>
        <UnsavedHint visible={edit.isUnsaved} />
        {!edit.isUnsaved && (
          <AppText variant="caption" tone="muted">
            {`قابل تخصیص: ${toPersianDigits(row.qty ?? 0)} · حداکثر: ${toPersianDigits(max)}`}
          </AppText>
        )}
      </View>
      <AllocationStepper
        testID={`stepper-${row.warehouseId}`}
        label={`تخصیص از ${name}`}
        value={edit.value}
        max={max}
        onChange={(value) => edit.change(value, COMMIT_DELAY_MS)}
        onLeave={edit.commitWaiting}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  inline: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  names: { flex: 1, minWidth: 0 },
});
