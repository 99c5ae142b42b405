/*
 * Shows the document lines that match the filters and the selection of the other tabs, by date in
 * either direction. The order chosen here goes both to the query and to the export, so list and
 * file are asked for alike. The loaded pages are joined into one run of lines, and each line
 * learns how many merged fields it repeats from the one before. DocumentLine uses that depth to
 * shorten the card, and opens the document when the user may see it. An invalid number range
 * replaces the whole list with a message.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAccess } from '@/core/session/access';
import { toPersianDigits } from '@/core/text/digits';
import { EmptyState } from '@/design/feedback/EmptyState';
import { InlineMessage } from '@/design/feedback/InlineMessage';
import { isolated } from '@/design/format/texts';
import { ChipGroup } from '@/design/inputs/ChipGroup';
import { Badge } from '@/design/layout/Badge';
import { LongList } from '@/design/lists/LongList';
import { useTheme } from '@/design/theme';
import type { FlatColumn } from '@/frame/tables/columns';
import { cardColumnsOf, documentStateToneOf, MERGED_FIELDS, repeatedDepthsOf } from './cells';
import { shareDocuments, useExport } from './exports';
import { isNumberRangeInvalid, RANGE_ERROR, type ReviewFilters } from './filters';
import { LevelCaption } from './LevelCaption';
import { DOCUMENTS_MENU_PATH, type ReviewSelection } from './levels';
import { type DateOrder, useDocumentTurnover } from './queries';
import { RowCard } from './RowCard';
import type { DocumentTurnoverRow } from './records';
import type { FiscalYearId } from './requests';
import { TextButton } from './TextButton';

const TEXTS = {
  order: 'ترتیب تاریخ',
  count: (count: number) => `${toPersianDigits(count)} ردیف سند`,
  file: 'خروجی فایل',
  fileLabel: 'خروجی فایل گردش اسناد',
  failed: 'دریافت گردش اسناد انجام نشد.',
  empty: 'سندی با این پارامترها پیدا نشد؛ بازه تاریخ یا انتخاب‌های زبانه‌ها را تغییر دهید.',
  document: 'سند',
  continued: 'ادامهٔ سند',
  open: 'مشاهده سند',
} as const;

/**
 * The values are those of DateOrder and go to the query as they stand. The component starts with
 * 'desc', the newest first.
 */
const ORDERS = [
  { value: 'desc', label: 'جدیدترین' },
  { value: 'asc', label: 'قدیمی‌ترین' },
] as const satisfies readonly { value: DateOrder; label: string }[];

/**
 * The number and the type make up the title and the state becomes a badge, so none of them is
 * repeated among the columns.
 */
const SHOWN_APART = ['tempRegNumberStr', 'documentStateDesc', 'documentTypeDesc'] as const;

type DocumentTurnoverTabProps = {
  filters: ReviewFilters;
  selection: ReviewSelection;
  /** Without one the lines of all years are asked for. */
  fiscalYearId: FiscalYearId;
  isFull: boolean;
};

/** The lines of documents in the order of their dates. */
export function DocumentTurnoverTab({ filters, selection, fiscalYearId, isFull }: DocumentTurnoverTabProps) {
  const { space } = useTheme();
  const router = useRouter();
  // Without this menu path no card gets an onOpen, and RowCard then draws plain content instead of
  // a button.
  const canOpen = useAccess().can({ anyMenuPath: [DOCUMENTS_MENU_PATH] });
  const [order, setOrder] = useState<DateOrder>('desc');
  const query = useDocumentTurnover(filters, selection, fiscalYearId, order);
  const file = useExport(() => shareDocuments(filters, selection, fiscalYearId, order));

  // This return has to stay below the hooks: React needs them to run in the same order at every
  // render, also while the range is invalid.
  if (isNumberRangeInvalid(filters.fromCode, filters.toCode)) {
    return <InlineMessage testID="account-review-range-error" tone="danger" text={RANGE_ERROR} />;
  }

  const pages = query.data?.pages ?? [];
  // Columns and count are read from the first page alone. Before it arrives there are no columns
  // and total is 0, which hides the export button.
  const { meta = [], total = 0 } = pages[0] ?? {};
  const columns = cardColumnsOf(meta, isFull, SHOWN_APART);
  // The pages are joined before the depths are worked out, so the first line of page two is
  // compared with the last line of page one. Done page by page, a document that crosses the border
  // would start anew.
  const rows = pages.flatMap((page) => page.rows);
  // Runs parallel to rows: depths[place] belongs to rows[place], so neither may be filtered or
  // reordered alone.
  const depths = repeatedDepthsOf(rows);

  // Lines are keyed by their place, since several may belong to one document and its ID would not
  // be unique. A line can be opened only if the user has access and the line has a documentId. The
  // empty string in the route parameters just satisfies the type, as that check has already ruled
  // out a missing ID.
  return (
    <LongList
      testID="account-review-level-5"
      retryTestID="btn-account-review-document-retry"
      saysEnd={false}
      query={query}
      question={JSON.stringify([filters, selection, order])}
      rows={rows.map((row, place) => ({ row, place, depth: depths[place] ?? 0 }))}
      keyOf={({ place }) => String(place)}
      failed={TEXTS.failed}
      failedTestID="account-review-documents-error"
      skeletonHeight={160}
      empty={<EmptyState testID="account-review-documents-empty" title={TEXTS.empty} />}
      ListHeaderComponent={
        <View style={{ gap: space[3], paddingBottom: space[3] }}>
          <ChipGroup
            testID="account-review-document-sort"
            accessibilityLabel={TEXTS.order}
            options={ORDERS}
            value={order}
            onChange={setOrder}
          />
          <LevelCaption
            text={query.data ? TEXTS.count(total) : ''}
            after={
              total > 0 && (
                <TextButton
                  testID="btn-account-review-document-export"
                  title={TEXTS.file}
                  accessibilityLabel={TEXTS.fileLabel}
                  loading={file.isPending}
                  onPress={() => file.mutate()}
                />
              )
            }
          />
        </View>
      }
      renderRow={({ row, place, depth }) => (
        <DocumentLine
          testID={`account-review-document-${place}`}
          row={row}
          depth={depth}
          columns={columns}
          onOpen={
            canOpen && row.documentId
              ? () => router.push({ pathname: '/documents/[id]', params: { id: row.documentId ?? '' } })
              : undefined
          }
        />
      )}
    />
  );
}

type DocumentLineProps = {
  row: DocumentTurnoverRow;
  /** How many of the merged fields it repeats from the line before. */
  depth: number;
  columns: readonly FlatColumn[];
  /**
   * Undefined when the document can't be opened; the card then has neither a press action nor the
   * badge for opening.
   */
  onOpen: (() => void) | undefined;
  testID: string;
};

/**
 * A line with depth 0 begins a document: its title gives the type, or a general word when there is
 * none, and it may carry badges. A deeper line is titled as a continuation, without badges.
 */
function DocumentLine({ row, depth, columns, onOpen, testID }: DocumentLineProps) {
  const { space } = useTheme();
  const { tempRegNumberStr, documentTypeDesc, documentStateDesc, documentState } = row;
  // Depth counts from the front of MERGED_FIELDS, so the order of that list matters. With depth 2
  // its first two fields are dropped from the card, and with depth 0 none. The wider string type
  // lets includes take the field of any column.
  const repeated: readonly string[] = MERGED_FIELDS.slice(0, depth);
  // A line without a number gets an empty text here, so the title is left with its words alone.
  const number = tempRegNumberStr ? isolated(toPersianDigits(tempRegNumberStr)) : '';
  return (
    <RowCard
      testID={testID}
      title={`${depth > 0 ? TEXTS.continued : documentTypeDesc || TEXTS.document} ${number}`}
      columns={columns.filter(({ field }) => !repeated.includes(field))}
      row={row}
      accessibilityLabel={`${onOpen ? TEXTS.open : TEXTS.document} ${number}`}
      onPress={onOpen}
      badges={
        depth === 0 &&
        !!documentStateDesc && (
          <View style={[styles.badges, { gap: space[2] }]}>
            <Badge label={documentStateDesc} tone={documentStateToneOf(documentState)} />
            {onOpen && <Badge label={TEXTS.open} tone="info" />}
          </View>
        )
      }
    />
  );
}

/**
 * Badges that don't fit beside each other move to a next line.
 */
const styles = StyleSheet.create({ badges: { flexDirection: 'row', flexWrap: 'wrap' } });
