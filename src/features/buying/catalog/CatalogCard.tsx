/*
 * Draws one gallery item from top to bottom: picture, title, code and brand, uses, then the price
 * beside an add button or above a basket control. It keeps no state of its own: what it shows
 * comes from the props and the theme, and presses go back through `onInfo` and `onAdd`. The
 * favorite button and the badges come last in the tree and are laid over the top of the card, so
 * they are painted above the picture.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney } from '@/design/format/money';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { PressableCard } from '@/design/layout/PressableCard';
import { TwoLineTitle } from '@/design/text/TwoLineTitle';
import { useTheme } from '@/design/theme';
import type { ItemUses } from '../../orders/items/uses';
import { FavoriteButton } from '../items/FavoriteButton';
import {
  AddedBadges,
  AddItemButton,
  CodeAndBrand,
  galleryTextsOf,
  ItemUseRows,
} from '../items/galleryPieces';
import type { GalleryItem } from './records';

const TEXTS = {
  salePolicy: 'سیاست فروش',
  askPrice: 'استعلام قیمت',
} as const;

export type CatalogCardProps = {
  item: GalleryItem;
  ownerNetworkId: string;
  /** The side of the picture. */
  imageSize: number;
  /**
   * Called from the card itself, the picture and the title alike.
   */
  onInfo: () => void;
  onAdd: () => void;
  /** How many of it lie in open baskets of the store. */
  addedQty?: number;
  /**
   * When false the add button stays visible but disabled; left out, it counts as true.
   */
  canOrder?: boolean;
  /** The campaigns that include the item, when some of `addedQty` lies in campaign baskets. */
  campaignTitles?: readonly string[];
  uses?: ItemUses;
  /** Takes the place of the add button and stands below the price. */
  basketControl?: ReactNode;
  /** Multiplies the price. */
  basketQty?: number;
};

/** An item of a seller's gallery as a card of a two-column grid. */
export function CatalogCard({
  item,
  ownerNetworkId,
  imageSize,
  onInfo,
  onAdd,
  addedQty = 0,
  canOrder = true,
  campaignTitles = [],
  uses,
  basketControl,
  basketQty,
}: CatalogCardProps) {
  const { color, radius, space } = useTheme();
  const { itemId, producer, categories } = item;
  const { title, infoLabel, addLabel, code, picture } = galleryTextsOf(item);
  // Needs both a store that takes orders and an id on the item; a null, missing or empty id
  // disables the button just as `canOrder` false does.
  const canAdd = canOrder && !!item.marketSourceBaseItemId;
  // The outer card is kept out of the accessibility tree and the focus order, so that the controls
  // inside it can be reached one by one; the picture and the title carry the info label in its
  // place. `basketControl` is compared with undefined, so a null also removes the add button and
  // leaves an empty view below the price. A `basketQty` of 0 or undefined becomes a factor of 1,
  // as the price of one piece must still show.
  return (
    <PressableCard
      testID={`catalog-item-${itemId}`}
      accessible={false}
      focusable={false}
      onPress={onInfo}
      style={[styles.card, { gap: space[2] }]}
    >
      <Pressable
        testID={`btn-catalog-image-${itemId}`}
        accessibilityRole="button"
        accessibilityLabel={infoLabel}
        onPress={onInfo}
        style={[styles.picture, { borderRadius: radius.md, backgroundColor: color.bgSurfaceSunken }]}
      >
        <ServerThumbnail path={picture} size={imageSize} radius="md" />
      </Pressable>
      <TwoLineTitle
        text={title}
        testID={`catalog-card-title-${itemId}`}
        onPress={onInfo}
        pressLabel={infoLabel}
      />
      <CodeAndBrand
        code={code}
        brand={producer}
        codeTestID={`catalog-code-${itemId}`}
        brandTestID={`catalog-brand-${itemId}`}
      />
      <ItemUseRows
        uses={uses}
        categories={categories}
        usesTestID={`catalog-card-uses-${itemId}`}
        categoriesTestID={`catalog-card-categories-${itemId}`}
      />
      <View style={[styles.order, { gap: space[2] }]}>
        {basketControl === undefined && (
          <AddItemButton
            testID={`btn-catalog-add-${itemId}`}
            accessibilityLabel={addLabel}
            disabled={!canAdd}
            onPress={onAdd}
          />
        )}
        <View style={styles.price}>
          <Price item={item} factor={basketQty || 1} />
        </View>
      </View>
      {basketControl !== undefined && <View style={styles.control}>{basketControl}</View>}
      <View style={[styles.corners, { top: space[2], start: space[2], end: space[2] }]}>
        <FavoriteButton
          marketSourceBaseItemId={item.marketSourceBaseItemId}
          ownerNetworkId={ownerNetworkId}
          title={title}
          testID={`btn-catalog-favorite-${itemId}`}
        />
        <AddedBadges
          qty={addedQty}
          isInCampaign={campaignTitles.length > 0}
          qtyTestID={`catalog-added-${itemId}`}
          campaignTestID={`catalog-campaign-${itemId}`}
          style={styles.badges}
        />
      </View>
    </PressableCard>
  );
}

/**
 * The sale policy wins over a price that is present as well. Without a policy, a null or undefined
 * price turns into the text that asks for a quote, while a price of 0 passes the check and is
 * shown as an amount.
 */
function Price({ item, factor }: { item: GalleryItem; factor: number }) {
  const { color } = useTheme();
  if (item.isSalePolicy || item.price == null) {
    return (
      <AppText variant="label" tone={item.isSalePolicy ? 'danger' : 'muted'} side="end">
        {item.isSalePolicy ? TEXTS.salePolicy : TEXTS.askPrice}
      </AppText>
    );
  }
  // Amount and currency form one string, so they are found and laid out as one text: a price of
  // 1000 with a factor of 3 is formatted from 3000.
  return (
    <FigureText variant="heading5" side="end" style={{ color: color.textLink }}>
      {`${formatMoney(item.price * factor)} ریال`}
    </FigureText>
  );
}

/**
 * The automatic top margin of `order` takes up the spare height of a card that its row has
 * stretched, which pushes the price line down. The layer of `corners` covers part of the picture,
 * so `box-none` lets touches on its empty space through to what lies below; the badges take no
 * touches at all, while the favorite button still does.
 */
const styles = StyleSheet.create({
  card: { flex: 1 },
  picture: { alignItems: 'center' },
  // Cards of one row are equally high; their prices stand on one line.
  order: { flexDirection: 'row', alignItems: 'center', marginTop: 'auto' },
  price: { flex: 1, minWidth: 0 },
  control: { alignItems: 'center' },
  corners: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'flex-start',
    pointerEvents: 'box-none',
  },
  badges: { flex: 1, justifyContent: 'flex-end', pointerEvents: 'none' },
});
