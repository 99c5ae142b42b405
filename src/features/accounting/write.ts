import { type QueryKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { isLost } from '@/core/lostAnswers';
import { invalidate } from '@/core/queries';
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

/** A write is done once all that shows its result was read again; that is also read where only the answer was lost. */
export function useFinanceWrite<Variables, Result>(
  write: (variables: Variables) => Promise<Result>,
  keys: readonly QueryKey[],
) {
  const client = useQueryClient();
  return useMutation({
    mutationFn: write,
    onSuccess: () => invalidate(client, keys),
    onError(error) {
      if (isLost(error)) void invalidate(client, keys);
    },
  });
}

export function sayDone({ hadMessage }: WriteResult, text: string): void {
  if (!hadMessage) showToast(text);
}
