import type { WriteResult } from '@/core/writes/writeTo';
import { showToast } from './toastStore';

/** Says that something was written, unless the server has said so itself. */
export function sayDone({ hadMessage }: Pick<WriteResult, 'hadMessage'>, text: string): void {
  if (!hadMessage) showToast(text);
}
