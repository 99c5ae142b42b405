import { Pressable, StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { IconButton } from '@/design/feedback/IconButton';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney } from '@/design/format/money';
import { isolated, withRial } from '@/design/format/texts';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { Badge } from '@/design/layout/Badge';
import { TwoLineTitle } from '@/design/text/TwoLineTitle';
import { useTheme } from '@/design/theme';
import { qtyText } from '../chat/cartLines';
import type { AssistantProduct } from '../protocol/records';
import { productNameOf, productPictureOf } from './productFacts';

const TEXTS = { noPrice: 'قیمت ندارد', info: 'اطلاعات', inCart: 'قلم در سبد', more: 'افزودن بیشتر' } as const;

type ProductRowProps = {
  product: AssistantProduct;
  cartQty: number;
  onInfo: () => void;
  /** Only where the cart can be filled. */
  onAdd?: () => void;
};

export function ProductRow({ product, cartQty, onInfo, onAdd }: ProductRowProps) {
  const { color, radius, space } = useTheme();
  const { product_id: id, brand, part_number: partNumber } = product;
  const name = productNameOf(product);
  return (
    <View
      testID={`product-card-${id}`}
      style={[
        styles.box,
        { gap: space[2], padding: space[2], borderRadius: radius.md, borderColor: color.borderSubtle },
      ]}
    >
      <View style={[styles.row, { gap: space[2] }]}>
        <Pressable
          testID={`product-image-${id}`}
          accessibilityRole="button"
          accessibilityLabel={`${TEXTS.info} ${name}`}
          onPress={onInfo}
        >
          <ServerThumbnail path={productPictureOf(product)} size={64} radius="md" />
        </Pressable>
        <View style={[styles.fill, { gap: space[1] }]}>
          <TwoLineTitle testID={`product-name-${id}`} text={name} />
          <View style={[styles.chips, { gap: space[1] }]}>
            {!!partNumber && <Badge label={isolated(partNumber)} />}
            {!!brand && <Badge testID={`product-brand-${id}`} label={brand} />}
          </View>
        </View>
      </View>
      <View style={[styles.price, { gap: space[2], paddingTop: space[2], borderColor: color.borderSubtle }]}>
        <View style={styles.fill}>
          <Price product={product} />
        </View>
        {onAdd &&
          (cartQty > 0 ? (
            <Pressable
              testID={`product-add-${id}`}
              accessibilityRole="button"
              accessibilityLabel={`${qtyText(cartQty)} ${TEXTS.inCart}، ${TEXTS.more}`}
              hitSlop={12}
              onPress={onAdd}
            >
              <Badge tone="success" label={`${qtyText(cartQty)} ${TEXTS.inCart}`} />
            </Pressable>
          ) : (
            <IconButton
              testID={`product-add-${id}`}
              icon="cart-plus"
              label={`افزودن ${name} به سبد خرید`}
              onPress={onAdd}
            />
          ))}
      </View>
    </View>
  );
}

function Price({ product }: { product: AssistantProduct }) {
  const { color } = useTheme();
  const { unit_price_rial: price, max_price_rial: highest } = product;
  const accent = { color: color.accentDefault };
  if (typeof price !== 'number') return <AppText style={accent}>{TEXTS.noPrice}</AppText>;
  if (typeof highest !== 'number' || highest === price) {
    return <FigureText style={accent}>{withRial(formatMoney(price))}</FigureText>;
  }
  return (
    <>
      <FigureText variant="heading5" style={accent}>
        {formatMoney(price)}
      </FigureText>
      <FigureText variant="caption" style={{ color: color.textMuted }}>
        {`تا ${withRial(formatMoney(highest))}`}
      </FigureText>
    </>
  );
}

const styles = StyleSheet.create({
  box: { borderWidth: 1 },
  row: { flexDirection: 'row' },
  fill: { flex: 1, minWidth: 0 },
  chips: { flexDirection: 'row', flexWrap: 'wrap' },
  price: { flexDirection: 'row', alignItems: 'center', borderTopWidth: 1 },
});
