/*
 * Lists the stock of one item warehouse by warehouse. The card loads the rows by item id, and each
 * row shows name, place and quantity, with a line of details for goods in transit and costs. What
 * a row shows is also joined into one spoken label.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { spokenLabel } from '@/design/figures/spoken';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney, MISSING } from '@/design/format/money';
import { Card } from '@/design/layout/Card';
import { QueryView } from '@/design/lists/QueryView';
import { useTheme } from '@/design/theme';
import { useWarehouseStock } from '../queries';
import type { WarehouseStock } from '../records';
import { costTextsOf } from '../rules';

const TEXTS = {
  title: 'موجودی به تفکیک انبار',
  empty: 'این کالا در هیچ انباری ثبت نشده است.',
  failed: 'دریافت موجودی انبارها با خطا مواجه شد.',
  place: (place: string) => `محل: ${place}`,
} as const;

export function WarehouseStockCard({ id }: { id: string }) {
  const query = useWarehouseStock(id);
  // While the query has no data the length is undefined, which is not equal to 0, so the empty
  // message waits for a loaded list without rows; until then QueryView handles loading and
  // failure. A row without its own id is keyed by warehouse and position, so warehouse 4 listed
  // twice, at places 0 and 1, still gets the distinct keys "4-0" and "4-1".
  return (
    <Card
      testID="card-warehouses"
      title={TEXTS.title}
      isEmpty={query.data?.length === 0}
      emptyMessage={TEXTS.empty}
    >
      <QueryView query={query} failed={TEXTS.failed} skeletons={[96]}>
        {(warehouses) => (
          <View>
            {warehouses.map((warehouse, place) => (
              <WarehouseRow
                key={warehouse.warehouseOmsbiId || `${warehouse.warehouseId}-${place}`}
                warehouse={warehouse}
                isFirst={place === 0}
              />
            ))}
          </View>
        )}
      </QueryView>
    </Card>
  );
}

/**
 * Gathers the optional facts in a fixed order, transit first and costs after it. The result may be
 * empty, and the row then draws no caption for it.
 */
function detailsOf(warehouse: WarehouseStock): string[] {
  const { warehouseInTransitQty: inTransit, warehouseAvgPrice, warehouseLastPurchasePrice } = warehouse;
  // A transit quantity of 0 is dropped just like a missing one: 5 adds an entry in front of the
  // cost texts, while 0 or null leaves the cost texts alone.
  return [
    ...(inTransit ? [`در راه: ${formatMoney(inTransit)}`] : []),
    ...costTextsOf(warehouseAvgPrice, warehouseLastPurchasePrice),
  ];
}

function WarehouseRow({ warehouse, isFirst }: { warehouse: WarehouseStock; isFirst: boolean }) {
  const { color, space } = useTheme();
  // The quantity may be null. Its colour counts null as 0: 3 is drawn in the normal text colour,
  // while 0, -2 and null get the danger colour. The formatter receives the raw value, not the
  // replaced 0.
  const { omsbiLocation, warehouseQty } = warehouse;
  const name = warehouse.warehouseName || MISSING;
  // Computed once and used for both the caption and the spoken label, so that the two tell the
  // same facts.
  const details = detailsOf(warehouse);
  return (
    <View
      accessible
      accessibilityLabel={spokenLabel(
        name,
        omsbiLocation && TEXTS.place(omsbiLocation),
        `موجودی ${formatMoney(warehouseQty)}`,
        ...details,
      )}
      style={[
        styles.row,
        { gap: space[3], paddingVertical: space[2], borderColor: color.borderSubtle },
        !isFirst && styles.divided,
      ]}
    >
      <View style={[styles.names, { gap: space[1] }]}>
        <AppText variant="label" numberOfLines={1}>
          {name}
        </AppText>
        {!!omsbiLocation && (
          <AppText variant="caption" tone="muted">
            {TEXTS.place(omsbiLocation)}
          </AppText>
        )}
        {details.length > 0 && (
          <AppText variant="caption" tone="muted">
            {details.join(' · ')}
          </AppText>
        )}
      </View>
      <FigureText
        variant="heading5"
        style={{ color: (warehouseQty ?? 0) > 0 ? color.textPrimary : color.statusDangerText }}
      >
        {formatMoney(warehouseQty)}
      </FigureText>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  divided: { borderTopWidth: 1 },
  names: { flex: 1, minWidth: 0 },
});
