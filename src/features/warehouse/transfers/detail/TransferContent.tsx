/*
 * Draws the body of one transfer as a single list: the summary and the buttons are its header, the
 * items its rows, and the history of the requisition its footer. The status decides what is
 * offered: a draft can gain items, be finalised or be deleted, while a final transfer shows its
 * history instead. Nothing is written directly from the buttons here; they ask the parent, through
 * `show`, to open a sheet. Finalising passes through onceWritten first, so it is tied to the
 * writes recorded for this transfer.
 */
import { StyleSheet, View } from 'react-native';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { useFinishedTyping, useOnceWritten } from '@/core/writes/useField';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { showToast } from '@/design/feedback/toast';
import { formatJalaliDateTime } from '@/design/format/dates';
import { Screen } from '@/design/layout/Screen';
import { CardList } from '@/design/lists/CardList';
import { QueryView } from '@/design/lists/QueryView';
import { useTheme } from '@/design/theme';
import { RequisitionHistoryCard } from '../../requisitions/RequisitionHistoryCard';
import { SummaryCard } from '../../SummaryCard';
import type { useTransferItems } from '../queries';
import { FINALIZE_ROLE, type Transfer, type TransferItem, type TransferStatus } from '../records';
import {
  countText,
  placesOf,
  receiverTextOf,
  senderTextOf,
  TRANSFER_BADGES,
  transferTitleOf,
} from '../rules';
import { transferRecord } from '../writes';
import type { OpenDetailSheet } from './TransferDetailSheet';
import { TransferItemCard } from './TransferItemCard';

const TEXTS = {
  add: 'افزودن کالا',
  finalize: 'نهایی‌کردن',
  delete: 'حذف حواله',
  // Names the transfer for a screen reader, where the button itself shows only the general words.
  spokenDelete: (title: string) => `حذف ${title}`,
  heading: (count: number) => `کالاهای حواله (${toPersianDigits(count)})`,
  itemsFirst: 'برای نهایی‌کردن ابتدا کالا اضافه کنید.',
  failed: 'دریافت کالاهای این حواله انجام نشد.',
  none: 'کالایی در این حواله نیست.',
} as const;

const SKELETONS = [120, 120, 120] as const;
/**
 * Used while the items are missing, so that `rows` keeps one identity between renders.
 */
const NO_ITEMS: TransferItem[] = [];

type TransferContentProps = {
  transfer: Transfer;
  status: TransferStatus;
  items: ReturnType<typeof useTransferItems>;
  /**
   * Pulling the list calls this instead of the refetch of `items`, so the parent decides what is
   * loaded again. The spinner still follows the items alone.
   */
  onRefresh: () => unknown;
  /** The transfer or one of its items is being settled. */
  busy: boolean;
  /**
   * Opens a sheet of the parent. The type leaves out null, so this component can't close one.
   */
  show: (sheet: OpenDetailSheet) => void;
};

export function TransferContent({ transfer, status, items, onRefresh, busy, show }: TransferContentProps) {
  const { space } = useTheme();
  const { can } = useAccess();
  const { transferBetweenWarehouseId: id } = transfer;
  // Missing and empty data both give no rows here, and the list then draws its empty slot. The
  // QueryView in that slot tells them apart: loading or failure without data, the empty text with
  // it. The heading, the finalise button and the hint therefore test items.data and not `rows`.
  const rows = items.data ?? NO_ITEMS;
  // Runs parallel to `rows`: places[index] belongs to rows[index]. The key joins it to the item
  // id, because the id alone would clash if an item stood in the transfer twice. keyOf and
  // renderCard must build the same key.
  const places = placesOf(rows);
  // Names the writes of this transfer; both hooks below must get the same record, or finalising
  // would wait for the wrong ones.
  const record = transferRecord(id);
  useFinishedTyping(record);
  // The finalise button hands over the opening of its sheet instead of opening it directly, and
  // shows isWaiting as loading. Calling `show` at once would let the user finalise while a
  // quantity is still on its way to the server.
  const { isWaiting, onceWritten } = useOnceWritten(record);
  // Made once for all items: a card with another function would be drawn again.
  const deleteItem = (item: TransferItem) => show({ name: 'deleteItem', item });
  // Also settles whether a card gets a draftId: the cards of a final transfer receive undefined.
  const isDraft = status === 'draft';
  // Both are needed, a draft and the role. Without the role the button is not drawn at all, and
  // neither is the hint to add items first. With it, an empty draft answers a press with a toast
  // instead of the sheet.
  const mayFinalize = isDraft && can({ anyRole: [FINALIZE_ROLE] });
  const title = transferTitleOf(transfer);
  // The history is that of the sender's requisition, or of the receiver's if there is none. With
  // neither, or for a draft, the list has no footer.
  const historyOf = transfer.senderRequisitionHeaderId || transfer.receiverRequisitionHeaderId;

  return (
    <Screen testID="screen-transfer-detail" scroll={false} insetTop={false}>
      <CardList
        testID="transfer-items"
        rows={rows}
        keyOf={({ ownerMarketSourceBaseItemId: itemId }, index) => `${itemId}|${places[index]}`}
        question={id}
        query={{ isRefetching: items.isRefetching, refetch: onRefresh }}
        renderCard={(item, index) => (
          <TransferItemCard
            key={`${item.ownerMarketSourceBaseItemId}|${places[index]}`}
            item={item}
            index={index}
            place={places[index]}
            draftId={isDraft ? id : undefined}
            onDelete={deleteItem}
          />
        )}
        empty={
          <View style={{ gap: space[3] }}>
            <QueryView query={items} failed={TEXTS.failed} skeletons={SKELETONS}>
              {() => <EmptyState testID="transfer-items-empty" title={TEXTS.none} />}
            </QueryView>
          </View>
        }
        ListHeaderComponent={
          <View style={{ gap: space[3], paddingBottom: space[3] }}>
            <TransferSummary transfer={transfer} status={status} />
            {isDraft && (
              <>
                <AppButton
                  testID="btn-transfer-add-item"
                  title={TEXTS.add}
                  disabled={busy}
                  onPress={() => show({ name: 'add' })}
                />
                <View style={[styles.row, { gap: space[2] }]}>
                  {mayFinalize && (
                    <View style={styles.fill}>
                      <AppButton
                        testID="btn-transfer-finalize"
                        variant="secondary"
                        title={TEXTS.finalize}
                        accessibilityLabel={`${TEXTS.finalize} ${title}`}
                        loading={isWaiting}
                        disabled={busy || !items.data}
                        onPress={() =>
                          rows.length
                            ? onceWritten(() => show({ name: 'finalize' }))
                            : showToast(TEXTS.itemsFirst, 'warning')
                        }
                      />
                    </View>
                  )}
                  <View style={styles.fill}>
                    <AppButton
                      testID="btn-transfer-delete"
                      variant="danger"
                      title={TEXTS.delete}
                      accessibilityLabel={TEXTS.spokenDelete(title)}
                      disabled={busy}
                      onPress={() => show({ name: 'delete' })}
                    />
                  </View>
                </View>
              </>
            )}
            {items.data && (
              <AppText variant="heading5" accessibilityRole="header">
                {TEXTS.heading(rows.length)}
              </AppText>
            )}
            {mayFinalize && items.data?.length === 0 && <InlineMessage text={TEXTS.itemsFirst} />}
          </View>
        }
        ListFooterComponent={
          !isDraft && historyOf ? (
            <View style={{ paddingVertical: space[3] }}>
              <RequisitionHistoryCard requisitionHeaderId={historyOf} testID="transfer-history" />
            </View>
          ) : undefined
        }
      />
    </Screen>
  );
}

type TransferSummaryProps = Pick<TransferContentProps, 'transfer' | 'status'>;

/**
 * Unlike the card in the list, it keeps a row for each document number even when there is no text
 * for it, and leaves the missing value to SummaryCard.
 */
function TransferSummary({ transfer, status }: TransferSummaryProps) {
  // Formatted in any case, but used only if the transfer has a date; a missing date is passed on
  // as it is. The trim takes off the two spaces that would trail if the time were empty.
  const { date, time } = formatJalaliDateTime(transfer.insertDate);
  return (
    <SummaryCard
      testID="transfer-summary"
      title={transferTitleOf(transfer)}
      badges={[TRANSFER_BADGES[status]]}
      rows={[
        { label: 'انبار مبدا', value: transfer.senderWarehouseName },
        { label: 'انبار مقصد', value: transfer.receiverWarehouseName },
        { label: 'شماره حواله مبدا', value: senderTextOf(transfer), ltr: true },
        { label: 'شماره رسید مقصد', value: receiverTextOf(transfer), ltr: true },
        { label: 'تعداد کالا', value: countText(transfer.itemCount) },
        { label: 'مجموع کالاها', value: countText(transfer.totalItems) },
        { label: 'کاربر ایجادکننده', value: transfer.insertUser },
        { label: 'تاریخ ایجاد', value: transfer.insertDate && `${date}  ${time}`.trim() },
      ]}
    />
  );
}

/**
 * `fill` gives the finalise and delete buttons equal halves of their row; without the role to
 * finalise, the delete button takes the whole width.
 */
const styles = StyleSheet.create({ row: { flexDirection: 'row' }, fill: { flex: 1, minWidth: 0 } });
