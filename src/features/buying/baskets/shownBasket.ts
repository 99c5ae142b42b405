import type { BuyingKind } from '../../orders/kinds';
import { useBaskets } from './queries';
import type { BasketRow } from './records';

/** What an address says of a basket: it may name it alone, or bring what the screen before knew of it. */
type BasketAddress = Partial<Record<'id' | 'storeId' | 'storeName' | 'title' | 'kind', string>>;

export type ShownBasket = {
  id: string;
  kind: BuyingKind;
  storeId: string;
  storeName: string;
  title: string;
  /**
   * As the list of baskets has it; absent until that was read. Anybody can write an address: what somebody is to agree to,
   * or is told of a write, comes from here alone.
   */
  row: BasketRow | undefined;
};

export function useShownBasket(address: BasketAddress): ShownBasket {
  const { id = '' } = address;
  const kind = address.kind === 'service' ? 'service' : 'goods';
  const otherKind = kind === 'service' ? 'goods' : 'service';
  const isThis = ({ orderHeaderId }: BasketRow) => orderHeaderId === id;
  const drafts = useBaskets(kind, !!id).data;
  const ofKind = drafts?.find(isThis);
  const others = useBaskets(otherKind, !!id && !!drafts && !ofKind).data;
  const row = ofKind ?? others?.find(isThis);
  return {
    id,
    kind: row && !ofKind ? otherKind : kind,
    storeId: row?.storeId || address.storeId || '',
    storeName: row?.storeName || address.storeName || '',
    title: row ? (row.title ?? '') : (address.title ?? ''),
    row,
  };
}
