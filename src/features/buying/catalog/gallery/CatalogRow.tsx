/*
 * Draws one gallery item as a wide card, with picture, names and uses in the upper part and
 * ordering and price in the lower. The card, the picture and the title all lead to the same
 * onInfo. The ordering place holds either the control that the caller passes in or the add button
 * with its badges, never both. The price follows the quantity in the basket, so control and amount
 * have to come from the same basket.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatMoney } from '@/design/format/money';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { PressableCard } from '@/design/layout/PressableCard';
import { Marquee } from '@/design/text/Marquee';
import { useTheme } from '@/design/theme';
import { FavoriteButton } from '../../items/FavoriteButton';
import {
  AddedBadges,
  AddItemButton,
  CodeAndBrand,
  galleryTextsOf,
  ItemUseRows,
} from '../../items/galleryPieces';
import type { CatalogCardProps } from '../CatalogCard';
import type { GalleryItem } from '../records';

const TEXTS = {
  salePolicy: 'سیاست فروش',
  askPrice: 'استعلام قیمت',
  rial: 'ریال',
} as const;

/** An item of the gallery in the list layout. */
export function CatalogRow({
  item,
  ownerNetworkId,
  onInfo,
  onAdd,
  addedQty = 0,
  canOrder = true,
  campaignTitles = [],
  uses,
  basketControl,
  basketQty,
}: Omit<CatalogCardProps, 'imageSize'>) {
  const { color, space } = useTheme();
  const { itemId } = item;
  // The code may be empty, so its digits are converted only when there is one.
  const { title, infoLabel, addLabel, code, picture } = galleryTextsOf(item);
  // Adding needs the store's permission and an item id to order by; a null or empty id disables
  // the button but leaves it visible.
  const canAdd = canOrder && !!item.marketSourceBaseItemId;
  // The card takes touches anywhere but is no accessible element itself, since an accessible
  // parent can hide the buttons inside it from a screen reader. The picture's button therefore
  // repeats onInfo with a spoken label. Further down, basketControl gives way to the add button
  // only when it is null or undefined.
  return (
    <PressableCard
      testID={`catalog-row-${itemId}`}
      accessible={false}
      focusable={false}
      onPress={onInfo}
      style={{ gap: space[2] }}
    >
      <View style={[styles.upper, { gap: space[3] }]}>
        <Pressable
          testID={`btn-catalog-row-${itemId}`}
          accessibilityRole="button"
          accessibilityLabel={infoLabel}
          onPress={onInfo}
        >
          <ServerThumbnail path={picture} size={72} radius="md" />
        </Pressable>
        <View style={[styles.names, { gap: space[1] }]}>
          <Marquee
            plain
            autoPlay={false}
            testID={`catalog-title-${itemId}`}
            items={[{ id: itemId, label: title }]}
            onPress={onInfo}
            pressLabel={infoLabel}
          />
          <CodeAndBrand code={code && toPersianDigits(code)} brand={item.producer} />
          <ItemUseRows
            uses={uses}
            categories={item.categories}
            usesTestID={`catalog-row-uses-${itemId}`}
            categoriesTestID={`catalog-categories-${itemId}`}
          />
        </View>
        <FavoriteButton
          marketSourceBaseItemId={item.marketSourceBaseItemId}
          ownerNetworkId={ownerNetworkId}
          title={title}
          testID={`btn-catalog-row-favorite-${itemId}`}
        />
      </View>
      <View
        style={[styles.lower, { gap: space[2], paddingTop: space[2], borderTopColor: color.borderSubtle }]}
      >
        <View style={[styles.order, { gap: space[1] }]}>
          {basketControl ?? (
            <>
              <AddItemButton
                testID={`btn-catalog-row-add-${itemId}`}
                accessibilityLabel={addLabel}
                disabled={!canAdd}
                onPress={onAdd}
              />
              <AddedBadges
                qty={addedQty}
                isInCampaign={campaignTitles.length > 0}
                qtyTestID={`catalog-row-added-${itemId}`}
                campaignTestID={`catalog-row-campaign-${itemId}`}
              />
            </>
          )}
        </View>
        <Price item={item} factor={basketQty || 1} />
      </View>
    </PressableCard>
  );
}

/**
 * The factor is the basket quantity, or 1 when that is 0 or absent, so an item outside the basket
 * shows its unit price. A price of 50000 shows as 150000 for a quantity of 3, and as 50000 for 0.
 */
function Price({ item, factor }: { item: GalleryItem; factor: number }) {
  // Comes first, so a sale policy hides the amount even when the item has a price.
  if (item.isSalePolicy) {
    return (
      <AppText variant="label" tone="danger">
        {TEXTS.salePolicy}
      </AppText>
    );
  }
  // The loose comparison catches both null and undefined but lets 0 pass, so a price of 0 is
  // printed as an amount.
  if (item.price == null) {
    return (
      <AppText variant="label" tone="muted">
        {TEXTS.askPrice}
      </AppText>
    );
  }
  return (
    <View style={styles.price}>
      <AppText variant="heading4" tone="accent" style={styles.figures}>
        {formatMoney(item.price * factor)}
      </AppText>
      <AppText variant="caption" tone="muted">
        {TEXTS.rial}
      </AppText>
    </View>
  );
}

/**
 * With minWidth 0 a long title shrinks and leaves room for the favorite button. The lower part may
 * wrap, and the automatic start margin keeps the price at the end of its line even when it stands
 * there alone. Tabular figures keep the digits equally wide as the amount changes.
 */
const styles = StyleSheet.create({
  upper: { flexDirection: 'row', alignItems: 'flex-start' },
  names: { flex: 1, minWidth: 0 },
  figures: { fontVariant: ['tabular-nums'] },
  lower: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  order: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', flexShrink: 1 },
  price: { flexDirection: 'row', alignItems: 'center', columnGap: 4, marginStart: 'auto' },
});
