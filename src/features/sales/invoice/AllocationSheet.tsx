/*
 * Lets one invoice line draw its quantity from several warehouses inside a bottom sheet. Each
 * warehouse loaded for the line is paired with a write field; the facts at the top add those
 * fields up, and each row edits its own field through a stepper. A change runs from the stepper to
 * `useField` with a commit delay, and the field subscription brings it back into the total. There
 * is no submit step: the footer button just closes the sheet.
 */
import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { subscribeAll } from '@/core/observable';
import { toPersianDigits } from '@/core/text/digits';
import { type Field, valueSeen } from '@/core/writes/field';
import { fieldOf } from '@/core/writes/fields';
import { useField, useFinishedTyping } from '@/core/writes/useField';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { Skeleton } from '@/design/feedback/Skeleton';
import { UnsavedHint } from '@/design/feedback/UnsavedHint';
import { MISSING } from '@/design/format/money';
import { FieldError } from '@/design/inputs/FieldError';
import { Badge } from '@/design/layout/Badge';
import { FieldArea } from '@/design/layout/typedField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { AllocationStepper } from './AllocationStepper';
import { allocation } from './allocationWrites';
import { useInvoiceLines, useLineWarehouses, useShownInAllocation } from './queries';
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
} as const;

/**
 * Handed over with each step and each typed change; `edit.leave` is called without a delay.
 */
const COMMIT_DELAY_MS = 500;

/**
 * Stands in for the live line until that is found, and also goes into `fieldOf` as `line`.
 */
export type AllocationTarget = {
  orderDetailId: string;
  /**
   * Null or absent leaves this side of the caption's dot blank, as it does for `itemDesc`.
   */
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
  // `visible` is constant, so the parent shows and hides the sheet by mounting and unmounting it.
  // The sheet's own close and the footer button end in the same `onClose`.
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

/**
 * Draws the facts in every state of the warehouse query, so requested and allocated amounts can be
 * read while the rows load and after they fail to.
 */
function Allocation({ target, orderHeaderId }: AllocationProps) {
  const { space } = useTheme();
  const { orderDetailId, partNumber, itemDesc } = target;
  // The target is the line as it stood at the press, before what was typed to it was stored.
  const line = useInvoiceLines(orderHeaderId).data?.rows.find((row) => row.orderDetailId === orderDetailId);
  // The live quantity wins, so a change that reaches the lines query while the sheet is open also
  // changes what remains.
  const qty = line?.qty ?? target.qty;
  const warehouses = useLineWarehouses(orderDetailId);
  useFinishedTyping(['invoice', orderHeaderId, 'line', orderDetailId, 'allocation']);

  // The same field object goes to the sum and to the row, which keeps the header and the steppers
  // on one source. No data yet gives an empty list, and the lines below treat that as "no rows".
  const rows = (warehouses.data ?? []).map((warehouse) => ({
    warehouse,
    field: fieldOf(allocation, { orderHeaderId, line: target, warehouse }),
  }));
  // `dataUpdatedAt` tells `valueSeen` when the stored amounts were read, so it has to come from
  // the same query as `rows`.
  const sum = useAllocatedSum(rows, warehouses.dataUpdatedAt);
  // Without rows the sum is 0, which would wrongly read as nothing allocated. A line with 4
  // allocated therefore shows 4 while its warehouses load, and switches to the sum once they are
  // there.
  const allocated = rows.length ? sum : ((line ?? target).assignmentQty ?? 0);
  // Never below 0: 10 requested with 7 allocated leaves 3, while 10 with 12 gives 0. Zero is
  // falsy, so the "complete" badge takes the place of the number.
  const remaining = Math.max(0, qty - allocated);
  // A warehouse with no quantity counts as 0. The total is shown just when there are rows, since 0
  // would otherwise look like a real stock figure.
  const inStock = rows.reduce((all, { warehouse }) => all + (warehouse.qty ?? 0), 0);
  // Rows are tested before `isError`, so a failed reload keeps the list already on screen. Retry
  // is offered both after a failure and after an answer with no warehouses.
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
              key={row.warehouse.warehouseId}
              {...row}
              orderHeaderId={orderHeaderId}
              orderDetailId={orderDetailId}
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

/**
 * The explicit space is needed because JSX drops the line break between the label and the value.
 */
const Fact = ({ label, value }: { label: string; value: string | number }) => (
  <AppText variant="label">
    <AppText variant="caption" tone="muted">
      {label}
    </AppText>{' '}
    {toPersianDigits(value)}
  </AppText>
);

/**
 * The hook below takes a fresh sum as its snapshot on each call. That works because React compares
 * numbers by value; returning a new array or object there would make it render without end.
 */
type Row = { warehouse: LineWarehouse; field: Field<number> };

/** With what is on its way. */
const useAllocatedSum = (rows: readonly Row[], readAt: number) =>
  useSyncExternalStore(
    (changed) =>
      subscribeAll(
        rows.map(({ field }) => field),
        changed,
      ),
    () =>
      rows.reduce(
        (sum, { field, warehouse }) => sum + valueSeen(field.get(), warehouse.assignmentQty ?? 0, readAt),
        0,
      ),
  );

type WarehouseRowProps = Row & { orderHeaderId: string; orderDetailId: string };

function WarehouseRow({ warehouse: row, field, orderHeaderId, orderDetailId }: WarehouseRowProps) {
  const { color, radius, space } = useTheme();
  const shown = useShownInAllocation(orderHeaderId, orderDetailId);
  // `field` and `stored` follow the spread so that they win over the same keys in `shown`. A
  // missing stored amount counts as 0, as it does in the sum above.
  const edit = useField({ ...shown, field, stored: row.assignmentQty ?? 0 });
  // One limit serves both the caption and the stepper, so the number the seller reads is the one
  // that stops the input.
  const max = allocationMaxOf(row);
  // Changes the colours and adds the badge, but does not disable the stepper; that is bounded by
  // `max` alone.
  const isUnavailable = isUnavailableWarehouse(row);
  const name = row.warehouseName ?? '';
  // The unsaved hint and the limits caption take turns. `onType` passes on the number the stepper
  // has already clamped, as text and as value: typing 12 with a maximum of 5 records "5", not
  // "12".
  return (
    <FieldArea>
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
          <FieldError text={edit.problem} />
        </View>
        <AllocationStepper
          testID={`stepper-${row.warehouseId}`}
          label={`تخصیص از ${name}`}
          value={edit.value}
          text={edit.text}
          max={max}
          onStep={(value) => edit.step(value, COMMIT_DELAY_MS)}
          onType={(value) => edit.type(String(value), { value }, COMMIT_DELAY_MS)}
          onLeave={edit.leave}
        />
      </View>
    </FieldArea>
  );
}

/**
 * `minWidth: 0` lets a long warehouse name shrink and wrap instead of pushing the stepper out of
 * the row.
 */
const styles = StyleSheet.create({
  inline: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  row: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  names: { flex: 1, minWidth: 0 },
});
