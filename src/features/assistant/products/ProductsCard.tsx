import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { IconButton } from '@/design/feedback/IconButton';
import { showToast } from '@/design/feedback/toast';
import { Card } from '@/design/layout/Card';
import { SheetList } from '@/design/lists/SheetList';
import { MdiIcon } from '@/design/MdiIcon';
import { SheetHolder } from '@/design/sheets/SheetHolder';
import { useTheme } from '@/design/theme';
import { ProductInfoSheet } from '../../buying/items/ProductInfoSheet';
import { cartKeyOf, minQtyOf } from '../chat/cartLines';
import type { AssistantCart, CartProduct } from '../chat/records';
import type { AssistantProduct, ProductsResult } from '../protocol/records';
import { AddToCartSheet } from './AddToCartSheet';
import { PriceTable } from './PriceTable';
import { ProductRow } from './ProductRow';
import { productNameOf, productPictureOf } from './productFacts';
import { useProductPages } from './useProductPages';

const TEXTS = {
  found: 'کالا پیدا کردم',
  none: 'کالایی برای نمایش نیست.',
  loading: 'در حال بارگذاری…',
  addAll: 'افزودن همه به سبد',
  added: 'قلم به سبد اضافه شد',
  already: 'قلم از قبل در سبد بود',
  notAdded: 'قلم اضافه نشد',
} as const;
const LIST_HEIGHT = 460;

const PRODUCT_COMMANDS = [
  { label: 'ارزان‌ترین', text: 'ارزان‌ترین‌ها رو نشون بده', icon: 'tag-outline' },
  { label: 'گران‌ترین', text: 'گران‌ترین‌ها رو نشون بده', icon: 'trending-up' },
  { label: 'بیشترین موجودی', text: 'بیشترین موجودی رو نشون بده', icon: 'package-variant' },
] as const;

type ProductsCardProps = {
  products: ProductsResult;
  /** Shows another page; rejects when it does not come. */
  onPage?: (page: number) => Promise<void>;
  /** Adds the next page to what is shown. */
  onLoadMore?: () => Promise<void>;
  onCommand?: (text: string) => void;
  canCommand?: boolean;
  onAddToCart?: (product: CartProduct, qty: number) => unknown;
  onAddAllToCart?: AssistantCart['addAll'];
  /** By `cartKeyOf`. */
  cartQtyOf?: (cartKey: string) => number;
  testID: string;
};

type OpenSheet = { kind: 'add' | 'info'; product: AssistantProduct };

/** Goods that were found for a question or a barcode. */
export function ProductsCard({
  products,
  onPage,
  onLoadMore,
  onCommand,
  canCommand = false,
  onAddToCart,
  onAddAllToCart,
  cartQtyOf = () => 0,
  testID,
}: ProductsCardProps) {
  const { space } = useTheme();
  const { items, total_matches: total, price_columns: priceColumns } = products;
  const pages = useProductPages(products, { onPage, onLoadMore, listHeight: LIST_HEIGHT });
  const [sheet, setSheet] = useState<OpenSheet | null>(null);
  const close = () => setSheet(null);
  return (
    <Card testID={testID}>
      <AppText variant="label">{`${toPersianDigits(total ?? items.length)} ${TEXTS.found}`}</AppText>
      {items.length === 0 ? (
        <AppText tone="muted">{TEXTS.none}</AppText>
      ) : priceColumns?.length ? (
        <PriceTable items={items} columns={priceColumns} />
      ) : (
        <SheetList
          testID={`${testID}-list`}
          data={items}
          tallest={LIST_HEIGHT}
          keyExtractor={cartKeyOf}
          scrollEventThrottle={64}
          onScroll={({ nativeEvent }) => pages.onScroll(nativeEvent)}
          onContentSizeChange={(_, height) => pages.onContentHeight(height)}
          renderItem={({ item: product }) => (
            <View style={{ paddingBottom: space[2] }}>
              <ProductRow
                key={cartKeyOf(product)}
                product={product}
                cartQty={cartQtyOf(cartKeyOf(product))}
                onInfo={() => setSheet({ kind: 'info', product })}
                onAdd={onAddToCart && (() => setSheet({ kind: 'add', product }))}
              />
            </View>
          )}
          ListFooterComponent={
            pages.isBusy && pages.hasMore ? (
              <AppText variant="caption" tone="muted">
                {TEXTS.loading}
              </AppText>
            ) : null
          }
        />
      )}
      {pages.hasPager && <Pager {...pages} />}
      {!!pages.error && (
        <AppText variant="caption" tone="danger" accessibilityLiveRegion="polite">
          {pages.error}
        </AppText>
      )}
      {onAddAllToCart && items.length > 1 && (
        <AddAllButton testID={`${testID}-add-all`} items={items} onAdd={onAddAllToCart} />
      )}
      {canCommand && onCommand && items.length > 1 && (
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          style={styles.commands}
          contentContainerStyle={{ gap: space[2] }}
        >
          {PRODUCT_COMMANDS.map(({ label, text, icon }) => (
            <AppButton
              key={label}
              variant="secondary"
              title={label}
              icon={(color) => <MdiIcon name={icon} size={18} color={color} />}
              onPress={() => onCommand(text)}
            />
          ))}
        </ScrollView>
      )}
      <SheetHolder sheet={sheet}>
        {({ kind, product }) =>
          kind === 'info' ? (
            <ProductInfoSheet item={infoItemOf(product)} kind="goods" ownerNetworkId="" onClose={close} />
          ) : (
            <AddToCartSheet
              product={product}
              cartQty={cartQtyOf(cartKeyOf(product))}
              onAdd={onAddToCart && ((qty) => onAddToCart(product, qty))}
              onClose={close}
            />
          )
        }
      </SheetHolder>
    </Card>
  );
}

const infoItemOf = (product: AssistantProduct) => ({
  itemId: product.product_id,
  baseItemId: product.product_id,
  title: productNameOf(product),
  partNumber: product.part_number ?? null,
  producer: product.brand ?? null,
  price: product.unit_price_rial ?? null,
  mrq: product.min_order_qty ?? null,
  marketSourceBaseItemId: null,
  marketAbbreviation: null,
  coverImagePath: productPictureOf(product),
  imagePaths: [],
});

type PagerProps = Pick<ReturnType<typeof useProductPages>, 'page' | 'pages' | 'isBusy' | 'goTo'>;

function Pager({ page, pages, isBusy, goTo }: PagerProps) {
  const { space } = useTheme();
  const ways = [
    { label: 'صفحهٔ آخر', icon: 'page-last', to: pages, isOpen: page < pages },
    { label: 'صفحهٔ بعدی', icon: 'chevron-right', to: page + 1, isOpen: page < pages },
    { label: 'صفحهٔ قبلی', icon: 'chevron-left', to: page - 1, isOpen: page > 1 },
    { label: 'صفحهٔ اول', icon: 'page-first', to: 1, isOpen: page > 1 },
  ] as const;
  return (
    <View style={[styles.pager, { gap: space[2] }]}>
      {ways.map(({ label, icon, to, isOpen }) => (
        <IconButton
          key={label}
          icon={icon}
          label={label}
          disabled={isBusy || !isOpen}
          onPress={() => goTo(to)}
        />
      ))}
    </View>
  );
}

type AddAllButtonProps = {
  items: readonly AssistantProduct[];
  onAdd: AssistantCart['addAll'];
  testID: string;
};

function AddAllButton({ items, onAdd, testID }: AddAllButtonProps) {
  const [isAdding, setIsAdding] = useState(false);
  const addAll = async () => {
    setIsAdding(true);
    const counts = await onAdd(items.map((product) => ({ product, qty: minQtyOf(product) })));
    setIsAdding(false);
    const missing = items.length - counts.added - counts.already;
    // The cart itself has told why nothing arrived.
    if (missing > 0 && counts.added === 0) return;
    const said = [
      [counts.added, TEXTS.added] as const,
      [counts.already, TEXTS.already] as const,
      [missing, TEXTS.notAdded] as const,
    ].flatMap(([count, text]) => (count > 0 ? `${toPersianDigits(count)} ${text}` : []));
    showToast(said.join('؛ '), missing > 0 ? 'warning' : counts.added > 0 ? 'success' : 'info');
  };
  return (
    <AppButton
      testID={testID}
      variant="secondary"
      title={TEXTS.addAll}
      loading={isAdding}
      onPress={() => void addAll()}
    />
  );
}

const styles = StyleSheet.create({
  commands: { flexGrow: 0 },
  pager: { flexDirection: 'row', justifyContent: 'center' },
});
