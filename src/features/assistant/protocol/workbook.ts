/*
 * Has the service write a table as a workbook and passes the file to the system for sharing. The
 * handle from `beginSharing` is taken before the request and handed to `shareFile` at the end.
 */
import { beginSharing } from '@/core/session/screenCover';
import { fileNameOfDisposition, safeFileName, shareFile, XLSX_MIME } from '@/frame/tables/shareFile';
import { AssistantRequestError, TEXTS } from './errors';
import type { StructuredTableData } from './records';
import { assistantFetch, connectionFailure, failureOf } from './requests';

const UNNAMED = 'جدول';
const EXTENSION = '.xlsx';

export function xlsxFileNameOf(disposition: string | null, title: string | null | undefined): string {
  // `||` rather than `??`, because a header without a usable name gives an empty text.
  const name = fileNameOfDisposition(disposition, '') || safeFileName(title ?? '', UNNAMED);
  return name.toLowerCase().endsWith(EXTENSION) ? name : name + EXTENSION;
}

/** Has the table written as a workbook and offers it to other apps. */
export async function downloadTableXlsx(table: StructuredTableData): Promise<void> {
  const share = beginSharing();
  const response = await assistantFetch('tables/xlsx', { method: 'POST', body: table });
  if (!response.ok) throw await failureOf(response, { findsAssistant: true, fallback: TEXTS.workbook });
  // The connection can still break after a good status, while the body is read; that gets the same
  // words as a failed request.
  const content = await response.arrayBuffer().catch((error) => {
    throw connectionFailure(error);
  });
  if (!content.byteLength) throw new AssistantRequestError(TEXTS.workbook, response.status);
  const name = xlsxFileNameOf(response.headers.get('Content-Disposition'), table.title);
  await shareFile(new Uint8Array(content), name, XLSX_MIME, share);
}
