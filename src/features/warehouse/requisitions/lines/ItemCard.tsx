/*
 * Draws one line of goods as a bordered panel: number, part code, name, vehicles and supplier on
 * top, the figures under a thin rule, and the warehouse places last. The card keeps no state and
 * writes nothing itself; whether the quantity is plain text or an editor hangs on `edit` alone,
 * which is handed through to QtyEditor. The caller decides `reduced`, which colours both the
 * border and the quantity.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/design/AppText';
import { formatCode, MISSING } from '@/design/format/money';
import { VehicleBadges } from '@/design/text/VehicleBadges';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import { vehiclesFrom } from '../../../orders/items/uses';
import { LineNumber, LineQuantity } from '../../cards/cardParts';
import { Panel } from '../../cards/Panel';
import { LocationChips } from './LocationChips';
import { type QtyEdit, QtyEditor } from './QtyEditor';

const TEXTS = {
  supplier: 'تامین‌کننده: ',
  requested: 'تعداد درخواست',
  location: 'لوکیشن انبار (ردیف / ستون / قفسه)',
} as const;

type ItemCardProps = {
  index: number;
  partNumber: string | null | undefined;
  /**
   * An empty name counts as missing too.
   */
  itemName: string | null | undefined;
  vehicles?: unknown;
  /**
   * Null or empty leaves out the whole supplier line, its label included.
   */
  sourceName?: string | null;
  /** Left out where nothing was asked for; null where the server gives none. */
  requestedQty?: number | null;
  /**
   * Drawn only without `edit`; an editor shows the value of its own field instead.
   */
  qty: number;
  qtyLabel: string;
  location: string | null | undefined;
  edit?: QtyEdit;
  /** Less was collected than asked for. */
  reduced?: boolean;
  /**
   * The vehicles and the editor add a suffix to it, so `x` gives `x-vehicles` and `x-qty`; without
   * it they get no test id either.
   */
  testID?: string;
};

/** A line of a requisition or a receipt. */
export function ItemCard({
  index,
  partNumber,
  itemName,
  vehicles,
  sourceName,
  requestedQty,
  qty,
  qtyLabel,
  location,
  edit,
  reduced = false,
  testID,
}: ItemCardProps) {
  const { color, space } = useTheme();
  // The requested figure is tested against undefined and not for truth, so 0 and null still get
  // their column.
  return (
    <Panel testID={testID} style={{ borderColor: reduced ? color.statusWarningText : color.borderSubtle }}>
      <View style={[styles.row, { gap: space[3] }]}>
        <LineNumber index={index} />
        <View style={[styles.texts, { gap: space[1] }]}>
          <AppText {...DIRECTION.ltr} variant="label" selectable side="start" style={styles.partNumber}>
            {formatCode(partNumber)}
          </AppText>
          <AppText numberOfLines={2}>{itemName || MISSING}</AppText>
          <VehicleBadges vehicles={vehiclesFrom(vehicles)} testID={testID && `${testID}-vehicles`} />
          {!!sourceName && (
            <AppText variant="caption" tone="muted" numberOfLines={1}>
              {TEXTS.supplier + sourceName}
            </AppText>
          )}
        </View>
      </View>
      <View
        style={[styles.figures, { gap: space[3], paddingTop: space[3], borderTopColor: color.borderSubtle }]}
      >
        {requestedQty !== undefined && (
          <LineQuantity label={TEXTS.requested}>
            <AppText variant="heading5">{formatCode(requestedQty)}</AppText>
          </LineQuantity>
        )}
        <LineQuantity label={qtyLabel} color={reduced ? color.statusWarningText : undefined}>
          {edit ? (
            <QtyEditor
              {...edit}
              testID={testID && `${testID}-qty`}
              label={`${qtyLabel} ${partNumber ?? ''}`}
            />
          ) : (
            <AppText variant="heading5">{formatCode(qty)}</AppText>
          )}
        </LineQuantity>
      </View>
      <LocationChips label={TEXTS.location} value={location} />
    </Panel>
  );
}

/**
 * On the web `minWidth: 0` lets the texts shrink below their content, so that a long name is cut
 * and does not widen the row. The figures wrap where they do not fit side by side.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  texts: { flex: 1, minWidth: 0 },
  // Written left to right, but at the start of its line like all the rest.
  partNumber: { alignSelf: 'flex-start' },
  figures: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', borderTopWidth: 1 },
});
