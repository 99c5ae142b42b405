import { useRouteParams } from '@/core/routeParams';
import type { BuyingKind } from '../../../orders/kinds';
import { useBaskets } from '../queries';
import type { BasketRow } from '../records';

type Params = { id?: string; storeId?: string; storeName?: string; title?: string; kind?: string };

export type ShownBasket = {
  id: string;
  kind: BuyingKind;
  storeId: string;
  storeName: string;
  title: string;
  /** As the list of baskets has it; absent until that was read. */
  row: BasketRow | undefined;
};

/** The basket of the address, which may name it alone or bring what the screen before knew of it. */
export function useShownBasket(): ShownBasket {
  const params = useRouteParams<Params>();
  const { id = '' } = params;
  const kind = params.kind === 'service' ? 'service' : 'goods';
  const row = useBaskets(kind).data?.find(({ orderHeaderId }) => orderHeaderId === id);
  return {
    id,
    kind,
    storeId: params.storeId || row?.storeId || '',
    storeName: params.storeName || row?.storeName || '',
    title: row ? (row.title ?? '') : (params.title ?? ''),
    row,
  };
}
