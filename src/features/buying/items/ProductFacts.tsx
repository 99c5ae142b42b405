/*
 * Draws the blocks of an item's information: names, price, technical specification and
 * descriptions. Each block is handed its data and fetches nothing itself. Since an item may come
 * from lists with fewer fields, the blocks either drop what is missing or say that it isn't
 * recorded. Section gives the specification and the descriptions the same framed look.
 */
import type { ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { Skeleton } from '@/design/feedback/Skeleton';
import { showToast } from '@/design/feedback/toast';
import { formatMoney } from '@/design/format/money';
import { htmlToText } from '@/design/format/texts';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { copyText } from '@/platform/copyText';
import { DIRECTION } from '@/platform/direction';
import type { ItemUses } from '../../orders/items/uses';
import type { GalleryItem } from '../catalog/records';
import { ownCategories, placesOf } from './itemDetails';
import type { ItemInfo } from './queries';
import { RialAmount } from './RialAmount';

const TEXTS = {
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
} as const;

/**
 * Each key names a field of `info.descriptions`, and the order here is the order on the screen.
 */
const DESCRIPTIONS = [
  { key: 'short', title: 'توضیح کوتاه' },
  { key: 'long', title: 'توضیحات' },
  { key: 'article', title: 'مقاله' },
] as const;

/** A gallery item, or a record of another list with the same fields. */
export type ProductInfoItem = Partial<GalleryItem>;

/**
 * `||` also passes over an empty string: a `partNumber` of '' with an `oemPartNumber` of 'A12'
 * gives 'A12'. An empty result means that there is no code to show or copy.
 */
const codeOf = (item: ProductInfoItem) => item.partNumber || item.oemPartNumber || '';

export function Names({ item }: { item: ProductInfoItem }) {
  const { color, radius, space } = useTheme();
  const code = codeOf(item);
  // Shared by the code and the producer, so that the two pills stay alike.
  const chip = {
    gap: space[1],
    paddingHorizontal: space[3],
    paddingVertical: space[1],
    borderRadius: radius.full,
  };

  // Awaiting inside the `try` catches a rejected copy as well. Success shows no message from here.
  const copyCode = async () => {
    try {
      await copyText(code);
    } catch {
      showToast(TEXTS.notCopied, 'danger');
    }
  };

  // The row of pills is left out when both are missing, as an empty one would still take up the
  // gap below the title. The code is set left to right because it would otherwise follow the
  // direction of the text around it.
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
  /**
   * Null means that the price has to be asked for; 0 is shown as a price.
   */
  price: number | null;
  /** The price before a discount. */
  before: { unit: number; percent: number } | null;
};

export function PriceBox({ isSalePolicy, price, before }: PriceBoxProps) {
  const { color, component, radius, space } = useTheme();
  // The sale policy comes first and hides even a known price. The earlier price appears only
  // beside a known one: `before` of 1000 and 20 percent with a `price` of 800 shows 1000 struck
  // through, a 20 percent badge, and 800 below. The percentage is shown as given, not worked out
  // from the two prices.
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
  /**
   * Null or undefined leaves the row of places out altogether.
   */
  uses: ItemUses | null | undefined;
};

export function Specification({ item, info, vehicles, uses }: SpecificationProps) {
  // An empty list gives an empty string, which the filter and the `||` fallbacks below rely on.
  const listed = (names: readonly string[]) => names.join('، ');
  // Code, brand and categories are dropped when empty. The later rows are added after this filter,
  // so it doesn't touch them.
  const rows: SpecRowProps[] = [
    { label: TEXTS.code, value: codeOf(item) },
    { label: TEXTS.brand, value: item.producer ?? '' },
    { label: TEXTS.categories, value: listed(ownCategories(item.categories, vehicles, uses)) },
  ].filter(({ value }) => value !== '');
  // Stays in place without vehicles and then says that none are recorded, so the buyer sees that
  // the compatibility is unknown.
  rows.push({
    label: TEXTS.vehicles,
    value: listed(vehicles) || TEXTS.notRecorded,
    testID: 'product-info-spec-vehicles',
  });
  // Uses that are known but name no places still get a row, marked as not recorded.
  if (uses) {
    rows.push({
      label: TEXTS.places,
      value: listed(placesOf(uses)) || TEXTS.notRecorded,
      testID: 'product-info-spec-places',
    });
  }
  // Features follow the fixed rows in the order they came, and aren't filtered for empty values.
  rows.push(...info.features.map(({ name, value }) => ({ label: name, value })));

  // The skeleton replaces the whole table, so rows already known wait for the features and appear
  // with them. The rows are keyed by index because labels come partly from the data and may
  // repeat.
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

export function Descriptions({ info }: { info: ItemInfo }) {
  if (info.descriptionsLoading) return <Skeleton height={60} />;
  return DESCRIPTIONS.map(({ key, title }) => {
    // Emptiness is judged after the conversion, so a description whose markup leaves no text gets
    // no section rather than a bare heading.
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

/**
 * Only the rows for vehicles and places carry a `testID`.
 */
type SpecRowProps = { label: string; value: string; testID?: string };

function SpecRow({ label, value, testID, isFirst }: SpecRowProps & { isFirst: boolean }) {
  const { color, space } = useTheme();
  // The line is drawn above each row but the first, so three rows have two lines between them and
  // none at the edges.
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

/**
 * `chip` also lays out the section headings and the earlier price, so a change to it reaches
 * beyond the pills. The fixed width of `specLabel` lines the values up in a column, and `fill`
 * lets long ones wrap within the rest.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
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
