/*
 * Draws one item of a store: picture, title, code and producer, what it fits, price, and a way to
 * put it into a basket. The card keeps no state; quantities, campaigns and the optional basket
 * control come in as props, and presses go out through the callbacks. Pressing the card, its
 * picture or its title leads to the same information callback, while the add button and the
 * favorite button act on their own. Parts without data are left out, apart from the title and
 * price, which have fallback texts.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { formatMoney, MISSING } from '@/design/format/money';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { FitText } from '@/design/text/FitText';
import { ItemUseRow } from '@/design/text/ItemUseRow';
import { Marquee } from '@/design/text/Marquee';
import { TwoLineTitle } from '@/design/text/TwoLineTitle';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { FavoriteButton } from '../items/FavoriteButton';
import type { GalleryItem } from '../records';
import type { ItemUses } from '../rules';

const TEXTS = {
  inCampaign: 'در طرح',
  salePolicy: 'سیاست فروش',
  askPrice: 'استعلام قیمت',
} as const;

export type CatalogCardProps = {
  item: GalleryItem;
  ownerNetworkId: string;
  /** The side of the picture. */
  imageSize: number;
  /**
   * Called from three places: the card's own surface, the picture and the title.
   */
  onInfo: () => void;
  onAdd: () => void;
  /** How many of it lie in open baskets of the store. */
  addedQty?: number;
  /**
   * True by default. Even then the add button stays disabled for an item without a
   * marketSourceBaseItemId.
   */
  canOrder?: boolean;
  /** The campaigns that include the item, when some of `addedQty` lies in campaign baskets. */
  campaignTitles?: readonly string[];
  /**
   * When given, replaces the plain line of categories, even if its lists are empty.
   */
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
  const { color, component, radius, space } = useTheme();
  const { itemId, producer, categories } = item;
  // Also goes into the accessibility labels, so an item without a title still has named buttons.
  const title = item.title || MISSING;
  const infoLabel = `اطلاعات ${title}`;
  // Uses || so that an empty partNumber falls through to oemPartNumber as well; with neither, the
  // pill is left out.
  const code = item.partNumber || item.oemPartNumber;
  // Adding needs the buyer's permission and the id by which a basket refers to the item. If either
  // is missing the button remains in place, half transparent and disabled, so the row keeps its
  // layout.
  const canAdd = canOrder && !!item.marketSourceBaseItemId;
  // The outer Pressable is not accessible, because an accessible parent would merge its children
  // into one element and hide the buttons inside from screen readers. The corner row comes last
  // and is positioned absolutely, so it lies over the picture; its box-none lets presses between
  // its children reach what is below. The add button gives way whenever basketControl is anything
  // but undefined, so even null removes it. The campaign badge needs both addedQty above 0 and at
  // least one title, and the titles themselves are not shown.
  return (
    <Pressable
      testID={`catalog-item-${itemId}`}
      accessible={false}
      focusable={false}
      onPress={onInfo}
      style={({ pressed }) => [
        styles.card,
        {
          gap: space[2],
          padding: space[3],
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
        },
      ]}
    >
      <Pressable
        testID={`btn-catalog-image-${itemId}`}
        accessibilityRole="button"
        accessibilityLabel={infoLabel}
        onPress={onInfo}
        style={[styles.picture, { borderRadius: radius.md, backgroundColor: color.bgSurfaceSunken }]}
      >
        <ServerThumbnail path={item.coverImagePath || item.imagePaths?.[0]} size={imageSize} radius="md" />
      </Pressable>
      <TwoLineTitle
        text={title}
        testID={`catalog-card-title-${itemId}`}
        onPress={onInfo}
        pressLabel={infoLabel}
      />
      {(!!code || !!producer) && (
        <View style={[styles.chips, { gap: space[1] }]}>
          {!!code && (
            <Pill background={color.bgSurfaceSunken}>
              <AppText
                testID={`catalog-code-${itemId}`}
                variant="caption"
                tone="secondary"
                numberOfLines={1}
                {...DIRECTION.ltr}
                style={styles.figures}
              >
                {code}
              </AppText>
            </Pill>
          )}
          {!!producer && (
            <Pill background={color.accentSubtle}>
              <AppText testID={`catalog-brand-${itemId}`} variant="caption" tone="accent" numberOfLines={1}>
                {producer}
              </AppText>
            </Pill>
          )}
        </View>
      )}
      {uses ? (
        <ItemUseRows uses={uses} testID={`catalog-card-uses-${itemId}`} />
      ) : (
        !!categories && (
          <Marquee
            plain
            muted
            autoPlay={false}
            textVariant="caption"
            testID={`catalog-card-categories-${itemId}`}
            items={[{ id: 'categories', label: categories }]}
          />
        )
      )}
      <View style={[styles.order, { gap: space[2] }]}>
        {basketControl === undefined && (
          <Pressable
            testID={`btn-catalog-add-${itemId}`}
            accessibilityRole="button"
            accessibilityLabel={`افزودن ${title} به سبد خرید`}
            accessibilityState={{ disabled: !canAdd }}
            disabled={!canAdd}
            hitSlop={6}
            onPress={onAdd}
            style={({ pressed }) => [
              styles.add,
              {
                borderRadius: radius.md,
                backgroundColor: pressed ? color.accentActive : color.accentDefault,
                opacity: canAdd ? 1 : 0.5,
              },
            ]}
          >
            <MdiIcon name="cart-plus" size={20} color={color.textOnAccent} />
          </Pressable>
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
        {addedQty > 0 && (
          <View style={[styles.badges, { gap: space[1] }]}>
            <Badge
              tone="success"
              testID={`catalog-added-${itemId}`}
              label={`${toPersianDigits(addedQty)} عدد در سبد`}
            />
            {campaignTitles.length > 0 && (
              <Badge tone="success" testID={`catalog-campaign-${itemId}`} label={TEXTS.inCampaign} />
            )}
          </View>
        )}
      </View>
    </Pressable>
  );
}

/**
 * The width limit keeps a long code or producer inside the card, where its single line of text is
 * cut off instead of overflowing.
 */
function Pill({ background, children }: { background: string; children: ReactNode }) {
  const { radius, space } = useTheme();
  return (
    <View
      style={{
        maxWidth: '100%',
        paddingHorizontal: space[2],
        borderRadius: radius.full,
        backgroundColor: background,
      }}
    >
      {children}
    </View>
  );
}

/**
 * The factor is the quantity in the basket, or 1 when that is missing or 0. A price of 250,000
 * with 3 in the basket shows 750,000; with 0 it shows the price of one, not zero.
 */
function Price({ item, factor }: { item: GalleryItem; factor: number }) {
  const { color } = useTheme();
  // A sale policy wins even when a price is present. The loose comparison catches null and
  // undefined but lets a price of 0 through, which is then shown as money.
  if (item.isSalePolicy || item.price == null) {
    return (
      <AppText variant="label" tone={item.isSalePolicy ? 'danger' : 'muted'} style={styles.end}>
        {item.isSalePolicy ? TEXTS.salePolicy : TEXTS.askPrice}
      </AppText>
    );
  }
  // Takes the link color through the style, and FitText instead of plain text, as the product of
  // price and quantity can grow long in a narrow column.
  return (
    <FitText variant="heading5" style={[styles.end, styles.figures, { color: color.textLink }]}>
      {`${formatMoney(item.price * factor)} ریال`}
    </FitText>
  );
}

type ItemUseRowsProps = { uses: ItemUses; testID?: string };

/** What an item fits and where it belongs, a line for each. */
export function ItemUseRows({ uses, testID }: ItemUseRowsProps) {
  // Vehicles come first, then places, and each row gets only the titles. A given testID is
  // extended by the kind, as in "x-vehicles"; without one the rows have none.
  const { space } = useTheme();
  return (
    <View style={{ gap: space[1] }}>
      {(['vehicles', 'places'] as const).map((kind) => (
        <ItemUseRow
          key={kind}
          kind={kind}
          titles={uses[kind].map(({ title }) => title)}
          testID={testID && `${testID}-${kind}`}
        />
      ))}
    </View>
  );
}

/**
 * The automatic top margin pushes the price row to the bottom of the card. The minWidth of 0 lets
 * the price shrink beside the add button, which keeps its fixed 36 by 36.
 */
const styles = StyleSheet.create({
  card: { flex: 1, borderWidth: 1 },
  picture: { alignItems: 'center' },
  chips: { flexDirection: 'row', flexWrap: 'wrap' },
  figures: { fontVariant: ['tabular-nums'] },
  // Cards of one row are equally high; their prices stand on one line.
  order: { flexDirection: 'row', alignItems: 'center', marginTop: 'auto' },
  add: { width: 36, height: 36, flexShrink: 0, alignItems: 'center', justifyContent: 'center' },
  price: { flex: 1, minWidth: 0 },
  end: { textAlign: 'end' },
  control: { alignItems: 'center' },
  corners: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'flex-start',
    pointerEvents: 'box-none',
  },
  badges: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    pointerEvents: 'none',
  },
});
