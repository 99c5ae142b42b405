import { Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { formatMoney } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { CardLead, CardMoment, type CardSelection, SelectableCard } from './cardParts';
import { CollectionWarehouseChips } from './lines/CollectionWarehouses';
import type { RequisitionHeader } from './records';
import {
  hasBillNumber,
  isAwaitingInvoice,
  isEntered,
  isWarehouseTransfer,
  MISSING_VALUE,
  placeNameOf,
  textOf,
} from './rules';

const TEXTS = {
  awaitsInvoice: 'بی‌فاکتور',
  batch: (count: number) => `تجمیعی از ${toPersianDigits(count)} درخواست`,
  batchable: (count: number) => `قابل تجمیع با ${toPersianDigits(count)} سفارش`,
  reference: 'شماره مرجع',
  lines: 'اقلام',
  units: 'مجموع کالاها',
  bill: 'شماره بارنامه:',
  noBill: 'ثبت نشده',
  carrier: 'باربری:',
  cost: 'کرایه:',
  rial: (amount: string) => `${amount} ریال`,
  destination: 'مقصد:',
  mobile: 'موبایل:',
  spoken: (number: string, name: string) => `درخواست ${number}، ${name}`,
  more: (number: string) => `عملیات درخواست ${number}`,
} as const;

const STAGE_ICONS = {
  collection: 'dolly',
  shipping: 'truck-delivery-outline',
  history: 'truck-check-outline',
} as const satisfies Record<string, MdiName>;

/** The room that the more button takes from the top row. */
const MORE_SIZE = 28;

type RequisitionCardProps = {
  row: RequisitionHeader;
  /** The stage that the list shows. */
  variant: keyof typeof STAGE_ICONS;
  onPress?: () => void;
  onMore?: () => void;
  selection?: CardSelection;
  /** How many others could be collected with this one. */
  batchPeers?: number;
  /** How many the batch of this one holds. */
  batchCount?: number;
  testID: string;
};

/** A requisition in the list of its stage. */
export function RequisitionCard({
  row,
  variant,
  onPress,
  onMore,
  selection,
  batchPeers = 0,
  batchCount = 0,
  testID,
}: RequisitionCardProps) {
  const { color, space } = useTheme();
  const number = textOf(row.factorId);
  const hasMore = !!onMore && !selection;
  return (
    <View>
      <SelectableCard
        testID={testID}
        accessibilityLabel={TEXTS.spoken(number, row.detailOwnerBusinessName ?? '')}
        selection={selection}
        onPress={onPress}
      >
        <View style={[styles.row, { gap: space[3], paddingEnd: hasMore ? MORE_SIZE : 0 }]}>
          <CardLead icon={STAGE_ICONS[variant]} size={36} selection={selection} />
          <View style={[styles.fill, { gap: space[1] }]}>
            <View style={[styles.wrap, { gap: space[2] }]}>
              <AppText variant="heading5" style={styles.ltr}>
                {number}
              </AppText>
              {!!row.requisitionKindDesc && (
                <Badge label={row.requisitionKindDesc} tone={isWarehouseTransfer(row) ? 'info' : 'neutral'} />
              )}
              {variant !== 'collection' && isAwaitingInvoice(row) && (
                <Badge testID={`${testID}-no-invoice`} label={TEXTS.awaitsInvoice} tone="warning" />
              )}
              {batchCount > 0 ? (
                <Badge testID={`${testID}-batch`} label={TEXTS.batch(batchCount)} tone="info" />
              ) : (
                batchPeers > 0 && (
                  <Badge testID={`${testID}-batchable`} label={TEXTS.batchable(batchPeers)} tone="accent" />
                )
              )}
            </View>
            <AppText numberOfLines={1}>
              {row.detailOwnerBusinessName || row.ownerSourceName || MISSING_VALUE}
            </AppText>
          </View>
          <CardMoment at={row.insertDate} />
        </View>

        <Warehouses row={row} />
        {variant !== 'history' && (
          <CollectionWarehouseChips value={row.collectionWarehouses} testID={`${testID}-warehouses`} />
        )}
        <View style={[styles.row, { gap: space[2] }]}>
          <Figure label={TEXTS.reference} value={row.referenceId} />
          <Figure label={TEXTS.lines} value={row.rdCountRows} />
          <Figure label={TEXTS.units} value={row.rdSumQty} />
        </View>
        <Facts row={row} variant={variant} />
      </SelectableCard>
      {hasMore && (
        <Pressable
          testID={`${testID}-more`}
          accessibilityRole="button"
          accessibilityLabel={TEXTS.more(number)}
          hitSlop={8}
          onPress={onMore}
          style={({ pressed }) => [styles.more, { top: space[3], end: space[1], opacity: pressed ? 0.5 : 1 }]}
        >
          <MdiIcon name="dots-vertical" size={22} color={color.textSecondary} />
        </Pressable>
      )}
    </View>
  );
}

function Warehouses({ row: { fromWarehouseName, toWarehouseName } }: Pick<RequisitionCardProps, 'row'>) {
  const { color, space } = useTheme();
  if (!fromWarehouseName && !toWarehouseName) return null;
  return (
    <View style={[styles.wrap, { gap: space[2] }]}>
      <MdiIcon name="warehouse" size={16} color={color.textSecondary} />
      <AppText variant="caption" style={styles.shrink}>
        {fromWarehouseName || MISSING_VALUE}
      </AppText>
      {!!toWarehouseName && (
        <>
          <MdiIcon name="arrow-left" size={16} color={color.textMuted} />
          <AppText variant="caption" style={styles.shrink}>
            {toWarehouseName}
          </AppText>
        </>
      )}
    </View>
  );
}

type FigureProps = { label: string; value: string | number | null | undefined };

const Figure = ({ label, value }: FigureProps) => (
  <View style={styles.fill}>
    <AppText variant="caption" tone="muted">
      {label}
    </AppText>
    <AppText variant="label">{textOf(value)}</AppText>
  </View>
);

/** How the goods travel, where to, and whom to call. */
function Facts({ row, variant }: Pick<RequisitionCardProps, 'row' | 'variant'>) {
  const { space } = useTheme();
  const { billOfLanding, transporterCompanyName: carrier, transportationCost: cost, buyerMobile } = row;
  const isShipped = variant !== 'collection';
  const destination = placeNameOf(row);
  if (!isShipped && !destination && !buyerMobile) return null;
  return (
    <View style={{ gap: space[1] }}>
      {isShipped && (
        <Fact
          icon="file-document-outline"
          label={TEXTS.bill}
          value={hasBillNumber(billOfLanding) ? textOf(billOfLanding) : TEXTS.noBill}
        />
      )}
      {isShipped && carrier && isEntered(carrier) && (
        <Fact icon="truck-outline" label={TEXTS.carrier} value={carrier} />
      )}
      {isShipped && !!cost && <Fact icon="cash" label={TEXTS.cost} value={TEXTS.rial(formatMoney(cost))} />}
      {!!destination && <Fact icon="map-marker-outline" label={TEXTS.destination} value={destination} />}
      {!!buyerMobile && (
        <Fact icon="cellphone" label={TEXTS.mobile} value={toPersianDigits(buyerMobile)} ltr />
      )}
    </View>
  );
}

type FactProps = { icon: MdiName; label: string; value: string; ltr?: boolean };

function Fact({ icon, label, value, ltr = false }: FactProps) {
  const { color, space } = useTheme();
  return (
    <View style={[styles.centred, { gap: space[2] }]}>
      <MdiIcon name={icon} size={16} color={color.textSecondary} />
      <AppText variant="caption" tone="muted">
        {label}
      </AppText>
      <AppText variant="caption" numberOfLines={1} style={[styles.shrink, ltr && styles.ltr]}>
        {value}
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  centred: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  shrink: { flexShrink: 1 },
  ltr: { writingDirection: 'ltr' },
  more: {
    position: 'absolute',
    width: MORE_SIZE,
    height: MORE_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
