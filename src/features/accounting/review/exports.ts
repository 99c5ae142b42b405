/*
 * Makes the files of the account review and hands them to `shareFile`. Accounts, document lines
 * and a party's turnover become CSV on the device, through `cellText` and `csvOf`; the list of
 * parties comes from the service as a ready workbook. The exports that must first fetch call
 * `beginSharing` before their first wait and pass its result along to the end. Errors are thrown,
 * and `useExport` turns them into a toast.
 */
import { useMutation } from '@tanstack/react-query';
import { beginSharing } from '@/core/session/screenCover';
import { toPersianDigits } from '@/core/text/digits';
import { showToast } from '@/design/feedback/toast';
import type { FlatColumn, TableRow } from '@/frame/tables/columns';
import { CSV_MIME, fileNameOfDisposition, shareFile, XLSX_MIME } from '@/frame/tables/shareFile';
import { downloadServerExcel, fetchAllDocuments } from './api';
import { cellText, fileColumnsOf } from './cells';
import { csvOf, stampedName } from './csv';
import { isNumberRangeInvalid, RANGE_ERROR, type ReviewFilters } from './filters';
import { levelLabel, PAGE_TITLE, type ReviewSelection } from './levels';
import { type DateOrder, sortModelOf, useFetchFiscalYear } from './queries';
import type { AccountListRow, DetailListRow, ReviewColumn } from './records';
import {
  detailListBody,
  detailTurnoverBody,
  documentDetailBody,
  type FilterModel,
  type FiscalYearId,
  type SortModel,
  stringifyFilterValues,
} from './requests';

const TEXTS = {
  failed: 'ساخت فایل انجام نشد.',
  noFiscalYear: 'سال مالی پیش‌فرض تعریف نشده است.',
  noTurnover: 'گردشی برای این تفصیلی پیدا نشد.',
  turnoverOf: (code: string) => `عملکرد مالی مشتری ${code}`,
} as const;

const UNNAMED_EXCEL = 'report.xlsx';

/** The columns of a party's turnover, in their order. */
const TURNOVER_FIELDS = [
  'tempRegNumberStr',
  'regDate',
  'description',
  'creditStr',
  'debitStr',
  'runningBalance_ScopedStr',
  'balanceType_Scoped',
  'journalDesc',
] as const;

/** The making of a file. It comes to its end, and tells how it ended, even when its screen has been left. */
export const useExport = <Of = void>(make: (of: Of) => Promise<void>) =>
  useMutation({
    mutationFn: make,
    // The error's own text comes first, so the messages thrown below reach the user as written;
    // the general one covers an empty message.
    onError: (error) => showToast(error.message || TEXTS.failed, 'danger'),
  });

/**
 * The default for `share` is evaluated only when no argument is given: a caller that had to fetch
 * first passes the one it began earlier, and a second is not begun.
 */
const shareCsv = (
  name: string,
  columns: readonly FlatColumn[],
  rows: readonly TableRow[],
  share = beginSharing(),
) => shareFile(csvOf(columns, rows, cellText), stampedName(name, new Date(), 'csv'), CSV_MIME, share);

export const shareAccounts = (
  level: number,
  meta: readonly ReviewColumn[],
  rows: readonly AccountListRow[],
): Promise<void> => shareCsv(`${PAGE_TITLE} - ${levelLabel(level)}`, fileColumnsOf(meta), rows);

export async function shareDocuments(
  filters: ReviewFilters,
  selection: ReviewSelection,
  fiscalYearId: FiscalYearId,
  order: DateOrder,
): Promise<void> {
  // Begun before the pages are fetched, not when the file is ready.
  const share = beginSharing();
  // Reads every page from the service, in the date order given, and not just the rows that a
  // screen has loaded so far.
  const { meta, rows } = await fetchAllDocuments({
    ...documentDetailBody(filters, selection, fiscalYearId),
    sortModel: sortModelOf(order),
    filterModel: {},
  });
  await shareCsv(`${PAGE_TITLE} - ${levelLabel(5)}`, fileColumnsOf(meta, 'rowNumber'), rows, share);
}

/** The workbook that the service makes of all parties found. */
export async function shareDetails(
  filters: ReviewFilters,
  selection: ReviewSelection,
  sortModel: SortModel,
  filterModel: FilterModel,
  total: number,
): Promise<void> {
  const share = beginSharing();
  // The range from 0 to `total` asks for all parties in one go. The grouping lists stay empty, and
  // `model` carries the same filters and selection as the list on screen, so the workbook matches
  // it.
  const { bytes, disposition } = await downloadServerExcel({
    excelType: 'documents-review-detail-list',
    data: {
      sortModel,
      filterModel: stringifyFilterValues(filterModel) as FilterModel,
      startRow: 0,
      endRow: total,
      groupKeys: [],
      rowGroupCols: [],
      valueCols: [],
      model: detailListBody(filters, selection),
    },
  });
  // The file keeps the name that the service sent, with `report.xlsx` as the fallback.
  await shareFile(bytes, fileNameOfDisposition(disposition, UNNAMED_EXCEL), XLSX_MIME, share);
}

/** Makes the file of one party's turnover; `variables` tells whose is being made. */
export function useTurnoverExport(filters: ReviewFilters) {
  const fetchFiscalYear = useFetchFiscalYear();
  return useExport(async ({ detailId, detailCode }: DetailListRow) => {
    const share = beginSharing();
    const fiscalYearId = await fetchFiscalYear();
    // Turnover is read within a fiscal year, so without a default one the export stops here and
    // the message is shown as a toast.
    if (fiscalYearId === null) throw new Error(TEXTS.noFiscalYear);
    // The screen's own turnover query is switched off for a reversed range; this path does not go
    // through that query and has to check for itself.
    if (isNumberRangeInvalid(filters.fromCode, filters.toCode)) throw new Error(RANGE_ERROR);
    // A party without an id can have no turnover, so no request is sent and the empty result takes
    // the same way as a search that found nothing.
    const { meta, rows } = detailId
      ? await fetchAllDocuments(detailTurnoverBody(filters, fiscalYearId, detailId))
      : { meta: [], rows: [] };
    // Nothing found is told as information and the mutation still counts as a success; no file
    // with a bare header line is made.
    if (!rows.length) {
      showToast(TEXTS.noTurnover, 'info');
      return;
    }
    const columns = fileColumnsOf(meta);
    // The walk goes over `TURNOVER_FIELDS` and not over the server's columns, so the file keeps
    // that fixed order. A field that the server did not describe is simply absent.
    await shareCsv(
      TEXTS.turnoverOf(toPersianDigits(detailCode ?? '')),
      TURNOVER_FIELDS.flatMap((field) => columns.filter((column) => column.field === field)),
      rows,
      share,
    );
  });
}
