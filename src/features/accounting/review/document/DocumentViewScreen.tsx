/*
 * Shows one accounting document: a card with its facts, and under it a card for each journal row.
 * `useDocument` runs two queries, and the header query decides between skeletons, failure, "not
 * found" and the list. The journal's own state is shown inside the header of that list, so rows
 * that fail to load leave the facts readable. Pulling to refresh reloads both queries, while a
 * failed journal can be retried alone.
 */
import { View } from 'react-native';
import { useRouteParams } from '@/core/routeParams';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { EmptyState } from '@/design/feedback/EmptyState';
import { formatMoney } from '@/design/format/money';
import { isolated } from '@/design/format/texts';
import { Card } from '@/design/layout/Card';
import { Screen } from '@/design/layout/Screen';
import { ScreenHeader } from '@/design/layout/ScreenHeader';
import { FlashList } from '@/design/lists/FlashList';
import { PullToRefresh } from '@/design/lists/PullToRefresh';
import { QueryView } from '@/design/lists/QueryView';
import { FactRow } from '@/design/text/FactRow';
import { useTheme } from '@/design/theme';
import { backOr } from '@/frame/navigation/menuRoutes';
import { columnText, jalaliText } from '@/frame/tables/columns';
import { RecordHeading } from '../../RecordHeading';
import type { AccountingDocument, Journal } from './api';
import { useDocument } from './queries';

const TEXTS = {
  title: 'سند حسابداری',
  // The number is isolated because the title runs right to left: a number with a hyphen, such as
  // 1405-12, could otherwise show its halves in the wrong order.
  numbered: (number: string) => `سند ${isolated(toPersianDigits(number))}`,
  failed: 'دریافت سند با خطا مواجه شد.',
  notFound: 'سند پیدا نشد',
  rows: (count: number) => `ردیف‌های سند (${toPersianDigits(count)})`,
  rowsFailed: 'ردیف‌های سند خوانده نشد. دوباره تلاش کنید.',
  noRows: 'ردیفی برای این سند ثبت نشده است.',
} as const;

/** One accounting document as the service gives it. */
export function DocumentViewScreen() {
  const { id = '' } = useRouteParams<{ id: string }>();
  const { header, journal } = useDocument(id);
  // Undefined while loading and null when there is no such document; both leave the general title
  // in place.
  const document = header.data;
  // One refresh for both queries. The indicator stays until the slower of them has ended, and the
  // same object serves the pull on the screen and the pull on the list.
  const both = {
    isRefetching: header.isRefetching || journal.isRefetching,
    refetch: () => Promise.all([header.refetch(), journal.refetch()]),
  };
  // Without a document the screen scrolls by itself, so that an error or an empty state can still
  // be pulled to refresh. Once there is one, `FlashList` does the scrolling; inside another scroll
  // view it could not tell which rows are visible and would lose its gain on long documents.
  return (
    <>
      <ScreenHeader
        title={document?.documentNoStr ? TEXTS.numbered(document.documentNoStr) : TEXTS.title}
        onBack={() => backOr('/orders')}
      />
      <Screen
        testID="screen-document-view"
        insetTop={false}
        scroll={!document}
        onRefresh={() => void both.refetch()}
        refreshing={both.isRefetching}
      >
        <QueryView query={header} failed={TEXTS.failed} skeletons={[140, 220]}>
          {(found) =>
            found ? (
              <DocumentRows document={found} journal={journal} refresh={both} />
            ) : (
              <EmptyState title={TEXTS.notFound} />
            )
          }
        </QueryView>
      </Screen>
    </>
  );
}

type DocumentRowsProps = {
  document: AccountingDocument;
  /**
   * The whole query and not just its data, since the list's header also shows its loading, its
   * failure and its retry.
   */
  journal: ReturnType<typeof useDocument>['journal'];
  refresh: { isRefetching: boolean; refetch: () => unknown };
};

/**
 * One constant array, so that the list gets the same reference on every render while there are no
 * rows.
 */
const NO_ROWS: Journal['rows'] = [];

/** One list for the whole document: it can have thousands of rows. */
function DocumentRows({ document, journal, refresh }: DocumentRowsProps) {
  const { space } = useTheme();
  // After a failed refetch the query still holds its old data beside the error. It is dropped
  // here, so that old rows don't stand under a message that says the rows could not be read.
  const shown = journal.isError ? undefined : journal.data;
  // A row is keyed by its place, as no field of a journal row is known to be unique. That is
  // enough while the rows are replaced as a whole and not moved or edited here.
  return (
    <FlashList
      testID="document-journal"
      data={shown?.rows ?? NO_ROWS}
      keyExtractor={(_, index) => String(index)}
      showsVerticalScrollIndicator={false}
      refreshControl={<PullToRefresh query={refresh} />}
      renderItem={({ item: row }) => (
        <View style={{ paddingBottom: space[3] }}>
          <Card testID="document-row">
            <View>
              {shown?.columns.map((column) => (
                <FactRow
                  key={column.field}
                  label={column.header}
                  value={toPersianDigits(columnText(row, column))}
                />
              ))}
            </View>
          </Card>
        </View>
      )}
      ListHeaderComponent={
        <View style={{ gap: space[3], paddingBottom: space[3] }}>
          <HeaderCard document={document} />
          <QueryView
            query={journal}
            failed={TEXTS.rowsFailed}
            tellsReason={false}
            skeletons={[180]}
            hidesOldData
          >
            {({ rows }) => (
              <AppText variant="caption" tone="muted">
                {rows.length ? TEXTS.rows(rows.length) : TEXTS.noRows}
              </AppText>
            )}
          </QueryView>
        </View>
      }
    />
  );
}

/**
 * Label and value pairs in the order of display. A numeric amount is formatted before `HeaderCard`
 * drops the empty values, so 0 becomes the text "۰" and is shown, while null or an empty string
 * disappears with its label. An amount that is already text passes through unchanged.
 */
const factsOf = ({ regDate, description, amount, author }: AccountingDocument) =>
  [
    ['تاریخ سند', regDate && jalaliText(regDate)],
    ['شرح', description],
    ['مبلغ (ریال)', typeof amount === 'number' ? formatMoney(amount) : amount],
    ['ثبت‌کننده', author],
  ] as const;

function HeaderCard({ document }: { document: AccountingDocument }) {
  const { documentNoStr, tempRegNumber, status } = document;
  // The temporary number stands in when there is no final one. The screen title has no such
  // fallback: a document with only `tempRegNumber` 12 shows 12 here under the general title.
  return (
    <Card testID="card-document-header">
      <RecordHeading number={documentNoStr || tempRegNumber} state={status} />
      <View>
        {factsOf(document).map(
          ([label, value]) => !!value && <FactRow key={label} label={label} value={value} />,
        )}
      </View>
    </Card>
  );
}
