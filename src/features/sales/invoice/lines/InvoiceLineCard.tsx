import type { ReactNode } from 'react';
import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import { toPersianDigits } from '@/core/digits';
import { AppText } from '@/design/AppText';
import { FigureText } from '@/design/format/FigureText';
import { formatMoney, MISSING } from '@/design/format/money';
import { withRial } from '@/design/format/texts';
import { Badge } from '@/design/layout/Badge';
import { Card } from '@/design/layout/Card';
import { MdiIcon, type MdiName } from '@/design/MdiIcon';
import { VehicleBadges } from '@/design/text/VehicleBadges';
import { fonts, toneColors, useTheme } from '@/design/theme';
import { vehiclesFrom } from '../../../buying/items/uses';
import { CAMPAIGN_PRICE_LOCKED, STALE_ROW_LABEL } from '../../campaigns/texts';
import type { InvoiceLine, LinePatch } from '../records';
import { canResetToBasePrice, discountCaption, parseNumberText } from '../rules';
import { Column, CommitField, QtyField, ReadOnlyBox } from './LineFields';
import { type LineEdit, type LineEdits, useLineEdits } from './lineEdits';

const TEXTS = {
  mandatory: 'کالای اجباری طرح',
  campaignItem: 'کالای طرح',
  item: 'کالا',
  more: 'عملیات بیشتر',
  qty: 'تعداد',
  price: 'قیمت واحد (ریال)',
  discount: 'تخفیف (ریال)',
  total: 'قیمت کل (ریال)',
  basePrice: 'قیمت پایه:',
  net: 'ارزش خالص (ریال)',
} as const;

type InvoiceLineCardProps = {
  line: InvoiceLine;
  orderHeaderId: string;
  /** The invoice takes no changes of its lines. */
  locked: boolean;
  service: boolean;
  canAllocate: boolean;
  /** The line's campaign discount is out of date. */
  stale?: boolean;
  /** The order's campaign demands the item. */
  mandatory?: boolean;
  basePrice?: number;
  /** Ends when the server has answered and the line is read again. */
  onSave: (patch: LinePatch) => Promise<unknown>;
  onEdit: () => void;
  onAllocate: () => void;
  onDelete: () => void;
  onHistory: () => void;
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
  onSave,
  onEdit,
  onAllocate,
  onDelete,
  onHistory,
  onMore,
}: InvoiceLineCardProps) {
  const { color, space } = useTheme();
  const { orderDetailId: id, partNumber } = line;
  const isCampaignLine = !service && !!line.inCampaign;
  const edits = useLineEdits(line, orderHeaderId, onSave);
  const item = partNumber ? toPersianDigits(partNumber) : TEXTS.item;

  return (
    <Card testID={`invoice-line-${id}`}>
      <Head
        line={line}
        service={service}
        stale={stale}
        campaignLabel={isCampaignLine && (mandatory ? TEXTS.mandatory : TEXTS.campaignItem)}
      />
      <View style={[styles.actions, { gap: space[2] }]}>
        <IconButton
          testID={`btn-line-history-${id}`}
          icon="chart-line"
          label={`تاریخچه فروش ${toPersianDigits(partNumber ?? '')}`}
          onPress={onHistory}
        />
        {!locked && (
          <>
            <IconButton
              testID={`btn-line-edit-${id}`}
              icon="pencil"
              label={`ویرایش ${item}`}
              onPress={onEdit}
            />
            <IconButton
              testID={`btn-line-delete-${id}`}
              icon="trash-can-outline"
              label={mandatory ? `حذف ${item} — ${TEXTS.mandatory}` : `حذف ${item}`}
              look={mandatory ? 'faded' : 'danger'}
              onPress={onDelete}
            />
          </>
        )}
        <IconButton testID={`btn-line-more-${id}`} icon="dots-vertical" label={TEXTS.more} onPress={onMore} />
      </View>
      <View style={[styles.rule, { backgroundColor: color.borderSubtle }]} />
      <Figures line={line} edits={edits} locked={locked} isCampaignLine={isCampaignLine} />
      <Total
        line={line}
        basePrice={locked || isCampaignLine ? undefined : basePrice}
        priceEdit={edits.price}
      />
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

type HeadProps = { line: InvoiceLine; service: boolean; stale: boolean; campaignLabel: string | false };

function Head({ line, service, stale, campaignLabel }: HeadProps) {
  const { color, radius, space } = useTheme();
  const { itemDesc, producer, hasDisplayColor, redFlag } = line;
  const code = line.partNumber ? toPersianDigits(line.partNumber) : '';
  const isSalePolicy = !service && (hasDisplayColor || redFlag);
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

const LOOKS = {
  plain: { bg: 'bgSurfaceSunken', icon: 'textPrimary', opacity: 1 },
  danger: { bg: 'statusDangerBg', icon: 'statusDangerText', opacity: 1 },
  faded: { bg: 'bgSurfaceSunken', icon: 'textSecondary', opacity: 0.5 },
} as const;

/** What stands in a field is written before something opens over the card: a tap alone does not leave the field. */
const leaveFieldThen = (run: () => void) => () => {
  Keyboard.dismiss();
  run();
};

type IconButtonProps = {
  icon: MdiName;
  label: string;
  look?: keyof typeof LOOKS;
  onPress: () => void;
  testID: string;
};

function IconButton({ icon, label, look = 'plain', onPress, testID }: IconButtonProps) {
  const { color, radius } = useTheme();
  const { bg, icon: iconColor, opacity } = LOOKS[look];
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={4}
      onPress={leaveFieldThen(onPress)}
      style={({ pressed }) => [
        styles.iconButton,
        { borderRadius: radius.md, backgroundColor: color[bg], opacity: pressed ? opacity * 0.7 : opacity },
      ]}
    >
      <MdiIcon name={icon} size={20} color={color[iconColor]} />
    </Pressable>
  );
}

type FiguresProps = {
  line: InvoiceLine;
  edits: LineEdits;
  locked: boolean;
  isCampaignLine: boolean;
};

function Figures({ line, edits, locked, isCampaignLine }: FiguresProps) {
  const { color, space } = useTheme();
  const { orderDetailId: id, campaignDiscountStr } = line;
  const hasFixedPrice = locked || isCampaignLine;
  const hasFixedDiscount = hasFixedPrice || (line.assignmentAmt ?? 0) <= 0;
  const typedDiscount = parseNumberText(edits.discount.value);
  const isDiscountTyped = !hasFixedDiscount && !!typedDiscount && typedDiscount !== line.discount;
  return (
    <>
      <View style={[styles.columns, { gap: space[2] }]}>
        <Column label={TEXTS.qty} share={1.3}>
          {locked ? (
            <ReadOnlyBox testID={`line-qty-${id}`} value={toPersianDigits(line.qty ?? 0)} />
          ) : (
            <QtyField testID={`line-qty-${id}`} edit={edits.qty} />
          )}
        </Column>
        <Column label={TEXTS.price} share={1.3}>
          {hasFixedPrice ? (
            <ReadOnlyBox testID={`line-price-${id}`} value={formatMoney(line.price ?? 0)} />
          ) : (
            <CommitField
              testID={`line-price-${id}`}
              label={TEXTS.price}
              keyboardType="number-pad"
              edit={edits.price}
            />
          )}
        </Column>
        <Column label={TEXTS.discount} share={1}>
          {hasFixedDiscount ? (
            <ReadOnlyBox testID={`line-discount-${id}`} value={formatMoney(line.discount ?? 0)} />
          ) : (
            <CommitField
              testID={`line-discount-${id}`}
              label={TEXTS.discount}
              keyboardType="decimal-pad"
              edit={edits.discount}
            />
          )}
        </Column>
      </View>
      {isDiscountTyped && (
        <AppText variant="caption" tone="muted">
          {discountCaption(typedDiscount, edits.discountBase)}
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
    </>
  );
}

type TotalProps = { line: InvoiceLine; basePrice: number | undefined; priceEdit: LineEdit };

function Total({ line, basePrice, priceEdit }: TotalProps) {
  const { color, radius, space } = useTheme();
  const { amount, amountStr, qty, price } = line;
  const canReset = canResetToBasePrice(basePrice, price ?? 0) && priceEdit.value !== String(basePrice);
  const reset = () => {
    priceEdit.change(String(basePrice));
    void priceEdit.commitWaiting();
  };
  return (
    <View
      style={[
        styles.row,
        { gap: space[3], padding: space[3], borderRadius: radius.lg, backgroundColor: color.bgSurfaceSunken },
      ]}
    >
      <View style={{ gap: space[1] }}>
        <AppText variant="caption" tone="muted">
          {TEXTS.total}
        </AppText>
        {canReset && (
          <Framed
            testID={`btn-line-base-price-${line.orderDetailId}`}
            label={`${TEXTS.basePrice} ${formatMoney(basePrice)}`}
            onPress={reset}
          >
            <View>
              <AppText variant="caption" tone="muted">
                {TEXTS.basePrice}
              </AppText>
              <AppText variant="label" tone="accent">
                {formatMoney(basePrice)}
              </AppText>
            </View>
          </Framed>
        )}
      </View>
      <View style={styles.end}>
        <FigureText variant="heading4">
          {amountStr ? toPersianDigits(amountStr) : formatMoney(amount ?? 0)}
        </FigureText>
        <AppText variant="caption" tone="muted">
          {`(${toPersianDigits(qty ?? 0)} × ${formatMoney(price ?? 0)})`}
        </AppText>
      </View>
    </View>
  );
}

type AllocationButtonProps = { line: InvoiceLine; disabled: boolean; onPress: () => void };

function AllocationButton({ line, disabled, onPress }: AllocationButtonProps) {
  const { color } = useTheme();
  const allocated = line.assignmentQty ?? 0;
  const qty = line.qty ?? 0;
  const isShort = allocated < qty;
  const text = `تخصیص ${toPersianDigits(allocated)} از ${toPersianDigits(qty)}`;
  return (
    <Framed
      testID={`btn-line-allocate-${line.orderDetailId}`}
      label={text}
      disabled={disabled}
      warning={isShort}
      onPress={leaveFieldThen(onPress)}
    >
      <MdiIcon name="warehouse" size={18} color={isShort ? color.statusWarningText : color.textSecondary} />
      <AppText variant="label">{text}</AppText>
    </Framed>
  );
}

type FramedProps = {
  label: string;
  onPress: () => void;
  disabled?: boolean;
  warning?: boolean;
  testID: string;
  children: ReactNode;
};

function Framed({ label, onPress, disabled = false, warning = false, testID, children }: FramedProps) {
  const { color, radius, space } = useTheme();
  return (
    <Pressable
      testID={testID}
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.framed,
        {
          gap: space[2],
          paddingHorizontal: space[3],
          paddingVertical: space[1],
          borderRadius: radius.md,
          borderColor: warning ? color.statusWarningBorder : color.borderDefault,
          backgroundColor: warning ? color.statusWarningBg : color.bgSurface,
          opacity: disabled ? 0.6 : pressed ? 0.7 : 1,
        },
      ]}
    >
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start' },
  tile: { width: 64, height: 64, alignItems: 'center', justifyContent: 'center' },
  fill: { flex: 1, minWidth: 0 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center' },
  chip: { paddingVertical: 2 },
  actions: { flexDirection: 'row', justifyContent: 'flex-end' },
  iconButton: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
  rule: { height: StyleSheet.hairlineWidth },
  columns: { flexDirection: 'row', alignItems: 'flex-end' },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  end: { flexShrink: 1, alignItems: 'flex-end' },
  framed: { flexDirection: 'row', alignItems: 'center', minHeight: 40, borderWidth: 1 },
});
