import { memo, useState } from 'react';
import { View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { together } from '@/core/together';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { formatCode } from '@/design/format/money';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { useOnceWritten } from '../../requisitions/lineQuantities';
import { useGroupItems, useRounds } from '../../requisitions/queries';
import type { RequisitionHeader } from '../../requisitions/records';
import { isWarehouseTransfer } from '../../requisitions/rules';
import { PickActions } from '../picking/PickActions';
import { PickFilter } from '../picking/PickFilter';
import { PickItemCard } from '../picking/PickItemCard';
import { PickingLayout } from '../picking/PickingLayout';
import { PickLinesState } from '../picking/PickLinesState';
import { PickProgressCard } from '../picking/PickProgressCard';
import { RestoreButton } from '../picking/RestoreButton';
import { usePicking } from '../picking/usePicking';
import { useCollectedQuantities, usePrintCollection, useRestoreQuantities } from '../queries';
import { GroupSheet, type OpenGroupSheet } from './GroupSheet';
import { GroupSummary } from './GroupSummary';
import { ProblemBox } from './ProblemBox';
import {
  gatheredByMember,
  isReducedLine,
  lineAsPickItem,
  type MergedCollectionLine,
  mergeCollectionLines,
  partsOf,
  restorableOrigins,
} from './rules';
import { useGroupWrites } from './useGroupWrites';

const TEXTS = {
  heading: (count: number) => `اقلام تجمیعی (${toPersianDigits(count)})`,
  notConfirmed: 'درخواست‌های زیر تائید نشدند:',
  editable: 'برای دیدن سهم هر درخواست و تغییر تعداد جمع‌آوری‌شده، روی تعدادهای هر قلم بزنید.',
  split: 'برای دیدن سهم هر درخواست، روی تعدادهای هر قلم بزنید.',
  reduced: (count: number) => `${toPersianDigits(count)} قلم کمتر از تعداد درخواست جمع‌آوری شده است.`,
  failed: 'دریافت اقلام درخواست‌ها با خطا مواجه شد.',
  none: 'کالایی برای جمع‌آوری در این گروه نیست.',
  accept: (count: number) => `تائید جمع‌آوری (${toPersianDigits(count)})`,
  print: 'چاپ',
  save: 'ثبت دسته',
  dissolve: 'جداکردن دسته',
} as const;

type GroupPickingProps = {
  members: readonly RequisitionHeader[];
  /** Of the ticks. */
  storageKey: string;
  hold: (members: readonly RequisitionHeader[] | null) => void;
  onConfirmed: () => void;
};

export function GroupPicking({ members, storageKey, hold, onConfirmed }: GroupPickingProps) {
  const { color } = useTheme();
  const transferOnly = members.every(isWarehouseTransfer);
  const queries = useGroupItems(members);
  const isRead = queries.every(({ data }) => data);
  const reading = together(queries, isRead || undefined);
  const query = { ...reading, isPending: !isRead, isFetching: reading.isRefetching };
  const lines = mergeCollectionLines(
    members.map((requisition, index) => ({ requisition, items: queries[index]?.data ?? [] })),
  );
  const rounds = useRounds(members);
  const picking = usePicking({
    storageKey,
    lines: isRead
      ? lines.map((line) => ({ ...lineAsPickItem(line), parts: partsOf(line, members, rounds) }))
      : undefined,
    mode: transferOnly ? 'collected' : 'requested',
  });
  const writes = useGroupWrites({
    members,
    gathered: () => gatheredByMember(members, lines, picking.gathered()),
    hold,
    onConfirmed,
  });
  const quantities = useCollectedQuantities(storageKey, members, picking.correct);
  const restoring = useRestoreQuantities({ ...quantities, requisitions: members });
  const { isWaiting, onceWritten } = useOnceWritten(quantities);
  const { isPrinting, print } = usePrintCollection();
  const [isProgressOpen, setProgressOpen] = useState(false);
  const [sheet, show] = useState<OpenGroupSheet | null>(null);

  const { batchId, batchError, failures } = writes;
  const isBusy =
    writes.isConfirming || writes.isSaving || writes.isDissolving || restoring.isPending || isWaiting;
  const restorable = restorableOrigins(lines);
  const reducedCount = lines.filter(isReducedLine).length;
  const [batchProblem, ...batchDetails] = batchError?.split('\n').filter((part) => part.trim()) ?? [];

  const openOrigins = (key: string) => show({ name: 'origins', key });

  return (
    <>
      <PickingLayout
        testID="screen-collection-group"
        query={query}
        // Why something was not confirmed stands above the lines, and is confirmed below them.
        question={JSON.stringify([picking.search, picking.pendingOnly, batchError, failures])}
        head={
          <>
            <GroupSummary members={members} lines={lines} isBatch={!!batchId} transferOnly={transferOnly} />
            <PickProgressCard
              testID="group-progress"
              progress={picking.progress}
              open={isProgressOpen}
              onToggle={() => setProgressOpen(!isProgressOpen)}
            />
          </>
        }
        top={
          <>
            {isRead && <AppText variant="heading5">{TEXTS.heading(lines.length)}</AppText>}
            {batchError !== null && (
              <ProblemBox testID="group-batch-error" title={batchProblem} details={batchDetails} />
            )}
            {failures.length > 0 && (
              <ProblemBox
                testID="group-failures"
                title={TEXTS.notConfirmed}
                details={failures.map(({ factorId, message }) => `${formatCode(factorId)}: ${message}`)}
              />
            )}
            {lines.length > 0 && (
              <PickFilter
                picking={picking}
                searchTestID="input-group-items-search"
                chipsTestID="filter-group-items"
              />
            )}
            <AppText variant="caption" tone="muted">
              {transferOnly ? TEXTS.editable : TEXTS.split}
            </AppText>
            {(transferOnly || restorable.length > 0) && (
              <RestoreButton
                testID="btn-group-restore"
                restoring={restoring.isPending}
                disabled={isBusy || !restorable.length}
                onPress={() => restoring.mutate()}
              />
            )}
            {reducedCount > 0 && (
              <AppText variant="caption" style={{ color: color.statusWarningText }}>
                {TEXTS.reduced(reducedCount)}
              </AppText>
            )}
          </>
        }
        lines={isRead && !query.error ? lines.filter(({ key }) => picking.shownIds.has(key)) : []}
        keyOf={(line) => line.key}
        renderLine={(line) => (
          <GroupLine
            key={line.key}
            lineKey={line.key}
            index={lines.indexOf(line)}
            partNumber={line.partNumber}
            itemName={line.itemName}
            sourceName={line.sourceName}
            location={line.location}
            requestedQty={line.assignmentQty}
            collectedQty={transferOnly ? line.qty : undefined}
            originCount={line.origins.length}
            picked={picking.ticked.has(line.key)}
            onToggle={picking.toggle}
            onOrigins={openOrigins}
          />
        )}
        empty={
          <PickLinesState
            testID="group-items"
            query={query}
            picking={picking}
            failed={TEXTS.failed}
            none={TEXTS.none}
          />
        }
        footer={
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
                loading={isPrinting}
                disabled={isBusy}
                onPress={() => onceWritten(() => print(members.map((row) => row.requisitionHeaderId)))}
              />
            </View>
            {!writes.hasNoBatches && (batchId || members.length > 1) && (
              <View style={{ flex: 1 }}>
                {batchId ? (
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
        }
      />
      <SheetHolder sheet={sheet}>
        {(open) => (
          <GroupSheet
            sheet={open}
            close={() => show(null)}
            writes={writes}
            isBusy={isBusy}
            lines={lines}
            members={members}
            quantities={{
              queue: storageKey,
              isBusy: (id) => restoring.isPending || quantities.isBusy(id),
              onEdit: quantities.correct,
            }}
          />
        )}
      </SheetHolder>
    </>
  );
}

type GroupLineProps = Pick<MergedCollectionLine, 'partNumber' | 'itemName' | 'sourceName' | 'location'> & {
  lineKey: string;
  index: number;
  requestedQty: number;
  collectedQty: number | undefined;
  originCount: number;
  picked: boolean;
  onToggle: (key: string) => void;
  onOrigins: (key: string) => void;
};

// Remembered, as a tick must not draw all other lines again. So it takes plain values: lines are merged anew each time.
const GroupLine = memo(function GroupLine({
  lineKey,
  originCount,
  onToggle,
  onOrigins,
  ...card
}: GroupLineProps) {
  return (
    <PickItemCard
      {...card}
      testID={`group-line-${card.index}`}
      onTogglePicked={() => onToggle(lineKey)}
      origins={{ count: originCount, onPress: () => onOrigins(lineKey) }}
    />
  );
});
