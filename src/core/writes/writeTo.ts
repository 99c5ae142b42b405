import type { AxiosInstance } from 'axios';
import { messageProbe } from '../http/replies';

/** `hadMessage` tells that the server's own message was shown, so that nobody shows another. */
export type WriteResult<Data = unknown> = { data: Data | null; hadMessage: boolean };

export async function writeTo<Data = unknown>(
  service: AxiosInstance,
  method: 'post' | 'put' | 'delete',
  path: string,
  body?: object,
): Promise<WriteResult<Data>> {
  const probe = messageProbe(service);
  const { data } = await service.request<Data | null>({ method, url: path, data: body, ...probe.config });
  return { data: data ?? null, hadMessage: probe.hadMessage() };
}
