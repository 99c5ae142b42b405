/*
 * Draws the picking of a merged group: summary, notes, one card for each line and the actions
 * below. useGroupPicking supplies the state, which is passed on to the layout, the head, the
 * actions and the sheet, so they all work on the same lines and writes. Ticks go through
 * picking.toggle, while pressing the quantities of a card opens a sheet with the origins of that
 * line. Whether the group is a transfer decides if collected quantities are shown and which note
 * stands above the lines.
 */
import { memo, useState } from 'react';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { PickFilter } from '../picking/PickFilter';
import { PickItemCard } from '../picking/PickItemCard';
import { PickingLayout } from '../picking/PickingLayout';
import { RestoreRow } from '../picking/RestoreRow';
import { GroupActions } from './GroupActions';
import { GroupProblems } from './GroupProblems';
import { GroupSheet, type OpenGroupSheet } from './GroupSheet';
import { GroupSummary } from './GroupSummary';
import { isReducedLine, type MergedCollectionLine, restorableOrigins } from './rules';
import { type GroupPickingState, useGroupPicking } from './useGroupPicking';

/**
 * The editable note is for transfers, where the collected quantity can be changed; the split note
 * only offers a look at the shares.
 */
const TEXTS = {
  heading: (count: number) => `اقلام تجمیعی (${toPersianDigits(count)})`,
  editable: 'برای دیدن سهم هر درخواست و تغییر تعداد جمع‌آوری‌شده، روی تعدادهای هر قلم بزنید.',
  split: 'برای دیدن سهم هر درخواست، روی تعدادهای هر قلم بزنید.',
  reduced: (count: number) => `${toPersianDigits(count)} قلم کمتر از تعداد درخواست جمع‌آوری شده است.`,
  failed: 'دریافت اقلام درخواست‌ها با خطا مواجه شد.',
  none: 'کالایی برای جمع‌آوری در این گروه نیست.',
} as const;

/** The goods of several requisitions, each of them in one line. */
export function GroupPicking(props: Parameters<typeof useGroupPicking>[0]) {
  const group = useGroupPicking(props);
  // Until group.isRead is true, the layout gets no heading and an empty list, so a count of lines
  // isn't shown before they have been read.
  const { members, lines, picking, writes, isTransfer } = group;
  // One state serves all the sheets of the group, so opening one replaces another, and null closes
  // it.
  const [sheet, show] = useState<OpenGroupSheet | null>(null);
  // Stores the key and not the line itself, since lines are merged anew and a stored object would
  // go stale.
  const openOrigins = (key: string) => show({ name: 'origins', key });
  return (
    <>
      <PickingLayout
        name="group"
        testID="screen-collection-group"
        picking={picking}
        query={group.query}
        // Why something was not confirmed stands above the lines, and is confirmed below them.
        question={JSON.stringify(writes.problems)}
        summary={(fold) => (
          <GroupSummary
            fold={fold}
            members={members}
            lines={lines}
            isBatch={!!writes.batchId}
            transferOnly={isTransfer}
          />
        )}
        heading={group.isRead ? TEXTS.heading(lines.length) : null}
        top={<GroupHead group={group} />}
        lines={group.isRead ? lines : []}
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
            collectedQty={isTransfer ? line.qty : undefined}
            originCount={line.origins.length}
            picked={picking.ticked.has(line.key)}
            onToggle={picking.toggle}
            onOrigins={openOrigins}
          />
        )}
        failed={TEXTS.failed}
        none={TEXTS.none}
        footer={<GroupActions group={group} show={show} />}
      />
      <SheetHolder sheet={sheet}>
        {(open) => <GroupSheet sheet={open} close={() => show(null)} group={group} />}
      </SheetHolder>
    </>
  );
}

/** What went wrong with the group, and what is to be known of its lines. */
function GroupHead({ group }: { group: GroupPickingState }) {
  // Sits above the lines and looks at all of them, not just those the filter lets through.
  const { color } = useTheme();
  const { lines, picking, writes, isTransfer } = group;
  // A transfer keeps the restore row even with nothing to restore, only disabled. Other groups get
  // the row just when something is restorable, and otherwise the note as plain text: with 0
  // restorable origins a transfer shows a disabled row, any other group a muted caption.
  const restorable = restorableOrigins(lines);
  const note = isTransfer ? TEXTS.editable : TEXTS.split;
  // Counts merged lines, not units or origins: a line that is short by 5 pieces adds 1.
  const reducedCount = lines.filter(isReducedLine).length;
  return (
    <>
      <GroupProblems problems={writes.problems} members={group.members} />
      {lines.length > 0 && <PickFilter name="group" picking={picking} />}
      {isTransfer || restorable.length > 0 ? (
        <RestoreRow
          testID="btn-group-restore"
          note={note}
          restoring={group.isRestoring}
          disabled={group.isBusy || !restorable.length}
          onPress={group.restore}
        />
      ) : (
        <AppText variant="caption" tone="muted">
          {note}
        </AppText>
      )}
      {reducedCount > 0 && (
        <AppText variant="caption" style={{ color: color.statusWarningText }}>
          {TEXTS.reduced(reducedCount)}
        </AppText>
      )}
    </>
  );
}

/**
 * Holds the parts of a merged line as separate values instead of the line object, which would
 * differ after each merge and defeat the comparison made by memo.
 */
type GroupLineProps = Pick<MergedCollectionLine, 'partNumber' | 'itemName' | 'sourceName' | 'location'> & {
  lineKey: string;
  /**
   * Position in the full list of the group, found by object identity. It also goes into the testID
   * of the card.
   */
  index: number;
  requestedQty: number;
  /**
   * Undefined outside transfers, so that the card is given no collected quantity there.
   */
  collectedQty: number | undefined;
  /**
   * Number of origins merged into this line, handed to the card next to the handler that opens
   * them.
   */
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
  // The card gets handlers without arguments, each bound here to the key of the line. The key and
  // the raw callbacks are therefore taken out of the props before the rest is spread.
  return (
    <PickItemCard
      {...card}
      testID={`group-line-${card.index}`}
      onTogglePicked={() => onToggle(lineKey)}
      origins={{ count: originCount, onPress: () => onOrigins(lineKey) }}
    />
  );
});
