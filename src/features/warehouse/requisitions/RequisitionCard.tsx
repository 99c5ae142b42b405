/*
 * Draws one requisition as a card for the collection, shipping or history list, purely from its
 * props and the theme. RequisitionCard lays out the number, badges, route and figures, then hands
 * the row to Facts, which picks the travel and contact details worth showing and draws each
 * through Fact. The `variant` decides at every level what appears: the icon, the invoice badge,
 * the warehouse chips and the bill, carrier and cost. Selecting and the menu button exclude each
 * other, so a card with a `selection` shows no menu.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { formatCode, formatMoney, MISSING } from '@/design/format/money';
import { Badge } from '@/design/layout/Badge';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { useTheme } from '@/design/theme';
import { DIRECTION } from '@/platform/direction';
import {
  CardFigure,
  CardLead,
  CardMoment,
  type CardSelection,
  CardWay,
  SelectableCard,
} from '../cards/cardParts';
import { MORE_SIZE, MoreButton } from '../cards/MoreButton';
import { CollectionWarehouseChips } from './lines/CollectionWarehouses';
import type { RequisitionHeader } from './records';
import { hasBillNumber, isAwaitingInvoice, isEntered, isWarehouseTransfer, placeNameOf } from './rules';

const TEXTS = {
  awaitsInvoice: 'بی‌فاکتور',
  // The count goes in as a plain number and comes out in Persian digits: 3 gives «تجمیعی از ۳
  // درخواست».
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

/**
 * The keys double as the type of `variant`, so a stage added here becomes valid for the card at
 * once. The checks below compare with 'collection' and 'history' by name: a new key would be
 * treated as shipped and would show the warehouse chips. `satisfies` checks the icon names without
 * widening the keys to string.
 */
const STAGE_ICONS = {
  collection: 'dolly',
  shipping: 'truck-delivery-outline',
  history: 'truck-check-outline',
} as const satisfies Record<string, MdiName>;

type RequisitionCardProps = {
  row: RequisitionHeader;
  /** The stage that the list shows. */
  variant: keyof typeof STAGE_ICONS;
  onPress?: () => void;
  /**
   * Without it, or while `selection` is given, the card has no menu button.
   */
  onMore?: () => void;
  selection?: CardSelection;
  /** How many others could be collected with this one. */
  batchPeers?: number;
  /** How many the batch of this one holds. */
  batchCount?: number;
  /**
   * Also the stem for the ids of the parts, such as `-batch`, `-warehouses` and `-more`, so it has
   * to differ between the cards of a list.
   */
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
  const { space } = useTheme();
  const number = formatCode(row.factorId);
  // One flag for both the padding at the end of the top row and the button itself. If the two were
  // decided apart, the button could cover the date or leave a gap with nothing in it.
  const hasMore = !!onMore && !selection;
  // A batch outranks possible peers: with `batchCount` 3 and `batchPeers` 2 only the badge for 3
  // appears. The conditions are turned into booleans by `> 0` and `!!` because React renders a
  // bare 0, and React Native rejects text outside a Text element.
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
              <AppText {...DIRECTION.ltr} variant="heading5" side="start">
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
              {row.detailOwnerBusinessName || row.ownerSourceName || MISSING}
            </AppText>
          </View>
          <CardMoment at={row.insertDate} />
        </View>

        <CardWay from={row.fromWarehouseName} to={row.toWarehouseName} />
        {variant !== 'history' && (
          <CollectionWarehouseChips value={row.collectionWarehouses} testID={`${testID}-warehouses`} />
        )}
        <View style={[styles.row, { gap: space[2] }]}>
          <CardFigure label={TEXTS.reference} values={[formatCode(row.referenceId)]} />
          <CardFigure label={TEXTS.lines} values={[formatCode(row.rdCountRows)]} />
          <CardFigure label={TEXTS.units} values={[formatCode(row.rdSumQty)]} />
        </View>
        <Facts row={row} variant={variant} />
      </SelectableCard>
      {hasMore && <MoreButton onCard testID={`${testID}-more`} label={TEXTS.more(number)} onPress={onMore} />}
    </View>
  );
}

/** How the goods travel, where to, and whom to call. */
function Facts({ row, variant }: Pick<RequisitionCardProps, 'row' | 'variant'>) {
  const { space } = useTheme();
  const { billOfLanding, transporterCompanyName: carrier, transportationCost: cost, buyerMobile } = row;
  // History counts as shipped too, so both of those lists show the bill, carrier and cost.
  const isShipped = variant !== 'collection';
  const destination = placeNameOf(row);
  // Only a card in collection can end here, when it has neither a destination nor a mobile number.
  // A shipped one goes on even with no data, since its bill line is shown regardless.
  if (!isShipped && !destination && !buyerMobile) return null;
  // A missing bill number is spelled out, while a missing carrier, cost, destination or mobile
  // just drops its line. The bill is set left to right only when it is a number, because the text
  // that replaces it is Persian. A cost of 0 counts as none.
  return (
    <View style={{ gap: space[1] }}>
      {isShipped && (
        <Fact
          icon="file-document-outline"
          label={TEXTS.bill}
          value={hasBillNumber(billOfLanding) ? formatCode(billOfLanding) : TEXTS.noBill}
          ltr={hasBillNumber(billOfLanding)}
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

/**
 * Spreading `ltr && DIRECTION.ltr` adds no props when `ltr` is false, so the value then keeps the
 * direction it would have anyway.
 */
function Fact({ icon, label, value, ltr = false }: FactProps) {
  const { color, space } = useTheme();
  return (
    <View style={[styles.centred, { gap: space[2] }]}>
      <MdiIcon name={icon} size={16} color={color.textSecondary} />
      <AppText variant="caption" tone="muted">
        {label}
      </AppText>
      <AppText
        {...(ltr && DIRECTION.ltr)}
        variant="caption"
        numberOfLines={1}
        side="start"
        style={styles.shrink}
      >
        {value}
      </AppText>
    </View>
  );
}

/**
 * `fill` takes the width left between the icon and the date, and `minWidth: 0` lets it get
 * narrower than its text, so a long name is cut to one line. `shrink` does the same for a long
 * value beside its label.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  centred: { flexDirection: 'row', alignItems: 'center' },
  fill: { flex: 1, minWidth: 0 },
  shrink: { flexShrink: 1 },
});
