import { type ReactNode, use, useState } from 'react';
import { Modal, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast, ToastHost } from '@/design/feedback/toast';
import { formatMoney } from '@/design/format/money';
import { htmlToText } from '@/design/format/texts';
import { useKeyboardHeight } from '@/design/layout/useKeyboardHeight';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { SheetOpenContext } from '@/design/sheets/SheetHolder';
import { useWindowMayOpen } from '@/design/sheets/windowMayOpen';
import { useTheme } from '@/design/theme';
import { copyText } from '@/platform/copyText';
import { DIRECTION } from '@/platform/direction';
import type { BuyingKind } from '../../orders/kinds';
import { useQtyInSellerBaskets } from '../baskets/queries';
import type { LinePricing } from '../baskets/rules';
import type { GalleryItem } from '../catalog/records';
import { minOrderQtyOf, packSummary } from '../quantity/orderUnits';
import { FavoriteButton } from './FavoriteButton';
import { compatibleVehicles, ownCategories, picturesOf, placesOf } from './itemDetails';
import { OrderBar } from './OrderBar';
import { ProductPictures } from './ProductPictures';
import { type ItemInfo, useItemInfo, useItemVehicles } from './queries';
import { RialAmount } from './RialAmount';
import { type ItemUses, vehiclesFrom } from './uses';

const TEXTS = {
  title: 'جزئیات کالا',
  back: 'بازگشت',
  item: 'کالا',
  none: '—',
  copyCode: 'کپی کد فنی',
  notCopied: 'کپی انجام نشد.',
  unitPrice: 'قیمت هر عدد',
  salePolicy: 'سیاست فروش',
  askPrice: 'استعلام قیمت',
  specification: 'مشخصات فنی',
  code: 'کد فنی',
  brand: 'برند',
  categories: 'دسته‌بندی',
  vehicles: 'خودروهای سازگار',
  places: 'مجموعهٔ مرتبط',
  notRecorded: 'ثبت نشده',
  add: 'افزودن به سبد',
} as const;

const DESCRIPTIONS = [
  { key: 'short', title: 'توضیح کوتاه' },
  { key: 'long', title: 'توضیحات' },
  { key: 'article', title: 'مقاله' },
] as const;

/** A gallery item, or a record of another list with the same fields. */
export type ProductInfoItem = Partial<GalleryItem>;

export type ProductInfoSheetProps = {
  item: ProductInfoItem;
  kind: BuyingKind;
  /** The store in which the item is seen; empty when there is none. */
  ownerNetworkId: string;
  onClose: () => void;
  /** Lets the buyer add the item. */
  onAdd?: (qty: number) => void;
  /** The prices of a basket line, in place of the item's own. */
  pricing?: Pick<LinePricing, 'unit' | 'percent' | 'unitNet'> | null;
  /** Takes the place of the sheet's own order bar. */
  bar?: ReactNode;
  uses?: ItemUses | null;
};

/** All that is known of one item of a seller, over the whole screen. It shows while it is mounted. */
export function ProductInfoSheet(props: ProductInfoSheetProps) {
  const { item, kind, ownerNetworkId, onClose, onAdd, pricing, bar, uses } = props;
  const { color, space } = useTheme();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  const isOpen = useWindowMayOpen(use(SheetOpenContext));
  const info = useItemInfo(item);

  const itemVehicles = vehiclesFrom(item.vehicles);
  const foundVehicles = useItemVehicles({
    kind,
    ownerNetworkId,
    marketSourceBaseItemId: item.marketSourceBaseItemId,
    partNumber: item.partNumber,
    enabled: itemVehicles.length === 0,
  });
  const knownVehicles = itemVehicles.length ? itemVehicles : (foundVehicles.data ?? []);
  const vehicles = compatibleVehicles(
    knownVehicles.map(({ title }) => title),
    info.features,
  );

  const { unit, percent, unitNet } = pricing ?? { unit: item.price, percent: null, unitNet: item.price };
  const price = item.isSalePolicy ? null : (unitNet ?? unit ?? null);
  const packing = packSummary(item);

  return (
    <Modal
      visible={isOpen}
      animationType="slide"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onClose}
    >
      {/* Stands outside the app's root view, which otherwise gives the direction. */}
      <View
        {...DIRECTION.rtl}
        testID="sheet-product-info"
        style={[styles.fill, { backgroundColor: color.bgCanvas, paddingBottom: keyboard }]}
      >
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
            <AddBar item={item} kind={kind} ownerNetworkId={ownerNetworkId} price={price} onAdd={onAdd} />
          ) : null)}
        {/* The app's own host lies under this layer. */}
        <ToastHost />
      </View>
    </Modal>
  );
}

const codeOf = (item: ProductInfoItem) => item.partNumber || item.oemPartNumber || '';

function Names({ item }: { item: ProductInfoItem }) {
  const { color, radius, space } = useTheme();
  const code = codeOf(item);
  const chip = {
    gap: space[1],
    paddingHorizontal: space[3],
    paddingVertical: space[1],
    borderRadius: radius.full,
  };

  const copyCode = async () => {
    try {
      await copyText(code);
    } catch {
      showToast(TEXTS.notCopied, 'danger');
    }
  };

  return (
    <View style={{ gap: space[2] }}>
      <AppText variant="heading3">{item.title || TEXTS.none}</AppText>
      {(code !== '' || !!item.producer) && (
        <View style={[styles.chips, { gap: space[2] }]}>
          {code !== '' && (
            <Pressable
              testID="btn-product-info-copy-code"
              accessibilityRole="button"
              accessibilityLabel={`${TEXTS.copyCode} ${code}`}
              hitSlop={6}
              onPress={copyCode}
              style={[styles.chip, chip, { backgroundColor: color.bgSurfaceSunken }]}
            >
              <AppText variant="label" tone="secondary" {...DIRECTION.ltr} style={styles.code}>
                {code}
              </AppText>
              <MdiIcon name="content-copy" size={14} color={color.textMuted} />
            </Pressable>
          )}
          {!!item.producer && (
            <View style={[styles.chip, chip, { backgroundColor: color.accentSubtle }]}>
              <AppText variant="label" tone="accent" style={styles.code}>
                {item.producer}
              </AppText>
            </View>
          )}
        </View>
      )}
    </View>
  );
}

type PriceBoxProps = {
  isSalePolicy: boolean;
  price: number | null;
  /** The price before a discount. */
  before: { unit: number; percent: number } | null;
};

function PriceBox({ isSalePolicy, price, before }: PriceBoxProps) {
  const { color, component, radius, space } = useTheme();
  return (
    <View
      testID="product-info-price"
      style={[
        styles.box,
        {
          gap: space[1],
          padding: space[3],
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <AppText variant="caption" tone="muted">
        {TEXTS.unitPrice}
      </AppText>
      {isSalePolicy ? (
        <AppText variant="heading4" tone="danger">
          {TEXTS.salePolicy}
        </AppText>
      ) : price === null ? (
        <AppText variant="heading4" tone="muted">
          {TEXTS.askPrice}
        </AppText>
      ) : (
        <>
          {before && (
            <View style={[styles.chip, { gap: space[2] }]}>
              <AppText testID="product-info-price-before" tone="muted" variant="label" style={styles.struck}>
                {formatMoney(before.unit)}
              </AppText>
              <View
                style={{
                  paddingHorizontal: space[2],
                  borderRadius: radius.full,
                  backgroundColor: color.danger600,
                }}
              >
                <AppText variant="caption" tone="onAccent">{`${toPersianDigits(before.percent)}٪`}</AppText>
              </View>
            </View>
          )}
          <AppText testID="product-info-price-net" variant="heading2">
            <RialAmount text={`${formatMoney(price)} ریال`} variant="heading2" />
          </AppText>
        </>
      )}
    </View>
  );
}

type SpecificationProps = {
  item: ProductInfoItem;
  info: ItemInfo;
  vehicles: string[];
  uses: ItemUses | null | undefined;
};

function Specification({ item, info, vehicles, uses }: SpecificationProps) {
  const listed = (names: readonly string[]) => names.join('، ');
  const rows: SpecRowProps[] = [
    { label: TEXTS.code, value: codeOf(item) },
    { label: TEXTS.brand, value: item.producer ?? '' },
    { label: TEXTS.categories, value: listed(ownCategories(item.categories, vehicles, uses)) },
  ].filter(({ value }) => value !== '');
  rows.push({
    label: TEXTS.vehicles,
    value: listed(vehicles) || TEXTS.notRecorded,
    testID: 'product-info-spec-vehicles',
  });
  if (uses) {
    rows.push({
      label: TEXTS.places,
      value: listed(placesOf(uses)) || TEXTS.notRecorded,
      testID: 'product-info-spec-places',
    });
  }
  rows.push(...info.features.map(({ name, value }) => ({ label: name, value })));

  return (
    <Section icon="file-document-outline" title={TEXTS.specification}>
      {info.featuresLoading ? (
        <Skeleton height={60} />
      ) : (
        <View>
          {rows.map((row, index) => (
            <SpecRow key={index} {...row} isFirst={index === 0} />
          ))}
        </View>
      )}
    </Section>
  );
}

function Descriptions({ info }: { info: ItemInfo }) {
  if (info.descriptionsLoading) return <Skeleton height={60} />;
  return DESCRIPTIONS.map(({ key, title }) => {
    const text = htmlToText(info.descriptions[key]);
    return text === '' ? null : (
      <Section key={key} icon="text-box-outline" title={title}>
        <AppText variant="label" tone="secondary" style={styles.description}>
          {text}
        </AppText>
      </Section>
    );
  });
}

function Section({ icon, title, children }: { icon: MdiName; title: string; children: ReactNode }) {
  const { color, component, space } = useTheme();
  return (
    <View
      style={[
        styles.box,
        {
          gap: space[3],
          padding: space[3],
          borderRadius: component.cardRadius,
          borderColor: color.borderSubtle,
          backgroundColor: color.bgSurface,
        },
      ]}
    >
      <View style={[styles.chip, { gap: space[2] }]}>
        <MdiIcon name={icon} size={20} color={color.accentDefault} />
        <AppText variant="label" accessibilityRole="header">
          {title}
        </AppText>
      </View>
      {children}
    </View>
  );
}

type SpecRowProps = { label: string; value: string; testID?: string };

function SpecRow({ label, value, testID, isFirst }: SpecRowProps & { isFirst: boolean }) {
  const { color, space } = useTheme();
  return (
    <View
      testID={testID}
      style={[
        styles.specRow,
        { gap: space[2], paddingVertical: space[2], borderTopColor: color.borderSubtle },
        !isFirst && styles.divided,
      ]}
    >
      <AppText variant="caption" tone="muted" style={styles.specLabel}>
        {label}
      </AppText>
      <AppText variant="caption" style={styles.fill}>
        {value}
      </AppText>
    </View>
  );
}

type AddBarProps = Pick<ProductInfoSheetProps, 'item' | 'kind' | 'ownerNetworkId'> & {
  price: number | null;
  onAdd: (qty: number) => void;
};

function AddBar({ item, kind, ownerNetworkId, price, onAdd }: AddBarProps) {
  const [qty, setQty] = useState(() => minOrderQtyOf(item));
  const inBaskets = useQtyInSellerBaskets(kind, ownerNetworkId, item.marketSourceBaseItemId);
  return (
    <OrderBar
      qty={qty}
      onQty={setQty}
      pack={item}
      total={price === null ? null : price * qty}
      note={inBaskets ? `در سبد: ${toPersianDigits(inBaskets)} عدد` : null}
      action={{
        title: TEXTS.add,
        accessibilityLabel: `افزودن ${item.title || TEXTS.item} به سبد خرید`,
        onPress: () => onAdd(qty),
      }}
    />
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', borderBottomWidth: 1 },
  headerButton: { width: 40, height: 40, alignItems: 'center', justifyContent: 'center' },
  headerTitle: { flex: 1, textAlign: 'center' },
  chips: { flexDirection: 'row', flexWrap: 'wrap' },
  chip: { flexDirection: 'row', alignItems: 'center', maxWidth: '100%' },
  code: { flexShrink: 1 },
  box: { borderWidth: 1 },
  struck: { textDecorationLine: 'line-through' },
  description: { lineHeight: 24 },
  specRow: { flexDirection: 'row', alignItems: 'flex-start' },
  divided: { borderTopWidth: StyleSheet.hairlineWidth },
  specLabel: { width: 110 },
});
