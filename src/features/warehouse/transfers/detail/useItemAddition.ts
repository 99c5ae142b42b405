import { useState } from 'react';
import { sayDone } from '@/design/feedback/sayDone';
import { showToast } from '@/design/feedback/toast';
import { showMistake } from '@/design/inputs/FieldError';
import { parseQtyText } from '../../requisitions/quantities';
import { useAddTransferItem, useWarehouseProducts } from '../queries';
import type { Transfer, TransferItem } from '../records';
import { cappedNoticeOf, qtyOfItem, validateTransferQty } from '../rules';

const TEXTS = {
  noItem: 'کالا را انتخاب کنید.',
  nothingLeft: 'برای این کالا موجودی قابل استفاده‌ای در انبار مبدأ باقی نمانده است.',
  done: 'کالا به حواله افزوده شد.',
} as const;

const NO_ERRORS: { item?: string; qty?: string } = {};

/** An item of the sender's stock and how much of it goes into a draft; begins anew once it was added. */
export function useItemAddition(transfer: Transfer, items: readonly TransferItem[]) {
  const stock = useWarehouseProducts(transfer.senderWarehouseId);
  const addition = useAddTransferItem();
  const [chosenId, setChosenId] = useState<string | null>(null);
  const [qtyText, setQtyText] = useState('');
  const [errors, setErrors] = useState(NO_ERRORS);
  const chosen = stock.rows?.find((row) => row.ownerMarketSourceBaseItemId === chosenId);
  const busy = addition.isPending;

  function choose(id: string | null) {
    setChosenId(id);
    setErrors(NO_ERRORS);
  }

  return {
    stock,
    chosenId,
    chosen,
    choose,
    qtyText,
    typeQty(text: string) {
      // Separators and points stay, so that "12.5" is refused and never becomes 125.
      setQtyText(text.replace(/[^0-9۰-۹٠-٩.,٫٬/]/g, ''));
      setErrors({ item: errors.item });
    },
    errors,
    busy,
    async add() {
      if (busy) return;
      if (!chosen) {
        setErrors({ item: TEXTS.noItem });
        return showMistake();
      }
      const qty = parseQtyText(qtyText);
      // What the transfer holds of it by now no longer counts as usable.
      const held = qtyOfItem(items, chosen);
      const problem = validateTransferQty(qty, held + (chosen.onHandOty ?? 0));
      setErrors(problem ? { qty: problem } : NO_ERRORS);
      if (problem || qty === null) return showMistake();

      const result = await addition
        .mutateAsync({
          transferBetweenWarehouseId: transfer.transferBetweenWarehouseId,
          ...chosen,
          seen: { qty: 0 },
          typed: { qty },
        })
        // The reason is told by a toast, and what was entered stays for another try.
        .catch(() => null);
      if (!result) return;
      if (result.accepted === 0) {
        showToast(TEXTS.nothingLeft, 'danger');
        return;
      }
      const notice = cappedNoticeOf(qty, result.accepted);
      if (notice) showToast(notice, 'warning');
      else sayDone(result, TEXTS.done);
      choose(null);
      setQtyText('');
    },
  };
}
