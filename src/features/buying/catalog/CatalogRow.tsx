/*
 * Draws one gallery item in two parts split by a thin line: picture, names and favorite button
 * above, ordering and price below. The lower part shows either the given basket control or the add
 * button with its badges, and the price keeps to the end of the line. It holds no state: texts and
 * the lock on the add button are worked out from the props at each render, and presses go back
 * through `onInfo` and `onAdd`.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { formatMoney } from '@/design/format/money';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon } from '@/design/MdiIcon';
import { Marquee } from '@/design/text/Marquee';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { ItemUseRows } from '../electronicCatalog/CatalogItemCard';
import { FavoriteButton } from '../items/FavoriteButton';
import type { GalleryItem } from '../records';
import type { ItemUses } from '../rules';

const TEXTS = {
  none: '—',
  salePolicy: 'سیاست فروش',
  askPrice: 'استعلام قیمت',
  rial: 'ریال',
  inCampaign: 'در طرح',
} as const;

export type CatalogRowProps = {
  item: GalleryItem;
  ownerNetworkId: string;
  /**
   * Called from the row itself, the picture and the title alike.
   */
  onInfo: () => void;
  onAdd: () => void;
  /** How many of it lie in open baskets. */
  addedQty?: number;
  /**
   * When false the add button is dimmed and disabled but keeps its place; left out, it counts as
   * true.
   */
  canOrder?: boolean;
  /**
   * Only whether the list is empty matters here: the badge has a fixed text, and it appears only
   * beside a quantity above 0. With titles but an `addedQty` of 0 there is no badge.
   */
  campaignTitles?: readonly string[];
  /**
   * When given, it replaces the line of the item's own categories; without it the categories show,
   * if there are some.
   */
  uses?: ItemUses;
  /** Takes the place of the add button and the badges. */
  basketControl?: ReactNode;
  /** Multiplies the price. */
  basketQty?: number;
};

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
}: CatalogRowProps) {
  const { color, component, radius, space } = useTheme();
  const { itemId } = item;
  // An empty title counts as missing too and becomes the dash. The labels for screen readers are
  // built from the same value, so they change along with it.
  const title = item.title || TEXTS.none;
  const infoLabel = `اطلاعات ${title}`;
  // The part number goes first and the OEM number only fills in for a missing or empty one. With
  // neither, the pill of the code is left out.
  const code = item.partNumber || item.oemPartNumber;
  // Both conditions must hold: an empty or missing id locks the button even in a store that takes
  // orders.
  const canAdd = canOrder && !!item.marketSourceBaseItemId;
  // The outer row is kept out of the accessibility tree and the focus order, so that the controls
  // inside it can be reached one by one. The code is set left to right, as its parts could
  // otherwise change places within right-to-left text. A `basketControl` of null counts like
  // undefined and brings back the add button and badges. The add button measures 36 and takes
  // touches 6 beyond each edge, so its target is 48 wide and high. A `basketQty` of 0 or undefined
  // gives the price of one piece.
  return (
    <Pressable
      testID={`catalog-row-${itemId}`}
      accessible={false}
      focusable={false}
      onPress={onInfo}
      style={({ pressed }) => ({
        gap: space[2],
        padding: space[3],
        borderWidth: 1,
        borderRadius: component.cardRadius,
        borderColor: color.borderSubtle,
        backgroundColor: pressed ? color.bgSurfaceSunken : color.bgSurface,
      })}
    >
      <View style={[styles.upper, { gap: space[3] }]}>
        <Pressable
          testID={`btn-catalog-row-${itemId}`}
          accessibilityRole="button"
          accessibilityLabel={infoLabel}
          onPress={onInfo}
        >
          <ServerThumbnail path={item.coverImagePath || item.imagePaths?.[0]} size={72} radius="md" />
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
          {(!!code || !!item.producer) && (
            <View style={[styles.pills, { gap: space[1] }]}>
              {!!code && (
                <Pill background={color.bgSurfaceSunken}>
                  <AppText
                    variant="caption"
                    tone="secondary"
                    numberOfLines={1}
                    {...DIRECTION.ltr}
                    style={styles.figures}
                  >
                    {toPersianDigits(code)}
                  </AppText>
                </Pill>
              )}
              {!!item.producer && (
                <Pill background={color.accentSubtle}>
                  <AppText variant="caption" tone="accent" numberOfLines={1}>
                    {item.producer}
                  </AppText>
                </Pill>
              )}
            </View>
          )}
          {uses ? (
            <ItemUseRows uses={uses} testID={`catalog-row-uses-${itemId}`} />
          ) : (
            !!item.categories && (
              <Marquee
                plain
                muted
                autoPlay={false}
                textVariant="caption"
                testID={`catalog-categories-${itemId}`}
                items={[{ id: 'categories', label: item.categories }]}
              />
            )
          )}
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
              <Pressable
                testID={`btn-catalog-row-add-${itemId}`}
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
              {addedQty > 0 && (
                <>
                  <Badge
                    tone="success"
                    testID={`catalog-row-added-${itemId}`}
                    label={`${toPersianDigits(addedQty)} عدد در سبد`}
                  />
                  {campaignTitles.length > 0 && (
                    <Badge
                      tone="success"
                      testID={`catalog-row-campaign-${itemId}`}
                      label={TEXTS.inCampaign}
                    />
                  )}
                </>
              )}
            </>
          )}
        </View>
        <Price item={item} factor={basketQty || 1} />
      </View>
    </Pressable>
  );
}

/**
 * The limit on the width holds a long code or brand within the column of names, where its single
 * line is cut short instead of running out of the row. The background comes from the caller, which
 * tells the code from the brand by colour.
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
 * The policy is checked before the price, so an item under a sale policy shows that label even
 * when it has a price.
 */
function Price({ item, factor }: { item: GalleryItem; factor: number }) {
  if (item.isSalePolicy) {
    return (
      <AppText variant="label" tone="danger">
        {TEXTS.salePolicy}
      </AppText>
    );
  }
  // Catches null and undefined alike, so the multiplication below always has a price to work with.
  // A price of 0 goes on and is shown as an amount.
  if (item.price == null) {
    return (
      <AppText variant="label" tone="muted">
        {TEXTS.askPrice}
      </AppText>
    );
  }
  // Amount and currency are separate texts, each with its own size and tone. A price of 1000 with
  // a factor of 3 is formatted from 3000.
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
 * On a narrow screen `lower` wraps and the price may drop to a line of its own; its automatic
 * start margin keeps it at the end there too. A `minWidth` of 0 lets the names shrink below the
 * width of their content in the browser, so a long title does not push the favorite button out.
 * Figures of equal width keep digits from shifting when an amount changes.
 */
const styles = StyleSheet.create({
  upper: { flexDirection: 'row', alignItems: 'flex-start' },
  names: { flex: 1, minWidth: 0 },
  pills: { flexDirection: 'row', flexWrap: 'wrap' },
  figures: { fontVariant: ['tabular-nums'] },
  lower: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  order: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', flexShrink: 1 },
  add: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
  price: { flexDirection: 'row', alignItems: 'center', columnGap: 4, marginStart: 'auto' },
});
