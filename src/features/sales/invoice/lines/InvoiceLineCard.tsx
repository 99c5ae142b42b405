/*
 * Draws one invoice line as a card: a head with badges, a row of buttons, the figures, the totals
 * and, for goods, the warehouse place. `useCells` is called once, in the card, and its result goes
 * down to `Figures` and, for the price, to `Total`, so both follow the same typing. Whether a
 * figure can be typed in follows from the lock, the campaign and the allocated value, and the
 * parts that can't be typed in show the line's own values. Editing in a sheet, allocating,
 * deleting and the history are left to the callbacks.
 */
import { StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/text/digits';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { FieldError } from '@/design/inputs/FieldError';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { FieldArea } from '@/design/layout/typedField';
import { MdiIcon } from '@/design/MdiIcon';
import { VehicleBadges } from '@/design/text/VehicleBadges';
import { fonts, toneColors, useTheme } from '@/design/theme';
import { vehiclesFrom } from '../../../orders/items/uses';
import { CAMPAIGN_PRICE_LOCKED, STALE_ROW_LABEL } from '../../campaigns/texts';
import type { InvoiceLine } from '../records';
import { SquareButton } from '../SquareButton';
import { AmountField, Column, QtyField, ReadOnlyBox } from './LineFields';
import { AllocationButton, Total } from './LineValue';
import { type Cells, useCells } from './useCells';

const TEXTS = {
  mandatory: 'کالای اجباری طرح',
  campaignItem: 'کالای طرح',
  item: 'کالا',
  more: 'عملیات بیشتر',
  qty: 'تعداد',
  price: 'قیمت واحد (ریال)',
  discount: 'تخفیف (ریال)',
  net: 'ارزش خالص (ریال)',
} as const;

type InvoiceLineCardProps = {
  line: InvoiceLine;
  orderHeaderId: string;
  /** The invoice takes no changes of its lines. */
  locked: boolean;
  /**
   * Turns off what belongs to goods alone: the campaign badge, the sale policy colour, the
   * allocation button and the warehouse place. The net value is then read from `netAmountStr` in
   * place of `netAssignmentAmtStr`.
   */
  service: boolean;
  /**
   * When false, the allocation button stays in its place but is disabled, as it is on a locked
   * invoice.
   */
  canAllocate: boolean;
  /** The line's campaign discount is out of date. */
  stale?: boolean;
  /** The order's campaign demands the item. */
  mandatory?: boolean;
  /**
   * `useCells` gets it on every line, while `Total` gets it just where the price can be typed in;
   * a locked or campaign line passes undefined there.
   */
  basePrice?: number;
  onEdit: () => void;
  onAllocate: () => void;
  /**
   * Also called for a mandatory item: its button is faded and says so in its label, but it isn't
   * disabled. Any question to the user is up to the caller.
   */
  onDelete: () => void;
  onHistory: () => void;
  /**
   * Like `onHistory`, this stays within reach on a locked invoice, so what it opens has to mind
   * the lock by itself.
   */
  onMore: () => void;
};

export function InvoiceLineCard({
  line,
  orderHeaderId,
  locked,
  service,
  canAllocate,
  stale = false,
  mandatory = false,
  basePrice,
  onEdit,
  onAllocate,
  onDelete,
  onHistory,
  onMore,
}: InvoiceLineCardProps) {
  const { color, space } = useTheme();
  const { orderDetailId: id, partNumber } = line;
  // `service` wins over the line's own flag, so a service line that carries `inCampaign` still has
  // an open price. A missing flag counts as false.
  const isCampaignLine = !service && !!line.inCampaign;
  // Called for a locked line too, since a hook has to run on every render. The lock is applied
  // later, where `Figures` chooses between a field and a read-only box.
  const cells = useCells(line, { orderHeaderId, service, basePrice });
  // Falls back to a general word, so that the spoken labels of the edit and delete buttons still
  // name something when the part number is missing.
  const item = partNumber ? toPersianDigits(partNumber) : TEXTS.item;

  // The empty `View` of a service line is there for the layout: the row spreads its children
  // apart, and a lone net value would move to the start. The net value uses `||`, so an empty text
  // is shown as zero just like a missing one.
  return (
    <Card testID={`invoice-line-${id}`}>
      <Head
        line={line}
        service={service}
        stale={stale}
        campaignLabel={isCampaignLine && (mandatory ? TEXTS.mandatory : TEXTS.campaignItem)}
      />
      <View style={[styles.actions, { gap: space[2] }]}>
        <SquareButton
          testID={`btn-line-history-${id}`}
          icon="chart-line"
          label={`تاریخچه فروش ${toPersianDigits(partNumber ?? '')}`}
          onPress={onHistory}
        />
        {!locked && (
          <>
            <SquareButton
              testID={`btn-line-edit-${id}`}
              icon="pencil"
              label={`ویرایش ${item}`}
              onPress={onEdit}
            />
            <SquareButton
              testID={`btn-line-delete-${id}`}
              icon="trash-can-outline"
              label={mandatory ? `حذف ${item} — ${TEXTS.mandatory}` : `حذف ${item}`}
              look={mandatory ? 'faded' : 'danger'}
              onPress={onDelete}
            />
          </>
        )}
        <SquareButton
          testID={`btn-line-more-${id}`}
          icon="dots-vertical"
          label={TEXTS.more}
          onPress={onMore}
        />
      </View>
      <View style={[styles.rule, { backgroundColor: color.borderSubtle }]} />
      <Figures line={line} cells={cells} locked={locked} isCampaignLine={isCampaignLine} />
      <Total line={line} basePrice={locked || isCampaignLine ? undefined : basePrice} cell={cells.price} />
      <View style={[styles.row, { gap: space[3] }]}>
        {service ? (
          <View />
        ) : (
          <AllocationButton line={line} disabled={locked || !canAllocate} onPress={onAllocate} />
        )}
        <View style={styles.end}>
          <AppText variant="caption" tone="muted">
            {TEXTS.net}
          </AppText>
          <FigureText variant="heading5">
            {toPersianDigits((service ? line.netAmountStr : line.netAssignmentAmtStr) || 0)}
          </FigureText>
        </View>
      </View>
      {!service && !!line.warehouseQty && (
        <View style={[styles.row, { gap: space[1] }]}>
          <MdiIcon name="map-marker-outline" size={16} color={color.textMuted} />
          <AppText variant="caption" tone="muted" style={styles.fill}>
            {`انبار: ${toPersianDigits(line.warehouseQty)}`}
          </AppText>
        </View>
      )}
    </Card>
  );
}

/**
 * `campaignLabel` is false rather than empty outside a campaign, which is what the card's `&&`
 * yields and what lets `Head` leave the badge out.
 */
type HeadProps = { line: InvoiceLine; service: boolean; stale: boolean; campaignLabel: string | false };

function Head({ line, service, stale, campaignLabel }: HeadProps) {
  const { color, radius, space } = useTheme();
  const { itemDesc, producer, hasDisplayColor, redFlag } = line;
  // Empty when there is no part number. The badge then disappears, while the caption puts
  // `MISSING` in its place, so the code is still accounted for once.
  const code = line.partNumber ? toPersianDigits(line.partNumber) : '';
  // Either flag is enough to turn the item's name to the danger tone; on a service line both are
  // ignored.
  const isSalePolicy = !service && (hasDisplayColor || redFlag);
  // `filter` drops a missing or empty producer before the join, so no separator is left hanging:
  // with a producer there are two parts and one bar, without it just the code.
  const caption = [`کد کالا: ${code || MISSING}`, producer && `برند: ${producer}`].filter(Boolean);
  return (
    <View style={[styles.head, { gap: space[3] }]}>
      <View style={[styles.tile, { borderRadius: radius.lg, backgroundColor: color.bgSurfaceSunken }]}>
        <MdiIcon
          name={service ? 'wrench-outline' : 'package-variant-closed'}
          size={32}
          color={color.textMuted}
        />
      </View>
      <View style={[styles.fill, { gap: space[1] }]}>
        <View style={[styles.chips, { gap: space[1] }]}>
          <RowChip number={line.rowNumber ?? 0} stale={stale} />
          {campaignLabel && <Badge tone="success" label={campaignLabel} />}
          {!!code && <Badge label={code} />}
        </View>
        <AppText variant="label" tone={isSalePolicy ? 'danger' : 'primary'} numberOfLines={2}>
          {itemDesc || MISSING}
        </AppText>
        <AppText variant="caption" tone="muted">
          {caption.join('  |  ')}
        </AppText>
        <VehicleBadges vehicles={vehiclesFrom(line.vehicles)} />
      </View>
    </View>
  );
}

/**
 * Staleness is told by colour, by a dot with bold type, and by the spoken label, so that it
 * doesn't rest on colour alone. `accessible` makes the chip one element, read by its label and not
 * by the dot.
 */
function RowChip({ number, stale }: { number: number; stale: boolean }) {
  const theme = useTheme();
  const { fg, bg } = toneColors(theme, stale ? 'warning' : 'neutral');
  const row = toPersianDigits(number);
  return (
    <View
      accessible
      accessibilityLabel={stale ? `${row}، ${STALE_ROW_LABEL}` : row}
      style={[
        styles.chip,
        {
          backgroundColor: bg,
          borderRadius: theme.component.badgeRadius,
          paddingHorizontal: theme.space[2],
        },
      ]}
    >
      <AppText variant="caption" style={[{ color: fg }, stale && { fontFamily: fonts.bold }]}>
        {stale ? `${row} ●` : row}
      </AppText>
    </View>
  );
}

type FiguresProps = {
  line: InvoiceLine;
  cells: Cells;
  locked: boolean;
  isCampaignLine: boolean;
};

/**
 * Chooses for each figure between a field, which works on its cell, and a read-only box, which
 * shows the stored value. The quantity is fixed by the lock alone, so it can still be changed on a
 * campaign line.
 */
function Figures({ line, cells, locked, isCampaignLine }: FiguresProps) {
  const { color, space } = useTheme();
  const { orderDetailId: id, campaignDiscountStr } = line;
  const hasFixedPrice = locked || isCampaignLine;
  // A discount needs an allocated value to be taken from. On an open line outside a campaign with
  // `assignmentAmt` 0 or missing, the price is a field while the discount is a box; from any
  // amount above 0 both are fields.
  const hasFixedDiscount = hasFixedPrice || (line.assignmentAmt ?? 0) <= 0;
  const { qty, price, discount } = cells;
  // A locked line shows no field to put right, so its problems are dropped. Elsewhere the cells
  // without a problem are filtered out, and the rest stand below the columns, where a long text
  // has the whole width.
  const problems = locked ? [] : [qty.problem, price.problem, discount.problem].filter(Boolean);
  // The note on the fixed price is left out when the whole invoice is locked, as the campaign
  // isn't the only reason then. The campaign discount is shown in both cases, unless its text is
  // empty or exactly '0'.
  return (
    <FieldArea style={{ gap: space[3] }}>
      <View style={[styles.columns, { gap: space[2] }]}>
        <Column label={TEXTS.qty} share={1.3} isUnsaved={qty.isUnsaved}>
          {locked ? (
            <ReadOnlyBox testID={`line-qty-${id}`} value={toPersianDigits(line.qty ?? 0)} />
          ) : (
            <QtyField testID={`line-qty-${id}`} cell={qty} />
          )}
        </Column>
        <Column label={TEXTS.price} share={1.3} isUnsaved={price.isUnsaved}>
          {hasFixedPrice ? (
            <ReadOnlyBox testID={`line-price-${id}`} value={formatMoney(line.price ?? 0)} />
          ) : (
            <AmountField testID={`line-price-${id}`} label={TEXTS.price} cell={price} />
          )}
        </Column>
        <Column label={TEXTS.discount} share={1} isUnsaved={discount.isUnsaved}>
          {hasFixedDiscount ? (
            <ReadOnlyBox testID={`line-discount-${id}`} value={formatMoney(line.discount ?? 0)} />
          ) : (
            <AmountField testID={`line-discount-${id}`} label={TEXTS.discount} decimals cell={discount} />
          )}
        </Column>
      </View>
      {problems.map((problem) => (
        <FieldError key={problem} text={problem} />
      ))}
      {!hasFixedDiscount && discount.caption && (
        <AppText variant="caption" tone="muted">
          {discount.caption}
        </AppText>
      )}
      {isCampaignLine && !locked && (
        <AppText variant="caption" tone="muted">
          {CAMPAIGN_PRICE_LOCKED}
        </AppText>
      )}
      {isCampaignLine && !!campaignDiscountStr && campaignDiscountStr !== '0' && (
        <AppText variant="caption" style={{ color: color.statusSuccessText }}>
          {`تخفیف طرح فروش: ${withRial(toPersianDigits(campaignDiscountStr))}`}
        </AppText>
      )}
    </FieldArea>
  );
}

/**
 * `minWidth: 0` lets long names shrink inside their row; on the web a flex item would otherwise
 * not get narrower than its content. `columns` aligns at the bottom, so the boxes stay level when
 * the text above one of them is taller.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start' },
  tile: { width: 64, height: 64, alignItems: 'center', justifyContent: 'center' },
  fill: { flex: 1, minWidth: 0 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  chip: { paddingVertical: 2 },
  actions: { flexDirection: 'row', justifyContent: 'flex-end' },
  rule: { height: StyleSheet.hairlineWidth },
  columns: { flexDirection: 'row', alignItems: 'flex-end' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  end: { flexShrink: 1, alignItems: 'flex-end' },
});
