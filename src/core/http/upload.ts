import type { AxiosInstance, AxiosResponse } from 'axios';
import { upload } from '@/platform/upload';
import type { UploadFile } from '@/platform/upload.types';
import type { RequestOptions } from './client';

export type { UploadFile };
export type FormPart = readonly [name: string, value: string | UploadFile];

type UploadOptions = Omit<RequestOptions, 'onUploadProgress'> & {
  /** Told in bytes. */
  onProgress?: (sent: number, total: number) => void;
};

/** Texts and files as one form, its parts in the order given. */
export async function formOf(parts: readonly FormPart[]): Promise<FormData> {
  const form = new FormData();
  for (const [name, value] of parts) {
    if (typeof value === 'string') form.append(name, value);
    else await upload.appendFile(form, name, value);
  }
  return form;
}

/** Sends texts and files as one form. */
export async function postForm<Reply = unknown>(
  client: AxiosInstance,
  path: string,
  parts: readonly FormPart[],
  { onProgress, headers, ...options }: UploadOptions = {},
): Promise<AxiosResponse<Reply>> {
  return client.post<Reply>(path, await formOf(parts), {
    ...options,
    headers: { ...headers, 'Content-Type': 'multipart/form-data' },
    transformRequest: (data) => data,
    onUploadProgress:
      onProgress &&
      (({ loaded, total }) => {
        if (total) onProgress(loaded, total);
      }),
  });
}
