import { isServiceUrl } from '@/core/config';
import { ApiError } from '@/core/http/envelope';
import { api, currentAccessToken } from '@/core/http/services';
import { beginSharing } from '@/core/session/screenCover';
import { sessionStore } from '@/core/session/session';
import { showToast } from '@/design/feedback/toast';
import { printing } from '@/platform/printing';
import { shareFile } from '../tables/shareFile';

export type ReportRequest = { reportName: string; reportParams: Readonly<Record<string, unknown>> };
export type OrderDocument = 'proforma' | 'invoice';

export const REPORT_PAGE_SIZE_OPTIONS = [
  { value: 'a4l', label: 'A4 افقی' },
  { value: 'a4p', label: 'A4 عمودی' },
  { value: 'a5l', label: 'A5 افقی' },
  { value: 'a4pu', label: 'A4 عمودی غیر رسمی' },
  { value: 'a5lu', label: 'A5 افقی غیر رسمی' },
] as const;

export type ReportPageSize = (typeof REPORT_PAGE_SIZE_OPTIONS)[number]['value'];

export const DEFAULT_REPORT_PAGE_SIZE: ReportPageSize = 'a4l';
const PORTRAIT: readonly ReportPageSize[] = ['a4p', 'a4pu'];

export const REPORT_FAILED = 'ساخت فایل چاپ انجام نشد؛ دوباره تلاش کنید.';

const NOT_READY = 'فایل چاپ آماده نشد.';
const DEFAULT_TITLE = 'چاپ';

export const finalInvoiceReportName = (withVat: boolean) =>
  withVat ? 'sal_final_invoice' : 'sal_final_invoiceWithoutVat';

export function orderReportName(document: OrderDocument, withVat: boolean): string {
  if (document === 'invoice') return finalInvoiceReportName(withVat);
  return withVat ? 'sal_draft_invoice' : 'sal_draft_invoiceWithoutVat';
}

/**
 * Has the server build a report; gives the address of its page, or nothing when the server names none. It fails
 * quietly when the session has ended meanwhile: the page would be read with the next one's rights.
 */
export async function createReport(
  reportName: string,
  reportParams: ReportRequest['reportParams'],
): Promise<string | null> {
  const sessionId = sessionStore.sessionId();
  const { data } = await api.user.post<unknown>('report', {
    reportName,
    reportParams,
  } satisfies ReportRequest);
  if (sessionStore.sessionId() !== sessionId) throw new ApiError('canceled', REPORT_FAILED);
  // The address comes bare, or in a record of its own.
  const address = (data as { data?: unknown } | null)?.data ?? data;
  return typeof address === 'string' && address ? address : null;
}

/** The reason that the report service gives for a refusal. */
export function reportErrorOf(text: string): string | null {
  try {
    const error: unknown = JSON.parse(text)?.error;
    return (typeof error === 'string' && error.trim()) || null;
  } catch {
    return null;
  }
}

export async function fetchReportHtml(url: string, request: typeof fetch = fetch): Promise<string> {
  const token = currentAccessToken();
  // The address comes from a reply. Wherever it leads, the token stays with the service.
  const options = token && isServiceUrl(url) ? { headers: { Authorization: `Bearer ${token}` } } : undefined;
  let isRefused: boolean;
  let text: string;
  try {
    const response = await request(url, options);
    isRefused = !response.ok;
    text = await response.text();
  } catch {
    throw new Error(REPORT_FAILED);
  }
  if (isRefused) throw new Error(reportErrorOf(text) ?? REPORT_FAILED);
  return text;
}

/** Prints a page, or offers it as a file where printing fails. */
export async function showReport(
  html: string,
  title: string,
  pageSize = DEFAULT_REPORT_PAGE_SIZE,
  share = beginSharing(),
): Promise<void> {
  const orientation = PORTRAIT.includes(pageSize) ? 'portrait' : 'landscape';
  try {
    await share(() => printing.printHtml(html, orientation));
  } catch {
    await shareFile(html, `${title}.html`, 'text/html', share);
  }
}

/** Fetches a report's page and prints it. Whatever goes wrong is told to the user. */
export async function openReport(
  url: string | null | undefined,
  title = DEFAULT_TITLE,
  pageSize = DEFAULT_REPORT_PAGE_SIZE,
): Promise<void> {
  if (!url) {
    showToast(NOT_READY, 'warning');
    return;
  }
  const share = beginSharing();
  try {
    await showReport(await fetchReportHtml(url), title, pageSize, share);
  } catch (error) {
    showToast((error instanceof Error && error.message) || REPORT_FAILED, 'danger');
  }
}
