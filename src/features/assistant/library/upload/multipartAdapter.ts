/*
 * Uploads a file in a single form request and turns the browser's request events into one promise.
 * The options are read once, when the adapter is made, while each upload opens a request of its
 * own. Progress events go to the caller, and the reply text is read as JSON where possible to
 * become the result.
 */
import { untilAborted } from './aborting';
import type { UploadAdapter, UploadResult } from './records';

type MultipartOptions = {
  url: string;
  method?: string;
  headers?: Readonly<Record<string, string>>;
  withCredentials?: boolean;
  fieldName?: string;
  /** Sent after the file. */
  extraFields?: Readonly<Record<string, string>>;
};

/**
 * An empty body gives undefined, and text that isn't JSON is kept as it is, so an odd reply
 * doesn't fail an upload that the server accepted.
 */
function dataOf(body: string): unknown {
  if (!body) return undefined;
  try {
    return JSON.parse(body);
  } catch {
    return body;
  }
}

function resultOf(body: string): UploadResult {
  const data = dataOf(body);
  // The body "null" parses to null, hence the optional access; a url that isn't a string stays in
  // data alone.
  const url = (data as { url?: unknown } | null | undefined)?.url;
  return typeof url === 'string' ? { data, url } : { data };
}

/** Sends a file as one form. Only a request of this kind tells how much of it has gone out. */
export function createXhrUploadAdapter(options: MultipartOptions): UploadAdapter {
  const { url, method = 'POST', headers = {}, withCredentials = false } = options;
  const { fieldName = 'file', extraFields = {} } = options;
  return {
    upload: (file, { signal, onProgress }) =>
      untilAborted(signal, ({ resolve, reject }) => {
        const request = new XMLHttpRequest();
        request.open(method, url);
        request.withCredentials = withCredentials;
        // Headers can be set only between open and send; earlier or later the request throws.
        for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
        request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
          if (lengthComputable) onProgress(loaded, total);
        };
        request.onload = () => {
          const { status, responseText } = request;
          // onload also fires for replies such as 404 or 500, so the status has to be tested here.
          if (status >= 200 && status < 300) resolve(resultOf(responseText));
          else reject(new Error(`Upload failed with status ${status}.`));
        };
        request.onerror = () => reject(new Error('Upload failed (network error).'));

        const form = new FormData();
        form.append(fieldName, file, file.name);
        for (const [name, value] of Object.entries(extraFields)) form.append(name, value);
        request.send(form);
        return () => request.abort();
      }),
  };
}
