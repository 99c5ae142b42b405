import { PixelRatio, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatMoney, MISSING } from '@/design/format/money';
import { isolated } from '@/design/format/texts';
import { useTheme } from '@/design/theme';
import type { AssistantProduct, ProductsResult } from '../protocol/records';
import { BoundedRows } from '../tables/BoundedRows';
import { rowStyles, TableFrame } from '../tables/TableFrame';
import { productNameOf } from './productFacts';

type PriceColumn = NonNullable<ProductsResult['price_columns']>[number];

const PRODUCT = 'کالا';
const NAME_WIDTH = 180;
const PRICE_WIDTH = 120;

function priceText({ prices, available_qty: stock }: AssistantProduct, { seller, own }: PriceColumn): string {
  const price = prices?.find((offer) => offer.seller === seller)?.price_rial;
  if (typeof price !== 'number') return MISSING;
  return own && typeof stock === 'number'
    ? `${formatMoney(price)} · موجودی ${formatMoney(stock)}`
    : formatMoney(price);
}

type PriceTableProps = { items: readonly AssistantProduct[]; columns: readonly PriceColumn[] };

/** What each seller asks for the same goods. */
export function PriceTable({ items, columns }: PriceTableProps) {
  const fontScale = PixelRatio.getFontScale();
  const width = (NAME_WIDTH + columns.length * PRICE_WIDTH) * fontScale + 2;
  return (
    <TableFrame width={width}>
      <Row
        isHeader
        cells={[PRODUCT, ...columns.map(({ seller, own }) => (own ? `${seller} (شما)` : seller))]}
      />
      <BoundedRows
        rows={items}
        renderRow={(item) => (
          <Row
            key={item.product_id}
            cells={[
              productNameOf(item) + (item.part_number ? `\n${isolated(item.part_number)}` : ''),
              ...columns.map((column) => priceText(item, column)),
            ]}
          />
        )}
      />
    </TableFrame>
  );
}

function Row({ cells, isHeader = false }: { cells: readonly string[]; isHeader?: boolean }) {
  const { color, space } = useTheme();
  const fontScale = PixelRatio.getFontScale();
  return (
    <View
      style={[
        rowStyles.row,
        !isHeader && rowStyles.lineAbove,
        { borderColor: color.borderSubtle, backgroundColor: isHeader ? color.bgSurfaceSunken : undefined },
      ]}
    >
      {cells.map((text, index) => (
        <AppText
          key={index}
          variant={isHeader ? 'label' : 'caption'}
          numberOfLines={3}
          side="start"
          style={{ width: (index === 0 ? NAME_WIDTH : PRICE_WIDTH) * fontScale, padding: space[2] }}
        >
          {text}
        </AppText>
      ))}
    </View>
  );
}
