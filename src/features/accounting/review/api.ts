/*
 * Sends the requests of the review and brings their replies into one shape. The list calls share
 * listFetch, which passes each reply through pageOf. The export of documents asks for page after
 * page through the same call and joins them. The Excel download reads raw bytes, because its reply
 * may be a workbook or a refusal in JSON.
 */
import { arrayOf } from '@/core/http/replies';
import { api } from '@/core/http/services';
import { XLSX_MIME } from '@/frame/tables/shareFile';
import type { AccountListRow, DetailListRow, DocumentTurnoverRow, ReviewPage } from './records';
import type { FilterModel, RequestBody, SortModel } from './requests';

const NO_EXCEL = 'دریافت فایل اکسل انجام نشد.';

/**
 * An empty reply becomes a page without rows. Without a numeric totalRecords the total is just the
 * rows of this page: three rows give total 3 with isCounted false, so callers must check isCounted
 * before they trust it as the full count.
 */
function pageOf<Row>(reply: unknown): ReviewPage<Row> {
  const { list, meta, header, totalRecords } = (reply ?? {}) as Record<string, unknown>;
  const rows = arrayOf<Row>(list);
  return {
    rows,
    meta: arrayOf(meta),
    header: (header as ReviewPage<Row>['header']) ?? null,
    isCounted: typeof totalRecords === 'number',
    total: typeof totalRecords === 'number' ? totalRecords : rows.length,
  };
}

const listFetch =
  <Row>(path: string) =>
  async (body: RequestBody, signal?: AbortSignal) =>
    pageOf<Row>((await api.fin.post(path, body, { signal })).data);

export const fetchAccounts = listFetch<AccountListRow>('account/list');
export const fetchDetails = listFetch<DetailListRow>('detail/list');
export const fetchDocuments = listFetch<DocumentTurnoverRow>('document/detail');

/** The app can't draw while a reply comes in and is read: one with all lines of a year would hold it for seconds. */
export const EXPORT_PAGE_SIZE = 1000;
/**
 * Counts the first reading too. The last one runs to its end even if the total changes again.
 */
const ATTEMPTS = 3;

/** The document lines of all pages. When others write meanwhile, lines move between pages: then it begins again. */
export async function fetchAllDocuments(
  body: RequestBody,
  attempts = ATTEMPTS,
): Promise<ReviewPage<DocumentTurnoverRow>> {
  // The page fields come after the spread, so they replace any paging in the body.
  const ask = (pageNumber: number) => fetchDocuments({ ...body, pageNumber, pageSize: EXPORT_PAGE_SIZE });
  const first = await ask(1);
  const pages = [first.rows];
  let [last, loaded] = [first, first.rows.length];
  // With a count, 2500 lines take pages of 1000, 1000 and 500; an empty page also ends the loop.
  // Without one, a page shorter than 1000 is the last, so exactly 2000 lines cost a third, empty
  // request.
  while (first.isCounted ? last.rows.length && loaded < first.total : last.rows.length === EXPORT_PAGE_SIZE) {
    last = await ask(pages.length + 1);
    if (first.isCounted && last.total !== first.total && attempts > 1) {
      return fetchAllDocuments(body, attempts - 1);
    }
    pages.push(last.rows);
    loaded += last.rows.length;
  }
  // The columns, header and total stay those of the first page.
  return { ...first, rows: pages.flat() };
}

type ExcelDownloadRequest = {
  excelType: 'documents-review-detail-list';
  data: {
    sortModel: SortModel;
    filterModel: FilterModel;
    startRow: 0;
    endRow: number;
    groupKeys: [];
    rowGroupCols: [];
    valueCols: [];
    /** What the list itself was asked with. */
    model: RequestBody;
  };
};

type ServerExcelFile = { bytes: Uint8Array<ArrayBuffer>; disposition: string | null };

/** A refusal comes as JSON, even under a status of success. */
function refusalIn(bytes: Uint8Array): string {
  try {
    return JSON.parse(new TextDecoder().decode(bytes))?.message?.description || NO_EXCEL;
  } catch {
    return NO_EXCEL;
  }
}

export async function downloadServerExcel(request: ExcelDownloadRequest): Promise<ServerExcelFile> {
  const { data, headers } = await api.root.post<ArrayBuffer>('excel/download', request, {
    responseType: 'arraybuffer',
    headers: { Accept: `${XLSX_MIME}, application/json` },
  });
  const bytes = new Uint8Array(data);
  // Must come before the bytes are returned, or a refusal would be saved as if it were a workbook.
  if (String(headers['content-type'] ?? '').includes('application/json')) throw new Error(refusalIn(bytes));
  return { bytes, disposition: headers['content-disposition'] ?? null };
}
