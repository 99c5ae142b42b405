/*
 * Sums up one product at the top of its detail: name, code, producer, groups, cover, sale price,
 * and badges and the last price change where known. Everything comes from the row passed in; the
 * only state is whether the cover is enlarged. The code line is built by an exported helper, so
 * the screen header shows the very same text.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useServerImage } from '@/core/http/serverImages';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney, MISSING } from '@/design/format/money';
import { ImageLightbox } from '@/design/images/ImageLightbox';
import { ServerThumbnail } from '@/design/images/ServerThumbnail';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { useTheme } from '@/design/theme';
import { kindLabel } from '../../orders/kinds';
import type { PriceViewItem, ProductKind } from '../records';
import { codeOf, stockStatus } from '../rules';

const TEXTS = {
  code: (noun: string, code: string) => `کد ${noun}: ${code}`,
  group: (groups: string) => `گروه: ${groups}`,
  rial: 'ریال',
  showPrice: (option: string) => `نمایش قیمت: ${option}`,
  // The date arrives as text, so its digits are converted here rather than by a number formatter.
  changed: (date: string) => `آخرین تغییر قیمت: ${toPersianDigits(date)}`,
  enlarge: 'بزرگ‌نمایی تصویر کالا',
  picture: 'تصویر کالا',
} as const;

const COVER_SIZE = 88;

/**
 * Needs the kind as well as the item, since the noun in front of the code differs between goods
 * and services.
 */
export const codeLineOf = (item: PriceViewItem, kind: ProductKind) =>
  TEXTS.code(kindLabel(kind), codeOf(item));

export function SummaryCard({ row, kind }: { row: PriceViewItem; kind: ProductKind }) {
  const { color, space } = useTheme();
  // The optional texts may be null or empty. They are tested with a double negation before
  // drawing, as an empty string placed directly in a View is an error in React Native.
  const { baseItemGroupNames, showPriceStr, lastPriceChangeDateStr: changedAt } = row;
  // May be empty, depending on row and kind. The badge row is drawn only if there is a status or a
  // price display option, so that no empty row adds its spacing to the card.
  const status = stockStatus(row, kind);
  return (
    <Card testID="card-summary">
      <View style={[styles.head, { gap: space[3] }]}>
        <View style={[styles.names, { gap: space[1] }]}>
          <AppText variant="heading4">{row.itemDesc || MISSING}</AppText>
          <AppText variant="caption" tone="secondary">
            {[codeLineOf(row, kind), row.producer].filter(Boolean).join(' · ')}
          </AppText>
          {!!baseItemGroupNames && (
            <AppText variant="caption" tone="secondary">
              {TEXTS.group(baseItemGroupNames)}
            </AppText>
          )}
        </View>
        <Cover row={row} />
      </View>
      <View style={[styles.price, { gap: space[1] }]}>
        <FigureText variant="heading1" style={{ color: color.accentDefault }}>
          {formatMoney(row.salePrice)}
        </FigureText>
        <AppText variant="caption" tone="secondary">
          {TEXTS.rial}
        </AppText>
      </View>
      {(status || !!showPriceStr) && (
        <View style={[styles.badges, { gap: space[2] }]}>
          {status && <Badge {...status} />}
          {!!showPriceStr && <Badge label={TEXTS.showPrice(showPriceStr)} />}
        </View>
      )}
      {!!changedAt && (
        <AppText variant="caption" tone="muted">
          {[TEXTS.changed(changedAt), row.lastPriceChangeUserName].filter(Boolean).join(' · ')}
        </AppText>
      )}
    </Card>
  );
}

/**
 * Without an image path the plain thumbnail is returned, with no button around it, as there is
 * nothing to enlarge. With a path the same thumbnail becomes pressable and opens the lightbox,
 * titled with the item's name or a general text.
 */
function Cover({ row: { coverImagePath, itemDesc } }: { row: PriceViewItem }) {
  // Called before the early return even if the path is missing: hooks must run in the same order
  // on every render, and the path can appear or vanish when the row is refetched.
  const source = useServerImage(coverImagePath);
  const [isEnlarged, setIsEnlarged] = useState(false);
  // Built once for both outcomes, so size and corner radius cannot differ between the plain and
  // the pressable cover.
  const thumbnail = <ServerThumbnail path={coverImagePath} size={COVER_SIZE} radius="md" />;
  if (!coverImagePath) return thumbnail;
  return (
    <>
      <Pressable
        testID="btn-product-cover"
        accessibilityRole="button"
        accessibilityLabel={TEXTS.enlarge}
        onPress={() => setIsEnlarged(true)}
      >
        {thumbnail}
      </Pressable>
      <ImageLightbox
        testID="product-cover-zoom"
        source={source}
        title={itemDesc || TEXTS.picture}
        visible={isEnlarged}
        onClose={() => setIsEnlarged(false)}
      />
    </>
  );
}

/**
 * The names column takes the width the cover leaves, and its zero minimum width lets long names
 * wrap instead of pushing the cover out. Baseline alignment sets the small currency text on the
 * same line as the large price.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start' },
  names: { flex: 1, minWidth: 0 },
  price: { flexDirection: 'row', alignItems: 'baseline' },
  badges: { flexDirection: 'row', flexWrap: 'wrap' },
});
