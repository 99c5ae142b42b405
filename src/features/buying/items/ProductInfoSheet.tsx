/*
 * Shows one item over the whole screen, with an order bar below it where the buyer may add it.
 * What the caller knows of the item is drawn at once, while `useItemInfo` and `useItemVehicles`
 * fill in what the server adds. The sheet works out one `price` and hands it to both the price box
 * and `AddBar`, so that the two agree. `AddBar` keeps the buyer's quantity and reports it through
 * `onAdd`; saving it is left to the caller.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { MdiIcon } from '@/design/MdiIcon';
import { FullScreenWindow } from '@/design/sheets/FullScreenWindow';
import { useTheme } from '@/design/theme';
import { type ItemUses, vehiclesFrom } from '../../orders/items/uses';
import type { BuyingKind } from '../../orders/kinds';
import { useQtyInSellerBaskets } from '../baskets/queries';
import type { LinePricing } from '../baskets/rules';
import { minOrderQtyOf, packSummary } from '../quantity/orderUnits';
import { useFormQty } from '../quantity/qtyInput';
import { FavoriteButton } from './FavoriteButton';
import { compatibleVehicles, picturesOf } from './itemDetails';
import { OrderBar } from './OrderBar';
import { Descriptions, Names, PriceBox, type ProductInfoItem, Specification } from './ProductFacts';
import { ProductPictures } from './ProductPictures';
import { useItemInfo, useItemVehicles } from './queries';

const TEXTS = {
  title: 'جزئیات کالا',
  back: 'بازگشت',
  item: 'کالا',
  add: 'افزودن به سبد',
  saveQty: 'ذخیرهٔ تعداد',
  remove: 'حذف از سبد',
} as const;

export type ProductInfoSheetProps = {
  item: ProductInfoItem;
  kind: BuyingKind;
  /** The store in which the item is seen; empty when there is none. */
  ownerNetworkId: string;
  onClose: () => void;
  /** Lets the buyer add the item. `chosen`: the quantity, where the buyer has changed what stood there. */
  onAdd?: (qty: number, chosen: number | undefined) => void;
  /** For an item that goes straight into one basket: how many that holds, or null while nobody knows. */
  held?: number | null;
  /** The prices of a basket line, in place of the item's own. */
  pricing?: Pick<LinePricing, 'unit' | 'percent' | 'unitNet'> | null;
  /** Takes the place of the sheet's own order bar. */
  bar?: ReactNode;
  /**
   * Handed on to the specification as it is; the sheet does not fetch uses when they are missing.
   */
  uses?: ItemUses | null;
};

/** All that is known of one item of a seller, over the whole screen. It shows while it is mounted. */
export function ProductInfoSheet(props: ProductInfoSheetProps) {
  const { item, kind, ownerNetworkId, onClose, onAdd, held, pricing, bar, uses } = props;
  const { color, space } = useTheme();
  // The top inset goes into the header's padding. The bottom one is added below the scrolled
  // content where neither `bar` nor `onAdd` is given.
  const insets = useSafeAreaInsets();
  const info = useItemInfo(item);

  const itemVehicles = vehiclesFrom(item.vehicles);
  // The search runs for an item that came without vehicles of its own. The hook is still called in
  // the other case, since hooks can't be skipped, but `enabled` keeps it from asking the server.
  const foundVehicles = useItemVehicles({
    kind,
    ownerNetworkId,
    marketSourceBaseItemId: item.marketSourceBaseItemId,
    partNumber: item.partNumber,
    enabled: itemVehicles.length === 0,
  });
  // An empty list stands in as long as the search has no data, so `compatibleVehicles` below reads
  // the names from the features until vehicles arrive.
  const knownVehicles = itemVehicles.length ? itemVehicles : (foundVehicles.data ?? []);
  const vehicles = compatibleVehicles(
    knownVehicles.map(({ title }) => title),
    info.features,
  );

  // A basket line brings its own prices; without one the item's price serves as both unit and net
  // price, and the null percent keeps the price box from showing an earlier price. With unit 1000,
  // percent 12.5 and unitNet 875, the box gets 875 as the price and 1000 as the one before.
  const { unit, percent, unitNet } = pricing ?? { unit: item.price, percent: null, unitNet: item.price };
  // A sale policy hides the number even where the item has a price. `??` lets a price of 0
  // through, while null means that there is nothing to show or to multiply.
  const price = item.isSalePolicy ? null : (unitNet ?? unit ?? null);
  // An empty summary leaves its line out below the price.
  const packing = packSummary(item);

  return (
    <FullScreenWindow testID="sheet-product-info" onClose={onClose}>
      <View
        style={[
          styles.header,
          {
            gap: space[2],
            padding: space[2],
            paddingTop: insets.top + space[2],
            backgroundColor: color.bgSurface,
            borderBottomColor: color.borderSubtle,
          },
        ]}
      >
        <Pressable
          testID="btn-product-info-back"
          accessibilityRole="button"
          accessibilityLabel={TEXTS.back}
          hitSlop={6}
          onPress={onClose}
          style={styles.headerButton}
        >
          <MdiIcon name="arrow-right" size={24} color={color.textPrimary} />
        </Pressable>
        <AppText variant="heading4" numberOfLines={1} accessibilityRole="header" style={styles.headerTitle}>
          {TEXTS.title}
        </AppText>
        <View style={styles.headerButton}>
          <FavoriteButton
            marketSourceBaseItemId={item.marketSourceBaseItemId}
            ownerNetworkId={ownerNetworkId}
            title={item.title ?? ''}
            testID="btn-product-info-favorite"
          />
        </View>
      </View>
      <ScrollView
        style={styles.fill}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{
          gap: space[4],
          padding: space[4],
          paddingBottom: space[6] + (bar || onAdd ? 0 : insets.bottom),
        }}
      >
        <ProductPictures
          paths={picturesOf(info.images, item)}
          isLoading={info.imagesLoading}
          title={item.title ?? undefined}
        />
        <Names item={item} />
        <View style={{ gap: space[2] }}>
          <PriceBox
            isSalePolicy={!!item.isSalePolicy}
            price={price}
            before={percent == null || unit == null ? null : { unit, percent }}
          />
          {packing !== '' && (
            <AppText variant="caption" tone="secondary">
              {packing}
            </AppText>
          )}
        </View>
        <Specification item={item} info={info} vehicles={vehicles} uses={uses} />
        <Descriptions info={info} />
      </ScrollView>
      {bar ??
        (onAdd && item.marketSourceBaseItemId ? (
          <AddBar
            item={item}
            kind={kind}
            ownerNetworkId={ownerNetworkId}
            price={price}
            held={held}
            onAdd={onAdd}
          />
        ) : null)}
    </FullScreenWindow>
  );
}

/**
 * `onAdd` is required here, because the sheet mounts this bar after checking that the caller
 * passed it and that the item has a `marketSourceBaseItemId`.
 */
type AddBarProps = Pick<ProductInfoSheetProps, 'item' | 'kind' | 'ownerNetworkId' | 'held'> &
  Required<Pick<ProductInfoSheetProps, 'onAdd'>> & { price: number | null };

function AddBar({ item, kind, ownerNetworkId, price, held, onAdd }: AddBarProps) {
  // Undefined until the buyer changes the quantity. Until then the bar follows `held` as it
  // becomes known; afterwards the buyer's number wins over a later `held`.
  const [chosen, choose] = useState<number>();
  // The two operators differ on purpose: a `held` of null or 0 falls back to the smallest order,
  // but a chosen 0 must stay 0. With 24 held and 0 chosen, `qty` is 0 and the button offers to
  // remove the item; `||` in both places would bring back 24.
  const qty = chosen ?? (held || minOrderQtyOf(item));
  const input = useFormQty(qty, choose);
  const name = item.title || TEXTS.item;
  // Counts the item in the seller's baskets, so it can differ from `held`, which concerns one
  // basket. No note is shown for 0 or while the count is missing.
  const inBaskets = useQtyInSellerBaskets(kind, ownerNetworkId, item.marketSourceBaseItemId);
  return (
    <OrderBar
      input={input}
      pack={item}
      total={price === null ? null : price * qty}
      note={inBaskets ? `در سبد: ${toPersianDigits(inBaskets)} عدد` : null}
      action={{
        ...(held
          ? { title: qty > 0 ? TEXTS.saveQty : TEXTS.remove }
          : { title: TEXTS.add, accessibilityLabel: `افزودن ${name} به سبد خرید` }),
        loading: held === null,
        // `qty` is what the bar shows, even if it is just the starting value. `chosen` is passed
        // along so that the caller can tell an untouched quantity from one that the buyer set.
        onPress: () => onAdd(qty, chosen),
      }}
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', borderBottomWidth: 1 },
  headerButton: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  headerTitle: { flex: 1, textAlign: 'center' },
});
