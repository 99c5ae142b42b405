import type { AxiosInstance } from 'axios';
import { messageProbe } from '../http/replies';

export type WriteResult<Data = unknown> = {
  data: Data | null;
  /** The server's own message was shown: the screen shows none of its own. */
  hadMessage: boolean;
  /** The form held what had been there before: nothing was sent. */
  isUnchanged?: boolean;
};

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
