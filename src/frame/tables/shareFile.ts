import { beginSharing } from '@/core/session/screenCover';
import { files } from '@/platform/files';
import { sharing } from '@/platform/sharing';

export const XLSX_MIME = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
export const CSV_MIME = 'text/csv';

const NO_SHARING = 'اشتراک‌گذاری فایل روی این گوشی در دسترس نیست.';
const UNNAMED = 'file';
const FORBIDDEN = /[\\/:*?"<>|]+/g;

/** A plain file name: it can neither name another folder nor be one. */
export function safeFileName(name: string, fallback: string): string {
  const safe = name.replace(FORBIDDEN, ' ').trim();
  return /^\.*$/.test(safe) ? fallback : safe;
}

function decode(text: string): string | undefined {
  try {
    return decodeURIComponent(text);
  } catch {
    return undefined;
  }
}

/** The name that the server gives a download; its extended form can hold Persian letters and goes first. */
export function fileNameOfDisposition(header: string | null | undefined, fallback: string): string {
  const extended = /filename\*\s*=\s*(?:UTF-8|utf-8)''([^;]*)/.exec(header ?? '')?.[1];
  const plain = /filename\s*=\s*"?([^";]*)/.exec(header ?? '')?.[1] ?? '';
  const decoded = extended === undefined ? undefined : decode(extended.trim());
  return safeFileName(decoded ?? plain.trim(), fallback);
}

type FileContent = string | Uint8Array<ArrayBuffer> | Iterable<string>;

function* bytesOf(content: FileContent) {
  if (content instanceof Uint8Array) {
    yield content;
    return;
  }
  const encoder = new TextEncoder();
  for (const text of typeof content === 'string' ? [content] : content) yield encoder.encode(text);
}

/**
 * Hands a file to another app; a long one may come piece by piece. It fails with a message for the user. If the
 * content must first be asked of the server, call `beginSharing` before that and give its result as `share`.
 */
export async function shareFile(
  content: FileContent,
  name: string,
  mimeType: string,
  share = beginSharing(),
): Promise<void> {
  const file = await files.writeToCache(safeFileName(name, UNNAMED), bytesOf(content), mimeType);
  if (!(await sharing.isAvailable())) throw new Error(NO_SHARING);
  await share(() => sharing.share(file));
}
