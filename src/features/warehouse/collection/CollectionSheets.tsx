import type { WriteResult } from '@/core/writes/writeTo';
import { sayDone } from '@/design/feedback/sayDone';
import { formatCode } from '@/design/format/money';
import { ReasonSheet } from '@/design/sheets/ReasonSheet';
import { RETURN_DESCRIPTION_MAX } from '../requisitions/documents';
import { useSeenRound } from '../requisitions/queries';
import type { RequisitionHeader } from '../requisitions/records';
import type { PickedQuantities } from './picking/rules';
import { useAcceptCollection, useReturnCollection } from './queries';

/** What can become of a requisition that waits to be collected. */
export type CollectionAction = {
  kind: keyof typeof ACTIONS;
  /** As it was shown when its user was asked. */
  row: RequisitionHeader;
  /** What was typed to it is still being stored. */
  isWaiting?: boolean;
  /** What was gathered, where somebody has done that here. */
  picked?: () => PickedQuantities;
};

const ACTIONS = {
  accept: {
    title: 'تائید جمع‌آوری',
    message: (number: string) => `جمع‌آوری درخواست ${number} تائید می‌شود و از این فهرست به مرحله بعد می‌رود.`,
    done: (number: string) => `جمع‌آوری درخواست ${number} تائید شد.`,
    description: undefined,
  },
  return: {
    title: 'برگشت از جمع‌آوری',
    message: (number: string) => `درخواست ${number} از جمع‌آوری برمی‌گردد و از این فهرست خارج می‌شود.`,
    done: (number: string) => `درخواست ${number} از جمع‌آوری برگشت.`,
    description: {
      label: 'توضیحات برگشت',
      max: RETURN_DESCRIPTION_MAX,
      required: true,
      requiredError: 'توضیحات برگشت را بنویسید.',
    },
  },
} as const;

type CollectionSheetsProps = { action: CollectionAction; onClose: () => void; onDone?: () => void };

/** Asks before a requisition leaves the collection. */
export function CollectionSheets({ action, onClose, onDone }: CollectionSheetsProps) {
  const { kind, row, isWaiting, picked } = action;
  const { title, message, done, description } = ACTIONS[kind];
  const number = formatCode(row.factorId);
  const round = useSeenRound(row);
  const acceptance = useAcceptCollection();
  const returning = useReturnCollection();
  const carryOut: Record<CollectionAction['kind'], (text: string) => Promise<WriteResult>> = {
    accept: () => acceptance.mutateAsync({ row, round, picked: picked?.() }),
    return: (text) => returning.mutateAsync({ row, round, description: text }),
  };

  async function confirm(text: string) {
    // The reason is told by a toast, and the sheet stays for another try.
    const result = await carryOut[kind](text).catch(() => null);
    if (!result) return;
    sayDone(result, done(number));
    onClose();
    onDone?.();
  }

  return (
    <ReasonSheet
      testID={`sheet-collection-${kind}`}
      title={`${title} ${number}`}
      message={message(number)}
      confirmLabel={title}
      description={description}
      busy={isWaiting || acceptance.isPending || returning.isPending}
      onConfirm={(text) => void confirm(text)}
      onClose={onClose}
    />
  );
}
