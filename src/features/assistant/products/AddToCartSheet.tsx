import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { AppButton } from '@/design/feedback/AppButton';
import { IconButton } from '@/design/feedback/IconButton';
import { readTypedPieces } from '@/design/format/money';
import { TextField } from '@/design/inputs/TextField';
import { Badge } from '@/design/layout/Badge';
import { FieldArea } from '@/design/layout/typedField';
import { BottomSheet } from '@/design/sheets/BottomSheet';
import { useTheme } from '@/design/theme';
import { minQtyOf, qtyText } from '../chat/cartLines';
import type { AssistantProduct } from '../protocol/records';
import { productNameOf } from './productFacts';

const TEXTS = {
  title: 'افزودن به سبد خرید',
  add: 'افزودن به سبد',
  more: 'زیاد کردن تعداد',
  less: 'کم کردن تعداد',
  qty: 'تعداد کالا',
} as const;
const MOST_TYPED = 99_999;

type AddToCartSheetProps = {
  product: AssistantProduct;
  cartQty: number;
  /** Missing while nothing can be added. */
  onAdd?: (qty: number) => void;
  onClose: () => void;
};

export function AddToCartSheet({ product, cartQty, onAdd, onClose }: AddToCartSheetProps) {
  const { space } = useTheme();
  const { product_id: id, brand, part_number: partNumber } = product;
  const least = minQtyOf(product);
  /** Absent while the field stands empty. */
  const [typed, setTyped] = useState<number | null>(least);
  // Only what is confirmed must reach the minimum: whoever types 12 has typed 1 before.
  const qty = Math.max(typed ?? 0, least);
  /** The second press of a double tap may still meet the sheet that the first has closed. */
  const isAdded = useRef(false);
  return (
    <BottomSheet
      visible
      testID={`sheet-product-add-${id}`}
      title={TEXTS.title}
      onClose={onClose}
      footer={
        <AppButton
          testID={`btn-product-add-confirm-${id}`}
          title={TEXTS.add}
          disabled={!onAdd}
          onPress={() => {
            if (isAdded.current) return;
            isAdded.current = true;
            onAdd?.(qty);
            onClose();
          }}
        />
      }
    >
      <AppText variant="label" numberOfLines={2}>
        {productNameOf(product)}
      </AppText>
      {(!!partNumber || !!brand) && (
        <View style={[styles.row, styles.wrap, { gap: space[1] }]}>
          {!!partNumber && <Badge label={toPersianDigits(partNumber)} />}
          {!!brand && <Badge testID={`sheet-product-brand-${id}`} label={brand} />}
        </View>
      )}
      {cartQty > 0 && (
        <AppText tone="secondary">{`${qtyText(cartQty)} عدد از این کالا الان در سبد است.`}</AppText>
      )}
      <FieldArea style={{ gap: space[4] }}>
        <View style={[styles.row, { gap: space[2] }]}>
          <IconButton icon="plus" label={TEXTS.more} onPress={() => setTyped(qty + 1)} />
          <View style={styles.fill}>
            <TextField
              testID={`product-qty-${id}`}
              accessibilityLabel={TEXTS.qty}
              keyboardType="number-pad"
              selectTextOnFocus
              ltr
              value={typed === null ? '' : toPersianDigits(typed)}
              onChangeText={(text) => {
                const pieces = readTypedPieces(text);
                if (pieces !== null) setTyped(pieces ? Math.min(pieces, MOST_TYPED) : null);
              }}
              onLeave={() => setTyped(qty)}
            />
          </View>
          <IconButton
            icon="minus"
            label={TEXTS.less}
            disabled={qty <= least}
            onPress={() => setTyped(qty - 1)}
          />
        </View>
        {least > 1 && (
          <AppText variant="caption" tone="muted">
            {`حداقل سفارش ${toPersianDigits(least)} عدد است.`}
          </AppText>
        )}
      </FieldArea>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  wrap: { flexWrap: 'wrap' },
  fill: { flex: 1 },
});
