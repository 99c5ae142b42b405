import { useState } from 'react';
import { useReadPurchasedItems } from './queries';
import type { CardexMode, ProductOption } from './records';
import { matchProductAcrossModes, toProductOptions } from './rules';

type Choice = {
  mode: CardexMode;
  product: ProductOption | null;
  /** What the picker opens with; null while it is closed. */
  search: string | null;
};

/** The product that the cardex is about. It goes along when the mode changes, and otherwise is asked for again. */
export function useCardexProduct() {
  const [choice, choose] = useState<Choice>({ mode: 'aggregate', product: null, search: null });
  const readItems = useReadPurchasedItems();

  async function changeMode(mode: CardexMode) {
    if (mode === choice.mode) return;
    const { product } = choice;
    const emptied: Choice = { mode, product: null, search: null };
    choose(emptied);
    if (!product) return;
    // A failure is told by a toast, and the product can still be chosen by hand.
    const items = await readItems().catch(() => null);
    if (!items) return;
    const same = matchProductAcrossModes(product, toProductOptions(items, mode));
    const next = same
      ? { ...emptied, product: same }
      : { ...emptied, search: product.partNumber || product.baseItemName };
    // Whatever was chosen meanwhile stays.
    choose((now) => (now === emptied ? next : now));
  }

  return {
    ...choice,
    changeMode,
    openPicker: () => choose({ ...choice, search: '' }),
    closePicker: () => choose({ ...choice, search: null }),
    pick: (product: ProductOption) => choose({ ...choice, product, search: null }),
  };
}
