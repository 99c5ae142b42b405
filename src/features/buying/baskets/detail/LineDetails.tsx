/*
 * Shows the product sheet of one basket line, first from the line itself and then with what a
 * gallery search adds. Two states of the line are at work: `opened`, a snapshot, feeds the
 * description of the item, while `line`, the current one, feeds the pricing and the quantity bar.
 * When the line leaves the list, the description therefore stays and only pricing and bar go.
 */
import { useFinishedTyping } from '@/core/writes/useField';
import type { BuyingKind } from '../../../orders/kinds';
import { useGallery } from '../../catalog/queries';
import { OrderBar } from '../../items/OrderBar';
import { ProductInfoSheet } from '../../items/ProductInfoSheet';
import { basketQty, itemOfLine } from '../itemWrites';
import type { BasketLine } from '../records';
import { isSalePolicyLine } from '../rules';
import { useBasketQty } from '../useItemWrites';
import { type LineEstimate, lineFigures } from './lineFigures';

type LineDetailsProps = {
  /** The line as it was when its details were opened. */
  opened: BasketLine;
  /** The line as it is; absent when the list no longer holds it. */
  line: BasketLine | undefined;
  orderHeaderId: string;
  storeId: string;
  kind: BuyingKind;
  estimate: LineEstimate;
  onClose: () => void;
};

/** The details of a line's item: at once what the line tells, then also what the seller's gallery adds. */
export function LineDetails({
  opened,
  line,
  orderHeaderId,
  storeId,
  kind,
  estimate,
  onClose,
}: LineDetailsProps) {
  const { msbiId, partNumber } = opened;
  // Without an msbiId the second argument is false, as no gallery item could then be matched to
  // the line.
  const gallery = useGallery(
    {
      kind,
      ownerNetworkId: storeId,
      searchText: partNumber ?? '',
      groupIds: [],
      sourceIds: [],
      attributes: [],
      sort: 'popular',
      sellerItemsOnly: false,
      galleryOthersOnly: false,
    },
    !!msbiId,
  );
  // The text search may bring several items, so the id decides. Only the first page is looked
  // through; when the item is not on it, the line's own data stands.
  const found = gallery.data?.pages[0]?.list.find((item) => item.marketSourceBaseItemId === msbiId);
  // `known` is spread last over the line's fields, so a null price from the gallery would wipe out
  // the price of the line. Values such as 0 or an empty string pass this filter and do override.
  const known = Object.fromEntries(Object.entries(found ?? {}).filter(([, value]) => value != null));
  const figures = line && lineFigures(line, estimate);
  return (
    <ProductInfoSheet
      item={{
        itemId: opened.orderDetailId,
        title: opened.itemDesc,
        partNumber,
        producer: opened.producer,
        price: opened.price,
        isSalePolicy: isSalePolicyLine(opened),
        marketSourceBaseItemId: msbiId,
        baseItemId: opened.baseItemId,
        mrq: opened.mrq,
        batchSize: opened.batchSize,
        cartonQty: opened.cartonQty,
        vehicles: opened.vehicles,
        ...known,
      }}
      kind={kind}
      ownerNetworkId={storeId}
      pricing={figures && !figures.policy ? figures.pricing : null}
      bar={line && <LineInfoBar line={line} orderHeaderId={orderHeaderId} estimate={estimate} />}
      onClose={onClose}
    />
  );
}

type LineInfoBarProps = { line: BasketLine; orderHeaderId: string; estimate?: LineEstimate };

/** The order bar under the details of a basket line. */
function LineInfoBar({ line, orderHeaderId, estimate }: LineInfoBarProps) {
  const item = itemOfLine(orderHeaderId, line);
  const input = useBasketQty(item, line.qty ?? 0, line);
  useFinishedTyping(basketQty.record(item));
  const { policy, netText } = lineFigures(line, estimate);
  // `stored` is null when the quantity is 0 or missing and on a policy line; otherwise it pairs
  // the line's quantity with its net text.
  return (
    <OrderBar
      input={input}
      pack={line}
      stored={line.qty && !policy ? { qty: line.qty, total: netText } : null}
      error={input.problem}
    />
  );
}
