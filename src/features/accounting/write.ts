import { messageProbe } from '@/core/replies';
import { api } from '@/core/services';
import { showToast } from '@/design/feedback/toastStore';

/** `hadMessage` tells that the server's own message was shown, so that nobody shows another. */
export type WriteResult<Data = unknown> = { data: Data | null; hadMessage: boolean };

export async function writeToFinance<Data = unknown>(
  method: 'post' | 'put',
  path: string,
  body: object,
): Promise<WriteResult<Data>> {
  const probe = messageProbe(api.fin);
  const { data } = await api.fin[method]<Data | null>(path, body, probe.config);
  return { data: data ?? null, hadMessage: probe.hadMessage() };
}

export function sayDone({ hadMessage }: WriteResult, text: string): void {
  if (!hadMessage) showToast(text);
}
